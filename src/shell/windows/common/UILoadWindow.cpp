#include "shell/windows/common/UILoadWindow.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

constexpr float emptyBarFill = 0.2f;

struct Page {
    int index;
    std::string_view picture;
    std::string_view tipKey;
};

// The first one also stands for every other index. Each picture is an atlas of its own, so that only those in use are
// read.
constexpr Page pages[] = {
    {1, "load/find/picture", "LoadTip_Find"},
    {2, "load/endless/picture", "LoadTip_Endless"},
    {3, "load/differences/picture", "LoadTip_Differences"},
    {4, "load/decode/picture", "LoadTip_Decode"},
    {10, "load/puzzle/picture", "LoadTip_Puzzle"},
};

const Page& PageOf(int index) {
    const Page* page = std::ranges::find(pages, index, &Page::index);
    return page == std::end(pages) ? pages[0] : *page;
}

} // namespace

WindowContext UILoadWindow::SampleContext() {
    return LoadContextData{.closeCallback = [] {}};
}

void UILoadWindow::InitWindowOnAwake() {
    m_Bar = Child<Image>("Container/process/Image");
    m_Picture = Child<Image>("Container/Picture");
    m_Tip = Child<Label>("Container/Tip");
    m_Close = Child<Button>("Container/close");
    m_Close->onClick.Add(this, [this] { Invoke(closeCallback); });
    returnPreLogic = [] { return true; }; // only the button leads back
}

void UILoadWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    UpdataWindow(context);
    SetProcess(0);
}

void UILoadWindow::UpdataWindow(const WindowContext& context) {
    const auto load = context.As<LoadContextData>();
    index = load ? load->index : 1;
    closeCallback = load ? load->closeCallback : Action();
    OfferWayOut(true);
    m_Picture->SetSprite(PageOf(index).picture);
    RefreshText();
}

void UILoadWindow::OfferWayOut(bool offer) {
    m_Close->SetNodeActive(offer && closeCallback);
}

void UILoadWindow::RefreshText() {
    m_Tip->SetText(GameUtility::GetText(PageOf(index).tipKey));
}

void UILoadWindow::SetProcess(float value) {
    m_Bar->fillAmount = Lerp(emptyBarFill, 1.f, Clamp01(value));
}

template WindowClass ClassOf<UILoadWindow>();

} // namespace vistrel
