#include "core/config/ConfigurationManager.h"

#include "core/Debuger.h"
#include "core/SystemDefine.h"
#include "engine/data/Record.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"

namespace vistrel {
namespace {

// An empty or broken payload leaves the record as it is.
template <class T> void ReadPayload(const Message& msg, T& record) {
    const std::string text = msg.DataType == Message::TypeString ? msg.CovertData<std::string>().value_or("") : "";
    if (std::optional<T> sent = ParseRecord<T>(text))
        record = std::move(*sent);
    else if (!text.empty())
        Debuger::LogWarning("Vexel: host message ", msg.Key, " cannot be read");
}

} // namespace

void ConfigurationManager::Wake() {
    ZuSingleton::Wake();
    for (const int key : {SystemDefine::GetPriceCode, SystemDefine::PurchaseCode, SystemDefine::Scan_GetItemNum})
        MessageFlow::Register(key, this, Schedulers::MainFramelet());
}

void ConfigurationManager::OnMessageReceived(const Message& msg) {
    if (msg.Key == SystemDefine::Scan_GetItemNum) {
        ReadPayload(msg, scanGetGoalItemNum);
    } else if (msg.Key == SystemDefine::GetPriceCode) {
        ReadPayload(msg, priceConfigs);
        if (needRestore)
            VexelAgent::SendMessage(SystemDefine::Restore, 0);
    }
}

void ConfigurationManager::ReadConfig() {
    ReadRuleTables();
    ReadRaceTables();
    ReadEndlessTables();
    ReadAllModeConfig();

    ReadOrCreateInfo_Props();
    ReadOrCreateInfo_PVPLibCache();
    ReadOrCreateInfo_RankInfos();
    ReadOrCreateInfo_AudioInfo();
    ReadOrCreateAllModeInfo();
    ReadAllFesivalConfig();
    ReadFixGameConfig();

    VexelAgent::SendMessage(SystemDefine::GetPriceCode, 0);
}

int ConfigurationManager::GetStarCount() const {
    return levelInfos_findHide.StarCount() + levelInfos_BigMap.StarCount() + levelInfos_limitTime.StarCount() +
           levelInfos_different.StarCount() + GetDecodeStarCount() + GetFixgameStarCount() + GetFestivalStarCount() +
           props.pvpStarCount;
}

} // namespace vistrel
