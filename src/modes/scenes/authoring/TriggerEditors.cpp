#include "modes/scenes/authoring/TriggerEditors.h"

#include "core/base/Debuger.h"
#include "engine/draw/Screen.h"
#include "engine/ui/TextField.h"
#include "modes/scenes/engine/DecodePage.h"

namespace vistrel::scenes {
namespace {

Json& SetMainPicture(Json& record, const ScenePage& page) {
    return record.Set("mainName", page.mainName).Set("mainWidth", page.mainSize.x).Set("mainHeight", page.mainSize.y);
}

Vec2 ReadPair(const Json& json, const char* x, const char* y) {
    if (!json[x].IsNumber() || !json[y].IsNumber())
        throw FormatError(Concat("a room needs \"", x, "\" and \"", y, "\""));
    return {json[x].AsFloat(), json[y].AsFloat()};
}

} // namespace

void CenterManager_Trigger::Wake() {
    PanelTool::Wake();
    AddTriggerCommands();
    draft.resize(1);
}

Json CenterManager_Trigger::Export() {
    RequireMainPicture(draft.at(0));
    Json root;
    return SetMainPicture(root, draft[0].head).Set("clipInfos", draft[0].WriteClips(false));
}

PanelTool::Reading CenterManager_Trigger::Import(const Json& root) {
    if (!root.Find("mainWidth"))
        throw FormatError("this tool reads single pages only");
    return {{DraftPage::Read(root)}};
}

void CenterManager_Trigger::LocalSave() {
    if (HasMainPicture(draft.at(0)))
        PanelTool::LocalSave();
    else
        Debuger::Log("没有找到maintexture");
}

void LevelPageController::Wake() {
    oldPosition = GetNode().Position();
    oldScale = GetNode().Scale();
}

void LevelPageController::SetCanvasGroupShow() {
    GetNode().Get<DecodePage>()->Active(true);
    GetNode().SetSiblingIndex(1);
    GetNode().SetScale(1);
    GetNode().SetPosition(Screen::designSize / 2);
    Debuger::Log("设置画布可以交互", roomID);
}

void LevelPageController::SetCanvasGroupHide() {
    GetNode().Get<DecodePage>()->Active(false);
    GetNode().SetSiblingIndex(0);
    GetNode().SetScale(oldScale);
    GetNode().SetPosition(oldPosition);
    Debuger::Log("设置画布不可交互", roomID);
}

void CenterManager_Trigger1::Wake() {
    PanelTool::Wake();
    AddTriggerCommands();
    const TextField& room = AddInput("roomID", "0");
    AddCommand("ChangeRoomID", [this, &room] { ChangeRoomID(ParseInt(room.Text()).value_or(-1)); });
}

Json CenterManager_Trigger1::Export() {
    Debuger::Log("保存");
    if (rooms.empty())
        throw std::runtime_error("rooms为空");
    Json list;
    for (size_t index = 0; index < rooms.size(); ++index) {
        const Room& room = rooms[index];
        RequireMainPicture(draft.at(index));
        Json record = Json::Object({{"roomid", room.roomid}, {"isLargeRoom", room.isLargeRoom}});
        SetMainPicture(record, draft[index].head).Set("enable", room.enable);
        record.Set("piovt_x", room.pivot.x).Set("piovt_y", room.pivot.y);
        record.Set("width", room.size.x).Set("height", room.size.y);
        record.Set("dx", room.position.x).Set("dy", room.position.y);
        record.Set("scaleX", room.scale.x).Set("scaleY", room.scale.y);
        list.Push(record.Set("clipInfos", draft[index].WriteClips(false)));
    }
    Debuger::Log("保存结果", list.Dump());
    return list;
}

// The file is all that tells which rooms there are.
PanelTool::Reading CenterManager_Trigger1::Import(const Json& root) {
    if (!root.IsArray())
        throw FormatError("rooms为空");
    Reading reading;
    std::vector<Room> read;
    for (const Json& room : root.Items()) {
        read.push_back({room["roomid"].AsInt(static_cast<int>(read.size())), room["isLargeRoom"].AsBool(),
                        room["enable"].AsBool(true), ReadPair(room, "piovt_x", "piovt_y"),
                        ReadPair(room, "width", "height"), ReadPair(room, "dx", "dy"),
                        ReadPair(room, "scaleX", "scaleY")});
        reading.draft.push_back(DraftPage::Read(room));
        reading.draft.back().head.pageInfo.id = static_cast<int>(read.size());
    }
    reading.adopt = [this, read] { rooms = read; };
    return reading;
}

void CenterManager_Trigger1::LocalSave() {
    Debuger::Log("本地保存");
    PanelTool::LocalSave();
}

void CenterManager_Trigger1::EmptyLayers() {
    for (size_t room = 0; room < Stage().Pages().size(); ++room)
        for (int layer = 0; const Node* node = Stage().Pages()[room]->GetLayerTsf(layer); ++layer) {
            Debuger::Log("房间***", room, "层级***", layer);
            for (const auto& child : node->Children())
                Debuger::Log("子对象", child->name);
        }
    PanelTool::EmptyLayers();
}

void CenterManager_Trigger1::OnStageBuilt() {
    for (size_t index = 0; index < rooms.size(); ++index) {
        const Room& room = rooms[index];
        Node& node = Stage().Pages().at(index)->GetNode();
        node.SetAnchors({}, {});
        node.SetPivot(room.pivot);
        node.SetSize(room.size);
        node.SetPosition(room.position);
        node.SetScale(room.scale);
        node.Add<LevelPageController>(room.roomid);
        node.SetActive(room.enable);
    }
}

void CenterManager_Trigger1::ChangeRoomID(int id) {
    if (std::ranges::count(rooms, id, &Room::roomid) > 0)
        SetRoomPage(id);
}

void CenterManager_Trigger1::SetRoomPage(int id) {
    for (const DecodePage* page : Stage().Pages()) {
        LevelPageController& room = *page->GetNode().Get<LevelPageController>();
        room.roomID == id ? room.SetCanvasGroupShow() : room.SetCanvasGroupHide();
        if (IsPlaying())
            ForActiveClips(room.GetNode(),
                           room.roomID == id ? &ZuTrigger::CheckAction_BackRoom : &ZuTrigger::CheckAction_LeaveRoom);
    }
}

} // namespace vistrel::scenes
