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

    void Load();
    // What a scene does not set is as in the default scene.
    Rule For(std::string_view scene);

    bool AllowsVideo(std::string_view scene);
    bool AllowsInterstitial(std::string_view scene);
    void NoteVideo();
    void NoteInterstitial();

private:
    void FetchOverlay();

    Json scenes;
    bool hasOverlay = false;
    std::optional<double> lastVideo;
    std::optional<double> lastInterstitial;
};

} // namespace vistrel
