/*
 * Turns the text of animations into records and works out which pixels they can touch.
 * ParseAnimations splits the text at semicolons and gives each piece to ReadAnimation as a
 * WordList, whose cursor is shared by the reading functions: ReadMotion takes the motion, then the
 * options follow in any order. Bad input ends in std::invalid_argument. SweptBounds works on the
 * finished records, with offsets still in units.
 */
#include "levels/Animation.h"

#include "base/Strings.h"
#include "picture/Fonts.h"

#include <numbers>
#include <stdexcept>

namespace vistrel::tools {
namespace {

using Kind = Animation::Kind;

// Reads the words of one animation from left to right.
class WordList {
public:
    explicit WordList(const std::string& text) : words(SplitAtAny(text, ", \t\r\n")) {}

    bool AtEnd() const { return next == words.size(); }
    std::string Peek() const { return AtEnd() ? "" : words[next]; }

    // Adds the bool to the cursor, which thus moves by one on a match and stays for the next try
    // otherwise.
    bool Accept(std::string_view word) {
        const bool found = Peek() == word;
        next += found;
        return found;
    }

    std::string Take(const std::string& expected) {
        if (AtEnd())
            Fail(expected);
        return words[next++];
    }

    // Moves on only after success, so that Fail can quote the word that was no number.
    double Number() {
        const auto number = ParseDouble(Peek());
        if (!number)
            Fail("a number");
        ++next;
        return *number;
    }

    void Expect(const std::string& word) {
        if (!Accept(word))
            Fail("\"" + word + "\"");
    }

    [[noreturn]] void Fail(const std::string& expected) const {
        throw std::invalid_argument("expected " + expected + (AtEnd() ? " at the end" : ", not \"" + Peek() + "\""));
    }

private:
    std::vector<std::string> words;
    size_t next = 0;
};

int ReadEase(WordList& words) {
    const std::optional<int> ease = FindEase(words.Peek());
    if (!ease)
        words.Fail("an ease such as Linear, OutQuad or InOutSine");
    words.Take("an ease");
    return *ease;
}

Animation ReadRange(WordList& words, Kind kind) {
    Animation animation{kind};
    words.Expect("from");
    animation.from = words.Number();
    words.Expect("to");
    animation.to = words.Number();
    return animation;
}

Animation ReadMotion(WordList& words) {
    if (words.Accept("rotate"))
        return ReadRange(words, Kind::Rotate);
    if (words.Accept("scale"))
        return ReadRange(words, Kind::Scale);
    if (words.Accept("fade"))
        return ReadRange(words, Kind::Color);

    Animation animation;
    if (words.Accept("move")) {
        words.Expect("by");
        // Braces evaluate from left to right, so x is read before y; the arguments of a plain call
        // would have no fixed order.
        animation.offsets.push_back({words.Number(), words.Number()});
    } else if (words.Accept("path")) {
        // Takes pairs until a word is no number: "path 10 0 10 20 in 4" gives (10, 0) and (10,
        // 20). An odd number of them fails at the missing y.
        animation.kind = Kind::Path;
        do
            animation.offsets.push_back({words.Number(), words.Number()});
        while (ParseDouble(words.Peek()));
    } else if (words.Accept("frames")) {
        animation.kind = Kind::Frames;
        while (FindColourGlyph(words.Peek()))
            animation.frames.push_back(words.Take("an emoji"));
        // MakeTween counts on two frames at least: for a single one its yoyo round would have 2 *
        // 1 - 2 = 0 steps.
        if (animation.frames.size() < 2)
            words.Fail("two or more emoji");
    } else {
        words.Fail("move, rotate, scale, fade, frames or path");
    }
    return animation;
}

Animation ReadAnimation(WordList words) {
    Animation animation = ReadMotion(words);
    while (!words.AtEnd()) {
        if (words.Accept("in"))
            animation.seconds = words.Number();
        else if (words.Accept("wait"))
            animation.wait = words.Number();
        else if (words.Accept("rest"))
            animation.rest = words.Number();
        else if (words.Accept("ease"))
            animation.ease = ReadEase(words);
        else if (words.Accept("yoyo"))
            animation.yoyo = true;
        else if (words.Accept("smooth"))
            animation.smooth = true;
        else if (words.Accept("closed"))
            animation.closed = true;
        else
            words.Fail("in, ease, yoyo, wait, rest, smooth or closed");
    }
    // The default is 0, so this also catches an animation without "in".
    if (animation.seconds <= 0)
        words.Fail("\"in SECONDS\"");
    // Has to wait for the options, since they decide what a full turn is. From -100 to 100 is 200
    // degrees and refused; from 0 to 360 passes if plain, as MakeTween splits it into thirds.
    if (animation.kind == Kind::Rotate && std::abs(animation.to - animation.from) >= 180 && !animation.IsFullTurn())
        throw std::invalid_argument("a rotation is less than 180 degrees, or 360 without yoyo, ease, wait or rest");
    return animation;
}

// The upright box around the four turned corners. As y grows downward, positive degrees turn
// clockwise: at 90 degrees a corner 10 to the right of the pivot ends up 10 below it.
Box Turned(Box box, Point pivot, double degrees, double scale) {
    const double sine = scale * std::sin(degrees * std::numbers::pi / 180);
    const double cosine = scale * std::cos(degrees * std::numbers::pi / 180);
    Box turned;
    for (const double x : {box.left - pivot.x, box.right - pivot.x})
        for (const double y : {box.top - pivot.y, box.bottom - pivot.y})
            turned = turned.Union(Box::Around({pivot.x + x * cosine - y * sine, pivot.y + x * sine + y * cosine}));
    return turned;
}

} // namespace

std::optional<int> FindEase(const std::string& name) {
    // Numbers follow the order of the two lists, so these must not be rearranged: Linear is 1,
    // InSine 2, OutSine 3, InOutSine 4, InQuad 5, OutQuad 6.
    int number = 1;
    if (name == "Linear")
        return number;
    for (const char* family : {"Sine", "Quad", "Cubic", "Quart", "Quint", "Expo", "Circ", "Elastic", "Back", "Bounce"})
        for (const std::string side : {"In", "Out", "InOut"})
            if (++number; name == side + family)
                return number;
    return std::nullopt;
}

std::vector<Animation> ParseAnimations(const std::string& text) {
    std::vector<Animation> animations;
    for (const std::string& one : SplitAtAny(text, ";"))
        animations.push_back(ReadAnimation(WordList(one)));
    return animations;
}

Box SweptBounds(Box box, Point pivot, const std::vector<Animation>& animations, double pixelsPerUnit) {
    constexpr int AngleSteps = 24;
    constexpr double Overshoot = 0.125; // of the reach: smooth paths swing wide, and some eases pass their goal

    // Turning and scaling come first, so that the second loop moves a box that already has room
    // for them.
    for (const Animation& animation : animations) {
        const Box before = box;
        if (animation.kind == Kind::Scale)
            box = box.Union(Turned(before, pivot, 0, std::max(animation.from, animation.to)));
        // Samples 25 angles, both ends included; a turn of 48 degrees is tried every 2 degrees.
        for (int step = 0; animation.kind == Kind::Rotate && step <= AngleSteps; ++step)
            box = box.Union(Turned(before, pivot, std::lerp(animation.from, animation.to, 1.0 * step / AngleSteps), 1));
    }
    for (const Animation& animation : animations) {
        const Box before = box;
        // Offsets count from the resting place, not from each other, so each one moves `before`.
        // An offset of (0, 40) at 2 pixels per unit shifts by 80 and adds a margin of 10.
        for (const Point offset : animation.offsets) {
            const Point shift{offset.x * pixelsPerUnit, offset.y * pixelsPerUnit};
            const int margin = Round(std::hypot(shift.x, shift.y) * Overshoot);
            box = box.Union(before.Moved(Round(shift.x), Round(shift.y)).Grown(margin));
        }
    }
    return box;
}

} // namespace vistrel::tools
