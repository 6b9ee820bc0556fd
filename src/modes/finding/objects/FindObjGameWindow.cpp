#include "modes/finding/objects/FindObjGameWindow.h"

#include "core/config/LevelStore.h"
#include "core/content/TextureManager.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "modes/finding/FindingModes.h"
#include "modes/finding/objects/CheckDescription.h"
#include "modes/finding/objects/ClipAnimations.h"
#include "modes/level/picture/FindSprite.h"
#include "modes/level/picture/PictureTraits.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/views/Surroundings.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskConfig.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

constexpr PictureTraits findObjTraits{.mode = findObjMode,
                                      .starTable = ModeNumber::FindObj,
                                      .loadTip = 1,
                                      .tutorialFlag = 1,
                                      .guide = 6,
                                      .passTask = 0,
                                      .threeStarTask = TaskTarget::FindObjThreeStars,
                                      .milestones = "findObj",
                                      .timedOffer = LimitTimeAD::Scanners,
                                      .scanPace = {},
                                      .showStarAnim = true,
                                      .countPass = PlayerDataHelper::AddFindObjCompleteNum,
                                      .findsBeforeGoalTip = 3,
                                      .magnifierZooms = true};

constexpr float secondsBeforeBuilding = 0.5f;

} // namespace

FindObjGameWindow::FindObjGameWindow() : TargetBarGameWindow(findObjTraits) {}

WindowContext FindObjGameWindow::SampleContext() {
    return LevelContextData{.levelID = 1, .assetName = "01_study"};
}

void FindObjGameWindow::InitWindowOnAwake() {
    TargetBarGameWindow::InitWindowOnAwake();
    img_background = Child<Image>("Background");
    img_mainImg = Field("img_mainImg");
    layers = Field("clipLayers");
}

std::string FindObjGameWindow::AdjustLevelContext() const {
    return Concat("findObj-", m_LevelData ? m_LevelData->levelID : 0);
}

std::string FindObjGameWindow::OutcomeLabel() const {
    return PackageLabel(m_LevelData->levelID);
}

std::string FindObjGameWindow::PackageLabel(int levelID) {
    constexpr int freeLevelCode = 12;
    constexpr int adLevelCode = 15;
    const LevelStore& store = LevelStore::I();
    return Format("{0}-{1}-{2}", store.IsFreeLevel_FinObj(levelID) ? freeLevelCode : adLevelCode, levelID,
                  store.GetMaxLevel_FindObj(false));
}

std::shared_ptr<ABAsset> FindObjGameWindow::RequestLevel(Owner owner) {
    const auto onRead = [this](const SpriteList& sprites, std::shared_ptr<const FindObjConfig> config) {
        const auto deliver = [this, sprites, config] {
            Deliver([this, sprites, config] { return config && LoadImage(sprites, *config); });
        };
        if (config)
            tween::Delay(play.get(), secondsBeforeBuilding, deliver);
        else
            deliver();
    };
    return TextureManager::I().GetLevelAsset_FindObj(std::move(owner), m_LevelData->assetName, onRead);
}

void FindObjGameWindow::ClearPicture() {
    ShowMainPicture(nullptr);
    for (const auto& layer : layers->Children())
        layer->DestroyChildren();
}

// Its mirror images too, which go on where a very tall screen has used up the picture.
void FindObjGameWindow::ShowMainPicture(const SpritePtr& sprite) {
    for (Image* image : img_mainImg->GetAll<Image>())
        image->sprite = sprite;
}

bool FindObjGameWindow::LoadImage(std::span<const SpritePtr> sprites, const FindObjConfig& config) {
    if (const std::string_view fault = DescriptionFault(config, sprites, layers->ChildCount()); !fault.empty()) {
        Log::Error("The level ", m_LevelData->assetName, " cannot be played: ", fault);
        return false;
    }
    const Vec2 mainSize{config.mainWidth, config.mainHeight};
    img_mainImg->SetSize(mainSize);
    ShowMainPicture(FindSprite(sprites, config.mainName));
    surroundings->Show(*img_mainImg, FindSprite(sprites, Surroundings::NameOf(config.mainName)));
    img_background->color = Color::Parse(config.bgColor).value_or(Color::White()).WithAlpha(1);
    // Without bounds of its own, a level pans as far as its content reaches.
    const Vec2 layerSize{config.layerWidth, config.layerHeight};
    View().SetPicture(layerSize, config.useBoundary ? mainSize : layerSize);

    int id = 0;
    for (const FindObjClipInfo& clip : config.clipInfos)
        AddClip(++id, clip, sprites);
    return true;
}

// Without its picture a target is left out, but keeps its id; scenery is there unseen, with all that belongs to it.
void FindObjGameWindow::AddClip(int id, const FindObjClipInfo& clip, std::span<const SpritePtr> sprites) {
    const SpritePtr sprite = FindSprite(sprites, clip.clipName);
    if (!sprite)
        Log::Warning("The level ", m_LevelData->assetName, " has no picture of ", clip.clipName);
    if (!sprite && clip.IsTarget())
        return;

    Node& layer = layers->ChildAt(clip.layer);
    Node& node =
        clip.IsTarget() ? Templates::I().Instantiate("UIPrefab/SpriteClip", layer) : layer.AddChild(clip.clipName);
    SpriteClip* target = node.Get<SpriteClip>();
    if (target)
        target->SetData(id, static_cast<int>(Targets().size()) + 1, sprite, {clip.dx, -clip.dy}, img_mainImg->Size());
    else
        node.Add<Image>().sprite = sprite;
    node.SetActive(sprite != nullptr);
    Place(node, clip);
    if (target)
        AddTarget(*target, IconOf(sprites, sprite));

    for (const ClipAnimation& record : clip.clipAnimations)
        if (BaseAnimation* animation = BaseAnimation::Add(node, record, sprites))
            animation->PlayAnimation();
}

void FindObjGameWindow::Place(Node& node, const FindObjClipInfo& clip) const {
    node.SetSize({clip.width, clip.height});
    node.SetPivot({clip.piovt_x, clip.piovt_y});
    node.SetPosition({clip.dx, clip.dy});
    Node* parent = FindParentClip(clip.parent, node);
    if (parent && (parent->IsActiveSelf() || !clip.IsTarget())) // what cannot be seen cannot be found
        node.SetParent(*parent, Node::Keep::World);
    node.SetEuler(ToVec3(clip.startRotate).value_or(node.Euler()));
    node.SetScale(ToVec2(clip.startScale).value_or(node.Scale()));
    node.Get<Image>()->color = ToColor(clip.startColor).value_or(Color::White());
}

Node* FindObjGameWindow::FindParentClip(std::string_view name, const Node& child) const {
    if (name.empty())
        return nullptr;
    for (const auto& layer : layers->Children())
        for (const auto& clip : layer->Children())
            if (clip->name == name && clip.get() != &child && !clip->IsDoomed())
                return clip.get();
    return nullptr;
}

template WindowClass ClassOf<FindObjGameWindow>();

} // namespace vistrel
