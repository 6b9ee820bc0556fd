#pragma once

#include "modes/cases/dialogs/BaseDialog.h"
#include "modes/cases/module/CaseFiles.h"

namespace vistrel::cases {

// Tells the story, and flies into `target` when it is closed.
class StoryDialog : public BaseDialog {
public:
    static constexpr Traits traits{"story_dialog", "_story_dialog"};
    static void Open(Node& parent, Node& target, int resIndex, const GameBean& bean, SpritePtr picture,
                     Action callback);

private:
    Tween Leave() override;

    Ref<Node> target;
};

// Tells the truth behind a right answer.
class TurlyDialog : public BaseDialog {
public:
    static constexpr Traits traits{"turly_dialog", "_turly_dialog", Sounds::truth};
    static void Open(Node& parent, std::string content, Action callback);

    // Spares: nothing in the game calls these.
    void ShowNativeAD();
    void HideNativeAD();

private:
    bool showNativeAD = false;
};

// After a wrong answer. Its hint button runs both actions, the closing one first. It shows how many magnifiers there
// are, if the hint costs one.
class FailDialog : public BaseDialog {
public:
    static constexpr Traits traits{"fail_dialog", "_fail_dialog", Sounds::fail};
    static void Open(Node& parent, int hearCount, bool tipCosts, Action closeCallback, Action tipCallback);
};

class TipDialog : public BaseDialog {
public:
    static constexpr Traits traits{"tip_dialog", "_tip_dialog"};
    static void Open(Node& parent, std::string content, int resIndex, int curDoubts);
};

// A dialog that offers something for a video: by default, full hearts.
class VideoDialog : public BaseDialog {
protected:
    void OfferVideo(std::string offerId, std::string videoId, Action reward = {});
};

// Says that no heart is left.
class GetLoveDialog : public VideoDialog {
public:
    static constexpr Traits traits{"get_love_dialog", "_get_heart_dialog"};
    static void Open(Node& parent);
};

// Offers a hint for a video, or the shop. No screen opens it at present.
class GetTipDialog : public VideoDialog {
public:
    static constexpr Traits traits{"get_tip_dialog", "_get_tip"};
    static void Open(Node& parent, Action videoCall, Action buyCall);
};

// Asks whether to leave. No screen opens it at present.
class ExitDialog : public BaseDialog {
public:
    static constexpr Traits traits{"exit_dialog", "_exit_dialog", Sounds::dialog_show, {960, 1600}};
    static void Open(Node& parent, Action callback);
};

// The case is solved. Only its buttons Next, Museum and Home close it.
class OverDialog : public BaseDialog {
public:
    static constexpr Traits traits{"over_dialog", "_over_dialog", nullptr, {940, 1400}, false};
    static void Open(Node& parent, int listIndex, Action artCallback, Action nextCallback, Action closeCallback);

private:
    void ShowEnd() override;
    void FixAdState();
    // `afterAd` waits for the interstitial, and `atOnce` does not.
    void LeaveBy(int exit, bool hasAd, Action afterAd, Action atOnce);

    int listIndex = 0;
};

} // namespace vistrel::cases
