#include "engine/ui/TextField.h"
#include "engine/input/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

class TextFieldTest : public GameTest {
public:
    TextField& MakeField(std::string_view fields, float y = 0) {
        Node& node = Make(Concat(R"({"size": [600, 100], "TextField": {)", fields, "}}"), canvas);
        node.SetY(y);
        return *node.Get<TextField>();
    }

    void Press(Key key) {
        Input::I().FeedKey(key);
        Frames();
    }

    Node& canvas = Canvas::Create().GetNode();
};

TEST_F(TextFieldTest, OnlyTheTappedFieldTakesTheKeys) {
    TextField& first = MakeField("");
    TextField& second = MakeField("", 300);
    Type("lost");
    Tap(first.GetNode());
    Type("a");
    Tap(second.GetNode());
    Type("b");
    TapAt({10, 10});
    Type("lost");
    EXPECT_EQ(first.Text(), "a");
    EXPECT_EQ(second.Text(), "b");
}

TEST_F(TextFieldTest, ATapElsewhereKeepsWhatIsBeingComposedOnce) {
    TextField& field = MakeField("");
    Tap(field.GetNode());
    Type("한");
    Input::I().FeedComposition("국");
    Frames();
    for (const char* committedLate : {"국", ""}) {
        TapAt({10, 10});
        EXPECT_EQ(field.Text(), "한국");
        Tap(field.GetNode());
        Type(committedLate);
    }
}

TEST_F(TextFieldTest, TheFirstTapIntoASelectedTextLeavesItSelected) {
    TextField& field = MakeField(R"("text": "guest", "align": "center", "selectsAll": true)");
    field.Focus();
    Tap(field.GetNode());
    Type("oooo");
    Tap(field.GetNode());
    Type("x");
    EXPECT_EQ(field.Text(), "ooxoo");
}

TEST_F(TextFieldTest, ATapPutsTheCaretBetweenTheNearestLetters) {
    TextField& field = MakeField(R"("text": "oooo", "align": "center")");
    Tap(field.GetNode());
    Type("x");
    EXPECT_EQ(field.Text(), "ooxoo");
}

TEST_F(TextFieldTest, EditsWholeGraphemes) {
    TextField& field = MakeField(R"("text": "ae\u0301👨‍👩‍👧น้z")");
    field.Focus();
    const std::pair<Key, const char*> steps[] = {
        {Key::Delete, "ae\u0301👨‍👩‍👧น้z"},
        {Key::Left, "ae\u0301👨‍👩‍👧น้z"},
        {Key::Backspace, "ae\u0301👨‍👩‍👧z"},
        {Key::Backspace, "ae\u0301z"},
        {Key::Home, "ae\u0301z"},
        {Key::Backspace, "ae\u0301z"},
        {Key::Right, "ae\u0301z"},
        {Key::Delete, "az"},
    };
    for (const auto& [key, text] : steps) {
        Press(key);
        EXPECT_EQ(field.Text(), text);
    }
}

TEST_F(TextFieldTest, TheLimitCutsWhatIsNew) {
    TextField& field = MakeField(R"("text": "end", "maxLength": 6)");
    int changes = 0;
    field.onChanged.Add(field, [&](const std::string&) { ++changes; });
    field.Focus();
    Press(Key::Home);
    Device::I().SetClipboard("🦉\r\n猫 too much");
    Press(Key::Paste);
    Type("x");
    EXPECT_EQ(field.Text(), "🦉 猫end");
    field.SetText("1234567");
    EXPECT_EQ(field.Text(), "123456");
    EXPECT_EQ(changes, 1);
}

TEST_F(TextFieldTest, EnterSubmitsOneLineAndBreaksMany) {
    std::vector<std::string> submitted;
    TextField& one = MakeField(R"("text": "one")");
    TextField& many = MakeField(R"("text": "many", "multiline": true)");
    for (TextField* field : {&one, &many}) {
        field->onSubmit.Add(field, [&](const std::string& text) { submitted.push_back(text); });
        field->Focus();
        Press(Key::Enter);
        EXPECT_EQ(field->IsFocused(), field->multiline);
    }
    EXPECT_EQ(submitted, std::vector<std::string>{"one"});
    EXPECT_EQ(many.Text(), "many\n");
}

} // namespace
} // namespace vistrel
