#include "core/FirebaseTapper.h"
#include "core/SystemDefine.h"
#include "core/audio/AudioManager.h"
#include "core/hub/PurchaseManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"
#include "services/ABTests.h"
#include "windows/UICenterMasterManager.h"
#include "windows/UIPopupWindow.h"
#include "windows/contexts/LevelContexts.h"
#include "windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr TakeoutADBtnTapper adRemovalShown{.result = 1, .button = 4};
constexpr TakeoutADBtnTapper adRemovalPressed{.result = 2, .button = 4};

} // namespace

// The sound switches, and three ways on that the level has handed over. Whatever closes it without a choice goes on
// with the level, which would else stay out of play.
class UIPauseWindow : public UIPopupWindow, public IMessageCallback {
public:
    static WindowContext SampleContext() {
        return PauseContextData{.restartCallback = [] {}};
    }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        const auto given = context.As<PauseContextData>();
        actions = given ? *given : PauseContextData();

        m_RestartBtn->interactable = actions.restartCallback != nullptr;
        if (!m_RestartBtn->interactable)
            m_RestartBtn->GetNode().Get<Image>()->SetSprite("ui/button_grey");
        RefreshTakeoutADBtn();
        if (m_TakeoutADBtn->IsRunning() && ABTest_009::ContainTakeoutAD())
            FirebaseTapper::SendTakeoutADBtnTapper(adRemovalShown);
    }

    void OnMessageReceived(const Message&) override { RefreshTakeoutADBtn(); }

private:
    void InitWindowCoreData() override { PageType = 3; }

    void InitWindowOnAwake() override {
        AudioManager& audio = AudioManager::I();
        m_Music = BindSwitch("music", &AudioManager::SwitchMusicState);
        m_Sound = BindSwitch("soundeffect", &AudioManager::SwitchSoundState);
        m_Shake = BindSwitch("shake", &AudioManager::SwitchShakeState);
        audio.AddSwitchListener(this, std::bind_front(&UIPauseWindow::SetAudioIcon, this));
        SetAudioIcon(audio.GetMusicMuteState(), audio.GetSoundMuteState(), audio.GetShakeMuteState());

        m_RestartBtn = Field<Button>("Restart");
        m_TakeoutADBtn = Field<Button>("TakeoutAD");
        Field<Button>("Continue")->onClick.Add(this, [this] { CloseWindow(); });
        m_RestartBtn->onClick.Add(this, [this] { CloseWith(actions.restartCallback); });
        Field<Button>("Back")->onClick.Add(this, [this] { CloseWith(actions.backCallback); });
        m_TakeoutADBtn->onClick.Add(this, TakeoutADBtnOnClick);
        MessageFlow::Register(SystemDefine::PurchaseCode, this, Schedulers::MainFramelet());
    }

    Action DefaultChoice() override { return actions.closeCallback; }

    Node* BindSwitch(std::string_view field, void (AudioManager::*flip)()) {
        Field<Button>(field)->onClick.Add(this, [flip] { (AudioManager::I().*flip)(); });
        return Field(field);
    }

    void SetAudioIcon(bool muteMusic, bool muteSound, bool muteShake) {
        for (const auto& [button, mute] : {std::pair{m_Music, muteMusic}, {m_Sound, muteSound}, {m_Shake, muteShake}}) {
            button->Get<Image>()->SetSprite(mute ? "ui/round_grey" : "ui/round_blue");
            button->Child("Off")->SetActive(mute);
        }
    }

    void RefreshTakeoutADBtn() { m_TakeoutADBtn->SetNodeActive(!PurchaseManager::HasTakeOutAd()); }

    static void TakeoutADBtnOnClick() {
        if (!ABTest_009::ContainTakeoutAD())
            return VexelAgent::SendMessage(
                SystemDefine::PurchaseCode, 0,
                AdjustHelper::PurchaseEvent{.order_id = SystemDefine::SkuTakeoutad()}.ToText());
        FirebaseTapper::SendTakeoutADBtnTapper(adRemovalPressed);
        UICenterMasterManager::I().ShowWindow(WindowID_TakeoutADWindow, TakeoutADWContextData());
    }

    Node* m_Music = nullptr;
    Node* m_Sound = nullptr;
    Node* m_Shake = nullptr;
    Button* m_RestartBtn = nullptr;
    Button* m_TakeoutADBtn = nullptr;
    PauseContextData actions;
};

template WindowClass ClassOf<UIPauseWindow>();

} // namespace vistrel
