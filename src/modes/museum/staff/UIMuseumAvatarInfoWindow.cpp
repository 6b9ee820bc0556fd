#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/staff/AvatarResources.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel::museum {

// A page for each member of the book, with portrait, level and skills.
class UIMuseumAvatarInfoWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() {
        MuseumCommon::ReadTablesIfMissing();
        return AvatarInfoContextData{.avatars = AvatarResources::OfQuality(MuseumAvatarQuality::epic)};
    }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        data = context.Get<AvatarInfoContextData>();
        RefreshText();
    }

    void RefreshText() override {
        constexpr std::array QUACOLOR{"#20AE4B", "#1490D7", "#EB5C09"};
        const AvatarConfig& member = data.avatars.at(data.curAvatarIndex);
        const char* color = QUACOLOR.at(static_cast<size_t>(member.quality));
        const int level = AvatarResources::LevelOf(member.ID);
        const AvatarDataConfigs* levels = AvatarResources::FindLevels(member.ID);
        const std::string quality = GameUtility::GetText(AvatarResources::QualityKey("Avatar_", member.quality));

        Field<Image>("detailBG")->gradientBottom = *Color::Parse(color);
        Field<Image>("detailImg")->sprite = AvatarResources::GetSpriteWithName(member.portraitName);
        Field<Label>("nameText")->SetText(GameUtility::GetText(member.nameKey));
        Field<Label>("qualityText")->SetText(Format("<color={1}>{0}</color>", quality, color));
        Field<Label>("lvLabelText")
            ->SetText(Format("{0} <color=#6F3715>(+{1})</color>", GameUtility::GetText("Avatar_level"), level));
        Field<Image>("Slider")->fillAmount = Clamp01(1.f * level / (levels ? levels->infos.size() : 1));
        AvatarResources::ShowSlots(*Field("botCon"), AvatarResources::DescribeSlots(member.ID, level));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 1101}; }

    void InitWindowOnAwake() override {
        OnClick("Container/leftBtn", [this] { Turn(-1); });
        OnClick("Container/rightBtn", [this] { Turn(1); });
    }

    void Turn(int side) {
        constexpr float slideSeconds = 0.3f;
        if (data.curAvatarIndex + side < 0 || data.curAvatarIndex + side >= std::ssize(data.avatars))
            return;
        data.curAvatarIndex += side;
        RefreshText();
        paging.Kill();
        m_ContainerRect->SetX(side * Screen::I().CanvasSize().x);
        paging = tween::MoveX(*m_ContainerRect, 0, slideSeconds).SetEase(Ease::Flash);
    }

    void OnDismissed() override {
        tween::Delay(this, exitSeconds / 2, [this] { GiveBookBack(); });
    }

    void BeforeDestroyWindow() override { GiveBookBack(); }
    void GiveBookBack() { Invoke(std::exchange(data.closeCall, {})); }

    AvatarInfoContextData data;
    Tween paging;
};

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIMuseumAvatarInfoWindow>();
