#include "modes/finding/decode/AcquireGalleryItem.h"

#include "core/config/MuseumSaveRecords.h"
#include "core/config/MuseumStore.h"
#include "core/reports/AdjustHelper.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/scenes/goals/ShowingItem_Decode.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/TaskConfig.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/effects/EffectManager.h"

namespace vistrel {
namespace {

constexpr float maskAlpha = 150 / 255.f;
constexpr float fadeTime = 0.3f;
constexpr float itemMoveTime = 0.6f;
constexpr float picShowTime = 0.4f;
constexpr float paintingLeadSeconds = 1.5f;
constexpr Vec2 paintSize{234.55f, 302.25f};
constexpr float minWidth = 200;
constexpr float mostCurioSide = 300;

// Unlocks and saves the exhibit of that name. Null when there is none, or the player has it already.
const WebMuseumThingsConfig* Win(const std::string& nameID) {
    MuseumStore& store = MuseumStore::I();
    const WebMuseumThingsConfig* thing = store.GetMuseumThingsConfigByNameID(nameID);
    MuseumThingsInfo* saved = thing ? store.GetMuseumThingsInfo(thing->id) : nullptr;
    if (!saved || std::exchange(saved->unlock, true))
        return nullptr;
    store.WriteMuseumThingsInfos();
    AdjustHelper::SendMuseumDepthReport("unlockAlbum", "", Concat(thing->id));
    if (thing->type == WebMuseumThingsConfig::curio)
        TaskHelper::UpdateTaskProcess(TaskTarget::CurioShown);
    return thing;
}

SpritePtr MuseumSprite(const WebMuseumThingsConfig& thing) {
    const std::string folder =
        thing.type == WebMuseumThingsConfig::painting ? "MuseumArts/paintings" : "MuseumArts/qiwu";
    return Sprite::Load(folder + "/" + thing.name);
}

Vec2 CurioSize(Vec2 size) {
    size = size * std::max(1.f, minWidth / size.x);
    return size * std::min(1.f, mostCurioSide / std::max(size.x, size.y));
}

} // namespace

void AcquireGalleryItem::Wake() {
    m_Popup = Child("Popup");
    m_Mask = Child<Image>("Popup/Mask");
    m_Light = Child<CanvasGroup>("Popup/lightEffect");
    m_Other = Child<CanvasGroup>("Popup/Other");
    m_Exhibit = Child("Popup/Exhibit");
    m_Picture = Field<Image>("exhibitPicture");
    m_Frame = Field("exhibitFrame");
    m_TitleText = Child<Label>("Popup/Other/Ribbon/Title");
    m_NameText = Child<Label>("Popup/Other/Name");
    for (const char* button : {"Popup/Mask", "Popup/Other/Collect"})
        Child<Button>(button)->onClick.Add(this, [this] { CloseButtonOnClick(); });
}

void AcquireGalleryItem::Clear() {
    galleryItemsQueue.clear();
    wonPainting.reset();
    Hide();
}

void AcquireGalleryItem::Hide() {
    animation.Kill();
    current = {};
    state = State::Hidden;
    m_Popup->SetActive(false);
}

bool AcquireGalleryItem::ReadyShow(const std::string& head, int goalID, scenes::ShowingItem_Decode& entry,
                                   Callback done) {
    const WebMuseumThingsConfig* thing = Win(Concat(head, "_", goalID));
    if (thing)
        galleryItemsQueue.push_back({*thing, entry.GetSprite(), entry, std::move(done)});
    return thing != nullptr;
}

// While the popup is up, the next curio waits for the player to close it. One that comes as it opens is also shown as
// an ordinary find.
bool AcquireGalleryItem::Show() {
    if (galleryItemsQueue.empty() || state == State::Opening)
        return false;
    if (state == State::Hidden) {
        Present(std::move(galleryItemsQueue.front()));
        galleryItemsQueue.pop_front();
    }
    return true;
}

void AcquireGalleryItem::WinPainting(const std::string& head) {
    if (const WebMuseumThingsConfig* thing = Win(head + "_painting"))
        wonPainting = *thing;
}

void AcquireGalleryItem::ShowPainting(Callback done) {
    Invoke(std::exchange(current.done, {}), false);
    for (const GalleryItem& waiting : std::exchange(galleryItemsQueue, {}))
        Invoke(waiting.done, false);
    Hide();
    if (!wonPainting)
        return Invoke(done, true);
    Present({*wonPainting, Sprite::Load("ui/picture"), nullptr, std::move(done)});
    wonPainting.reset();
}

void AcquireGalleryItem::Present(GalleryItem item) {
    current = std::move(item);
    m_Popup->SetActive(true);
    SetState(State::Opening);
    ShowExhibit();
    m_Mask->SetAlpha(0);
    m_Light->alpha = m_Other->alpha = 0;
    m_Exhibit->SetPosition({});
    m_Exhibit->SetScale(0);

    // A painting is heralded by the light.
    animation.Kill();
    animation = tween::Sequence(this);
    if (IsPainting())
        animation.Append(tween::Fade(*m_Light, 1, paintingLeadSeconds).SetEase(Ease::InQuad));
    animation.Call([this] { EffectManager::I().PlayStarBoomParticle(m_Exhibit->WorldPosition()); })
        .Append(tween::Scale(*m_Exhibit, 1, picShowTime).SetEase(Ease::OutBack))
        .Call([this] { SetState(State::Open); })
        .Append(tween::Fade(*m_Mask, maskAlpha, fadeTime))
        .Join(tween::Fade(*m_Light, 1, fadeTime))
        .Join(tween::Fade(*m_Other, 1, fadeTime));
}

// While a curio comes and goes, taps are meant for the scene below it.
void AcquireGalleryItem::SetState(State next) {
    state = next;
    m_Mask->takesTaps = m_Other->blocksTaps = state == State::Open || IsPainting();
}

void AcquireGalleryItem::ShowExhibit() {
    m_TitleText->SetText(GameUtility::GetText(IsPainting() ? "GotPainting" : "GotQiwu"));
    m_NameText->SetText(GameUtility::GetText(current.info.itemname_id));
    const SpritePtr sprite = MuseumSprite(current.info);
    m_Picture->sprite = sprite ? sprite : current.standIn;
    m_Picture->SetNodeActive(m_Picture->sprite != nullptr);
    m_Frame->SetActive(IsPainting());
    if (m_Picture->sprite)
        m_Picture->GetNode().SetSize(IsPainting() ? paintSize : CurioSize(m_Picture->sprite->Size()));
}

void AcquireGalleryItem::CloseButtonOnClick() {
    if (state != State::Open)
        return;
    HideNativeAD();
    if (!galleryItemsQueue.empty()) {
        const Callback done = current.done;
        Hide();
        Show();
        return Invoke(done, false);
    }

    SetState(State::Closing);
    animation.Kill();
    animation = tween::Sequence(this)
                    .Append(tween::Fade(*m_Mask, 0, fadeTime))
                    .Join(tween::Fade(*m_Light, 0, fadeTime))
                    .Join(tween::Fade(*m_Other, 0, fadeTime))
                    .Join(tween::Scale(*m_Exhibit, 0.5f, current.entry ? itemMoveTime : fadeTime));
    if (current.entry)
        animation.Join(tween::MoveWorld(*m_Exhibit, current.entry->GetCenterWorldPosition(), itemMoveTime));
    animation.OnComplete([this] {
        const Callback done = current.done;
        Hide();
        const bool isLast = !Show();
        Invoke(done, isLast);
    });
}

void AcquireGalleryItem::HideNativeAD() {
    if (std::exchange(showNativeAD, false))
        GameCenterController::I().HideNativeAd(GameCenterController::NativeADID_2());
}

// Spares: nothing in the game calls these.
void AcquireGalleryItem::ShowNativeAD() {
    const Node& name = m_NameText->GetNode();
    const float below = Screen::I().pixelSize.y / 2 - name.Size().y / 2 - name.Position().y;
    showNativeAD = GameCenterController::I().ShowTypeNativeAd(NativeADType::GoalWindow, std::ceil(below));
}

} // namespace vistrel
