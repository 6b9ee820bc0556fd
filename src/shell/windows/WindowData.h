#pragma once

#include "engine/base/Ref.h"

#include <typeinfo>

namespace vistrel {

enum class WindowID : int; // WindowID.h is for those who name a window
enum class UIWindowSite { Bottom, Normal, Top };
enum class UIWindowShowMode { DoNothing, HideOtherWindow, DestoryOtherWindow };
enum class UIWindowNavigationMode { IgnoreNavigation, NormalNavigation };
using enum UIWindowNavigationMode;

// How a window gets along with the others.
struct WindowCoreData {
    UIWindowSite windowSite = UIWindowSite::Top;
    UIWindowShowMode showMode = UIWindowShowMode::DoNothing;
    UIWindowNavigationMode navigationMode = NormalNavigation;
    bool forceClearNavigation = false; // showing it empties the back sequence
    bool fixedWindow = false;          // stays when others are hidden
    bool isNotice = false;             // leaves by itself, so nothing waits for it, not even the back key
};

// As what the opening and closing of a window are reported.
constexpr int fullPage = 1;
constexpr int popupPage = 3;

// What each class of windows settles for itself, in `InitWindowCoreData`. The defaults suit a popup.
struct WindowTraits {
    int PageType = 0;          // fullPage or popupPage; 0: nothing is reported
    int sortID = 1000;         // higher is in front, within the site
    WindowID preWindowID = {}; // where the back key leads when the back sequence has no entry
    WindowCoreData windowData;
};

// The base of every window's argument record. Records are plain structs: `ConfirmContextData{.text = question}`.
struct BaseWindowContextData {};

// A shared handle to an argument record of any type, or to none. Level windows alter theirs and pass it on.
class WindowContext {
public:
    WindowContext() = default;
    template <std::derived_from<BaseWindowContextData> T>
    WindowContext(std::shared_ptr<T> shared) : record(std::move(shared)), type(&typeid(T)) {}
    template <std::derived_from<BaseWindowContextData> T>
    WindowContext(T value) : WindowContext(std::make_shared<T>(std::move(value))) {}

    // Null when it holds none, or another type.
    template <class T> std::shared_ptr<T> As() const {
        return type && *type == typeid(T) ? std::static_pointer_cast<T>(record) : nullptr;
    }

    // Throws in that case, which fails the show.
    template <class T> T& Get() const {
        if (const auto found = As<T>())
            return *found;
        ThrowMissing(typeid(T));
    }

private:
    [[noreturn]] static void ThrowMissing(const std::type_info& wanted);

    std::shared_ptr<BaseWindowContextData> record;
    const std::type_info* type = nullptr;
};

struct ShowWindowData {
    WindowContext contextData;
    bool forceResetWindow = false;
    bool forceClearBackSeqData = false;
    bool executeNavLogic = true;
    bool checkNavigation = false;  // showing the window that the back key would lead to is a back step
    bool ignoreAddNavData = false; // becomes the current window without a way back
};

} // namespace vistrel
