#include "modes/scenes/authoring/CenterManager_Trigger_pages.h"

#include "core/base/Debuger.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "modes/scenes/engine/Eyelids.h"

namespace vistrel::scenes {

void CenterManager_Trigger_pages::Wake() {
    AuthoringTool::Wake();
    AddCommand("load", [this] { LocalLoad(); });
    AddCommand("save", [this] { LocalSave(); });
    AddCommand("clear", [this] { Clear(); });
    AddEdit("AllocateID", AllocateID);
    AddEdit("RestartAllocateID", RestarAllocateID);
    AddEdit("ClearID", ClearID);
    AddEdit("SpawnZuTrigger", SpawnTrigger);
    AddCommand("CheckTriggerID", [this] { CheckTriggerID(draft); });

    AddCommand("preview", [this] { BuildStage(!IsPlaying()); });
    AddCommand("reset", [this] { ResetButtonOnclick(); });
    for (const char* key : {"++", "--"})
        AddCommand(key, [this, key] { NativeKeyDown(key); }).Get<Button>()->takesQuickClicks = true;
    const TextField& videoFor = AddInput("video for id", "1");
    AddCommand("video", [this, &videoFor] { OpenDecodeIncentiveVideo(ParseInt(videoFor.Text()).value_or(0)); });
}

std::string CenterManager_Trigger_pages::GetPath(const std::string& name) const {
    AuthoringTool::GetPath(name); // refuses a name that leads elsewhere
    return Concat(Folders::I().data, "/Modules/Hidden/", mode.folder, name, "/config.json");
}

std::string CenterManager_Trigger_pages::BundlePrefix() const {
    return std::string(mode.bundleHead);
}

// The view stays where it is when the stage is built again. A scene that is not to scroll has a screen's size.
SceneLevel CenterManager_Trigger_pages::Frame() const {
    if (!scrollInfo)
        return AuthoringTool::Frame();
    SceneLevel frame{.layout = SceneLevel::Layout::ScrolledPages, .scrollInfo = *scrollInfo};
    frame.scrollInfo.currentPos = Stage().GetNode().Get<ScrollView>()->NormalizedPosition();
    if (!frame.scrollInfo.active)
        frame.scrollInfo.size = Screen::designSize;
    return frame;
}

void CenterManager_Trigger_pages::LocalLoad() {
    const Json root = ReadFile(ConfigName());
    if (root.IsNull())
        return;
    std::optional<TheScrollInfo> scroll;
    Json pages = root.Find("mainWidth") ? Json().Push(root) : root;
    if (!pages.IsArray()) {
        scroll = ReadLevel(Json(root).Set("pages", Json::Array{}), dialects::authoring).scrollInfo;
        pages = root["pages"];
    }
    if (!pages.IsArray())
        throw FormatError("\"pages\" is missing");

    Draft loaded;
    for (const Json& page : pages.Items())
        loaded.push_back(DraftPage::Read(page));
    scrollInfo = scroll;
    Replace(std::move(loaded), ConfigName());
    if (scrollInfo)
        Stage().GetNode().Get<ScrollView>()->SetNormalizedPosition(scrollInfo->currentPos);
}

void CenterManager_Trigger_pages::LocalSave() {
    Json pages = Json::Array{};
    const bool isDecode = mode.gameType == GameType::Decode;
    for (const DraftPage& page : draft) {
        // A page of no size only carries clips.
        if (isDecode && !HasMainPicture(page) && page.head.mainSize != Vec2{})
            return Debuger::Log("没有找到maintexture");
        pages.Push(page.Write(isDecode));
    }

    Json root = pages;
    if (scrollInfo) {
        const Json written =
            WriteLevel({SceneLevel::Layout::ScrolledPages, {}, *scrollInfo}, dialects::authoring)["scrollInfo"];
        Json scroll;
        for (const char* key : {"active", "moveSpeed", "size", "currentPos"})
            scroll.Set(key, written[key]);
        root = Json::Object({{"scrollInfo", scroll}, {"pages", pages}});
    }
    WriteFile(ConfigName(), root);
    Debuger::Log("保存", ConfigName(), "成功");
}

void CenterManager_Trigger_pages::Clear() {
    draft.clear();
    BuildStage(false);
}

void CenterManager_Trigger_pages::OnStageBuilt() {
    const std::string head = Split(ConfigName() + "_", '_').front();
    LevelBase = IsPlaying() ? GetDecodeLevelBaseWithName(head, {.scene = Stage()}) : nullptr;
    if (LevelBase)
        LevelBase->Init();
}

void CenterManager_Trigger_pages::Update() {
    AuthoringTool::Update();
    if (LevelBase)
        LevelBase->Update();
}

void CenterManager_Trigger_pages::InvokeAction(const result::InvokeAction& call) {
    if (LevelBase)
        LevelBase->InvokeAction(call);
}

void CenterManager_Trigger_pages::Blink(Vec3 seconds) {
    Field("blinkImg")->GetOrAdd<Eyelids>().Blink(seconds);
}

void CenterManager_Trigger_pages::NativeKeyDown(const std::string& key) const {
    if (IsPlaying())
        Stage().NativeKeyDown(key);
}

void CenterManager_Trigger_pages::OpenDecodeIncentiveVideo(int triggerId) const {
    if (IsPlaying())
        Stage().IncentiveVideoCall(triggerId);
}

void CenterManager_Trigger_pages::ResetButtonOnclick() const {
    if (IsPlaying())
        Stage().Reset();
}

} // namespace vistrel::scenes
