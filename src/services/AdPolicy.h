#pragma once

#include "engine/data/Json.h"

namespace vistrel {

// How often ads may show in each scene: the table "Configs/AdPolicy", overlaid by an online parameter of the same
// form. It counts on the steady clock, from the last ad of the kind in any scene, and is not saved.
class AdPolicy {
public:
    struct Rule {
        int videoCd = 0; // all in seconds
        int insCd = 0;
        int insAutoCd = 0;
        bool banner = true;
    };

    void Load(std::string_view onlineText = {});
    // What a scene does not set is as in the default scene.
    Rule For(std::string_view scene) const;

    bool AllowsVideo(std::string_view scene) const;
    bool AllowsInterstitial(std::string_view scene) const;
    void NoteVideo();
    void NoteInterstitial();

private:
    Json scenes;
    std::optional<double> lastVideo;
    std::optional<double> lastInterstitial;
};

} // namespace vistrel
