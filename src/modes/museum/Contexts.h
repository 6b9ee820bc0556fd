#pragma once

// What the museum's windows and panels are shown with.

#include "core/config/MuseumSaveRecords.h"
#include "core/config/ResidentRecords.h"
#include "shell/windows/WindowData.h"

namespace vistrel {
class Node;
} // namespace vistrel

namespace vistrel::museum {

class FloorItem;

using FlagAction = std::function<void(bool)>;

struct OfflineProfitContextData : BaseWindowContextData {
    BigNum value;        // it has been paid already
    double timeSpan = 0; // seconds
};

// The callback hears whether it was paid by a video.
struct UnlockTableContextData : BaseWindowContextData {
    int type = WebMuseumThingsConfig::curio; // what the stand is for
    FlagAction unlockCallback;
    WebMuseumTableUnlockConfig config;
};

struct UnlockFloorContextData : BaseWindowContextData {
    FlagAction unlockCallback;
    WebMuseumConfig config;
};

struct PaintingListWindowContextData : BaseWindowContextData {
    int tableID = 0;
    int floorID = 0;
    int stage = 0;
    int level = 0;
    int type = 0;
    bool isPlace = false;
    bool decoration = false;
    Action upLevelCallBack;
    Ref<Node> targetRect;
};

struct PaintingTransferContextData : BaseWindowContextData {
    Action transferCallback;
    int type = 0;
};

struct MuseumMapDetailsContextData : BaseWindowContextData {
    int index = 0;
    std::vector<MuseumThingsInfo> list;
    FlagAction detailCloseCall; // false when the details open, true when they close
};

struct TipGroupInfo {
    int tag_id = 0; // its book
    GroupInfo info;
};

struct MuseumTipGroupContextData : BaseWindowContextData {
    std::vector<TipGroupInfo> newInfos;
};

struct MuseumReduceTimeContextData : BaseWindowContextData {
    Ref<FloorItem> item;
};

// For the windows of the staff and the events.

struct MuseumFloorSupervisorContextData : BaseWindowContextData {
    int floorID = 0;
    int admin_ID = 0;
};

struct AvatarInfoContextData : BaseWindowContextData {
    std::vector<AvatarConfig> avatars;
    int curAvatarIndex = 0;
    Action closeCall;
};

struct AvatarEnlistContextData : BaseWindowContextData {
    AvatarConfig avatar;
    int formerLevel = 0;           // the new one is saved already
    std::optional<BigNum> coins;   // paid in its place, at the top level
    Action callBack;               // the book may show the result
    FlagAction bookPanelCloseCall; // false while the book is covered
};

struct MuseumEventConfigContextData : BaseWindowContextData {
    MuseumEventConfig config;
    std::optional<MuseumEventData> data;
    FlagAction callBack;
    int floorID = 0; // where the dog has left its gift
};

struct MuseumPermanentConfigContextData : BaseWindowContextData {
    MuseumEventConfig config;
};

struct MuseumFoundStarWindowContextData : BaseWindowContextData {
    MuseumEventConfig config;
    MuseumEventData data;
};

struct MuseumEventRichContextData : BaseWindowContextData {
    int count = 0; // the taps that are allowed; 0 when the event has ended
    int state = 0;
    MuseumEventConfig config;
    FlagAction call;
};

} // namespace vistrel::museum
