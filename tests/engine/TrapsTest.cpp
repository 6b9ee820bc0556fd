// Mistakes that are easy to make and hard to see, which the engine must rule out.

#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/io/Http.h"
#include "engine/motion/Routine.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

using TrapsTest = GameTest;

struct Reward {
    std::string name;
};

Routine Show(Reward reward, std::string& shown) {
    co_await NextFrame{};
    shown += reward.name;
}

Routine AwaitTemporaries(Node& owner, std::string name, std::string& shown) {
    co_await tween::Delay(owner, 0.1f, [name, &shown] { shown += name; });
    co_await Show(Reward{.name = name}, shown);
    co_await WaitUntil([name, &shown] { return shown.ends_with(name); });
    shown += "!";
}

// Some compilers free these twice, which the sanitizer would report.
TEST_F(TrapsTest, TheTemporariesOfAnAwaitAreDestroyedOnce) {
    const std::string name(40, 'x');
    std::string shown;
    Routines::I().Start(Scene::Root(), AwaitTemporaries(Scene::Root(), name, shown));
    Wait(1);
    EXPECT_EQ(shown, name + name + "!");
}

TEST_F(TrapsTest, ARefilledListHasOnlyItsNewRows) {
    Node& list = Make(R"({"children": [{"name": "Row", "field": "row", "Label": {}}, {"name": "Row"}]})");
    list.DestroyChildren();
    EXPECT_EQ(list.FindField("row"), nullptr);
    EXPECT_TRUE(list.GetAll<Label>().empty());

    Node& first = list.AddChild("Row");
    Node& second = list.AddChild("Other");
    EXPECT_EQ(list.Child("Row"), &first);
    EXPECT_EQ(list.FindBelow("Row"), &first);
    EXPECT_EQ(list.ChildCount(), 2);
    EXPECT_EQ(second.SiblingIndex(), 1);
    second.SetSiblingIndex(0);
    EXPECT_EQ(&list.ChildAt(0), &second);
    Frames();
    EXPECT_EQ(list.ChildCount(), 2);
    EXPECT_EQ(&list.ChildAt(1), &first);
}

TEST_F(TrapsTest, AComponentsNameCannotBeTakenByAnother) {
    ExpectError("registered as \"Label\"");
    Templates::I().Register<Button>("Label");
    EXPECT_NE(Make(R"({"Label": {}})").Get<Label>(), nullptr);
}

TEST_F(TrapsTest, ARoutineDoesNotBeginOnAHiddenNode) {
    std::string shown;
    Make(R"({"active": false, "Label": {}})").Get<Label>()->StartRoutine(Show({"seen"}, shown));
    Frames(3);
    EXPECT_EQ(shown, "");
}

TEST_F(TrapsTest, ARequestForADeadOwnerIsOverAtOnce) {
    const Owner gone = Object();
    EXPECT_TRUE(Http::I().Send(gone, {.url = "http://127.0.0.1:1/"}, {})->IsOver());
}

TEST_F(TrapsTest, ThePilotTapsWhatAnotherCameraDraws) {
    Make(R"({"pos": [30, 20], "Camera": {"halfHeight": 8}})");
    Node& thing = Make(R"({"name": "Thing", "pos": [32, 15], "size": 1, "Image": {}, "Button": {}})");
    bool tapped = false;
    thing.Get<Button>()->onClick.Add(thing, [&] { tapped = true; });
    Tap("Thing");
    EXPECT_TRUE(tapped);
}

TEST_F(TrapsTest, ARightToLeftLanguageReflectsAllButWhatIsExempt) {
    const Node& page = Make(R"({"anchor": "stretch", "mirror": true, "children": [
        {"name": "Icon", "anchor": "left", "size": 100, "Image": {}, "Button": {}},
        {"name": "Picture", "anchor": "left", "pos": [0, 500], "size": 400, "mirror": false, "children": [
          {"name": "Clip", "anchor": "left", "size": 100}]}]})",
                            Canvas::Create("Test").GetNode());
    EXPECT_NEAR(MiddlePixel(*page.Child("Icon")).x, 50, 0.1);

    Scene::SetRightToLeft(true);
    EXPECT_NEAR(MiddlePixel(*page.Child("Icon")).x, 1030, 0.1);
    EXPECT_NEAR(MiddlePixel(*page.Child("Picture/Clip")).x, 730, 0.1);
    EXPECT_GT(page.Child<Graphic>("Icon")->DrawnToWorld().Determinant(), 0) << "it must not be drawn inverted";
    Tap("Icon");
}

} // namespace
} // namespace vistrel
