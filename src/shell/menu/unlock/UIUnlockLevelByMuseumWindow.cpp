#include "core/base/GameType.h"
#include "core/config/LevelRecords.h"
#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TextureManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/menu/panels/BaseMenuRect.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowData.h"
#include "shell/windows/WindowTable.h"
#include "shell/windows/contexts/MuseumContexts.h"

namespace vistrel {

// Tells the player that the museum has opened levels, and leads to them in the decode panel. It does not slide.
class UIUnlockLevelByMuseumWindow : public UIWindowBase {
public:
    using Context = UnlockLevelByMuseumContextData;

    static WindowContext SampleContext() { return Context{.type = Context::DecodeLevel, .index = 1}; }

    void ShowWindow(const WindowContext& context) override {
        currentData = context.Get<Context>();
        m_LimitTimeLevelList->SetActive(currentData.type == Context::LimitTimeLevels);
        m_DecodeLevelList->SetActive(currentData.type == Context::DecodeLevels);
        m_DecodeItem->SetActive(currentData.type == Context::DecodeLevel);
        RefreshText();
        if (const NormalLevelConfig* level = Level())
            LoadPreview(*level);
        UIWindowBase::ShowWindow(context);
    }

    void RefreshText() override {
        const bool isOne = currentData.type == Context::DecodeLevel;
        m_TitleText->SetText(GameUtility::GetText(currentData.type == Context::LimitTimeLevels ? "UnlockSpecialLevel"
                                                  : isOne                                      ? "UnlockNewLevel"
                                                                                               : "UnlockLevels"));
        m_DecodeLevelNameText->SetText(Level() ? GameUtility::GetText(Level()->levelName) : "");
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1001, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        m_TitleText = Child<Label>("Container/Ribbon/Title");
        m_LimitTimeLevelList = Field("LimitTimeLevelList");
        m_DecodeLevelList = Field("DecodeLevelList");
        m_DecodeItem = Field("DecodeItem");
        m_DecodeShowingImg = Field<Image>("showingImg");
        m_DecodeLevelNameText = Field<Label>("LevelName");
        OnClick("Container/Close", [this] { CloseWindow(); });
        OnClick("Go", [this] { GoBtnOnClick(); });
    }

    const NormalLevelConfig* Level() const {
        const bool isOne = currentData.type == Context::DecodeLevel;
        return isOne ? LevelStore::I().GetWebAssetConfig_Decode(currentData.index) : nullptr;
    }

    // Past the pool, which the panels empty whenever they hide.
    void LoadPreview(const NormalLevelConfig& level) {
        const bool isPuzzle = level.gameType == GameType::ClassicPuzzle;
        if (!isPuzzle && level.gameType != GameType::None && level.gameType != GameType::Decode)
            return;
        const std::string_view group =
            isPuzzle ? ResourcesUtils::GroupType_ClassicPuzzle : ResourcesUtils::GroupType_Decode;
        const std::string name = ResourcesUtils::GetLevelShowingCompletelyName(level.showingImgName, group);
        TextureManager::I().GetTextrueNoPool(this, name, group, [this](TexturePtr texture) {
            m_DecodeShowingImg->SetNodeActive(texture != nullptr);
            if (texture)
                m_DecodeShowingImg->sprite = Sprite::Whole(std::move(texture));
        });
    }

    void GoBtnOnClick() {
        UIMenuWindow* menu = UIMenuWindow::Find();
        if (menu)
            menu->GotoTargetPanel(PanelID::Decode, false);
        BaseMenuRect* panel = menu ? menu->FindPanel(PanelID::Decode) : nullptr;
        if (!panel)
            return CloseWindow();
        TransparencyWindow(true);
        const Action close = WhileAlive(this, [this] { CloseWindow(); });
        if (currentData.type == Context::LimitTimeLevels)
            panel->MoveToTargetAdditionLevel(currentData.index, close);
        else
            panel->MoveToTargetSite(currentData.index, close);
    }

    Label* m_TitleText = nullptr;
    Node* m_LimitTimeLevelList = nullptr;
    Node* m_DecodeLevelList = nullptr;
    Node* m_DecodeItem = nullptr;
    Image* m_DecodeShowingImg = nullptr;
    Label* m_DecodeLevelNameText = nullptr;
    Context currentData;
};

template WindowClass ClassOf<UIUnlockLevelByMuseumWindow>();

} // namespace vistrel
