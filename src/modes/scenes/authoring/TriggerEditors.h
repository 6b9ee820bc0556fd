#pragma once

#include "modes/scenes/authoring/PanelTool.h"

namespace vistrel::scenes {

// Edits one page of clips with their triggers, in the single-page layout that decode also plays.
class CenterManager_Trigger : public PanelTool {
public:
    void Wake() override;

private:
    Json Export() override;
    Reading Import(const Json& root) override;
    void LocalSave() override;
};

// A room of the editor below. It comes to the front at its full size while it is the chosen one.
class LevelPageController : public Component {
public:
    explicit LevelPageController(int roomID) : roomID(roomID) {}

    const int roomID;

    void Wake() override;
    void SetCanvasGroupShow();
    void SetCanvasGroupHide();

private:
    Vec2 oldPosition;
    Vec2 oldScale;
};

// Edits several rooms, in a layout of its own that no mode plays.
class CenterManager_Trigger1 : public PanelTool {
public:
    // Nothing when no room has that id.
    void ChangeRoomID(int id);
    void SetRoomPage(int id);

    void Wake() override;

private:
    // What a room has beside its page. Its place counts from the lower left corner.
    struct Room {
        int roomid = 0;
        bool isLargeRoom = false;
        bool enable = true;
        Vec2 pivot;
        Vec2 size;
        Vec2 position;
        Vec2 scale;
    };

    Json Export() override;
    Reading Import(const Json& root) override;
    void LocalSave() override;
    void EmptyLayers() override;
    void OnStageBuilt() override;

    std::vector<Room> rooms;
};

} // namespace vistrel::scenes
