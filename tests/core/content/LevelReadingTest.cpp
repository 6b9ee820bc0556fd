#include "core/content/ContentTest.h"
#include "host/text/I18n.h"

namespace vistrel {
namespace {

using Names = std::vector<std::string>;

class LevelReadingTest : public ContentTest {
public:
    // Saves the level "1" of a group, and loads its bundle.
    ABAssetPtr Provide(std::string_view group, const std::vector<tools::ZipEntry>& entries) {
        const std::string name = ResourcesUtils::GetLevelAssetCompletelyName("1", group);
        Save(name, tools::PackZip(entries));
        const ABAssetPtr asset = ResourcesUtils::GetABAsset(name, group);
        asset->UnloadAsset();
        asset->StartDownload();
        Frames(2);
        EXPECT_TRUE(asset->IsValid()) << "loading from disk takes two frames, every time";
        return asset;
    }

    void Receive(const SpriteList& sprites) {
        ++answers;
        names.clear();
        for (const SpritePtr& sprite : sprites)
            names.push_back(sprite->name);
    }

    int FramesUntilAnswer() {
        int frames = 0;
        for (answers = 0; answers == 0 && frames < 100; ++frames)
            Frames(1);
        return frames;
    }

    int answers = 0;
    Names names;
};

TEST_F(LevelReadingTest, ThePicturesArriveOneAFrameAfterTheBundlesOwnSprites) {
    const char* description = R"({"width": 9, "part": [{"name": "a", "dx": -4}, {"name": "own"}]})";
    const ABAssetPtr asset = Provide("FindHide", {{"c_maintexture.png", Png(3)},
                                                  {"config.json", description},
                                                  {"a.png", Png(1)},
                                                  {"chime.wav", "RIFF"},
                                                  {"unused.png", Png(2)},
                                                  {"a-d.png", Png(2)},
                                                  {"maintexture2.png", Png(2)},
                                                  {"sprites/own.png", Png(4)}});
    std::shared_ptr<const LevelTextureConfig> config;
    TextureManager::I().GetLevelAsset(window, "1", "FindHide", [&](const SpriteList& sprites, auto described) {
        Receive(sprites);
        config = described;
    });
    asset->StartDownload();
    ResourcesUtils::ClearAssetDic(); // the reader has what it needs
    EXPECT_EQ(FramesUntilAnswer(), 1 + 5) << "the bundle, and five pictures";
    EXPECT_EQ(names, (Names{"own", "c_maintexture", "a", "unused", "a-d", "maintexture2"}));
    ASSERT_TRUE(config);
    EXPECT_EQ(config->width, 9);
    EXPECT_EQ(config->part.at(0).dx, -4);
    EXPECT_FALSE(TextureManager::I().GetLevelAsset(window, "1", "FindObj", {}));
}

TEST_F(LevelReadingTest, AScenesSkeletonsAreSkippedAndItsTipsFollowTheLanguage) {
    const std::string english = R"({"type": "English", "contexts": [{"name": "owl", "context": "Look up"}]})";
    const std::string chinese = R"({"type": "ChineseSimplified"})";
    const struct {
        SystemLanguageExtend language;
        std::string tips;
        const char* chosen;
    } cases[] = {
        {SystemLanguageExtend::Chinese, english + "," + chinese, "ChineseSimplified"},
        {SystemLanguageExtend::ChineseSimplified, chinese + "," + english, "ChineseSimplified"},
        {SystemLanguageExtend::Thai, english + "," + chinese, "English"},
        {SystemLanguageExtend::Thai, chinese, "none"},
    };
    for (const auto& c : cases) {
        I18n::I().SetCurrentLanguageExtend(c.language);
        Provide("Decode", {{"config.json", R"({"mainName": "a", "clipInfos": [{"clipName": "b"}]})"},
                           {"sprites/own.png", Png(1)},
                           {"tips.json", "[" + c.tips + "]"},
                           {"tipsSort.json", R"(["owl"])"},
                           {"cat_ske.json", "{}"},
                           {"cat_tex.png", Png(1)},
                           {"a.png", Png(1)},
                           {"b.png", Png(1)}});
        TextureManager::I().GetLevelAsset_Decode(window, "1", [&](auto& sprites, auto tree, auto tips, auto& order) {
            Receive(sprites);
            EXPECT_TRUE(tree);
            EXPECT_EQ(tips ? tips->type : "none", c.chosen);
            EXPECT_EQ(order, Names{"owl"});
        });
        EXPECT_EQ(FramesUntilAnswer(), 3);
        EXPECT_EQ(names, (Names{"own", "a", "b"}));
    }
}

TEST_F(LevelReadingTest, ABrokenDescriptionIsAnsweredOnceWithNothingAndLeavesTheCache) {
    ExpectError("Vexel:TextureManager Exception:");
    for (const tools::ZipEntry& description :
         {tools::ZipEntry{"_Config.json", "{oops"}, tools::ZipEntry{"_Config.json", "7"},
          tools::ZipEntry{"b.png", Png(1)}}) {
        const ABAssetPtr asset = Provide("BigMap", {description, {"a.png", Png(1)}});
        TextureManager::I().GetLevelAsset_BigMap(window, "1", [&](const SpriteList& sprites, auto tree) {
            Receive(sprites);
            EXPECT_FALSE(tree);
        });
        FramesUntilAnswer();
        Frames(5);
        EXPECT_EQ(answers, 1);
        EXPECT_TRUE(names.empty());
        EXPECT_FALSE(files::Exists(ResourcesUtils::GetSavedPathByName(asset->Name())));
    }
}

TEST_F(LevelReadingTest, ACallbackThatThrowsIsNotCalledAgainAndABrokenPictureIsLeftOut) {
    ExpectError("the window is broken");
    ExpectError("LoadImage failed");
    Provide("FixGame", {{"config.json", "{}"}, {"bad.png", "GIF"}, {"a.png", Png(1)}});
    TextureManager::I().GetLevelAsset_FixGame(window, "1", [&](const SpriteList& sprites, auto, auto) {
        Receive(sprites);
        throw std::runtime_error("the window is broken");
    });
    Frames(10);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(names, Names{"a"});
}

TEST_F(LevelReadingTest, AWindowThatHasGoneIsNotCalled) {
    Provide("BigMap", {{"_Config.json", "{}"}, {"a.png", Png(1)}});
    TextureManager::I().GetLevelAsset_BigMap(Object(), "1", [&](const SpriteList& sprites, auto) { Receive(sprites); });
    Frames(5);
    EXPECT_EQ(answers, 0);
}

TEST_F(LevelReadingTest, APuzzleTakesOnlyReadySpritesInOneStep) {
    Provide("ClassicPuzzle", {{"config.json", R"({"height": 5})"},
                              {"other.png", Png(1)},
                              {"sprites/a.png", Png(1)},
                              {"sprites/b.png", Png(1)}});
    TextureManager::I().GetLevelAsset_ClassicPuzzle(window, "CP1", [&](const SpriteMap& sprites, auto config) {
        ++answers;
        EXPECT_TRUE(sprites.size() == 2 && sprites.contains("a") && sprites.contains("b"));
        EXPECT_EQ(config->height, 5);
    });
    EXPECT_EQ(FramesUntilAnswer(), 1);
}

} // namespace
} // namespace vistrel
