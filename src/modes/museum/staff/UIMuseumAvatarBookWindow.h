#pragma once

#include "engine/ui/Button.h"
#include "modes/museum/Contexts.h"
#include "shell/windows/UIPopupWindow.h"

#include <map>

namespace vistrel {
class Label;
struct VideoOffer;
} // namespace vistrel

namespace vistrel::museum {

// The first staff system's book: everybody by quality, with their levels, and the two ways to recruit.
class UIMuseumAvatarBookWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext();
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;
    void Update() override;

    Button* GetfreeGetBtn() const { return freeGetBtn; }
    Button* GetCloseBtn() const { return Child<Button>("Container/Close"); }

private:
    void InitWindowOnAwake() override;
    Action DefaultChoice() override;

    void AddGroup(MuseumAvatarQuality quality);
    void UpdateLevels();
    void UpdateFreeBtn();
    void UpdateAdBtn();
    void FreeBtnClick();
    void AdGetBtnClick();
    void ShowResult(AvatarEnlistContextData result, bool coversBook);
    void ShowAvatarInfo(int index);
    static VideoOffer Video(int staffID);

    Node* list = nullptr;
    Button* freeGetBtn = nullptr;
    Button* adBtn = nullptr;
    Label* freeText = nullptr;
    Label* adText = nullptr;

    std::vector<AvatarConfig> avatarConfigs; // as they are listed
    std::map<int, Node*> headPairs;
    std::map<MuseumAvatarQuality, Node*> avatarTitlePair;
    bool beginFreeTiming = false;
};

} // namespace vistrel::museum
