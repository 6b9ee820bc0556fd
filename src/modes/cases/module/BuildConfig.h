#pragma once

#include "engine/base/Single.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Routine.h"

namespace vistrel::cases {

// A row of the table "Configs/CaseConfig".
struct CaseEntry {
    enum Alignment { Bottom = 1, Middle = 2, Top = 3 };

    int resource = 0; // names the case's folder
    std::string picture;
    int alignment = Middle; // which part of the picture shows where it is cropped

    std::string File(std::string_view name) const;
};

template <class F> void Describe(F& f, CaseEntry& r) {
    f("resource", r.resource);
    f("picture", r.picture);
    f("alignment", r.alignment);
}

// The catalogue of cases, and the constants of the module.
struct BuildConfig : Single<BuildConfig> {
    static constexpr const char* tablePath = "Configs/CaseConfig";
    static constexpr int64_t HEART_TIME_DOWN = 120'000; // milliseconds for one heart
    static constexpr int LOVE_COUNT = 3;
    static constexpr int VIDEO_TIP = 1;
    static constexpr Vec2 GAME_VIEW_SIZE{900, 1060};

    BuildConfig();

    // In the order of the list.
    static const std::vector<CaseEntry>& GetResList() { return I().ResList; }
    static int GetResListCount() { return static_cast<int>(GetResList().size()); }
    // The code under which case files hold the texts of the current language.
    static std::string curLang();

private:
    std::vector<CaseEntry> ResList;
};

struct PathConstant {
    static std::string GetGameLvPath(int resIndex);
    static std::string GetDialogPath(std::string_view name);
};

struct LoadUtil {
    // Decodes on a worker. A picture that is missing or broken is logged, and `complete` gets null.
    static Routine LoadPicture(std::string path, std::function<void(SpritePtr)> complete);
};

// The names of the module's sounds.
struct Sounds {
    static constexpr const char* dialog_show = "del_dialog";
    static constexpr const char* text_input_clip = "del_typing";
    static constexpr const char* right_before_cilp = "del_checking";
    static constexpr const char* over_clip = "del_stamp";
    static constexpr const char* douts_finish = "endlevel";
    static constexpr const char* fail = "scene_nope";
    static constexpr const char* truth = "finditem";
};

} // namespace vistrel::cases
