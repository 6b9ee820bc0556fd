#include "modes/challenge/race/UIPVPLoadWindow.h"

#include "engine/base/Random.h"
#include "engine/ui/Label.h"
#include "modes/challenge/race/RaceWidgets.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel::challenge {
namespace {

void SetInfo(const Node& entry, std::string name, SpritePtr head) {
    entry.Child<Label>("Name")->SetText(std::move(name));
    ShowHead(entry, std::move(head));
}

} // namespace

WindowContext UIPVPLoadWindow::SampleContext() {
    return LoadContextData{.index = 4};
}

void UIPVPLoadWindow::InitWindowOnAwake() {
    loadingItems = Field("loadingItems");
    OnClick("close", [this] { Invoke(closeCallback); });
}

void UIPVPLoadWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    const LoadContextData& given = context.Get<LoadContextData>();
    closeCallback = given.closeCallback;
    for (int i = 0; i < loadingItems->ChildCount(); ++i) {
        loadingItems->ChildAt(i).SetActive(i < given.index);
        SetInfo(loadingItems->ChildAt(i), "???", Sprite::Load("challenge/stranger"));
    }
    const AIPerson player;
    SetInfo(loadingItems->ChildAt(0), player.Name(), player.Head());
}

void UIPVPLoadWindow::Init() {
    flag_complete = false;
    StartRoutine(Reveal());
}

Routine UIPVPLoadWindow::Reveal() {
    constexpr float longestWait = 3;
    constexpr float popSeconds = 0.3f;
    const std::vector<AIPerson> field = PVPAIHelper::I().activedAIPersons;
    for (int i = 1; i < std::ssize(field); ++i) {
        co_await Seconds{Random::Range(0.f, longestWait)};
        Node& entry = loadingItems->ChildAt(i);
        SetInfo(entry, field[i].Name(), field[i].Head());
        entry.SetScale(0.6f);
        tween::Scale(entry, 1, popSeconds).SetEase(Ease::OutBack);
    }
    flag_complete = true;
}

} // namespace vistrel::challenge

template vistrel::WindowClass vistrel::ClassOf<vistrel::challenge::UIPVPLoadWindow>();
