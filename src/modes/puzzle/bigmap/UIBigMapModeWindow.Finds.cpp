// Finds, and the areas that they open.

#include "modes/puzzle/bigmap/UIBigMapModeWindow.h"

#include "core/base/KeyValueUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/draw/Screen.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/level/picture/TargetTip.h"
#include "modes/level/views/Celebration.h"
#include "modes/level/views/TargetRings.h"
#include "modes/puzzle/bigmap/BigMapViews.h"
#include "modes/puzzle/bigmap/FindObjScrollRect.h"
#include "modes/scenes/engine/ClipScene.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/widgets/OperateHandle.h"

#include <ranges>

namespace vistrel {
namespace {

constexpr int completed = BigMapProgress::completed;
constexpr float zoomOutSeconds = 0.2f;
constexpr float panelSeconds = 1;
constexpr float colourSeconds = 0.3f;

} // namespace

std::vector<BigMapClip*> UIBigMapModeWindow::OpenClips() const {
    std::vector<BigMapClip*> open;
    std::ranges::copy_if(_clips, std::back_inserter(open),
                         [this](const BigMapClip* clip) { return clip->area <= _level && !clip->trigger.found; });
    return open;
}

ItemBase* UIBigMapModeWindow::FindTargetItem(int id) {
    const auto found = std::ranges::find(_clips, id, &BigMapClip::id);
    if (found == _clips.end())
        return nullptr;
    boosters.currentTagetID = (*found)->goalName;
    return *found;
}

void UIBigMapModeWindow::CloseTips() {
    m_Tip->CloseTipWindow();
}

void UIBigMapModeWindow::ClickGoalItemHandle(scenes::ZuTrigger& goal) {
    const BigMapClip& clip = *goal.GetNode().Get<BigMapClip>();
    CheckCloseGlassToolView(clip);
    if (const auto marker = findScanItemDic.extract(clip.id); marker && marker.mapped())
        marker.mapped()->Hide();
    if (progress->IsFound(clip.id))
        return;
    const int formerLevel = progress->Level();
    progress->RecordFind(clip.id);
    scene->SaveSoon();
    ReportFind(clip, formerLevel);
    ShowFind(clip);
}

void UIBigMapModeWindow::ReportFind(const BigMapClip& clip, int formerLevel) const {
    const int flag = boosters.usedToolsInLevel ? PlReportHelper::Tools : PlReportHelper::Normal;
    if (const auto [found, available] = CountOf(clip.goalName, formerLevel); found == available)
        PlReportHelper::LevelStepReport(flag, clip.goalName.substr(clip.goalName.rfind('_') + 1), formerLevel + 1);

    const int level = progress->Level();
    if (level == formerLevel)
        return;
    const auto phaseKey = [this](int phase) {
        return Format("BigMapPhaseDuration_{0}_{1}_{2}", m_LevelData->chapterID, m_LevelData->levelID, phase);
    };
    KeyValueUtils::SetInt(phaseKey(level), duration);
    PlReportHelper::LevelStepReport(flag, GetPlStepId(level), level,
                                    duration - KeyValueUtils::GetInt(phaseKey(level - 1)));
}

std::string UIBigMapModeWindow::GetPlStepId(int step) const {
    return Format("bigmap_Level__{0}_{1}", progress->Info().levelName, step);
}

// Clips and entries last as long as the play does.
void UIBigMapModeWindow::ShowFind(const BigMapClip& clip) {
    BigMapShowItem& entry = *m_Bar->EntryOf(clip.goalName);
    ++flyingStars;
    Celebration::Found({clip.GetCenterWorldPosition()});
    m_Bar->MoveShowingItemToCenter(entry);
    Celebration::Fly({.from = clip.GetCenterWorldPosition(),
                      .to = m_Bar->LandingPoint(entry),
                      .owner = play.get(),
                      .onLanded = [this, &entry] { CountFind(entry); }});
}

void UIBigMapModeWindow::CountFind(BigMapShowItem& entry) {
    --flyingStars;
    RefreshShowItem(entry);
    m_Bar->RefreshItemShowBar();
    const int formerLevel = _level;
    const bool hasRisen = FollowProgress();
    ShowProgress();
    if (hasRisen) {
        HideOrShowLevelTarget();
        if (unlocking.IsRunning())
            m_CloudAnims.at(formerLevel)->Hide(); // its unveiling is cut short
        ShowUnlockAreaAnim();
    }
    if (_level == completed && currentStarCount == StarRule::maxStars && flyingStars == 0)
        ShowOutcomeSoon();
    else if (hasRisen && _level == completed && progress->FoundCount() < progress->GoalCount() && IsInGame())
        ShowPassedTip();
}

bool UIBigMapModeWindow::FollowProgress() {
    const int formerLevel = std::exchange(_level, progress->Level());
    boosters.BeginStep(GetPlStepId(_level + 1), _level + 1);
    return _level != formerLevel;
}

std::pair<int, int> UIBigMapModeWindow::CountOf(const std::string& goalName, int level) const {
    int found = 0;
    int available = 0;
    for (const BigMapClip* clip : _clips)
        if (clip->goalName == goalName && clip->area <= level) {
            ++available;
            found += progress->IsFound(clip->id);
        }
    return {found, available};
}

void UIBigMapModeWindow::RefreshShowItem(BigMapShowItem& entry) const {
    const auto [found, available] = CountOf(entry.SpriteName(), _level);
    entry.SetNum(found, available);
}

void UIBigMapModeWindow::RefreshAllShowItem() {
    for (BigMapShowItem* entry : m_Bar->Entries())
        RefreshShowItem(*entry);
    m_Bar->RefreshItemShowBar();
}

void UIBigMapModeWindow::HideOrShowLevelTarget() const {
    for (const BigMapClip* clip : _clips)
        clip->Reveal(clip->area <= _level);
}

void UIBigMapModeWindow::ShowProgress() {
    currentStarCount = _level == completed ? progress->Info().starCount : 0;
    const bool hasMoreStars = currentStarCount >= 1;
    const bool hasMoreAreas = _level < BigMapProgress::areaCount - 1;
    m_NextAreaTitle->SetText(GameUtility::GetText(hasMoreAreas   ? "Bigmap_05"
                                                  : hasMoreStars ? "Unlock_tips_16"
                                                                 : "Bigmap_09"));
    m_CurrentText->SetText(Concat(progress->FoundCount() - flyingStars));
    m_TotalText->SetText(Concat("/", progress->TargetOf(_level)));
    btn_next->SetActive(_level == completed);
    m_ScanBtn->SetActive(currentStarCount < StarRule::maxStars);
}

// Areas

// A wide window shows two areas side by side. While the second lies under clouds, the first gets more of the room.
float UIBigMapModeWindow::RestingScale(int area) const {
    constexpr float closer = 1.4f;
    const bool isAlone = area % 2 == 0 && area == _level;
    return Screen::I().IsWide() && isAlone ? std::min(closer * overviewScale, m_OperateHandle->maxScale)
                                           : overviewScale;
}

Vec2 UIBigMapModeWindow::GetLevelMapAnchorPos(int area) const {
    constexpr float middleY = 2140;
    const float scale = RestingScale(area);
    const float y = middleY * scale;
    const float x = (recttf_layers->Size().x * scale - m_Scroll->Viewport().Size().x) / 2;
    return {area % 2 == 0 ? x : -x, area < 2 ? y : -y};
}

Tween UIBigMapModeWindow::GlideTo(Vec2 position, float scale, float seconds) {
    const auto step = [=, this, from = recttf_layers->Position(), fromScale = recttf_layers->Scale().x](float t) {
        m_Scroll->StopMovement();
        recttf_layers->SetScale(Lerp(fromScale, scale, t));
        recttf_layers->SetPosition(m_Scroll->Clamped(Lerp(from, position, t)));
    };
    glide.Kill();
    return glide = tween::Value(this, 0, 1, seconds, step);
}

void UIBigMapModeWindow::CheckUnlockArea() const {
    for (BigMapCloudAnim* cover : m_CloudAnims | std::views::take(_level + 1))
        cover->Hide();
}

// Unveils the newest area only. One that a single find has skipped is uncovered when the map is entered again.
void UIBigMapModeWindow::ShowUnlockAreaAnim() {
    unlocking.Stop();
    m_UnlockLevel->SetActive(false);
    CloseTips();
    HoldTaps(_level < completed);
    if (_level < completed) {
        unlocking = Routines::I().Start(play.get(), ShowUnlockAnim(_level));
    } else {
        CheckUnlockArea();
        RefreshAllShowItem();
    }
}

Routine UIBigMapModeWindow::ShowUnlockAnim(int area) {
    CloseGlassToolView();
    recttf_layers->SetScale(1);
    GlideTo(GetLevelMapAnchorPos(area), RestingScale(area), zoomOutSeconds);
    co_await Seconds{2 * zoomOutSeconds};

    RefreshAllShowItem();
    m_AreaImg->sprite = scene->Art().FindSprite(Concat("AreaImg_", area));
    m_AreaImg->grey = true;
    m_SuoAnim->SetNodeActive(false);
    m_UnlockLevel->SetActive(true);
    tween::KillAll(*m_UnlockAreaBg);
    m_UnlockAreaBg->SetScale(0);
    co_await tween::Scale(*m_UnlockAreaBg, 1, panelSeconds).SetEase(Ease::OutQuart);

    m_SuoAnim->SetNodeActive(true);
    m_SuoAnim->Play("newAnimation", 1);
    co_await WaitUntil([this] { return !m_SuoAnim->IsPlaying(); });
    m_SuoAnim->SetNodeActive(false);
    m_AreaImg->grey = false;
    co_await Seconds{colourSeconds};

    m_UnlockLevel->SetActive(false);
    HoldTaps(false);
    m_CloudAnims.at(area)->HideCloudAnim();
}

} // namespace vistrel
