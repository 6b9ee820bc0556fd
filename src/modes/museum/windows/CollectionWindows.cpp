// The handbook of the sets, the news of completed ones, and the page of one exhibit.

#include "core/base/StringExtension.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/page/MuseumRect.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

// Without the ids that have no entry.
std::vector<MuseumThingsInfo> ExhibitsOf(const GroupInfo& set) {
    std::vector<MuseumThingsInfo> things;
    for (const int id : set.item)
        if (const MuseumThingsInfo* thing = MuseumStore::I().GetMuseumThingsInfo(id))
            things.push_back(*thing);
    return things;
}

const GroupInfo& SampleSet() {
    MuseumCommon::ReadTablesIfMissing();
    return MuseumStore::I().webMuseumThingsGroupConfig.at(0).infos.at(0);
}

// The banner of a set, in its book's colour once it is complete.
void ShowSet(Node& banner, int book, const GroupInfo& set, size_t owned) {
    const bool isComplete = owned == set.item.size();
    std::string bonus = Concat("+", MuseumCommon::Percent(set.multiply), "%");
    if (!isComplete)
        bonus += Format("({0})", GameUtility::GetText("NotActivated"));
    banner.Get<Image>()->color = MuseumResources::BookColor(isComplete ? book : 0);
    banner.Child<Image>("gold")->grey = !isComplete;
    banner.Child<Label>("titleText")->SetText(GameUtility::GetText(set.text_id));
    banner.Child<Label>("numText")->SetText(Format("({0}/{1})", owned, set.item.size()));
    banner.Child<Label>("profitText")->SetText(std::move(bonus));
}

} // namespace

class UIMuseumThingGroupWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        const auto& books = MuseumStore::I().webMuseumThingsGroupConfig;
        for (const WebMuseumThingsGroupConfig& book : books) {
            Node& tab = MuseumResources::Instantiate("TagBtnItem", *Field("tagBtnList"));
            tab.name = Concat("Book_", book.id);
            tab.Child<Label>("Text")->SetText(Concat(book.id));
            tab.Get<Button>()->onClick.Add(this, [this, id = book.id] {
                if (id != currentBook)
                    ChangeGroupPageItems(id);
            });
            tagBtnItems[book.id] = &tab;
        }
        if (!books.empty())
            ChangeGroupPageItems(books.front().id);
    }

    void RefreshText() override { ChangeGroupPageItems(currentBook); }

private:
    void InitWindowOnAwake() override { pageList = Field<ScrollView>("pageList"); }

    // Only the open book has its rows, and so its pictures.
    void ChangeGroupPageItems(int bookID) {
        currentBook = bookID;
        for (const auto& [id, tab] : tagBtnItems) {
            tab->Get<Image>()->color = MuseumResources::BookColor(id);
            tab->Child("Selected")->SetActive(id == bookID);
        }
        pageList->Content().DestroyChildren();
        pageList->Content().SetY(0);
        pageList->StopMovement();
        if (const WebMuseumThingsGroupConfig* book = MuseumStore::I().GetWebMuseumThingsGroupConfig(bookID))
            for (const GroupInfo& set : book->infos)
                AddRow(set);
    }

    void AddRow(const GroupInfo& set) {
        const std::vector<MuseumThingsInfo> list = ExhibitsOf(set);
        Node& row = MuseumResources::Instantiate("ThingsGroupItem", pageList->Content());
        row.name = Concat("Set_", set.group_id);
        ShowSet(*row.Child("bg_book"), currentBook, set, std::ranges::count_if(list, &MuseumThingsInfo::unlock));
        for (int index = 0; index < std::ssize(list); ++index) {
            Node& cell = MuseumResources::Instantiate("GroupItem", *row.Child("itemList"));
            cell.name = Concat("Thing_", list[index].id);
            ShowExhibit(*cell.Child("Exhibit"), list[index]);
            cell.Get<Button>()->onClick.Add(this, [this, index, list] {
                const FlagAction show = WhileAlive(this, [this](bool shown) { m_ContainerRect->SetActive(shown); });
                UICenterMasterManager::I().ShowWindow(
                    WindowID_MuseumMapDetailsWindow,
                    MuseumMapDetailsContextData{.index = index, .list = list, .detailCloseCall = show});
                show(false);
            });
        }
    }

    ScrollView* pageList = nullptr;
    std::map<int, Node*> tagBtnItems;
    int currentBook = 0;
};

class UIMuseumGroupTipWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() {
        return MuseumTipGroupContextData{.newInfos = {{1, SampleSet()}, {2, SampleSet()}}};
    }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        infos = context.Get<MuseumTipGroupContextData>().newInfos;
        list->vertical = infos.size() > 2;
        m_ContainerRect->SetHeight(list->vertical ? 1070 : 900);
        RefreshText();
    }

    void RefreshText() override {
        list->Content().DestroyChildren();
        for (const auto& [book, set] : infos)
            ShowSet(MuseumResources::Instantiate("ThingsGroupTipItem", list->Content()), book, set, set.item.size());
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.windowData = {.navigationMode = IgnoreNavigation}}; }

    void InitWindowOnAwake() override {
        list = Field<ScrollView>("List");
        OnClick("Container/check", [this] {
            CloseWith({});
            UICenterMasterManager::I().ShowWindow(WindowID_MuseumThingGroupWindow);
        });
    }

    Action DefaultChoice() override {
        return [] {
            if (MuseumRect* page = MuseumRect::I())
                page->CheckShowUIMuseumGroupTipWindow();
        };
    }

    ScrollView* list = nullptr;
    std::vector<TipGroupInfo> infos;
};

// Two like pages take turns, so that one can slide out while the next slides in.
class UIMuseumMapDetailsWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() {
        return MuseumMapDetailsContextData{.index = 1, .list = ExhibitsOf(SampleSet())};
    }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        currentData = context.Get<MuseumMapDetailsContextData>();
        subWindows[1]->SetActive(false);
        RefreshText();
    }

    void RefreshText() override {
        const MuseumThingsInfo& thing = currentData.list.at(currentData.index);
        const WebMuseumThingsConfig* config = MuseumStore::I().GetWebMuseumThingsConfig(thing.id);
        if (!config)
            return;
        const auto level = LevelStore::I().GetWebLevelInfo_DecodeForName(StringExtension::Head(config->name_id));
        const bool canPlay = level && level->unlockLevel;
        const std::string levelName = GameUtility::GetText("Decodelevel" + StringExtension::Head(config->name));

        Node& page = *subWindows[curWindow];
        ShowExhibit(*page.Child("Exhibit"), thing);
        page.Child<Label>("nameText")->SetText(GameUtility::GetText(config->itemname_id));
        page.Child<Label>("getText")->SetText(
            ReplaceAll(GameUtility::GetFormattedText(config->itemdes_id, levelName), "\\n", "\n"));
        page.Child<Label>("noText")->SetText(GameUtility::GetFormattedText("MapLevelUnlockTip", levelName));
        page.Child("noText")->SetActive(!thing.unlock && !canPlay);
        page.Child("complete")->SetActive(thing.unlock);
        page.Child("confirm")->SetActive(!thing.unlock);
        page.Child<Button>("confirm")->interactable = canPlay;
        page.Child<Image>("confirm")->SetSprite(canPlay ? "ui/button_green" : "ui/button_grey");
        page.Child("previous")->SetActive(currentData.index > 0);
        page.Child("next")->SetActive(currentData.index + 1 < std::ssize(currentData.list));
    }

    void HideWindow(Action onComplete) override {
        tween::Delay(this, 0.2f, [this] { ShowHandbook(); });
        UIPopupWindow::HideWindow(std::move(onComplete));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 1200}; }

    void InitWindowOnAwake() override {
        subWindows = {Child("Container/PageA"), Child("Container/PageB")};
        for (const Node* page : subWindows) {
            page->Child<Button>("Close")->onClick.Add(this, [this] { CloseWindow(); });
            page->Child<Button>("confirm")->onClick.Add(this, [this] { MuseumGotoDecode(); });
            page->Child<Button>("previous")->onClick.Add(this, [this] { Turn(-1); });
            page->Child<Button>("next")->onClick.Add(this, [this] { Turn(1); });
        }
    }

    void BeforeDestroyWindow() override { ShowHandbook(); }
    void ShowHandbook() { Invoke(std::exchange(currentData.detailCloseCall, {}), true); }

    void Turn(int side) {
        constexpr float turnSeconds = 0.3f;
        const int index = currentData.index + side;
        if (index < 0 || index >= std::ssize(currentData.list))
            return;
        const float width = Screen::I().CanvasSize().x;
        Node& leaving = *subWindows[curWindow];
        Node& coming = *subWindows[curWindow ^= 1];
        currentData.index = index;
        coming.SetActive(true);
        coming.SetX(side * width);
        RefreshText();
        turning.Kill();
        turning = tween::Sequence(this)
                      .Append(tween::MoveX(leaving, -side * width, turnSeconds).SetEase(Ease::Flash))
                      .Join(tween::MoveX(coming, 0, turnSeconds).SetEase(Ease::Flash))
                      .OnComplete([&leaving] { leaving.SetActive(false); });
    }

    void MuseumGotoDecode() {
        currentData.detailCloseCall = {};
        CloseWindow();
        UICenterMasterManager::I().CloseWindow(WindowID_MuseumThingGroupWindow);
        if (UIMenuWindow* menu = UIMenuWindow::Find())
            menu->MuseumGotoDecode();
    }

    MuseumMapDetailsContextData currentData;
    std::array<Node*, 2> subWindows{};
    int curWindow = 0;
    Tween turning;
};

} // namespace vistrel::museum

namespace vistrel {

template WindowClass ClassOf<museum::UIMuseumThingGroupWindow>();
template WindowClass ClassOf<museum::UIMuseumGroupTipWindow>();
template WindowClass ClassOf<museum::UIMuseumMapDetailsWindow>();

} // namespace vistrel
