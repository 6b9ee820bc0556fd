#include "shell/hub/GameCenterController.h"
#include "core/audio/AudioManager.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/base/TryHost.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/LevelStore.h"
#include "core/config/PlayerStore.h"
#include "core/reports/ABTestManager.h"
#include "core/reports/PlReportHelper.h"
#include "core/time/TimeUtility.h"
#include "engine/draw/Screen.h"
#include "engine/input/Device.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"
#include "host/text/I18n.h"
#include "host/text/TextKeySet.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/MessageManager.h"
#include "shell/hub/OnlineParaManager.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/TransitionHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

constexpr double abTestWaitSeconds = 0.1;
constexpr int mostAbTestWaits = 31;

void ReadyDevice() {
    Screen::I().background = Color::White();
    Device::I().neverSleep = true;
    Device::I().gyroscopeEnabled = true;
}

void ReadyTexts() {
    TMPKeySet::RegistArbicHandle([](const std::string& text) { return GameUtility::GetArabicText(text); });
    TMPKeySet::RegistThaiFont(GameCenterController::thaiFont, GameCenterController::originFont);
}

void ReadDebugSwitch() {
    const auto answer = VexelAgent::CallNativeReturn<BoolNativeData>(SystemDefine::VexelDebugLog);
    Debuger::I().EnableLog = answer && answer->Data;
}

// The first decode level once had fewer goals: those who passed it then keep all its stars.
void ForceCompleteFirstDecodeLevel() {
    constexpr const char* doneKey = "flag_CompletelyFirstDecodeLevel";
    if (KeyValueUtils::HasKey(doneKey))
        return;
    KeyValueUtils::SetFlag(doneKey);

    const auto level = LevelStore::I().GetWebLevelInfo_DecodeForName("01");
    if (level && level->passLevel) {
        level->starCount = 3;
        level->foundClips = {20, 1, 38};
    }
    LevelStore::I().WriteDecodeInfo();
}

void SendUserProperties() {
    if (NotifyHelper::IsNotifyOpen())
        PlReportHelper::SendKeyValueMessage("user_notice", "true", 1, "string");

    constexpr const char* downloadKey = "If_download_Userset";
    if (!KeyValueUtils::HasKey(downloadKey)) {
        PlReportHelper::SendKeyValueMessage("if_download", "false", 0, "string");
        KeyValueUtils::SetInt(downloadKey, 1);
    }
}

} // namespace

// The order matters throughout: the host sees it, and so do the receivers that share a message.
void GameCenterController::StartGame(const std::optional<GameInfo>&) {
    StartGameOver = false;
    ReadyDevice();
    Log::Listen(this, [this](const LogEntry& entry) { LogMessageCallback(entry); });
    TimeUtility::Init(true);
    ReadyTexts();
    ReadDebugSwitch();
    StartManagers();

    TransitionHelper::Transition();
    TaskHelper::UpdateTaskProcess();
    ApplySavedLanguage();
    ForceCompleteFirstDecodeLevel();
    onStartStep.Emit(StartStep::Rank);

    for (const int key :
         {SystemDefine::ReturnSwitch, SystemDefine::GetSettingState, SystemDefine::IncentiveVideoButtons})
        VexelAgent::SendMessage(key, 0);
    SendUserProperties();

    if (ABTestManager::I().HasTest())
        StartRoutine(ShowMenu());
    else
        OpenMenu();
}

void GameCenterController::StartManagers() {
    PurchaseManager::I().Initialize();
    MessageManager::I().Initialize();
    onStartStep.Emit(StartStep::Conversion);
    AdManager::I().Initialize();
    ConfigurationManager::I().ReadConfig();
    AudioManager::I().Initialize();

    ABTestManager& abTests = ABTestManager::I();
    abTests.SetConfirmStep("CanPushMainTask", this, [] { TaskTipManager::I().CanPushMainTask = true; });
    abTests.SetConfirmStep("needRecheck", this, [this] { needRecheck = true; });
    abTests.Initialize();

    OnlineParaManager::I().Initialize();
    onStartStep.Emit(StartStep::Account);
}

void GameCenterController::ApplySavedLanguage() {
    const int code = PlayerStore::I().props.language;
    if (code < 0)
        return;
    const SystemLanguageExtend language = SystemLanguageExtend::FromCode(code);
    if (!I18n::I().Offers(language))
        return Log::Warning("The saved language ", code, " is not offered");
    ChangeLanguaue(language);
}

Routine GameCenterController::ShowMenu() {
    Debuger::LogC("AB测试:等待返回ab测试参数");
    for (int waits = 0; waits < mostAbTestWaits && !ABTestManager::I().received; ++waits)
        co_await Seconds{abTestWaitSeconds};
    Debuger::LogC("AB测试:已获得ab测试参数，开始进入主菜单");
    OpenMenu();
}

void GameCenterController::OpenMenu() {
    UICenterMasterManager::I().ShowWindow(WindowID_Menu);
    StartGameOver = true;
}

void GameCenterController::LogMessageCallback(const LogEntry& entry) {
    const bool isException = entry.type == LogType::Exception;
    if (!isException && entry.type != LogType::Error)
        return;
    if (entry.text.find("GLSL link error") != std::string::npos) // the driver's trouble, not ours
        return;
    Debuger::Log("Vexel:错误打点 type=", isException ? "Exception" : "Error", " condition：", entry.text);
    // The log has no call stacks: the text and its place stand in for one.
    const std::string trace = entry.place.empty() ? entry.text : Concat(entry.text, "\n  in ", entry.place);
    TryHost("taking an error report", [&] { VexelAgent::SendMessage(SystemDefine::SendException, 0, trace); });
}

} // namespace vistrel
