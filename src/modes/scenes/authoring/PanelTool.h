#pragma once

#include "engine/motion/Routine.h"
#include "modes/scenes/authoring/AuthoringTool.h"

namespace vistrel::scenes {

// A tool that saves to the folder "Output" and reads from it under typed names, and asks before it replaces anything.
class PanelTool : public AuthoringTool {
public:
    void PerSave();
    void PerLoad();
    void LocalLoad() override;

    void Wake() override;

protected:
    // A file that has been understood, and how to take it in.
    struct Reading {
        Draft draft;
        Action adopt;
    };

    // Both throw what the author has to be told.
    virtual Json Export() = 0;
    virtual Reading Import(const Json& root) = 0;
    // Takes the clips away while a load waits.
    virtual void EmptyLayers();

    void RequireMainPicture(const DraftPage& page) const;
    // For the commands "load", "save" and those for ids, and the button that plays the animations.
    void AddTriggerCommands();
    virtual void LocalSave();

private:
    Reading Read(const std::string& name);
    void Take(Reading reading, const std::string& name);
    Routine Load(Reading reading, std::string name);

    TextField* saveInput = nullptr;
    TextField* readInput = nullptr;
    bool isLoading = false;
};

} // namespace vistrel::scenes
