/*
 * Checks how house ads are chosen, spaced and shown: the condition language of a filter, the
 * loading of the ad list, the rotation, and the card that displays an ad. A test starts a load,
 * answers the recorded web requests by their index, and then asks the manager for ads. The manager
 * is a singleton, so its channel and list are state shared by the steps of a test. Requests are
 * numbered in the order they were made, which puts the list at 0 and pictures after it, so an
 * added request shifts the later indexes.
 */
#include "engine/data/Settings.h"
#include "engine/input/Device.h"
#include "engine/io/Resources.h"
#include "engine/script/Pilot.h"
#include "engine/ui/Image.h"
#include "shell/ads/AdFilter.h"
#include "shell/ads/BlockAdManager.h"
#include "shell/ads/HostAds.h"
#include "shell/ads/NativeAdView.h"
#include "support/FakeHttp.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

TEST(AdFilterTest, ConditionsHoldFailOrAreRefused) {
    // The empty country stands for a value that is not known: with it =, > and <= all fail, and
    // only != holds.
    const AdFilter filter(
        {{"lang", "de"}, {"level", "12"}, {"version", "1.10.0"}, {"channel", "My Store"}, {"country", ""}});
    // An empty optional is the expected answer for a condition that is refused, as distinct from
    // one that is false.
    const std::optional<bool> broken;
    // The rows pin down the grammar. Versions compare part by part, so 1.10.0 is above 1.9 and
    // equals 1.10. The operator and binds tighter than or, so "lang = de or lang = en and level =
    // 1" is true for de at level 12, while the brackets in the next row make it false. The
    // operator not covers just the comparison after it. An unknown name such as age refuses the
    // whole condition, even where the left side of the or already holds.
    const std::pair<std::string, std::optional<bool>> cases[] = {
        {" ", true},
        {"lang = DE", true},
        {"lang!=de", false},
        {"level>=12 and level<=12 and level>9 and level<100", true},
        {"version > 1.9 and version = 1.10", true},
        {"channel = \"my store\"", true},
        {"lang in (en, de) and not level in (1)", true},
        {"lang = de or lang = en and level = 1", true},
        {"(lang = de or lang = en) and level = 1", false},
        {"not lang = de or level = 12", true},
        {"NOT (lang = de OR level = 1)", false},
        {"country = US or country > 1 or country <= 1", false},
        {"country != US", true},
        {"lang = de or age > 3", broken},
        {"level > many", broken},
        {"level 12", broken},
        {"level =", broken},
        {"lang == de", broken},
        {"lang = de and", broken},
        {"lang = de level = 1", broken},
        {"(lang = de", broken},
        {"lang in ()", broken},
        {"lang = \"de", broken},
        {std::string(100'000, '('), broken},
    };
    for (const auto& [condition, expected] : cases) {
        std::string problem;
        // The cut to 80 characters keeps a failure readable for the row of 100,000 brackets.
        EXPECT_EQ(filter.Matches(condition, &problem), expected) << condition.substr(0, 80);
        // The problem text must be filled exactly when the condition is refused, so a plain false
        // leaves it empty.
        EXPECT_EQ(problem.empty(), expected.has_value());
    }
}

// Only a and b can reach an English player in the channel shop at level 0. The other three drop
// out through a language that does not match, a condition that cannot be read, and a link that is
// not a web address.
constexpr const char* list = R"({"offset": 2, "interval": [3, 4], "ads": [
    {"pkg": "a", "image": "https://x.test/a.png", "link": "https://x.test/a", "texts": {"en": {"Caption": "Tiles"}}},
    {"pkg": "b", "image": "ui/owl", "link": "https://x.test/b", "filter": "channel = shop and level = 0"},
    {"pkg": "others", "image": "ui/owl", "link": "https://x.test/c", "filter": "lang != en"},
    {"pkg": "broken", "image": "ui/owl", "link": "https://x.test/d", "filter": "lang ="},
    {"pkg": "unsafe", "image": "ui/owl", "link": "file:///etc/passwd"}]})";

class HouseAdsTest : public GameTest {
public:
    static BlockAdManager& Manager() { return BlockAdManager::I(); }

    void Load() {
        Settings::I().Override("houseAds.url", "https://x.test/list");
        Manager().SetChannel("shop");
        Manager().StartLoadAds();
        // The second start comes while the first request is still open and must join it; the first
        // test counts one transfer.
        Manager().StartLoadAds();
    }

    // Throws if the request was never made. The frames after the answer give the game time to take
    // it in.
    void Reply(size_t transfer, const HttpReply& reply) {
        FakeHttp::Answer(*web.transfers.at(transfer), reply);
        Frames(3);
    }

    FakeHttp& web = FakeHttp::Install();
};

TEST_F(HouseAdsTest, TheAdsForThisPlayerComeInRotationAndApart) {
    Load();
    ASSERT_EQ(web.transfers.size(), 1u);
    EXPECT_EQ(web.transfers[0]->request.url, "https://x.test/list?appId=k3n9qzx2lb7wym4cj8rd5ua6");
    EXPECT_FALSE(Manager().CanPlaceCards());
    Reply(0, {200, list});

    ASSERT_TRUE(Manager().CanPlaceCards());
    std::string order;
    std::set<int> slots;
    for (int i = 0; i < 40; ++i) {
        order += Manager().Ads.Next()->pkg;
        // Offset 2 plus an interval of 3 or 4 gives the slots 5 and 6, and forty draws make it
        // very unlikely that one is missed.
        slots.insert(Manager().Ads.NextIndex(Manager().Ads.Offset));
    }
    EXPECT_EQ(order.substr(0, 5), "ababa");
    EXPECT_EQ(slots, (std::set{5, 6}));

    Manager().SetChannel("elsewhere"); // as when the host names the channel later
    // The new channel rules out b without another answer from the web, so a follows itself.
    EXPECT_EQ(Manager().Ads.Next()->pkg, Manager().Ads.Next()->pkg);
}

TEST_F(HouseAdsTest, WithoutAListTheShippedOneHoldsAndWithoutAnAdNoCardIsPlaced) {
    Load();
    // A reply with status 200 still counts as failed when its body is not a list.
    Reply(0, {200, "<html>"});
    EXPECT_FALSE(Manager().adsReady);
    EXPECT_EQ(Manager().Ads.Next(), nullptr);

    Resources::I().Override("Configs/BlockAds", list);
    Load();
    // The failed first load did not block a new one, hence transfer 1. The list in the resources
    // takes over when the web has none.
    Reply(1, {503});
    EXPECT_TRUE(Manager().adsReady);
}

TEST_F(HouseAdsTest, ACardShowsItsAdOpensItsLinkAndIgnoresThePictureOfAnEarlierOne) {
    Load();
    Reply(0, {200, list});
    Node& card = Make(R"({"Canvas": {}, "children": [{"use": "Parts/NativeAdView"}]})").ChildAt(0);
    NativeAdView& view = *card.Get<NativeAdView>();
    const Image& picture = *card.Child<Image>("picture");
    const BlockAds::BlockAd* remote = Manager().Ads.Next();
    const std::string png = Pixels{1, 1, {255, 0, 0, 255}}.EncodePng();

    view.SetAd(remote);
    // A picture that cannot be decoded stays hidden, and setting the same ad again asks for it
    // anew as transfer 2.
    Reply(1, {200, "no picture"});
    EXPECT_FALSE(picture.IsRunning());
    view.SetAd(remote);
    Reply(2, {200, png});
    ASSERT_TRUE(picture.IsRunning());
    EXPECT_EQ(Pilot::TextOf(*card.Child("caption")), "Tiles");

    view.SetAd(remote);
    // The card moves on to b while the picture of a is still under way. The late answer must not
    // replace the owl, and a tap must open the link of b.
    view.SetAd(Manager().Ads.Next());
    Reply(3, {200, png});
    EXPECT_EQ(picture.sprite->name, "owl");
    Pilot().Tap(card);
    EXPECT_EQ(Device::I().OpenedLinks(), std::vector<std::string>{"https://x.test/b"});
}

TEST_F(HouseAdsTest, TheHostsCardsCannotNameAFileElsewhere) {
    const auto cards = MsgAd::Parse(R"({"tag": "story", "adList": [{"image": "a.png"}, {"image": "../save"}]})");
    ASSERT_TRUE(cards);
    EXPECT_EQ(cards->adList.at(0).image, "a.png");
    // The path that climbs out of its folder is emptied, but its card stays in the list, so the
    // indexes do not shift.
    EXPECT_EQ(cards->adList.at(1).image, "");
    EXPECT_FALSE(MsgAd::Parse("[1]"));
    EXPECT_FALSE(MsgAdUpdate::Parse(R"({"tag": "story"})").value().adInfo);
}

} // namespace
} // namespace vistrel
