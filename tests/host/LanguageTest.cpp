#include "engine/io/Resources.h"
#include "engine/text/Fonts.h"
#include "engine/ui/Label.h"
#include "host/text/Localization.h"
#include "host/text/PreferredSizeLimiter.h"
#include "host/text/R.h"
#include "host/text/TextHolders.h"
#include "host/text/TextKeySet.h"
#include "support/GameTest.h"
#include "support/Wire.h"

namespace vistrel {
namespace {

using Language = SystemLanguageExtend;
using Items = LanguageTextAsset::Items;

std::string File(std::string_view hex) {
    return std::string(AsText(Hex(hex)));
}

class LanguageTest : public GameTest {
public:
    // Thai lacks the key "Bye".
    static std::unique_ptr<ITextHolder> SmallSet() {
        const auto write = LanguageTextAsset::Writer;
        const FilePackageTextAsset::FileHandle files[] = {
            {"i18n", write({{"Thai", "ไทย"}, {"English", "English"}, {"Arabic", "العربية"}})},
            {"English", write({{"Hi", "Hello"}, {"Bye", "Bye"}, {"Count", "{0} of {1}"}, {"Null", std::nullopt}})},
            {"Arabic", write({{"Hi", "مرحبا"}, {"Bye", "وداعا"}})},
            {"Thai", write({{"Hi", "สวัสดี"}})}};
        return std::make_unique<TextAssetTextHolder>(FilePackageTextAsset::Writer(files));
    }

    static void UseSmallSet() { I18n::I().Init(SmallSet(), Language::English); }
    static void Switch(Language language) { I18n::I().SetCurrentLanguageExtend(language); }
    static std::string Shown(const Node& node) { return node.Get<Label>()->Text(); }

    Object owner;
};

TEST_F(LanguageTest, LanguageFilesRoundTripUpToTheirLimits) {
    const Items items = {
        {"", ""}, {"none", std::nullopt}, {"键", "ไทย العربية"}, {std::string(255, 'k'), std::string(65534, 'v')}};
    EXPECT_EQ(LanguageTextAsset::Reader(LanguageTextAsset::Writer(items)), items);
    EXPECT_EQ(LanguageTextAsset::Writer({{"a", "bc"}}), File("51 4C 54 41 01 00 00 00 00 01 03 00 61 62 63"));
    EXPECT_EQ(ErrorOf([] { LanguageTextAsset::Writer({{std::string(256, 'k'), ""}}); }),
              "Key length: 256, It is bigger.");
    EXPECT_EQ(ErrorOf([] { LanguageTextAsset::Writer({{"k", std::string(65535, 'v')}}); }),
              "Value length: 65536, It is bigger.");
}

TEST_F(LanguageTest, OddLanguageFiles) {
    const auto read = [](std::string_view hex) { return LanguageTextAsset::Reader(File(hex)); };
    EXPECT_EQ(read("51 4C 54 41 01 00 00 00"), Items());
    EXPECT_EQ(read("51 4C 54 41 02 00 00 00 00 01 01 00 61"), Items());
    EXPECT_EQ(read("51 4C 54 41 01 00 00 00 07 09 09 00 00 01 01 00 61"), (Items{{"a", ""}}));
    EXPECT_THROW(read("51 4C 54 41 01 00 00 00 00 01 03 00 61 62"), std::out_of_range);
    EXPECT_EQ(ErrorOf([&] { read("51 4C 54 42 01 00 00 00"); }), "LanguageTextAsset not supported.");
}

TEST_F(LanguageTest, PackagesHoldTheirFilesEndToEnd) {
    std::vector<FilePackageTextAsset::FileHandle> files = {{"i18n", "0123456789"}, {"English", std::string(20, 'e')}};
    std::string blob = FilePackageTextAsset::Writer(files);
    EXPECT_EQ(blob.size(), 63u);
    EXPECT_EQ(blob[8], 21);
    EXPECT_EQ(blob.substr(33, 11), "0123456789e");

    const auto fileOf = [](std::string package, const std::string& name) {
        FilePackageTextAsset::Reader reader(std::move(package));
        reader.ReadHeader();
        return std::string(reader.GetFile(name));
    };
    EXPECT_THROW(fileOf(blob.substr(0, 62), "English"), std::invalid_argument);
    EXPECT_THROW(fileOf(blob.substr(0, 30), "i18n"), std::out_of_range);
    blob[4] = 2;
    EXPECT_THROW(fileOf(blob, "i18n"), std::out_of_range);

    files.push_back({std::string(300, 'n'), "long name"});
    files.push_back({"i18n", "again"});
    EXPECT_EQ(fileOf(FilePackageTextAsset::Writer(files), files[2].Name), "long name");
    EXPECT_EQ(fileOf(FilePackageTextAsset::Writer(files), "i18n"), "again");
}

TEST_F(LanguageTest, CodesAndNamesGiveTheirLanguages) {
    EXPECT_EQ(Language::All().size(), 45u);
    for (const Language* language : Language::All()) {
        EXPECT_EQ(Language::FromCode(language->Code()).LocalName, language->LocalName);
        EXPECT_TRUE(Language::CreateFrom(language->Name, true) == *language) << language->Name;
    }
    for (const auto& [code, name] : {std::pair{10, "English"},
                                     {40, "ChineseSimplified"},
                                     {42, "Hindi"},
                                     {100, ""},
                                     {251658242, "Malay"},
                                     {251658243, "Unknown"},
                                     {-1, "Unknown"}})
        EXPECT_EQ(Language::FromCode(code).Name, name);
    EXPECT_EQ(Language::FromCode(42).LocalName, "Hindi");
    EXPECT_EQ(Language::Malay.ToSystemLanguage(), SystemLanguage::Unknown);
    EXPECT_TRUE(Language::CreateFrom("english", false) == Language::Unknown);
    EXPECT_EQ(ErrorOf([] { Language::CreateFrom("english", true); }), "Unknown language: english");
}

TEST_F(LanguageTest, TheFirstKnownLocaleChoosesTheLanguage) {
    for (const auto& [locales, name] : {std::pair{"fr_CA.UTF-8:en_US", "French"},
                                        {"xx-YY:de-AT", "German"},
                                        {"zh_TW", "ChineseTraditional"},
                                        {"zh", "ChineseTraditional"},
                                        {"ZH_cn.UTF-8", "ChineseSimplified"},
                                        {"C.UTF-8:hi_IN", "Hindi"},
                                        {"ca_ES@valencia", "Catalan"},
                                        {"", "English"}}) {
        SystemLocales::I().list.clear();
        for (const std::string& locale : Split(locales, ':'))
            SystemLocales::I().list.push_back(Locale::Parse(locale));
        EXPECT_EQ(RequestSystemLanguage::CurrentSystemLanguage(false).Name, name) << locales;
    }
}

TEST_F(LanguageTest, ADeviceLanguageThatIsNotOfferedFallsBackToEnglish) {
    for (const auto& [locale, text] : {std::pair{"zh_CN", "购买"}, {"fo_FO", "Buy"}}) {
        Restart();
        SystemLocales::I().list = {Locale::Parse(locale)};
        I18n::Replace(std::make_unique<I18n>());
        EXPECT_EQ(I18n::I().GetText(R::Strings::Desk_Buy), text);
    }
    EXPECT_EQ(I18n::I().CurrentLanguage(), SystemLanguage::English);
}

TEST_F(LanguageTest, EveryKeyHasATextInEveryShippedLanguage) {
    const auto all = I18n::I().CurrentHolder().RequestAllTexts();
    EXPECT_GE(all.size(), 4u);
    for (const auto& [language, texts] : all)
        for (const char* key : R::allKeys)
            ASSERT_TRUE(texts.contains(key) && !texts.at(key)->empty()) << language.Name << " lacks " << key;
}

TEST_F(LanguageTest, LookUpsTellWhatIsMissing) {
    UseSmallSet();
    I18n& texts = I18n::I();
    EXPECT_EQ(texts.CurrentHolder().Languages().at(0).Name, "Thai");
    EXPECT_EQ(texts.GetFormattedText("Count", 1, "two"), "1 of two");
    EXPECT_EQ(texts["Null"], "");
    EXPECT_EQ(ErrorOf([&] { texts.GetText("Gone"); }), "Gonenot found.");
    EXPECT_EQ(ErrorOf([&] { texts.GetText("Hi", "extra"); }), "not found ext: extra");
    EXPECT_FALSE(texts.GetTextOrNull("Gone") || texts.GetTextOrNull("Hi", "extra"));

    texts.AddExt("extra", std::make_unique<ResourcesTextHolder>());
    EXPECT_EQ(texts.GetText("Desk_Buy", "extra") + texts.GetText("Hi", "extra"), "Buy");
    texts.RemoveExt("extra");
    EXPECT_FALSE(texts.GetTextOrNull("Desk_Buy", "extra"));

    texts.Init(Language::German);
    EXPECT_EQ(texts["Hi"], "Hello");
    Switch(Language::German);
    EXPECT_ANY_THROW(texts["Hi"]);
    Switch(Language::English);
    EXPECT_EQ(texts["Hi"], "Hello");

    Resources::I().Override("VexelI18n/i18n", LanguageTextAsset::Writer({{"Elvish", ""}}));
    EXPECT_EQ(ErrorOf([] { ResourcesTextHolder(); }), "Unknown language: Elvish");
}

TEST_F(LanguageTest, AChangeReachesEveryLabelAndListenerPastOnesThatFail) {
    UseSmallSet();
    const Node& panel = Make(R"({"children": [
        {"Label": {}, "Localization": {"key": "Bye"}}, {"Label": {}, "TextKeySet": {"key": "Bye"}},
        {"Label": {}, "TextKeySet": {"key": "Hi"}}, {"Label": {}, "Localization": {"key": "Hi"}, "active": false},
        {"Label": {"text": "-"}, "Localization": {"key": "Hi", "enabled": false}},
        {"Label": {"text": "-"}, "TextKeySet": {"key": "Hi", "needSetKey": false}},
        {"Label": {}, "Localization": {"key": "Bye", "immuneError": true}}]})");
    const auto shown = [&] {
        std::string all;
        for (const auto& child : panel.Children())
            all += Shown(*child) + "|";
        return all;
    };
    int changes = 0;
    I18n::I().OnLanguageChanged.Add(owner, [&](const IConfigures& change) { changes += change.LanguageChange; });
    Frames();
    Switch(Language::English);
    EXPECT_EQ(shown(), "Bye|Bye|Hello||-|-|Bye|");

    ExpectError("Byenot found.");
    Switch(Language::Thai);
    EXPECT_EQ(shown(), "Bye|Bye|สวัสดี|สวัสดี|-|-||");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Fonts::I().Language(), "th");
}

TEST_F(LanguageTest, ArabicAndThaiGetTheirHooks) {
    UseSmallSet();
    TextKeySet::RegistArbicHandle([](const std::string& text) { return text + "!"; });
    const Node& plain = Make(R"({"Label": {}, "TextKeySet": {"key": "Hi"}})");
    const Node& rich = Make(R"({"Label": {"font": "Own"}, "TMPKeySet": {"key": "Hi"}})");
    const Node& directed = Make(R"({"Label": {}, "Localization": {"key": "Hi", "holderType": 4}})");
    const Node& transformed = Make(R"({"Label": {}, "Localization": {"key": "Hi"}})");
    std::string handed;
    transformed.Get<Localization>()->transformText = [&](Localization&, const std::string& text) { handed = text; };

    Switch(Language::Arabic);
    EXPECT_EQ(Shown(plain), "مرحبا!");
    EXPECT_EQ(Shown(rich), "مرحبا");
    EXPECT_EQ(Shown(transformed) + "|" + handed, "|مرحبا");
    EXPECT_EQ(rich.Get<Label>()->style.font, "Own");
    EXPECT_EQ(directed.Get<Label>()->style.direction, TextDirection::RightToLeft);

    TMPKeySet::RegistThaiFont("Thai", "Main");
    Switch(Language::Thai);
    EXPECT_EQ(rich.Get<Label>()->style.font, "Thai");
    EXPECT_EQ(directed.Get<Label>()->style.direction, TextDirection::Auto);
    Switch(Language::English);
    EXPECT_EQ(rich.Get<Label>()->style.font, "Main");
}

TEST_F(LanguageTest, PlaceholdersAreFilledOnlyWhenThereAreEnoughArguments) {
    for (const auto& [text, index] :
         {std::pair{"{0} {2:N2}", 2}, {"plain {x} {3", -1}, {"{1,5}", 1}, {"{99999999999}", -1}})
        EXPECT_EQ(TextKeySet::GetMaxPlaceholderIndex(text), index) << text;
    EXPECT_EQ(TextKeySet::GetFormartStr("{{a}}", {}), "{a}");

    UseSmallSet();
    const Node& node = Make(R"({"Label": {}, "TextKeySet": {"key": "Count"}})");
    node.Get<TextKeySet>()->RefreshText({3, "ten"});
    EXPECT_EQ(Shown(node), "3 of ten");
    node.Get<TextKeySet>()->RefreshText({3});
    EXPECT_EQ(Shown(node), "{0} of {1}");
}

TEST_F(LanguageTest, TheLimiterKeepsABoxBetweenItsBounds) {
    struct Wish : Graphic {
        void Draw(DrawList&) override {}
        Vec2 PreferredSize() override { return {length, length}; }
        float length = 0;
    };
    Node& node = Make(R"({"PreferredSizeLimiter": {}})");
    Wish& wish = node.Add<Wish>();
    auto& limiter = *node.Get<PreferredSizeLimiter>();
    const float cases[][4] = {{100, 50, 70, 100}, {100, 50, 420, 100}, {0, 300, 420, 300}, {0, 300, 80, 80},
                              {120, 0, 80, 120},  {120, 0, 420, 420},  {0, -1, 420, 33}};
    for (const auto& [min, max, preferred, expected] : cases) {
        wish.length = preferred;
        for (const Vec2 axis : {Vec2{1, 0}, Vec2{0, 1}}) {
            node.SetSize({33, 33});
            limiter.minSize = axis * min;
            limiter.maxSize = axis * max;
            Frames();
            EXPECT_EQ(node.Size(), (axis * expected + Vec2{axis.y, axis.x} * 33)) << min << ' ' << max;
        }
    }
}

} // namespace
} // namespace vistrel
