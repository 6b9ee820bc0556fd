#pragma once

#include "engine/base/Math.h"
#include "engine/base/Strings.h"

namespace vistrel {

class Node;

// Small helpers that nearly every window needs.
class GameUtility {
public:
    // In the current language. A failure is logged and gives an empty text.
    static std::string GetText(std::string_view key);
    template <class... T> static std::string GetFormattedText(std::string_view key, const T&... arguments) {
        return FormatText(key, std::initializer_list<TextArgument>{TextArgument(arguments)...});
    }
    // When the language is Arabic, makes an Arabic text run from the right whatever it begins with. The label joins
    // and orders the letters.
    static std::string GetArabicText(std::string_view text);

    // The template "UIPrefab/" + name, to be cloned; null when there is none.
    static const Node* LoadUIResource(std::string_view name);

    // A short note in the middle of the screen.
    static void ShowTip(std::string text);
    static void ShowAdsNotReady();

    // Whether the check-in, the offers and the rating prompt may open by themselves: the setting "popups.unasked".
    static bool MayInterrupt();

    // Reports one value of an event to the host's analytics.
    static void UmengAdjust(std::string_view event, std::string_view key, std::string_view value);

    // A random index, each as likely as its weight (times its factor); -1 when the lists are empty or do not match.
    static int GetIndexByWeight(std::span<const int> weights);
    static int GetIndexByWeight(std::span<const int> weights, std::span<const float> factors);
    // That many different numbers from min up to, but without, max; none when there are too few.
    static std::vector<int> GetRandomRangeIndex(int min, int max, int count);

    static Vec2 WorldToScreenPoint(Vec2 world);

    // Spares: nothing in the game calls these.
    static Vec2 ScreenToWorldPoint(Vec2 screenPixel);
    // Buttons ask through a VideoOffer. False when the video was refused or none is ready.
    static bool SendADMessageButtonClick(int videoName, std::vector<std::string> contexts = {});

private:
    static std::string FormatText(std::string_view key, std::span<const TextArgument> arguments);
};

struct RectTransformExtensions {
    // Whether their upright bounds overlap. A shared edge is no contact.
    static bool IsContact(const Node& a, const Node& b);
};

} // namespace vistrel
