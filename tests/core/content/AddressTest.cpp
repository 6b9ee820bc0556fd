#include "core/content/AddressUtils.h"
#include "core/content/ContentTest.h"
#include "engine/io/Resources.h"

namespace vistrel {
namespace {

class AddressTest : public ContentTest {
public:
    AddressTest() {
        Resources::I().Override("Addresses", R"([{"key": "map1", "location": "https://maps.test/map1",
            "addresses": ["Map/ground.png", "Map/a.txt", "Map/b.txt", "Map/c.txt", "Map/absent.txt", "Map/tree.json"]}])");
        Save("map1", tools::PackZip({{"ground.png", Png(5)},
                                     {"a.txt", "A"},
                                     {"b.txt", "B"},
                                     {"c.txt", "C"},
                                     {"tree.json", R"({"children": [{"name": "Trunk"}]})"}}));
    }

    static void UseSavedCopies() {
        AddressLoader::I().idTransform = [](const ResourceLocation& location) {
            return ResourcesUtils::GetSavedPathByName(location.primaryKey);
        };
    }

    void LoadGround() {
        AddressUtils::I().Load<SpritePtr>(
            window, AddressType::BigMap, "Map/ground.png", [this](SpritePtr sprite) { sprites.push_back(sprite); },
            [this](const std::string&) { ++errors; });
    }

    SpriteList sprites;
    int errors = 0;
};

TEST_F(AddressTest, CallersShareOneLoadUntilItIsReleased) {
    UseSavedCopies();
    LoadGround();
    LoadGround();
    EXPECT_TRUE(sprites.empty());
    Frames(2);
    LoadGround();
    ASSERT_EQ(sprites.size(), 3u);
    EXPECT_EQ(sprites[0]->Size().x, 5);
    EXPECT_EQ(sprites, SpriteList(3, sprites[0]));

    bool wrongTypeIsNull = false;
    AddressUtils::I().Load<TextPtr>(window, AddressType::BigMap, "Map/ground.png",
                                    [&](TextPtr text) { wrongTypeIsNull = !text; });
    EXPECT_TRUE(wrongTypeIsNull);

    AddressUtils::I().ReleaseTarType(AddressType::BigMap);
    LoadGround();
    Frames(2);
    EXPECT_NE(sprites.at(3), sprites[0]);
}

TEST_F(AddressTest, AFailureReachesEveryCallerAndTheirActionsWaitForTheNextLoad) {
    LoadGround();
    LoadGround();
    Frames(2);
    EXPECT_EQ(errors, 2);
    EXPECT_TRUE(sprites.empty());

    UseSavedCopies();
    LoadGround();
    Frames(2);
    EXPECT_EQ(sprites.size(), 3u);
    EXPECT_EQ(errors, 2);
}

TEST_F(AddressTest, QueuedLoadsStartEveryThirdFrame) {
    ExpectError("资源Map/absent.txt加载失败!");
    ExpectError("不存在该路径的资源:Map/a.txt");
    UseSavedCopies();
    std::string arrivals;
    const auto request = [&](const char* address) {
        AddressUtils::LoadAsync<TextPtr>(window, ResType::Common, address, [&](TextPtr text) {
            arrivals += Concat(text ? *text : "-", Time::Frame(), " ");
        });
    };
    for (const char* address : {"Map/a.txt", "Map/b.txt", "Map/absent.txt", "Map/c.txt"})
        request(address);
    Frames(20);
    request("Map/a.txt");
    EXPECT_EQ(arrivals, "A3 B6 -9 C12 A20 ");

    AddressUtils::ReleaseTar(ResType::Common);
    AddressUtils::ReleaseTar("Map/a.txt");
}

TEST_F(AddressTest, ATemplateLoadsAndAReleasedLoadStaysSilent) {
    UseSavedCopies();
    const AddressHandle tree = AddressLoader::I().Load<TemplatePtr>("Map/tree.json");
    const AddressHandle unknown = AddressLoader::I().Load<TextPtr>("nowhere");
    AddressUtils::LoadAssetOperation<TextPtr>(window, ResType::Decode, "Map/a.txt", [&](TextPtr) { ++errors; });
    AddressUtils::ReleasAll();
    EXPECT_FALSE(unknown->IsDone());
    Frames(2);
    ASSERT_TRUE(tree->Succeeded());
    EXPECT_TRUE(AssetAs<TemplatePtr>(tree->Result())->Find("Trunk"));
    EXPECT_TRUE(unknown->IsDone() && !unknown->Succeeded());
    EXPECT_EQ(errors, 0);
}

} // namespace
} // namespace vistrel
