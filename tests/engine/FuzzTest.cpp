#include "core/config/LevelRecords.h"
#include "engine/audio/AudioClip.h"
#include "engine/draw/Sprite.h"
#include "engine/io/Resources.h"
#include "engine/scene/Templates.h"
#include "support/Damage.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

using FuzzTest = GameTest;

TEST_F(FuzzTest, JsonThatIsReadCanBeWrittenAndReadAgain) {
    const char* sound = R"({"a": [1, -2.5e3, true, null], /* why */ "b": {"c": "d\u00e9\n", "e": [[], {}]}})";
    Fuzz(sound, 5000, [](std::string_view damaged) {
        const std::optional<Json> json = Json::Parse(damaged);
        if (json) {
            EXPECT_EQ(Json::Parse(json->Dump()), json) << damaged;
        }
        return json.has_value();
    });
}

TEST_F(FuzzTest, ARecordThatIsReadSurvivesBeingSaved) {
    const ChapterConfig chapter{.chapterID = 2, .levels = {{1, "Attic", "01_attic"}, {2, "Jungle", "02_jungle"}}};
    Fuzz(ToJsonText(chapter), 3000, [](std::string_view damaged) {
        const std::optional<ChapterConfig> read = ParseRecord<ChapterConfig>(damaged);
        if (read) {
            EXPECT_TRUE(SameRecord(ParseRecord<ChapterConfig>(ToJsonText(*read)), read)) << damaged;
        }
        return read.has_value();
    });
}

TEST_F(FuzzTest, ADamagedTemplateCanStillBeShown) {
    const char* sound = R"({"size": [600, 400], "Image": {"sprite": "ui/button_orange"}, "children": [
        {"use": "Parts/Button", "pos": [-200, 80], "scale": 1.5, "set": {"Text": {"Label": {"size": 54}}}},
        {"size": [300, 90], "Label": {"text": "<b>One</b> <size=30>two</size>", "size": 40}}]})";
    ExpectError("");
    Fuzz(sound, 1500, [&](std::string_view damaged) {
        const std::unique_ptr<Node> original = Templates::I().Parse(damaged, "Fuzzed");
        Node& instance = original->Clone(Scene::Root());
        Frames();
        instance.Destroy();
        return !original->Children().empty();
    });
}

TEST_F(FuzzTest, APictureIsRefusedOrHasAllItsPixels) {
    const Pixels sound{8, 6, std::vector<uint8_t>(8 * 6 * 4, 200)};
    Fuzz(sound.EncodePng(), 3000, [](std::string_view damaged) {
        const std::optional<Pixels> pixels = Pixels::Decode(damaged);
        if (pixels) {
            EXPECT_EQ(pixels->rgba.size(), size_t{4} * pixels->width * pixels->height);
        }
        return pixels.has_value();
    });
}

TEST_F(FuzzTest, ASoundIsRefusedOrHasALength) {
    Fuzz(Resources::I().Read("AudioClip/click")->substr(0, 200), 3000, [](std::string_view damaged) {
        const AudioClipPtr clip = AudioClip::FromBytes("fuzzed", std::string(damaged));
        if (clip) {
            EXPECT_GT(clip->length, 0);
        }
        return clip != nullptr;
    });
}

} // namespace
} // namespace vistrel
