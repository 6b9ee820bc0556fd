#include "modes/maps/shell/SPLimitAD.h"

#include "engine/base/Time.h"
#include "engine/ui/Image.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/MapModuleBase.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;

constexpr float dropHeight = 500;
constexpr float dropSeconds = 0.5f;

} // namespace

void SPLimitAD::InitAD(SubGameType gameType) {
    Init();
    m_gameType = gameType;
    posY = GetNode().Position().y;
    RegButtonEvent("fsp_bg1", [this] { OnTap(); });
}

void SPLimitAD::CheckInterval(bool resetCount) {
    if (resetCount)
        m_totalCount = 0;
    m_timer = 0;
    m_adInterval = Facade::GetLimitTimeADInterval(m_totalCount);
}

void SPLimitAD::Step() {
    if (m_adInterval <= 0)
        return;
    m_timer += Time::Delta();
    if (m_timer <= m_adInterval)
        return;
    Show(true, Facade::GetLimitTimeADInterval(m_totalCount));
    m_adInterval = 0;
    TryAddShowCount();
}

void SPLimitAD::Show(bool isShow, float time) {
    Node& badge = GetNode();
    Image& ring = Require<Image>("fsp_bg2");
    m_spNum = isShow ? Facade::GetLimitTimeRewardNum(time) : 0;
    badge.SetY(isShow ? posY + dropHeight : posY);
    motion.Kill();
    motion = tween::Sequence(this)
                 .Append(tween::MoveY(badge, isShow ? posY : posY + dropHeight, dropSeconds).SetEase(Ease::OutBounce))
                 .Join(tween::Scale(badge, isShow ? 1 : 0, dropSeconds));
    if (!isShow) {
        motion.OnComplete([this] {
            SetNodeActive(false);
            CheckInterval();
        });
        return;
    }
    SetText("lb_spitemCount", Concat("x", m_spNum));
    ring.fillAmount = 1;
    badge.SetScale(0);
    badge.SetActive(true);
    // It goes on after a tap, and at its end the countdown starts once more.
    tween::Fill(ring, 0, WaitTime).SetEase(Ease::Linear).SetDelay(dropSeconds).OnComplete([this] { Show(false, 0); });
}

void SPLimitAD::OnTap() {
    if (m_spNum == 0)
        return; // it is leaving
    const auto reward = [badge = Ref(this), count = m_spNum, gameType = m_gameType] {
        Facade::ChangeGlassNum(count);
        EventTrackDef::TrackGetSp(count, "ad");
        if (MapModuleBase* mode = AppStart::FindMapModule(gameType); mode && mode->GetIsInMap())
            mode->GetSpAni();
        if (badge)
            badge->CheckInterval();
    };
    AdsManager::I().ShowRewardAds(reward, AdsManager::RewardADID_InGameSp, m_spNum);
    Show(false, 0);
}

} // namespace vistrel::maps
