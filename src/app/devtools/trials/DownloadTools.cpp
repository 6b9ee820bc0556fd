// Two tools that fetch every bundle that the tables name, to see that all of them can be had.

#include "app/devtools/trials/TestScenes.h"
#include "core/config/LevelStore.h"
#include "core/config/RaceRecords.h"
#include "core/config/ReadTable.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/io/Http.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

#include <filesystem>

namespace vistrel::trials {
namespace {

using Names = std::vector<std::string>;

using Levels = std::vector<NormalLevelConfig>;

template <class Chapter> Levels LevelsOf(const std::vector<Chapter>& chapters) {
    Levels levels;
    for (const Chapter& chapter : chapters)
        levels.insert(levels.end(), chapter.levels.begin(), chapter.levels.end());
    return levels;
}

// Fills the folder "testDownload" with the levels of three modes, from the shipped files or else from the cloud.
class DownLoadAllRes : public Trial {
public:
    void Wake() override {
        m_TitleText = Field<Label>("m_TitleText");
        m_DesText = Field<Label>("m_DesText");
        m_Scroll = Field<ScrollView>("m_Scroll");
        OnClick("m_DownLoadAllBtn", [this] { Begin(StartAll()); });
        OnClick("m_Decode", [this] { Begin(DownloadDecodeRes()); });
        OnClick("m_FindHide", [this] { Begin(DownloadFindHideRes()); });
        OnClick("m_FindObjBtn", [this] { Begin(DownloadFindObjRes()); });
        OnClick("m_ClearBtn", [this] { ClearLog(); });
        ClearLog();
    }

private:
    // Two runs would share the log and the error flag.
    void Begin(Routine run) {
        if (!running.IsRunning())
            running = StartRoutine(std::move(run));
    }

    Routine StartAll() {
        for (const auto module : {&DownLoadAllRes::DownloadDecodeRes, &DownLoadAllRes::DownloadFindHideRes,
                                  &DownLoadAllRes::DownloadFindObjRes}) {
            co_await (this->*module)();
            if (_downloadError)
                co_return;
        }
        m_TitleText->SetText("资源全部下载完毕!");
    }

    Routine DownloadDecodeRes() {
        return Download("解密模块", LevelsOf(LevelStore::I().decodeConfig), ResourcesUtils::GroupOfDecodeLevel);
    }
    Routine DownloadFindHideRes() {
        return Download("找隐藏模块", LevelsOf(LevelStore::I().findHideConfig),
                        [](auto&) { return ResourcesUtils::GroupType_FindHide; });
    }
    Routine DownloadFindObjRes() {
        return Download("寻物模块", LevelStore::I().findObjConfig,
                        [](auto&) { return ResourcesUtils::GroupType_FindObj; });
    }

    Routine Download(const char* module, Levels levels, const char* (*groupOf)(const NormalLevelConfig&)) {
        ClearLog();
        m_TitleText->SetText(Concat("开始下载 ", module, " 资源"));
        for (const NormalLevelConfig& level : levels) {
            const char* group = groupOf(level);
            co_await DownLoadRes(ResourcesUtils::GetLevelAssetCompletelyName(level.assetName, group), group);
            co_await NextFrame();
        }
        m_TitleText->SetText(Format("{0} 资源下载完毕 是否有错:{1}", module, _downloadError ? "True" : "False"));
    }

    // A name that could leave its folder has no paths, and so fails.
    Routine DownLoadRes(std::string name, const char* group) {
        const std::string asset = "Asset:" + name;
        const std::string savedPath = ResourcesUtils::GetTestSavedPathByName(name);
        AddDesStr(asset + " 开始加载");
        if (files::Exists(savedPath))
            co_return AddDesStr(Colored("green", Concat(asset, " 已在目标存储文件夹下!", savedPath)));
        if (const auto shipped = files::Read(ResourcesUtils::GetLevelStreamingPathByName(name, group));
            shipped && files::Replace(savedPath, *shipped))
            co_return AddDesStr(
                Colored("green", Concat(asset, " 已从StreamingAsset目录下拷贝至目标存储文件夹下!", savedPath)));

        const std::string url = ResourcesUtils::GetLevelWebUrlByName(name);
        if (!url.empty() && !savedPath.empty()) {
            const std::string tempPath = Concat(ResourcesUtils::GetTempSavePath(), "/", name, "temp");
            files::Remove(tempPath);
            const HttpTransferPtr transfer =
                Http::I().Send(this, {.url = url, .timeoutSeconds = 120, .saveTo = tempPath});
            while (!transfer->IsOver()) {
                ShowLog(Colored("black", Format("\n{0} 下载进度:{1:F2}%!", asset, transfer->Progress() * 100)));
                co_await NextFrame();
            }
            if (files::Exists(tempPath) && files::MakeFolder(savedPath.substr(0, savedPath.rfind('/'))) &&
                files::Move(tempPath, savedPath))
                co_return AddDesStr(Colored("green", asset + " 已下载并移动至目标存储文件夹下!"));
        }
        _downloadError = true;
        AddDesStr(Colored("red", asset + " <color=red>下载失败!</color>"));
    }

    static std::string Colored(const char* color, const std::string& text) {
        return Concat("<color=", color, ">", text, "</color>");
    }

    void AddDesStr(const std::string& line) {
        settledLines += "\n" + line;
        ShowLog();
    }

    void ShowLog(const std::string& passingLine = {}) {
        m_DesText->SetText(settledLines + passingLine);
        m_DesText->GetNode().SetHeight(m_DesText->PreferredSize().y);
        m_Scroll->SetNormalizedPosition({0, 0});
    }

    void ClearLog() {
        m_TitleText->SetText("等待开始");
        settledLines.clear();
        _downloadError = false;
        ShowLog();
    }

    Label* m_TitleText = nullptr;
    Label* m_DesText = nullptr;
    ScrollView* m_Scroll = nullptr;
    std::string settledLines;
    bool _downloadError = false;
    RoutineHandle running;
};

// Lists the pictures of the race in "st.json", and fetches such a list through the game's own loader.
class TestSceneScripts : public Trial {
public:
    void Wake() override {
        OnClick("Test1", Test1);
        OnClick("Test2", [this] { Test2(); });
        Field<Label>("m_TestTxt")->SetText(std::filesystem::read_symlink("/proc/self/exe").filename());
    }

private:
    static std::string ListPath() { return Folders::I().data + "/Output/st.json"; }

    static void Test1() {
        Names names;
        for (const SublevelSet& picture : ReadResourcesCfg<std::vector<SublevelSet>>("SubLevelSet"))
            if (std::ranges::find(names, picture.SublevelName) == names.end())
                names.push_back(picture.SublevelName);
        files::Replace(ListPath(), ToJson(names).Dump());
    }

    void Test2() {
        Names names = FromJson<Names>(Json::ParseOrLog(files::Read(ListPath()).value_or("[]"), ListPath()));
        Log::Error(Format("资源总数:{0}", names.size()));
        StartRoutine(StartDownload(std::move(names), ResourcesUtils::GroupType_PvpDifferent));
    }

    static Routine StartDownload(Names names, const char* group) {
        Names failed;
        for (size_t index = 0; index < names.size(); ++index) {
            const std::string& name = names[index];
            Log::Info(Format("开始下载:{0} 第{1}个 总共{2}个 剩余{3}个", name, index + 1, names.size(),
                             names.size() - index - 1));
            const ABAssetPtr asset =
                ResourcesUtils::GetABAsset(ResourcesUtils::GetLevelAssetCompletelyName(name, group), group);
            asset->StartDownload();
            co_await WaitUntil([&] { return asset->LoadCompelte(); });
            if (asset->IsValid()) {
                Log::Info(name, " 已下载完毕!");
                asset->UnloadAsset();
            } else {
                failed.push_back(name);
                Log::Error(name, " 下载失败!");
            }
        }
        Log::Info(Format("已全部完成，成功:{0}个  失败{1}个", names.size() - failed.size(), failed.size()));
        if (!failed.empty())
            Log::Error("失败的资源:", Join(failed, ","), ",");
    }
};

} // namespace

void RegisterDownloadTools() {
    Templates::I().Register<DownLoadAllRes>("Trials.DownLoadAllRes");
    Templates::I().Register<TestSceneScripts>("Trials.TestSceneScripts");
}

} // namespace vistrel::trials
