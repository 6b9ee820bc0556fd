#include "host/DeskNotice.h"

#include "engine/base/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/text/TextKeySet.h"

namespace vistrel {
namespace {

constexpr float popSeconds = 0.25f;
constexpr float popFromScale = 0.8f;

} // namespace

void DeskNotice::ShowVideo(float seconds, Answer answer) {
    DeskNotice& notice = Open("Video", std::move(answer));
    notice.StartRoutine(notice.CountDown(seconds));
}

void DeskNotice::ShowPurchase(const Offer& offer, Answer answer) {
    const DeskNotice& notice = Open("Purchase", std::move(answer));
    if (!offer.nameKey.empty())
        notice.Field<TextKeySet>("product")->SetKey(offer.nameKey);
    notice.Field<Image>("picture")->SetSprite(offer.picture);
    notice.Field<Label>("amount")->SetText(offer.amount > 0 ? Concat("x", offer.amount) : "");
    notice.Field<Label>("price")->SetText(offer.price);
}

void DeskNotice::ShowText(std::string titleKey, std::string textKey, std::string_view picture, Answer answer) {
    const DeskNotice& notice = Open("Text", std::move(answer));
    notice.Field<Image>("emblem")->SetSprite(picture);
    notice.Field<TextKeySet>("title")->SetKey(std::move(titleKey));
    notice.Field<TextKeySet>("text")->SetKey(std::move(textKey));
}

bool DeskNotice::IsShown() {
    return Scene::Root().Find("DeskNotice") != nullptr;
}

DeskNotice& DeskNotice::Open(std::string_view page, Answer answer) {
    DeskNotice& notice = *Templates::I().Instantiate("UIPrefab/DeskNotice", Scene::Root()).Get<DeskNotice>();
    notice.answer = std::move(answer);
    notice.Child(Concat("Panel/", page))->SetActive(true);
    return notice;
}

void DeskNotice::Wake() {
    gameSpeed = Time::Scale();
    Time::SetScale(0);

    Field<Button>("buy")->onClick.Add(this, [this] { Finish(true); });
    for (const char* name : {"cancel", "skip", "close"})
        Field<Button>(name)->onClick.Add(this, [this] { Finish(false); });

    Node& panel = *Child("Panel");
    panel.SetScale(popFromScale);
    tween::Scale(panel, 1, popSeconds).SetEase(Ease::OutBack).SetUnscaled();
}

void DeskNotice::Update() {
    if (Input::I().WasKeyPressed(Key::Back))
        Finish(false);
}

void DeskNotice::OnDestroy() {
    Time::SetScale(gameSpeed);
    Invoke(std::exchange(answer, {}), false);
}

Routine DeskNotice::CountDown(float seconds) {
    Label& count = *Field<Label>("count");
    Image& progress = *Field<Image>("progress");
    for (float left = seconds; left > 0; left -= Time::UnscaledDelta()) {
        count.SetText(Concat(static_cast<int>(std::ceil(left))));
        progress.fillAmount = 1 - left / seconds;
        co_await NextFrame();
    }
    Finish(true);
}

void DeskNotice::Finish(bool accepted) {
    Invoke(std::exchange(answer, {}), accepted);
    GetNode().Destroy();
}

} // namespace vistrel
