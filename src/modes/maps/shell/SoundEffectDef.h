#pragma once

#include "modes/maps/shell/AppStart.h"

namespace vistrel::maps {

// The names for AppStart::PlayBgmAudio and PlayEffectAudio.
struct SoundEffectDef {
    static constexpr const char* Music_BGM = "bgm";
    static constexpr const char* Eff_Tar = "click";
    static constexpr const char* Eff_Blank = "blankZone";
    static constexpr const char* Eff_Button = "button";
    static constexpr const char* Eff_Bubble = "bubble";
    static constexpr const char* Eff_MiniDone = "mini_done";
    static constexpr const char* Eff_Cow = "cow";
    static constexpr const char* Eff_Cat = "cat";
    static constexpr const char* Eff_Cat1 = "bw_cat3";
    static constexpr const char* Eff_Cat2 = "bw_cat4";
    static constexpr const char* Eff_BWBounce = "bw_bouncing";
    static constexpr const char* Eff_LevelFinish = "endlevel";
    static constexpr const char* Eff_LevelFailed = "ai_fail";
    static constexpr const char* Eff_WrongClick = "Se_Wrong";
    static constexpr const char* Eff_AI_Box = "ai_eff_box";
    static constexpr const char* Eff_AI_Bounce = "ai_eff_collect";
    static constexpr const char* Eff_AI_Progress = "ai_eff_progress";

    // The voice of a tapped character, by its skeleton's name. Most have none.
    static void PlayCharEff(std::string_view name) {
        if (name == "niu" || name == "mao")
            AppStart::I().PlayEffectAudio(name == "niu" ? Eff_Cow : Eff_Cat);
    }
};

} // namespace vistrel::maps
