#include "shell/windows/UICenterMasterManager.h"

#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "engine/input/Reach.h"
#include "engine/io/Resources.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "host/text/I18n.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

template class ZuSingleton<UICenterMasterManager>;
namespace {

constexpr std::string_view templateFolder = "UIPrefab/";
constexpr const char* rootNames[] = {"Bottom", "Normal", "Top"};

bool Navigates(const UIWindowBase* window) {
    return window && window->windowData.navigationMode == NormalNavigation;
}

} // namespace

void UICenterMasterManager::Wake() {
    ZuSingleton::Wake();
    GetNode().name = "Canvas";
    GetNode().GetOrAdd<Canvas>();
    for (size_t site = 0; site < std::size(roots); ++site) {
        roots[site] = &GetNode().AddChild(rootNames[site]);
        roots[site]->Stretch();
    }

    for (const WindowRow& row : WindowTable::I().Rows()) {
        const WindowClass& windowClass = classes[row.id] = row.getClass();
        if (!Resources::I().FilePath(Concat(templateFolder, windowClass.name)))
            Log::Error(WindowName(row.id), " has no template \"", templateFolder, windowClass.name, "\"");
    }

    I18n::I().OnLanguageChanged.Add(this, [this](const IConfigures&) { RefreshText(); });
    // Posted, so that every cache has forgotten its old content by then.
    Resources::I().onReload.Add(this, [this] { MainThread::Post(WhileAlive(this, [this] { RebuildWindows(); })); });
}

// Showing

void UICenterMasterManager::ShowWindow(WindowID id, const ShowWindowData& data) {
    if (!CheckControl(id))
        return;
    if (UIWindowBase* top = ShownWindow(backSequence.Top());
        top && data.checkNavigation && backSequence.PreviousOf(top->ID()) == id)
        return StepBack(*top);
    if (UIWindowBase* shown = ShownWindow(id)) {
        if (shown->IsClosing())
            afterClose[id].push_back([this, id, data] { ShowWindow(id, data); });
        else
            shown->Guarded("UpdataWindow", [&] { shown->UpdataWindow(data.contextData); });
        return;
    }

    Time::BeginEra(); // its own, so that what lies behind it can stand still
    const bool isNew = !GetGameWindow(id);
    UIWindowBase* window = isNew ? MakeWindow(id) : GetGameWindow(id);
    if (!window)
        return;
    if ((isNew || data.forceResetWindow) && !window->Guarded("ResetWindow", [&] { window->ResetWindow(); }))
        return Discard(*window);

    const WindowID from = Navigates(GetGameWindow(currentWindow)) ? currentWindow : WindowID_Invaild;
    ApplyShowMode(*window);
    if (data.executeNavLogic)
        Navigate(*window, from, data);
    // Before its own show, which may open other windows or hide them all.
    shownWindows.push_back(id);
    onFrontChanged.Emit();
    RunShow(*window, data.contextData);
}

Tween UICenterMasterManager::ShowWindowDelay(float seconds, WindowID id, ShowWindowData data, Owner owner) {
    return tween::Delay(this, seconds, [this, id, data] { ShowWindow(id, data); }).EndsWith(std::move(owner));
}

UIWindowBase* UICenterMasterManager::MakeWindow(WindowID id) {
    const auto found = classes.find(id);
    if (found == classes.end()) {
        Log::Warning("There is no window ", WindowName(id), " to show");
        return nullptr;
    }
    const WindowClass& windowClass = found->second;
    const std::string path = Concat(templateFolder, windowClass.name);
    const Node* original = Templates::I().Find(path);
    if (!original) {
        Log::Error(WindowName(id), " has no template \"", path, "\"");
        return nullptr;
    }

    UIWindowBase& window = windowClass.addTo(original->Clone(UINormalWindowRoot()));
    window.windowID = id;
    const bool isSpoilt = Templates::I().TakeBack(path, window.GetNode());
    if (isSpoilt || window.HasFailed()) {
        // Its children may be unbound, so none of its own code may run any more.
        window.SetNodeActive(false);
        window.GetNode().Destroy();
        if (isSpoilt)
            return MakeWindow(id);
        if (dynamic_cast<ILevelWindow*>(&window))
            onLevelFailed.Emit();
        return nullptr;
    }
    window.manager = this;
    // A level's picture and the controls around it are the same in every language.
    if (!window.GetNode().Mirror())
        window.GetNode().SetMirror(!dynamic_cast<ILevelWindow*>(&window));
    window.GetNode().SetParent(Root(window.windowData.windowSite));
    madeWindows[id] = window;
    return &window;
}

// Directly, because an animated hide would run the others' ways out.
void UICenterMasterManager::ApplyShowMode(const UIWindowBase& window) {
    const UIWindowShowMode mode = window.windowData.showMode;
    if (mode == UIWindowShowMode::DoNothing)
        return;
    for (const Ref<UIWindowBase>& other : ShownWindows()) {
        if (!other || other->windowData.fixedWindow)
            continue;
        const WindowID id = other->ID();
        HideWindowDirectly(id);
        if (mode == UIWindowShowMode::DestoryOtherWindow)
            DestroyWindow(id);
    }
}

void UICenterMasterManager::Navigate(const UIWindowBase& window, WindowID from, const ShowWindowData& data) {
    if (data.forceClearBackSeqData || window.windowData.forceClearNavigation)
        backSequence.Clear();
    else if (Navigates(&window) && !data.ignoreAddNavData && from != WindowID_Invaild)
        backSequence.Push(window.ID(), from);
    if (Navigates(&window))
        currentWindow = window.ID();
}

void UICenterMasterManager::RunShow(UIWindowBase& window, const WindowContext& context) {
    std::erase_if(lastContexts, [this](const auto& entry) {
        return !GetGameWindow(entry.first) && !backSequence.LeadsBackTo(entry.first);
    });
    lastContexts[window.ID()] = context;
    adjustWindowDepthOver = false;
    if (!window.Guarded("ShowWindow", [&] { window.ShowWindow(context); }))
        Discard(window);
    SortDepths();
}

// A half-built window must not block the screen.
void UICenterMasterManager::Discard(UIWindowBase& window) {
    ForceHide(window);
    window.UIWindowBase::DestroyWindow();
    if (dynamic_cast<ILevelWindow*>(&window))
        onLevelFailed.Emit();
}

std::vector<Ref<UIWindowBase>> UICenterMasterManager::BackToFront() const {
    std::vector<Ref<UIWindowBase>> windows = ShownWindows();
    std::ranges::stable_sort(windows, {}, [](const Ref<UIWindowBase>& window) {
        return std::pair(window->windowData.windowSite, window->sortID);
    });
    return windows;
}

UIWindowBase* UICenterMasterManager::FrontWindow() const {
    UIWindowBase* front = nullptr;
    for (const Ref<UIWindowBase>& window : BackToFront())
        if (!window->windowData.isNotice)
            front = window.Get();
    return front;
}

void UICenterMasterManager::SortDepths() {
    const std::vector<Ref<UIWindowBase>> windows = BackToFront();
    for (const Node* root : roots) {
        int place = 0;
        for (const Ref<UIWindowBase>& window : windows)
            if (window->GetNode().Parent() == root)
                window->GetNode().SetSiblingIndex(place++);
    }
    adjustWindowDepthOver = true;
}

// Closing

void UICenterMasterManager::CloseWindow(WindowID id) {
    UIWindowBase* window = CheckControl(id) ? ShownWindow(id) : nullptr;
    if (!window || window->IsClosing())
        return;
    if (backSequence.Top() == id)
        StepBack(*window);
    else
        BeginHide(*window, {});
}

void UICenterMasterManager::HideWindow(WindowID id, Action onComplete) {
    if (UIWindowBase* window = ShownWindow(id))
        BeginHide(*window, std::move(onComplete));
    else
        Invoke(onComplete);
}

void UICenterMasterManager::PopNavigationWindow() {
    UIWindowBase* window = FrontWindow();
    if (!window || window->IsClosing())
        return;
    if (const auto returnLogic = window->returnPreLogic; returnLogic && returnLogic())
        return;
    // The return logic may have closed it all the same.
    if (!window->IsShown() || window->IsClosing())
        return;

    window->EndEntrance(); // which brings its button into reach
    if (PressBackButton(window->GetNode()))
        return;
    if (backSequence.PreviousOf(window->ID()) != WindowID_Invaild)
        StepBack(*window);
    else
        BeginHide(*window, [this, previous = window->preWindowID] {
            if (previous != WindowID_Invaild)
                ShowWindow(previous);
        });
}

// Of several the front one counts, and only while a finger could press it. False when there is none at all.
bool UICenterMasterManager::PressBackButton(const Node& within) {
    std::vector<Button*> buttons = within.GetAll<Button>(false);
    std::erase_if(buttons, [](const Button* button) { return !button->answersBack; });
    const auto isInReach = [](const Button* button) {
        const Node& node = button->GetNode();
        return TapReaches(Screen::I().ToPixel(node.WorldBounds().Center()), node);
    };
    if (const auto front = std::ranges::find_if(buttons.rbegin(), buttons.rend(), isInReach); front != buttons.rend())
        (*front)->Click();
    return !buttons.empty();
}

void UICenterMasterManager::StepBack(UIWindowBase& window) {
    if (const WindowID previous = backSequence.PreviousOf(window.ID()); !HasWindowShown(previous)) {
        ShowWindow(previous, {.contextData = lastContexts[previous], .executeNavLogic = false});
        if (HasWindowShown(previous))
            currentWindow = previous;
    }
    if (window.IsShown())
        BeginHide(window, {});
}

void UICenterMasterManager::BeginHide(UIWindowBase& window, Action onComplete) {
    if (window.IsClosing()) {
        if (onComplete)
            afterClose[window.ID()].push_back(std::move(onComplete));
        return;
    }
    // A direct hide or a destruction may cut the animation short, and the action must run all the same.
    if (onComplete) {
        onComplete = [once = std::make_shared<Action>(std::move(onComplete))] { Invoke(std::exchange(*once, {})); };
        afterClose[window.ID()].push_back(onComplete);
    }
    window.Lock();
    if (!window.Guarded("HideWindow", [&] { window.HideWindow(onComplete); }) && window.IsShown())
        window.UIWindowBase::HideWindow(onComplete);
}

// What the windows report

void UICenterMasterManager::OnWindowShown(UIWindowBase& window) {
    if (GetGameWindow(window.ID()) != &window || HasWindowShown(window.ID()))
        return;
    shownWindows.push_back(window.ID());
    if (Navigates(&window))
        currentWindow = window.ID();
    SortDepths();
    onFrontChanged.Emit();
}

void UICenterMasterManager::OnWindowHidden(UIWindowBase& window) {
    const WindowID id = window.ID();
    if (ShownWindow(id) != &window)
        return;
    const WindowID previous = backSequence.PreviousOf(id);
    std::erase(shownWindows, id);
    backSequence.Remove(id);
    if (currentWindow == id)
        currentWindow = HasWindowShown(previous) ? previous : LastNavigationWindow();
    onFrontChanged.Emit();
}

void UICenterMasterManager::OnWindowDestroyed(UIWindowBase& window) {
    if (GetGameWindow(window.ID()) == &window)
        madeWindows.erase(window.ID());
}

void UICenterMasterManager::RunAfterClose(WindowID id) {
    if (auto waiting = afterClose.extract(id))
        for (const Action& action : waiting.mapped())
            Guard(WindowName(id), action);
}

WindowID UICenterMasterManager::LastNavigationWindow() const {
    const auto last = std::find_if(shownWindows.rbegin(), shownWindows.rend(),
                                   [this](WindowID id) { return Navigates(GetGameWindow(id)); });
    return last == shownWindows.rend() ? WindowID_Invaild : *last;
}

void UICenterMasterManager::ReplaceWindowClass(WindowID id, WindowClass windowClass) {
    classes[id] = std::move(windowClass);
}

// Calls into windows

void UICenterMasterManager::PauseGame() {
    for (const Ref<UIWindowBase>& window : ShownWindows())
        if (auto* level = dynamic_cast<ILevelWindow*>(window.Get()))
            return level->Pause();
}

void UICenterMasterManager::CloseTootip() {
    HideWindow(WindowID_Tooltip);
}

void UICenterMasterManager::MoveToFirstItemPos_Chapter() {
    MoveToFirstItem(WindowID_Chapter);
}

void UICenterMasterManager::MoveToFirstItemPos_Menu() {
    MoveToFirstItem(WindowID_Menu);
}

void UICenterMasterManager::MoveToFirstItem(WindowID id) {
    if (auto* list = GetGameWindowScript<IFirstItemList>(id))
        list->MoveToFirstItemPos();
}

Node* UICenterMasterManager::FindGlassToolItem() const {
    return glassToolItem && !glassToolItem->IsDoomed() ? glassToolItem.Get() : nullptr;
}

Node& UICenterMasterManager::GlassToolItem() {
    if (!FindGlassToolItem())
        glassToolItem =
            Templates::I().Instantiate(Concat(templateFolder, "GlassToolShowingItem"), UINormalWindowRoot());
    glassToolItem->MoveToFront();
    return *glassToolItem;
}

// Makes the shown windows anew from their changed templates, and leaves the way back as it was.
void UICenterMasterManager::RebuildWindows() {
    const NavigationStack oldSequence = backSequence;
    const WindowID oldCurrent = currentWindow;
    std::vector<std::pair<WindowID, WindowContext>> wanted;
    for (const Ref<UIWindowBase>& window : ShownWindows())
        if (!window->IsClosing())
            wanted.emplace_back(window->ID(), lastContexts[window->ID()]);

    for (const auto& [id, context] : wanted) {
        HideWindowDirectly(id);
        DestroyWindow(id);
    }
    backSequence = oldSequence;
    for (const auto& [id, context] : wanted)
        ShowWindow(id, {.contextData = context, .executeNavLogic = false});
    currentWindow = HasWindowShown(oldCurrent) ? oldCurrent : LastNavigationWindow();
}

} // namespace vistrel
