#pragma once

// The description of a clip scene, the "config" of its bundle: pages of clips, each with its script and animations.

#include "engine/data/Json.h"
#include "modes/scenes/format/Animations.h"
#include "modes/scenes/format/Dialect.h"
#include "modes/scenes/format/Script.h"
#include "modes/scenes/format/TheScrollInfo.h"

#include <stdexcept>

namespace vistrel::scenes {

struct ClipInfo {
    std::string clipName; // its sprite, and a goal's key in the bar and among the hints
    std::string objName;
    bool enable = true;
    bool rayTar = true;
    Vec2 pivot{0.5f, 0.5f};
    int layer = 0;
    Vec2 size;
    Vec2 position;
    Vec3 startRotate;
    Vec3 startScale{1, 1, 1};
    Color startColor;
    int parentID = 0; // an earlier clip
    std::vector<ClipAnimationInfo> clipAnimations;
    std::optional<TriggerInfo> triggerInfo;

    void Keys(auto& f) {
        f.Optional("clipName", clipName);
        f.Optional("objName", objName);
        f("enable", enable);
        f("rayTar", rayTar);
        f("piovt_x", pivot.x);
        f("piovt_y", pivot.y);
        f("layer", layer);
        f("width", size.x);
        f("height", size.y);
        f("dx", position.x);
        f("dy", position.y);
        f.Optional("startRotate", startRotate);
        f.Optional("startScale", startScale);
        f("startColor", startColor);
        f("parentID", parentID);
        f("clipAnimations", clipAnimations);
        f.Optional("triggerInfo", triggerInfo);
    }
};

struct PageInfo {
    int id = 0; // its drawing place among the pages, and its name as a room
    Vec2 oriPos;
    float oriScale = 1;
    float oriAlpha = 1;
    bool isActive = true; // it takes taps

    void Keys(auto& f) {
        f("id", id);
        f.Optional("oriPos", oriPos);
        f("oriScale", oriScale);
        f("oriAlpha", oriAlpha);
        f("isActive", isActive);
    }
};

struct ScenePage {
    Vec2 mainSize;
    std::string mainName;
    std::vector<ClipInfo> clipInfos;
    PageInfo pageInfo;

    // All that the only page of a scene has.
    void PictureKeys(auto& f) {
        f("mainWidth", mainSize.x);
        f("mainHeight", mainSize.y);
        f.Optional("mainName", mainName);
        f("clipInfos", clipInfos);
    }

    void Keys(auto& f) {
        PictureKeys(f);
        f("pageInfo", pageInfo);
    }
};

struct SceneLevel {
    enum class Layout { SinglePage, PageList, ScrolledPages };

    Layout layout = Layout::SinglePage;
    std::vector<ScenePage> pages;
    TheScrollInfo scrollInfo; // of scrolled pages only
};

// Says which key is missing or of the wrong kind, and where.
struct FormatError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The readers throw FormatError, and ignore keys that they do not know. The writers write every key.
SceneLevel ReadLevel(const Json& json, const Dialect& dialect);
Json WriteLevel(const SceneLevel& level, const Dialect& dialect);
Json WriteClip(const ClipInfo& clip, const Dialect& dialect);
TriggerInfo ReadTrigger(const Json& json, const Dialect& dialect);
Json WriteTrigger(const TriggerInfo& trigger, const Dialect& dialect);

} // namespace vistrel::scenes
