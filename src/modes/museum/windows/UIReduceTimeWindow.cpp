#include "modes/museum/windows/UIReduceTimeWindow.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/PlAreaID.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/Label.h"
#include "modes/museum/MuseumCommon.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel::museum {

class UIReduceTimeWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return ReduceTimeContextData{.Name = "sample", .RemainTime = 3725}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        data = context.Get<ReduceTimeContextData>();
        Refresh();
    }

private:
    static constexpr int usePropReduceTime = 1800;

    WindowTraits InitWindowCoreData() const override { return {.sortID = 5}; } // behind the shop, to which it leads

    void InitWindowOnAwake() override {
        TimeText = Child<Label>("Container/bg/time");
        PropQuantityText = Field<Label>("propCount");
        OnClick("Container/propBtn", [this] { OnPropButtonClick(); });
        OnClick("Container/adBtn", [this] { OnVideoButtonClick(); });
    }

    void OnVideoButtonClick() {
        const auto showNone = [this] {
            data.RemainTime = 0;
            Refresh();
        };
        VideoOffer{.video = AdDefine::AD_ReduceTime}.Ask(
            {.pay = [name = data.Name] { ReduceTimeEvent::Trigger(name, ReduceTimeEvent::all); },
             .show = WhileAlive(this, showNone)});
    }

    void OnPropButtonClick() {
        if (PropsHelper::GetProp_Timer() < 1)
            return GameCenterController::I().ShowShopWindow({ShopContextData{
                .CloseCallback = WhileAlive(this, [this] { Refresh(); }), .area_id = static_cast<int>(PlAreaID::Art)}});
        PropsHelper::Spend(PropID::Timer);
        AudioManager::I().PlaySound(AudioName::TimerTool);
        Refresh();
        ReduceTimeEvent::Trigger(data.Name, usePropReduceTime);
    }

    void Refresh() {
        TimeText->SetText(MuseumCommon::SetTimeText(std::max(data.RemainTime, 0)));
        PropQuantityText->SetText(Concat(PropsHelper::GetProp_Timer()));
    }

    ReduceTimeContextData data;
    Label* TimeText = nullptr;
    Label* PropQuantityText = nullptr;
};

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIReduceTimeWindow>();
