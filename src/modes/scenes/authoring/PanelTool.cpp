#include "modes/scenes/authoring/PanelTool.h"

#include "core/base/Debuger.h"
#include "engine/data/Files.h"
#include "engine/ui/TextField.h"

namespace vistrel::scenes {
namespace {

constexpr float loadSeconds = 2;

} // namespace

void PanelTool::Wake() {
    AuthoringTool::Wake();
    saveInput = &AddInput("saveInput", "");
    readInput = &AddInput("readInput", "");
    AddCommand("Save as", [this] { PerSave(); }).name = "saveBtn";
    AddCommand("Read", [this] { PerLoad(); }).name = "readBtn";
}

void PanelTool::AddTriggerCommands() {
    AddCommand("Play", [this] { BuildStage(!IsPlaying()); }).name = "playAnimationBtn";
    AddCommand("load", [this] { LocalLoad(); });
    AddCommand("save", [this] { LocalSave(); });
    AddEdit("AllocateID", AllocateID);
    AddEdit("RestartAllocateID", RestarAllocateID);
}

void PanelTool::RequireMainPicture(const DraftPage& page) const {
    if (!HasMainPicture(page))
        throw std::runtime_error("没有找到maintexture");
}

void PanelTool::PerSave() {
    const std::string name = saveInput->Text();
    const Action save = [this, name] {
        // Between emptying the layers and filling them there is nothing worth keeping.
        if (isLoading)
            return ShowTootip("正在读取稍后再试");
        WriteFile(name, Export());
        ShowTootip("保存成功！");
    };
    if (files::Exists(GetPath(name)))
        ShowTootip("已有名为‘" + name + "’的文件，确定覆盖?", save);
    else
        save();
}

void PanelTool::LocalSave() {
    WriteFile("t-" + ConfigName(), Export());
    Debuger::Log("保存t-", ConfigName(), "成功");
}

void PanelTool::PerLoad() {
    const std::string name = readInput->Text();
    if (!files::Exists(GetPath(name)))
        return ShowTootip("没有找到文件名为" + name + "的文件");
    ShowTootip("读取文件将改变场景，确定读取?", [this, name] {
        if (isLoading)
            ShowTootip("正在读取稍后再试");
        else
            StartRoutine(Load(Read(name), name));
    });
}

void PanelTool::LocalLoad() {
    Reading reading = Read(ConfigName());
    StopRoutines();
    Take(std::move(reading), ConfigName());
}

PanelTool::Reading PanelTool::Read(const std::string& name) {
    const Json root = ReadFile(name);
    if (root.IsNull())
        throw FormatError("配置信息为空");
    return Import(root);
}

void PanelTool::Take(Reading reading, const std::string& name) {
    isLoading = false;
    if (reading.adopt)
        reading.adopt();
    Replace(std::move(reading.draft), name);
}

void PanelTool::EmptyLayers() {
    for (DraftPage& page : draft)
        page.clips.clear();
    BuildStage(false);
}

Routine PanelTool::Load(Reading reading, std::string name) {
    isLoading = true;
    EmptyLayers();
    co_await Seconds{loadSeconds};
    Take(std::move(reading), name);
}

} // namespace vistrel::scenes
