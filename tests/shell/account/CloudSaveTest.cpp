#include "shell/account/cloud/CloudSave.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/StoredRecord.h"
#include "engine/data/SaveStore.h"
#include "shell/account/AccountManager.h"
#include "shell/account/AccountTest.h"
#include "shell/account/WebService.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/PropsHelper.h"
#include "support/Damage.h"
#include "support/FakeHttp.h"

#include <ctime>

namespace vistrel {
namespace {

using State = AccountManager::HttpRequestState;
using Fault = CloudServer::Fault;

class CloudSaveTest : public AccountTest {
protected:
    void SignIn() {
        AccountManager::I().Login(2, {});
        ASSERT_TRUE(RunUntil(AccountManager::IsLoggedIn));
    }

    State Do(const std::function<void(AccountManager::Report)>& operation) {
        const auto state = std::make_shared<std::optional<State>>();
        operation([state](State result) { *state = result; });
        EXPECT_TRUE(Await([&] { return state->has_value(); }));
        return state->value_or(State::Failed);
    }
    State List() {
        return Do([](auto report) { AccountManager::I().GetAllSaveInfo(report, false); });
    }
    State Upload() {
        return Do([](auto report) { AccountManager::I().UploadSave(report); });
    }
    State Download() {
        return Do([](auto report) { AccountManager::I().DownLoadSave(report); });
    }

    // What an upload makes of the cloud's file.
    cloud::SaveFile Build(cloud::SaveFile onlineSave = {}) {
        std::optional<cloud::SaveFile> built;
        Routines::I().Start(Owner::None(), cloud::UpLoadFile(std::move(onlineSave),
                                                             [&](cloud::SaveFile file) { built = std::move(file); }));
        EXPECT_TRUE(RunUntil([&] { return built.has_value(); }));
        return built.value_or(cloud::SaveFile());
    }

    // The first device uploads nine magnifiers; the second is signed in and has seen the listing.
    void UploadAndChangeDevice() {
        PropsHelper::SetProp(PropID::Glass, 9);
        SignIn();
        ASSERT_EQ(Upload(), State::Success);
        StartDevice("second");
        SignIn();
        ASSERT_EQ(List(), State::HasSaveFile);
    }

    std::map<std::string, std::string> SavedFiles() const {
        std::map<std::string, std::string> saved;
        for (const std::string& name : files::List(options.engine.dataFolder, true))
            if (!name.ends_with("onlineSaveFile")) // a copy of what has come
                saved[name] = files::Read(Concat(options.engine.dataFolder, "/", name)).value_or("");
        return saved;
    }

    static NormalLevelInfo& Picture(int index) { return *Config().levelInfos_findObj.infos.at(index); }
    static std::vector<FloorInfo>& Floors() { return Config().webMuseumFloorInfos.infos; }
};

TEST_F(CloudSaveTest, EachSectionIsMergedByItsOwnRuleOnASecondDevice) {
    const int pet = Config().MuseumPetDataConfigs.at(0).id;
    Picture(0).starCount = 3;
    Picture(1).unlockLevel = Picture(11).unlockLevel = true;
    Config().levelInfos_decode.infos.at(1)->unlockTips = {"cloud"};
    Config().chapterInfos.at(2).unlock = true;
    Config().AddWebLevelInfo_LimitTimeForName("02")->passLevelTime = 40;
    Config().AddWebLevelInfo_LimitTimeForName("03")->starCount = 2;
    PropsHelper::AddProp(PropID::MuseumCoin, 700, true);
    Config().AcquirePet(pet);
    Config().props.unlockMuseum = true;
    Config().props.unlcokHeads = {11, 0};
    KeyValueUtils::SetFlag("vip");
    Config().museumAvatarSaveData.allGetCount = 4;
    Config().webMuseumThingsInfos.infos.at(0).unlock = true;
    Floors().at(0).tableInfos.at(0).level = 5;
    Floors().push_back(MuseumStore::CreateFloorData(*Config().GetWebMuseumConfig(Floors().back().id + 1), false));
    const size_t floorCount = Floors().size();
    const int lookThere = Config().museumAppearanceConfig.at(0).id, lookHere = Config().museumAppearanceConfig.at(1).id;
    Config().WriteMuseumAppearanceByID(lookThere, true);
    MuseumTaskHelper::ChangeCurrentTask(2);
    UploadAndChangeDevice();

    Picture(0).passLevel = true;
    Picture(0).starCount = 2;
    Config().levelInfos_decode.infos.at(1)->unlockTips = {"local"};
    Config().chapterInfos.at(1).unlock = true;
    Config().AddWebLevelInfo_LimitTimeForName("02")->passLevelTime = 20;
    PropsHelper::SetProp(PropID::Glass, 50);
    Config().props.unlockDifferent = true;
    Config().props.unlcokHeads = {0, 5};
    Config().webMuseumThingsInfos.infos.at(1).unlock = true;
    Config().WriteMuseumAppearanceByID(lookHere, true);
    Floors().at(0).tableInfos.at(0).level = 8;
    Floors().at(0).admin_ID = 3;
    ASSERT_EQ(Download(), State::Success);
    EXPECT_EQ(Floors().size(), floorCount);
    StartDevice("second");

    EXPECT_TRUE(Picture(0).passLevel && Picture(1).unlockLevel);
    EXPECT_EQ(Picture(0).starCount, 3);
    EXPECT_TRUE(Picture(11).unlockLevel);
    EXPECT_EQ(Config().levelInfos_decode.infos.at(1)->unlockTips, std::vector<std::string>{"cloud"});
    EXPECT_TRUE(Config().chapterInfos.at(1).unlock && Config().chapterInfos.at(2).unlock);
    EXPECT_EQ(Config().GetWebLevelInfo_LimitTimeForName("02")->passLevelTime, 40);
    ASSERT_TRUE(Config().GetWebLevelInfo_LimitTimeForName("03")) << "which this device had not been offered";
    EXPECT_EQ(Config().GetWebLevelInfo_LimitTimeForName("03")->starCount, 2);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 9);
    EXPECT_EQ(PropsHelper::GetProp_MuseumCoin().ToString(), "700");
    EXPECT_EQ(Config().GetAllPetID(), std::vector{pet});
    EXPECT_TRUE(Config().props.unlockMuseum && Config().props.unlockDifferent);
    EXPECT_EQ(Config().props.unlcokHeads, (std::vector{0, 11}));
    EXPECT_FALSE(KeyValueUtils::HasKey("vip"));
    EXPECT_EQ(Config().museumAvatarSaveData.allGetCount, 4);
    EXPECT_TRUE(Config().webMuseumThingsInfos.infos.at(0).unlock);
    EXPECT_TRUE(Config().webMuseumThingsInfos.infos.at(1).unlock) << "its level would not give it again";
    EXPECT_TRUE(Config().HasMuseumAppearanceID(lookThere) && Config().HasMuseumAppearanceID(lookHere));
    EXPECT_EQ(Floors().at(0).tableInfos.at(0).level, 5);
    EXPECT_EQ(Floors().at(0).admin_ID, 0);
    EXPECT_EQ(Config().museumTaskSaveInfo.currentIndex, 2);
    EXPECT_EQ(Download(), State::SameVersion);
}

TEST_F(CloudSaveTest, AnUploadOverwritesMatchingLevelsAndKeepsWhatOnlyTheCloudHas) {
    cloud::SaveFile file;
    file.levelSaveInfos["Findobj"] = {{"01_renamed", true, true, 3}, {"999_future", true, true, 2}};
    file.propsInfo.intDic["UnlockMode"] = {8, 77};
    file.museumInfo.keyToJsonDic["MuseumFloorInfos"] =
        Concat(R"([{"id": )", Floors()[0].id, R"(, "tableInfos": [{"id": 101, "stage": 3, "level": 1}]}])");
    Floors()[0].tableInfos[0] = {.id = 101, .stage = 2, .level = 5, .unlock = true};
    file = Build(std::move(file));

    const auto& levels = file.levelSaveInfos["Findobj"];
    EXPECT_EQ(levels.size(), Config().findObjConfig.size() + 1);
    EXPECT_EQ(levels[0].levelName, Picture(0).levelName);
    EXPECT_EQ(levels[0].starCount, 0);
    EXPECT_EQ(levels[1].starCount, 2);
    EXPECT_TRUE(Config().props.unlockMuseum);
    EXPECT_EQ(Json::Parse(file.museumInfo.keyToJsonDic["MuseumFloorInfos"])->At(0)["tableInfos"].At(0).Dump(),
              R"({"id":101,"stage":3,"level":5,"unlock":true})");
}

TEST_F(CloudSaveTest, ABadTransferLeavesTheSavesByteForByteAndALaterOneWorks) {
    UploadAndChangeDevice();
    ExpectError("转换Save json出错");
    const auto before = SavedFiles();
    for (const Fault fault : {Fault::Fail, Fault::CutOff, Fault::Nonsense, Fault::Portal}) {
        cloud->SetFault(fault);
        EXPECT_EQ(Download(), State::Failed);
        EXPECT_EQ(SavedFiles(), before);
    }
    cloud->SetFault(Fault::None);
    EXPECT_EQ(Download(), State::Success);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 9);
}

TEST_F(CloudSaveTest, AMuseumThatTheCloudHasClosedCanBeOpenedAgain) {
    constexpr int lostFloor = 9;
    const int openStand = Floors().at(0).tableInfos.at(1).id;
    Floors().at(0).tableInfos.at(1).unlock = true;
    UploadAndChangeDevice();
    FloorInfo& floor = Floors().at(0);
    TableInfo& stand = floor.tableInfos.at(0);
    MuseumThingsInfo& exhibit = Config().webMuseumThingsInfos.infos.at(0);
    floor.unlock = stand.unlock = stand.isPlace = exhibit.unlock = exhibit.isPlace = true;
    exhibit.floorID = floor.id;
    exhibit.tableID = stand.id;
    stand.thingsInfo = exhibit;
    MuseumThingsInfo& upstairs = Config().webMuseumThingsInfos.infos.at(1);
    upstairs.unlock = upstairs.isPlace = true;
    upstairs.floorID = lostFloor;
    upstairs.tableID = openStand;
    SystemDefine::WriteMuseumTutorial(1);
    ASSERT_EQ(Download(), State::Success);

    EXPECT_FALSE(Floors().at(0).unlock);
    EXPECT_FALSE(Floors().at(0).tableInfos.at(0).isPlace) << "nobody would see what earns there";
    EXPECT_FALSE(Config().webMuseumThingsInfos.infos.at(0).isPlace);
    EXPECT_FALSE(Config().webMuseumThingsInfos.infos.at(1).isPlace) << "each floor numbers its stands alike";
    EXPECT_FALSE(SystemDefine::CompletedMuseumTutorial(1)) << "it pays for the first floor";
}

TEST_F(CloudSaveTest, AFloorThatIsPaidAndNotYetBuiltComesAlong) {
    Floors().at(0).showTime = true;
    UploadAndChangeDevice();
    ASSERT_FALSE(Floors().at(0).showTime);
    ASSERT_EQ(Download(), State::Success);
    EXPECT_TRUE(Floors().at(0).showTime);
    EXPECT_FALSE(Floors().at(0).unlock);

    Floors().at(0).unlock = true;
    ASSERT_EQ(Upload(), State::Success);
    StartDevice("third");
    SignIn();
    ASSERT_EQ(List(), State::HasSaveFile);
    ASSERT_EQ(Download(), State::Success);
    EXPECT_TRUE(Floors().at(0).unlock);
    EXPECT_FALSE(Floors().at(0).showTime);
}

TEST_F(CloudSaveTest, AFloorIsNotKeptWhenTheCoinsForItComeBack) {
    UploadAndChangeDevice();
    Floors().at(0).showTime = true;
    ASSERT_EQ(Download(), State::Success);
    EXPECT_FALSE(Floors().at(0).showTime);
}

TEST_F(CloudSaveTest, AStoredFileThatCannotBeReadIsNotReplaced) {
    SignIn();
    HttpReply stored{200, "<html>"};
    FakeHttp::Install().serve = [&](const HttpRequest& request) {
        EXPECT_NE(request.method, HttpMethod::Post);
        return request.url.ends_with("/books") ? HttpReply{200, R"({"code": 200, "result": [
            {"id": "book", "files": [{"name": "save", "url": "https://files.test/save"}]}]})"}
                                               : stored;
    };
    ExpectError("转换Save json出错");
    ASSERT_EQ(List(), State::HasSaveFile);
    EXPECT_EQ(Upload(), State::Failed);
    stored = {0, "", "timed out"};
    EXPECT_EQ(Upload(), State::Failed);
}

TEST_F(CloudSaveTest, AFirstUploadCreatesABookAndPostsTwoPartsIntoIt) {
    AccountManager::SavePlayerAccountInfo({1, "a/b", ""});
    host.On(5002, R"({"state": 1, "text": "t7"})");
    FakeHttp& web = FakeHttp::Install();
    web.serve = [](const HttpRequest& request) {
        return HttpReply{200, request.form.empty() ? R"({"result": "b?1", "code": 200})" : R"({"code": 200})"};
    };
    ASSERT_EQ(Upload(), State::Success);
    ASSERT_EQ(web.transfers.size(), 2);

    const HttpRequest& create = web.transfers[0]->request;
    EXPECT_EQ(create.method, HttpMethod::Put);
    EXPECT_EQ(create.url, cloud->Address() + "api/library/a%2Fb/book");
    EXPECT_EQ(create.body, R"({"name":"VistrelSave_0","version":0,"description":"Vexel Upload","extends":null})");

    const HttpRequest& upload = web.transfers[1]->request;
    EXPECT_EQ(upload.method, HttpMethod::Post);
    EXPECT_EQ(upload.url, create.url + "/b%3F1");
    EXPECT_EQ(upload.headers, (decltype(upload.headers){{"x-token", "t7"}}));
    std::string parts;
    for (const FormPart& part : upload.form)
        parts += Concat(part.name, " ", part.fileName, " ", part.contentType, ";");
    ASSERT_EQ(parts, "command file.dat application/json;syncOne save application/json;");
    EXPECT_EQ(upload.form[0].bytes,
              R"({"name":null,"version":0,"description":"Vexel Upload","extends":null,"deleteFiles":null})");
    std::string error;
    EXPECT_TRUE(cloud::ParseSaveFile(upload.form[1].bytes, error)) << error;
}

TEST_F(CloudSaveTest, ARefusedUploadSaysWhyAndMayBeTriedAgainAtOnce) {
    SignIn();
    ASSERT_EQ(Do([](auto report) { AccountManager::I().CreateSave(report); }), State::Success);
    ExpectError("UpdateSaveFileResponse 转换json出错");
    const std::pair<HttpReply, State> cases[] = {
        {{400, R"({"result":false,"code":400})"}, State::IllegalVersion}, {{400, ""}, State::Failed},
        {{200, R"({"result":false,"code":500})"}, State::Failed},         {{200, "<html>"}, State::Failed},
        {{200, R"({"result":true,"co)", "cut off"}, State::Failed},       {{0, "", "timed out"}, State::Failed}};
    FakeHttp& web = FakeHttp::Install();
    for (const auto& row : cases) {
        web.serve = [&](const HttpRequest&) { return row.first; };
        EXPECT_EQ(Upload(), row.second) << row.first.body;
        EXPECT_TRUE(AccountManager::CheckCanUpLoad());
    }
}

TEST_F(CloudSaveTest, AListingTakesTheFirstOfTheNewestBooksAndItsLastSave) {
    SignIn();
    FakeHttp::Install().serve = [](const HttpRequest&) {
        return HttpReply{200, R"({"code": 200, "result": [
            {"id": "old", "updatedAt": 1},
            {"id": "first", "updatedAt": 2,
             "files": [{"name": "save", "url": "a"}, {"name": "save", "url": "b"}, {"name": "other", "url": "c"}]},
            {"id": "second", "updatedAt": 2}]})"};
    };
    ASSERT_EQ(List(), State::HasSaveFile);
    const OnlineSaveInfo book = LoadRecord<OnlineSaveInfo>(AccountManager::OnlineSaveInfo_SaveKey).value();
    EXPECT_EQ(book.bookID, "first");
    EXPECT_EQ(book.saveInfoURL, "b");
}

TEST_F(CloudSaveTest, ClosingTheWindowDuringAStalledDownloadGivesTheBackKeyBack) {
    UploadAndChangeDevice();
    Tap("UIMenuWindow/Personal");
    Tap("UIPersonal2Window/Save");
    ASSERT_TRUE(Await([] { return Find("UIAccountWindow/Date"); }));
    cloud->SetFault(Fault::Stall);
    Tap("UIAccountWindow/DownLoad");
    Tap("UIAccountConfirmWindow/Confirm");
    WaitFor("UIAccountWindow/Busy");
    Back();
    Wait(1);
    Tap("UIAccountWindow/Close");
    WaitUntilGone("UIAccountWindow");

    cloud->SetFault(Fault::None);
    EXPECT_FALSE(Await([] { return PropsHelper::GetProp_Glass() == 9; }, 200));
    Back();
    WaitUntilGone("UIPersonal2Window");
}

TEST_F(CloudSaveTest, TheMenuShowsWhatADownloadHasBrought) {
    Config().levelInfos_decode.infos.at(0)->starCount = Config().levelBonusCfg.at(0).maxCount;
    UploadAndChangeDevice();
    EXPECT_FALSE(Find("MenuTopContent/Personal/RedDot"));
    Tap("UIMenuWindow/Personal");
    Tap("UIPersonal2Window/Save");
    ASSERT_TRUE(Await([] { return Find("UIAccountWindow/Date"); }));
    Tap("UIAccountWindow/DownLoad");
    Tap("UIAccountConfirmWindow/Confirm");
    WaitFor("UIAccountWindow/Busy");
    ASSERT_TRUE(Await([] { return Find("UIAccountWindow/Notice"); }));
    Back();
    EXPECT_FALSE(Find("UIAccountWindow/Notice"));
    Tap("UIAccountWindow/Close");
    WaitUntilGone("UIAccountWindow");

    EXPECT_EQ(TextOf(WaitFor("MenuTopContent/Shop")), "9");
    EXPECT_TRUE(Find("MenuTopContent/Personal/RedDot")) << "the stars have earned a picture";
}

TEST_F(CloudSaveTest, TheServerKeepsASaveOverARestartForItsOwnerAlone) {
    UploadAndChangeDevice();
    cloud.emplace(served, 0, dataFolder + "/store");
    StartDevice("second");
    host.Script(R"({"user": {"token": "somebody else's"}})");
    EXPECT_EQ(List(), State::Failed);
    EXPECT_EQ(Do([](auto report) { AccountManager::I().DeleteSave(report); }), State::Failed);
    EXPECT_EQ(Do([](auto report) { AccountManager::I().CreateSave(report); }), State::Failed);

    StartDevice("second");
    EXPECT_EQ(List(), State::HasSaveFile);
    EXPECT_EQ(Do([](auto report) { AccountManager::I().DeleteSave(report); }), State::Success);
    EXPECT_EQ(List(), State::NoSaveFile);
}

TEST_F(CloudSaveTest, ServersOnOneStoreLoseNothingOfEachOther) {
    const std::string store = dataFolder + "/store";
    CloudServer first(served, 0, store);
    UploadAndChangeDevice();
    const auto useOtherServer = [&](const CloudServer& server) {
        Settings::I().Override("account.url", server.Address());
    };
    useOtherServer(first);
    EXPECT_EQ(List(), State::HasSaveFile) << "it started before the upload to the other";
    PropsHelper::SetProp(PropID::Glass, 5);
    ASSERT_EQ(Upload(), State::Success);
    useOtherServer(*cloud);
    PropsHelper::SetProp(PropID::Glass, 1);
    ASSERT_EQ(List(), State::HasSaveFile);
    ASSERT_EQ(Download(), State::Success);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 5);

    std::string damaged = files::Read(store + "/accounts.json").value();
    damaged.pop_back();
    files::Replace(store + "/accounts.json", damaged);
    EXPECT_EQ(List(), State::NoSaveFile);
    ASSERT_EQ(Upload(), State::Success);
    EXPECT_EQ(files::Read(store + "/accounts.broken"), damaged);
}

TEST_F(CloudSaveTest, UploadsAreTenMinutesApart) {
    SignIn();
    ASSERT_EQ(Upload(), State::Success);
    clock->Skip(595);
    Wait(1.1);
    EXPECT_FALSE(AccountManager::CheckCanUpLoad());
    clock->Skip(5);
    Wait(1.1);
    EXPECT_TRUE(AccountManager::CheckCanUpLoad());
}

TEST_F(CloudSaveTest, AMuddledHostSignsNobodyIn) {
    std::optional<bool> signedIn;
    host.On(5001, R"({"state": 1, "text": "nonsense"})");
    AccountManager::I().Login(1, [&](bool success) { signedIn = success; });
    Frames(3);
    EXPECT_EQ(signedIn, false);
    EXPECT_FALSE(AccountManager::IsLoggedIn());
}

TEST_F(CloudSaveTest, OnlyASaveFileIsTakenForOne) {
    std::string error;
    for (const char* text :
         {"null", "[]", "{}", R"({"code": 500})", R"({"levelSaveInfos": {"Decode": 7}, "propsInfo": {}})"})
        EXPECT_FALSE(cloud::ParseSaveFile(text, error)) << text;
    EXPECT_TRUE(cloud::ParseSaveFile(R"({"levelSaveInfos": {"Decode": null}, "propsInfo": {}, "new": 1})", error));
}

TEST_F(CloudSaveTest, AFileOfVeryManyEntriesDoesNotHoldUpTheGame) {
    std::string text = R"({"levelSaveInfos": {}, "propsInfo": {"normalProps": {"0": 7)";
    for (int id = 1; text.size() < 2'000'000; ++id)
        text += Concat(",\"", id, "\":7");
    std::string error;
    const std::clock_t start = std::clock();
    EXPECT_TRUE(cloud::ParseSaveFile(text + "}}}", error)) << error;
    EXPECT_LT(std::clock() - start, 10 * CLOCKS_PER_SEC);
}

TEST_F(CloudSaveTest, PetsComeOnlyInNumbersThatTheirWindowCanShow) {
    cloud::SaveFile file;
    for (int index = 1; index <= 40'000; ++index)
        file.propsInfo.pets[index] = Config().MuseumPetDataConfigs.at(0).id;
    cloud::DownLoadSaveFile(file);
    EXPECT_EQ(Config().props.petItems.size(), 1000);
}

TEST(Addresses, SecretsGoOnlyToHttpsOrTheLoopback) {
    for (const char* url : {"https://a.test/x", "http://127.0.0.1:80/x", "http://127.0.0.1"})
        EXPECT_TRUE(IsPrivateAddress(url)) << url;
    for (const char* url : {"", "http://a.test", "http://127.0.0.1.a.test/", "http://127.0.0.1:1@a.test/", "file:///x"})
        EXPECT_FALSE(IsPrivateAddress(url)) << url;
}

TEST_F(CloudSaveTest, FuzzedFilesAreRefusedOrAppliedAndLeaveAGameThatStarts) {
    ExpectError("Json转换失败");
    cloud::SaveFile sound = Build();
    sound.museumInfo.keyToJsonDic["MuseumAvatar"] = "{";
    cloud::DownLoadSaveFile(sound);
    Fuzz(ToJsonText(sound), 150, [](std::string_view damaged) {
        std::string error;
        const std::optional<cloud::SaveFile> file = cloud::ParseSaveFile(damaged, error);
        if (const SaveStore::Batch frame; file)
            cloud::DownLoadSaveFile(*file);
        return file.has_value();
    });
    StartDevice("first");
}

} // namespace
} // namespace vistrel
