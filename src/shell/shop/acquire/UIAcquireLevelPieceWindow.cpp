#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TextureManager.h"
#include "core/content/TexturePool.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/RewardContexts.h"
#include "shell/shop/acquire/AcquireWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel {
namespace {

constexpr const char* corners[] = {"LB", "LT", "RB", "RT"};
constexpr float dropDelay = 0.6f;
constexpr float dropScale = 2.2f;
constexpr float m_DoScaleTime = 0.4f;
constexpr float dropFadeSeconds = 0.2f;
constexpr float shakeScale = 0.95f;
constexpr float shakeSeconds = 0.07f;
constexpr int burstStars = 10;
constexpr float burstRadius = 260;

} // namespace

// Shows the quarters of a decode level's picture that the player has collected. The newest drops into place.
class UIAcquireLevelPieceWindow : public AcquireWindow {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;

private:
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override { ReleasePicture(); }
    void OnCloseButtonClick() override { CheckItems(); }

    void CheckItems();
    void SetDecodeItem(const PropConfig& config);
    void LoadPicture(const std::string& head);
    void ShowPicture(const TexturePtr& picture) const;
    void ReleasePicture();
    void FadeAnimaiton(Image& slice);

    Label* Title = nullptr;
    Image* Display = nullptr;
    BoomAnim* particle = nullptr;
    std::vector<Image*> ViewSlicesList;
    std::deque<PropConfig> _propConfigs;
    std::string shownAsset;
    Tween drop;
};

WindowContext UIAcquireLevelPieceWindow::SampleContext() {
    return AcquireLevelPieceContextData{.PropConfigs = {*PropsHelper::GetPropConfig(PropID::FirstLevelPiece)}};
}

void UIAcquireLevelPieceWindow::InitWindowOnAwake() {
    Title = Field<Label>("Title");
    Display = Field<Image>("Display");
    particle = Field<BoomAnim>("particle");
    particle->Init(1, burstStars, burstRadius);
    for (const char* corner : corners)
        ViewSlicesList.push_back(Field<Image>(corner));
}

void UIAcquireLevelPieceWindow::ShowWindow(const WindowContext& context) {
    AcquireWindow::ShowWindow(context);
    const AcquireLevelPieceContextData& given = context.Get<AcquireLevelPieceContextData>();
    _propConfigs = given.PropConfigs;
    closeCallback = given.OnCloseCallback;
    CheckItems();
}

void UIAcquireLevelPieceWindow::CheckItems() {
    if (_propConfigs.empty())
        return Finish();
    SetDecodeItem(_propConfigs.front());
    _propConfigs.pop_front();
}

void UIAcquireLevelPieceWindow::SetDecodeItem(const PropConfig& config) {
    drop.Complete();
    Title->SetText(GameUtility::GetText("Decodelevel" + config.linkLevelId));
    const size_t owned = std::min<size_t>(PropsHelper::GetProp(config.id), ViewSlicesList.size());
    for (size_t i = 0; i < ViewSlicesList.size(); ++i) {
        ViewSlicesList[i]->SetNodeActive(i < owned);
        ViewSlicesList[i]->sprite = nullptr;
    }
    LoadPicture(config.linkLevelId);
    if (owned > 0)
        FadeAnimaiton(*ViewSlicesList[owned - 1]);
}

void UIAcquireLevelPieceWindow::LoadPicture(const std::string& head) {
    ReleasePicture();
    Display->SetNodeActive(false);
    const NormalLevelConfig* level = LevelStore::I().GetWebAssetConfig_Decode(head);
    if (!level)
        return;
    shownAsset = level->assetName;
    TexturePool::AddReference(shownAsset, ResourcesUtils::GroupType_Decode);
    TextureManager::I().GetLevelShowingSprite(this, shownAsset, ResourcesUtils::GroupType_Decode,
                                              [this, asset = shownAsset](TexturePtr picture) {
                                                  if (asset == shownAsset)
                                                      ShowPicture(picture);
                                              });
}

void UIAcquireLevelPieceWindow::ShowPicture(const TexturePtr& picture) const {
    Display->sprite = Sprite::Whole(picture);
    Display->SetNodeActive(true);
    const Vec2 half = picture->Size() / 2;
    for (size_t i = 0; i < ViewSlicesList.size(); ++i) {
        const Vec2 topLeft{i < 2 ? 0 : half.x, i % 2 == 0 ? half.y : 0};
        ViewSlicesList[i]->sprite = std::make_shared<Sprite>(corners[i], picture, Rect{topLeft, topLeft + half});
    }
}

void UIAcquireLevelPieceWindow::ReleasePicture() {
    if (!shownAsset.empty())
        TexturePool::MinusReference(std::exchange(shownAsset, {}), ResourcesUtils::GroupType_Decode);
}

void UIAcquireLevelPieceWindow::FadeAnimaiton(Image& slice) {
    Node& node = slice.GetNode();
    node.MoveToFront();
    node.SetScale(dropScale);
    slice.SetAlpha(0);
    drop = tween::Sequence(this)
               .Wait(dropDelay)
               .Append(tween::Scale(node, 1, m_DoScaleTime))
               .Join(tween::Fade(slice, 1, dropFadeSeconds))
               .Call([this, &node] {
                   particle->Hide();
                   particle->Show(node.WorldPosition());
                   AudioManager::I().PlaySound(AudioName::Collect);
               })
               .Append(tween::Scale(*m_Person, shakeScale, shakeSeconds))
               .Append(tween::Scale(*m_Person, 1, shakeSeconds));
}

template WindowClass ClassOf<UIAcquireLevelPieceWindow>();

} // namespace vistrel
