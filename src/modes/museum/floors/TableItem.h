#pragma once

#include "core/config/MuseumSaveRecords.h"
#include "engine/scene/Node.h"
#include "modes/museum/MuseumCommon.h"

namespace vistrel {
class Button;
class Image;
} // namespace vistrel

namespace vistrel::museum {

class FloorItem;
class LoadAnim_Skeleton;

// A table or a frame of a floor. It shows its entry of the floors' save, and is the one to change it.
class TableItem : public Component {
public:
    int id = 0;
    float reach = 0; // how far from its middle visitors stop

    TableType Type() const { return id < StandID::firstFrame ? TableType::Table : TableType::Frame; }
    // Of the exhibits that it takes.
    int ThingType() const;
    // Its entry; only while it is active.
    TableInfo& Data() const;
    std::array<float, 2> SeatList() const;

    // It hides when the floor has no stand of its id.
    void SetInfo(FloorItem& floor);
    void Refresh();

    void UnlockButtonOnClick();
    void UnlockTable(bool byVideo);
    void UpLevelAndPutButtonOnClick();
    // One level, for its price.
    void UpLevelTable();
    // Up to that many levels for nothing. Later it shows how many there were for it.
    void UpLevelTableEvent(int levels);
    void UpLevelTableEventShowRefresh();

    void PutMuseumThingsInfo(const MuseumThingsInfo& thing);
    void RemoveMuseumThingsInfo();
    void UpdateAllTableDecoration(bool on);
    void SetFloorTablesDecoration(const MuseumAppearanceConfig& look);
    void ForbidInteract(bool forbid);

    Button* unlockButton = nullptr;
    Button* levelAndPutBtn = nullptr;

    void Wake() override;

    template <class F> friend void Describe(F& f, TableItem& r) {
        f("id", r.id);
        f("reach", r.reach);
    }

private:
    int Key() const;
    void SetLevel(const WebMuseumBasicOutputConfig& row);
    void Celebrate();
    void ShowDecorationTip();

    FloorItem* floorItem = nullptr;
    Node* body = nullptr;
    Image* levelImg = nullptr;
    Image* showingImg = nullptr;
    Node* tableImage_default = nullptr;
    Node* light = nullptr;
    Button* DecorationLock = nullptr;
    LoadAnim_Skeleton* animation = nullptr;
    bool isDecorating = false;
    int givenLevels = 0; // by the last event
};

} // namespace vistrel::museum
