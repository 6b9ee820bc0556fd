#pragma once

#include "engine/base/Single.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Routine.h"
#include "engine/scene/Component.h"

#include <map>

namespace vistrel::cases {

// A row of the table "Configs/CaseConfig".
struct CaseEntry {
    enum Alignment { Bottom = 1, Middle = 2, Top = 3 };

    int resource = 0; // names the case's folder
    std::string picture;
    int alignment = Middle; // which part of the picture shows where it is cropped
};

template <class F> void Describe(F& f, CaseEntry& r) {
    f("resource", r.resource);
    f("picture", r.picture);
    f("alignment", r.alignment);
}

// The catalogue of cases, and the constants of the module. The component hangs on the list, and puts the catalogue into
// use: until it wakes, there are no cases.
class BuildConfig : public Component {
public:
    static constexpr const char* tablePath = "Configs/CaseConfig";
    static constexpr int64_t HEART_TIME_DOWN = 120'000; // milliseconds for one heart
    static constexpr int LOVE_COUNT = 3;
    static constexpr int VIDEO_TIP = 1;
    static constexpr Vec2 GAME_VIEW_SIZE{900, 1060};

    struct Data : Single<Data> {
        Data();

        std::vector<int> ResList;              // resource numbers, in the order of the list
        std::map<int, std::string> GameResMap; // the name of each one's picture
        std::map<int, int> GAME_LIST;          // and its alignment
        std::vector<int> Dst_Res_list;         // the list in use
        std::string curLang = "zh";            // under which case files hold the texts of the current language
    };

    static void RefreshGameList() { Data::I().Dst_Res_list = Data::I().ResList; }
    static const std::vector<int>& GetResList() { return Data::I().Dst_Res_list; }
    static int GetResListCount() { return static_cast<int>(GetResList().size()); }
    // Empty for an unknown resource.
    static std::string GetGameResName(int resIndex);
    static int GetAlignment(int resIndex);

    void Wake() override { RefreshGameList(); }
};

struct PathConstant {
    static std::string GetGameLvPath(int resIndex);
    // Of the case's own picture.
    static std::string GetPicturePath(int resIndex);
    static std::string GetDialogPath(std::string_view name);
};

// Loads pictures on workers. What is missing or broken is logged.
class LoadUtil : public Single<LoadUtil> {
public:
    template <class T> using LoadComplete = std::function<void(T)>;
    using LoadError = std::function<void(const std::exception&)>;

    void LoadRes(Owner owner, std::string key, LoadComplete<SpritePtr> complete, LoadError error = {});
    // One picture for each path, in their order; null for what cannot be had.
    void LoadResAll(Owner owner, std::vector<std::string> paths, LoadComplete<std::vector<SpritePtr>> complete);
    // Calls off all that is still being loaded. A picture that has come goes with those who show it.
    void ReleaseAllRes();

private:
    std::vector<RoutineHandle> handleList;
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
