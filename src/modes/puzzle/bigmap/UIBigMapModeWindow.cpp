// Opening a map, its outcome, and leaving.

#include "modes/puzzle/bigmap/UIBigMapModeWindow.h"

#include "core/base/SystemDefine.h"
#include "core/content/TextureManager.h"
#include "engine/draw/Screen.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/picture/TargetTip.h"
#include "modes/puzzle/bigmap/BigMapMode.h"
#include "modes/puzzle/bigmap/BigMapScenery.h"
#include "modes/puzzle/bigmap/BigMapViews.h"
#include "modes/puzzle/bigmap/FindObjScrollRect.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/Script.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/widgets/OperateHandle.h"

namespace vistrel {
namespace {

constexpr Vec2 startPosition{530, 960};

} // namespace

UIBigMapModeWindow::UIBigMapModeWindow() : GoalSceneWindow(bigMapMode, scenes::dialects::bigMap, ModeNumber::BigMap) {}

WindowContext UIBigMapModeWindow::SampleContext() {
    return LevelContextData{.levelID = 1, .assetName = "01_village"};
}

void UIBigMapModeWindow::InitWindowOnAwake() {
    GoalSceneWindow::InitWindowOnAwake();
    recttf_layers = Field("m_Scroll");
    m_Scroll = Field<FindObjScrollRect>("m_Scroll");
    m_OperateHandle = Field<OperateHandle>("m_Scroll");
    m_OperateHandle->SetTargetRect(*recttf_layers);
    for (const auto& cover : Field("m_CloudAnims")->Children())
        m_CloudAnims.push_back(&cover->Add<BigMapCloudAnim>());
    m_Bar = &Field("bar")->Add<BigMapGoalBar>();
    m_Tip = &GetNode().Add<TargetTip>();
    m_TipWindowBtn = Field("tipBtn");
    m_NextAreaTitle = Field<Label>("m_NextAreaTitle");
    m_CurrentText = Field<Label>("m_CurrentText");
    m_TotalText = Field<Label>("m_TotalText");
    m_TipCount = Field<BoosterCount>("tipCount");
    m_ScanCount = Field<BoosterCount>("scanCount");
    m_ScanBtn = Field("scanBtn");
    m_ScanMask = Field("scanMask");
    m_ScanImage = Field("scanImage");
    m_Rings = Field("rings");
    m_UnlockLevel = Field("m_UnlockLevel");
    m_UnlockAreaBg = Field("m_UnlockAreaBg");
    m_AreaImg = Field<Image>("m_AreaImg");
    m_SuoAnim = Field<Skeleton>("m_SuoAnim");

    BindButton("tipBtn", [this] { TipWindowBtnOnClick(); });
    BindButton("scanBtn", [this] { ScannerBtnOnClick(); });
    m_Scroll->onPressed.Add(this, [this] { CloseTips(); });
    m_Bar->onEntryTapped.Add(this, [this](BigMapShowItem& entry) {
        m_Bar->MoveShowingItemToCenter(entry);
        m_Tip->ShowTipWindow(entry);
    });
}

// Opening

// The map lies in a view of its own, which scrolls and zooms. It always fills that.
void UIBigMapModeWindow::Adapt() {
    constexpr float smallestScale = 0.5f;
    const Vec2 view = m_Scroll->Viewport().Size();
    m_Scroll->SetScreen(Screen::I().CanvasSize(), frame->BannerHeight());
    // A window that shows more of the map does not make the player lose the place.
    if (recttf_layers->Position() != fittedPosition)
        lookedAt = {recttf_layers->Position() / recttf_layers->Scale().x, recttf_layers->Scale().x / overviewScale};
    overviewScale = std::max(smallestScale, view.x / recttf_layers->Size().x);
    m_OperateHandle->minScale = overviewScale;
    const float scale = std::max(std::min(lookedAt.zoom * overviewScale, m_OperateHandle->maxScale), overviewScale);
    GlideTo(lookedAt.point * scale, scale, 0).Complete();
    fittedPosition = recttf_layers->Position();
    scene->contentRect = m_Scroll->Viewport().WorldBounds();
    // Nothing can be moved while the magnifier shows something, so that has to stay in view.
    if (ItemBase* marked = boosters.targetGlassItem.Get())
        MarkItem(*marked);
}

ABAssetPtr UIBigMapModeWindow::RequestLevel(Owner owner) {
    progress.emplace(AssetName());
    ExpectGuide(SystemDefine::HasTutorial(firstMapGuide));
    return TextureManager::I().GetLevelAsset_BigMap(
        owner, AssetName(), [this](const SpriteList& sprites, auto description) { Deliver(sprites, description); });
}

bool UIBigMapModeWindow::ReadExtras(const Json& description, const scenes::SceneArt& art) {
    scenery = ReadScenery(description[sceneryKey], art);
    if (scenery || !description.Find(sceneryKey))
        return true;
    Log::Error("The level ", AssetName(), " cannot be played: its scenery does not fit its pictures");
    return false;
}

void UIBigMapModeWindow::SceneBuilt(const scenes::SceneLevel&) {
    if (scenery)
        AddScenery(*scene, std::exchange(scenery, {}));
    std::vector<int> ids;
    std::ranges::transform(_clips, std::back_inserter(ids), &BigMapClip::id);
    progress->Begin(std::move(ids));

    FollowProgress();
    const float scale = RestingScale(0);
    GlideTo(startPosition * (scale / overviewScale), scale, 0).Complete();
    // The first entry unveils only the last area, and a later one the others.
    if (progress->Info().sendAdjust_enter || hastutorial)
        CheckUnlockArea();
    HideOrShowLevelTarget();
    RefreshAllShowItem();
    ShowProgress();
}

// The finds decide whether a goal is there, whatever the saved scene says.
void UIBigMapModeWindow::ClipLoaded(scenes::ZuTrigger& clip) {
    if (!clip.Script().goalItem)
        return;
    _clips.push_back(&clip.GetNode().Add<BigMapClip>(clip));
    m_Bar->AddEntry(clip.clipName, scene->Art().FindSprite(clip.clipName));
    clip.found = progress->IsFound(clip.Id());
    if (clip.found)
        clip.HideItem();
    else
        clip.SetNodeActive(true);
}

// The map stays as it is while the bars slide in.
Tween UIBigMapModeWindow::ZoomIn() {
    return tween::Sequence(play.get()).Wait(enterSeconds);
}

void UIBigMapModeWindow::Entered() {
    if (progress->TakeFirstEntry() && !hastutorial) {
        ShowUnlockAreaAnim();
        HoldTaps(false);
    }
    if (std::exchange(hastutorial, false)) {
        SystemDefine::WriteTutorial(firstMapGuide);
        ShowGuide(firstMapGuide);
    }
}

// Outcome

void UIBigMapModeWindow::ShowCompleteWindow(bool immediate) {
    const auto end = [this](void (BaseGameWindow::*exit)()) -> Action {
        return WhileAlive(play.get(), [this, exit] {
            SendGameState(GameState::Ended, duration);
            isNextBtnClicked = exit == &BaseGameWindow::EnterNextLevel;
            (this->*exit)();
        });
    };
    GameSuccessCallback actions{.NextAction = end(&BaseGameWindow::EnterNextLevel),
                                .TaskAciton = [] { UICenterMasterManager::I().ShowWindow(WindowID_Task); },
                                .MenuAction = end(&BaseGameWindow::ReturnMenu),
                                .MuseumAction = end(&BaseGameWindow::ReturnMuseum),
                                .CloseAction = WhileAlive(play.get(), [this] { Resume(); })};
    CloseTips();
    ShowOutcome({.givesStars = false, .callback = std::move(actions)}, immediate);
}

// Leaving

void UIBigMapModeWindow::EndPlay() {
    CloseGlassToolView();
    CloseTips();
    GoalSceneWindow::EndPlay();
    _clips.clear();
    progress.reset();
    findScanItemDic.clear();
    flyingStars = 0;
    glide.Kill();

    m_Bar->Clear();
    m_Rings->DestroyChildren();
    for (Node* node : {m_ScanMask, m_ScanImage, m_UnlockLevel, btn_next})
        node->SetActive(false);
    for (BigMapCloudAnim* cover : m_CloudAnims)
        cover->Show();
}

template WindowClass ClassOf<UIBigMapModeWindow>();

} // namespace vistrel
