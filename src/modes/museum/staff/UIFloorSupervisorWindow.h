#pragma once

#include "modes/museum/Contexts.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel::museum {

// A floor's supervisor, and the recruits who supervise no floor. The page keeps the assignments.
class UIFloorSupervisorWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return MuseumFloorSupervisorContextData{.floorID = 1}; }
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;

    // Null when nobody is free.
    Button* GetFirstAdminAssignBtn() const;

    // Spares: nothing in the game calls these.
    Node* AssignedItem() const { return assignedItem; }

private:
    void InitWindowOnAwake() override;
    Action DefaultChoice() override;
    void AddFreeRow(const AvatarConfig& member);
    void Assign(int staffID);
    void Recall();
    void SetMuseumAdmin(int staffID, bool assign);

    MuseumFloorSupervisorContextData currentData;
    int lastAssigned = 0; // who was last in the upper row, for the reports
    Node* assignedItem = nullptr;
    Node* list = nullptr;
};

} // namespace vistrel::museum
