#include "shell/hub/GameCenterController.h"
#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/ClickGate.h"
#include "core/config/SaveFile.h"
#include "core/time/TimeUtility.h"
#include "engine/base/MainThread.h"
#include "engine/base/Single.h"
#include "engine/base/Time.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/AnyButton.h"
#include "host/DeskNotice.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

#include <set>

namespace vistrel {
namespace {

constexpr float clockTickSeconds = 1;

// Empty when it concerns nothing that a player would miss.
std::string TextOf(const SaveStore::Trouble& trouble) {
    using Kind = SaveStore::Trouble::Kind;
    constexpr size_t mostTitles = 3;
    std::vector<std::string> titles;
    for (const std::string& file : trouble.files)
        if (const std::string key = SaveFile::TitleKeyOf(file); !key.empty())
            if (const std::string title = GameUtility::GetText(key); std::ranges::count(titles, title) == 0)
                titles.push_back(title);
    if (trouble.kind == Kind::NothingIsWritten || titles.size() > mostTitles)
        return GameUtility::GetText("Save_Failed");
    if (titles.empty())
        return {};
    return GameUtility::GetFormattedText(trouble.kind == Kind::NotRead ? "Save_Unreadable" : "Save_Refused",
                                         Join(titles, ", "));
}

// The store speaks of each file once, and a mode may have many.
struct ToldTroubles : Single<ToldTroubles> {
    std::set<std::string> texts;
};

void TellOfSaveTrouble() {
    const std::optional<SaveStore::Trouble> trouble = SaveStore::I().TakeTrouble();
    if (!trouble)
        return;
    const std::string text = TextOf(*trouble);
    if (text.empty() || !ToldTroubles::I().texts.insert(text).second)
        return;
    UnaskedQueue::I().AddUrgent([text] {
        UICenterMasterManager::I().ShowWindow(WindowID_CommonTip,
                                              CommonTipWindowContextData{.titleStr = GameUtility::GetText("Save_Title"),
                                                                         .desStr = text,
                                                                         .btnStr = GameUtility::GetText("Confirm")});
        return true;
    });
}

struct LastSeenDay : Single<LastSeenDay> {
    DateTime date;
};

void ReadClock() {
    TimeUtility::UpdateTime();
    if (!GameCenterController::I().StartGameOver)
        return; // the saves may still have to be read
    const DateTime today = TimeUtility::Now().Date();
    if (std::exchange(LastSeenDay::I().date, today) == today)
        return;
    // There is something to claim again.
    for (const char* dot : {RedDotHelper::CheckinRedDot, RedDotHelper::WeekCard})
        RedDotHelper::RedDotEvent::Trigger(dot);
}

} // namespace

GameCenterController& GameCenterController::I() {
    return instance ? *instance : Scene::Root().AddChild("Hub").Add<GameCenterController>();
}

void GameCenterController::Wake() {
    instance = this;
    AbsGameEntrance::Wake();
    EventRegister::MMEventStartListening<PropChangeEvent>(this);

    m_BigMapRoot = &GetNode().AddChild("BigMapRoot");
    Node& cameraNode = GetNode().AddChild("Main Camera");
    cameraNode.SetActive(false);
    m_MainCamera = &cameraNode.Add<Camera>();
    m_MainCamera->halfHeight = Screen::I().CanvasSize().y * Screen::worldPerUnit / 2;

    Button::Any::I().rebound = Curves::I().ElasticityCurve;
    Button::Any::I().onClick.Add(this, [](const Button& button) {
        if (!button.silent)
            AudioManager::I().PlaySound(AudioName::Click);
    });
    Screen::I().onFocus.Add(this, [this](bool focused) {
        if (!StartGameOver)
            return;
        ReadClock(); // hours may lie between two frames
        if (!focused)
            NotifyHelper::SendNotifyData();
    });
    // Posted, because whoever tried to open the level may still go on to hide the list.
    UICenterMasterManager::I().onLevelFailed.Add(
        this, [this] { MainThread::Post(WhileAlive(this, [this] { ReturnToMenuWindow(); })); });
    UICenterMasterManager::I().onFrontChanged.Add(this, [this] { Time::StandStill(IsPlayCovered()); });
}

// By the pause window, or any other that has been opened over a level, a map, a story or a case. Behind its loading
// screen a level gets ready.
bool GameCenterController::IsPlayCovered() const {
    const UICenterMasterManager& windows = UICenterMasterManager::I();
    const UIWindowBase* front = windows.FrontWindow();
    if (!front || dynamic_cast<const ILevelWindow*>(front) || front->ID() == WindowID_Menu ||
        front->ID() == WindowID_Load)
        return false;
    const auto standsStill = [](const Ref<UIWindowBase>& window) {
        const auto* level = dynamic_cast<const ILevelWindow*>(window.Get());
        return level && !level->PlaysOnBehindWindows();
    };
    return !IsInMainGame || std::ranges::any_of(windows.ShownWindows(), standsStill);
}

void GameCenterController::Update() {
    CheckClickCooldown(Time::UnscaledDelta());

    clockTimer += Time::UnscaledDelta();
    if (clockTimer > clockTickSeconds) {
        clockTimer = 0;
        ReadClock();
        if (StartGameOver)
            TellOfSaveTrouble();
    }

    // The host's notice lies over the game and takes the key itself.
    if (Input::I().WasKeyPressed(Key::Back) && !DeskNotice::IsShown()) {
        Time::BeginEra(); // what the key sets in motion would else stand still with all that is older than a window
        OnBackKey();
    }
}

// It goes to the front window, which answers it itself or closes as by its close button. In the menu, and in what is
// played in its place, an open panel comes first. A guide or a transfer blocks the key by holding a gate. So does a
// window that must not be left in this way, but only until another lies over it.
void GameCenterController::OnBackKey() {
    UICenterMasterManager& windows = UICenterMasterManager::I();
    const UIWindowBase* front = windows.FrontWindow();
    std::vector<Owner> covered;
    for (const Ref<UIWindowBase>& window : windows.ShownWindows())
        if (window != front)
            covered.emplace_back(window.Get());
    if (!front || !CanPopWindow.IsOpenBut(covered) || !CanPopWindowTwo.IsOpenBut(covered))
        return;
    const bool isOnPage = front->ID() == WindowID_Menu;
    if (isOnPage && windows.AnswerBackInPanels())
        return;
    if (isOnPage && !IsInMainGame)
        returnLogicAction.Run();
    else
        windows.PopNavigationWindow();
}

bool GameCenterController::CanClickBtn() {
    return ClickGate::I().Pass();
}

void GameCenterController::CheckClickCooldown(float addTime) {
    ClickGate::I().Advance(addTime);
}

} // namespace vistrel
