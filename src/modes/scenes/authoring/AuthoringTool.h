#pragma once

#include "modes/scenes/authoring/Draft.h"
#include "modes/scenes/engine/ClipScene.h"

namespace vistrel {
class Label;
class TextField;
} // namespace vistrel

namespace vistrel::scenes {

// What the authoring tools share: a draft, a stage that shows it, a bar of commands and a panel for messages.
// The stage is only ever built from the draft, so nothing that happens in a preview can reach a file. While it stands
// still, a drag moves a clip.
class AuthoringTool : public Component, public SceneHost {
public:
    Draft draft;

    // Fills the screen, in place of any other tool.
    template <class T, class... Arguments> static T& Open(Arguments... arguments) {
        return OpenScreen().Add<T>(arguments...);
    }
    static void Close();

    // Names the level's file, and the folder or the built level that has its pictures.
    std::string ConfigName() const;
    // When the tool has no file of that name yet, it gets a copy of the built level's description.
    void OpenLevel(const std::string& name);
    virtual void LocalLoad() = 0;

    // The action runs at each confirmation, until the next message replaces it.
    void ShowTootip(const std::string& text, Action onConfirm = {});
    void HideTootip();
    ClipScene& Stage() const { return *stage; }
    bool IsPlaying() const { return playing; }

    void Wake() override;
    void Update() override;

protected:
    // Throws for a name that is no plain file name.
    virtual std::string GetPath(const std::string& name) const;
    // How the bundles of the tool's levels begin.
    virtual std::string BundlePrefix() const { return "decodelevel_"; }
    virtual std::string_view DescriptionName() const { return "config"; }
    // The scene as it is to be built, but for its pages.
    virtual SceneLevel Frame() const;
    virtual void OnStageBuilt() {}

    // What a command throws is shown in the panel.
    Node& AddCommand(const std::string& label, Action run);
    // A command that changes the draft.
    void AddEdit(const std::string& label, void (*edit)(Draft&));
    TextField& AddInput(const std::string& name, const std::string& text);
    void Attempt(const Action& run);

    // Throws when the file is missing or does not parse.
    Json ReadFile(const std::string& name) const;
    void WriteFile(const std::string& name, const Json& json) const;
    // With the pictures of that name. A level that is only just begun has none, and borrows those that were shown last.
    void Replace(Draft newDraft, const std::string& pictureFolder);
    void BuildStage(bool play);
    bool HasMainPicture(const DraftPage& page) const { return art.FindSprite(page.head.mainName) != nullptr; }

private:
    class Hand;

    static Node& OpenScreen();
    std::shared_ptr<const Bundle> OpenBundle(const std::string& name) const;
    // None when the folder has no pictures.
    std::optional<SceneArt> LoadArt(const std::string& folder) const;

    ClipScene* stage = nullptr;
    SceneArt art;
    bool playing = false;
    TextField* nameInput = nullptr;
    Node* hand = nullptr;
    Node* tootipTf = nullptr;
    Label* tootipText = nullptr;
    Action PlayAction;
};

} // namespace vistrel::scenes
