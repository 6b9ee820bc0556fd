/*
 * Provides the common ground of the authoring tools: a screen with commands and inputs, a message
 * panel, reading and writing of level files, and a stage built from the draft. Edits change the
 * draft and then call BuildStage, which makes the stage anew, either playing or standing still.
 * Drags go the other way: Hand moves the node on the stage and writes its position back to the
 * draft by index. This relies on the stage's triggers and the draft's clips having the same order.
 * Wake has to run before the other methods, as it sets the stage, hand, panel and name input.
 */
#include "modes/scenes/authoring/AuthoringTool.h"

#include "core/base/Debuger.h"
#include "engine/data/Files.h"
#include "engine/draw/Atlas.h"
#include "engine/input/Input.h"
#include "engine/io/Bundle.h"
#include "engine/io/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ImageMask.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "modes/scenes/animations/BaseAnimation_Trigger.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/DecodePage.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel::scenes {
namespace {

constexpr const char* screenName = "Authoring";
constexpr int aboveTheGame = 100'000;
constexpr int indent = 2;

} // namespace

// Lies over the stage, and moves the front-most clip that it finds shown under the finger.
class AuthoringTool::Hand : public Component, public DragHandler {
public:
    explicit Hand(AuthoringTool& tool) : tool(tool) {}

    void OnDragBegin(const PointerEvent& event) override {
        // A drag that begins beside all clips must not go on moving the one held before.
        held = nullptr;
        const std::vector<ZuTrigger*>& clips = tool.stage->Triggers();
        // What takes taps goes before the scenery in front of it.
        for (const bool mustTakeTaps : {false, true})
            for (size_t at = 0; at < clips.size(); ++at) {
                // Later finds replace earlier ones. If clips 0, 1 and 2 all lie under the finger
                // and only 0 takes taps, the first round ends with 2 and the second one changes
                // that to 0.
                Node& node = clips[at]->GetNode();
                if (node.IsActive() && node.GetAbove<DecodePage>()->Info().isActive &&
                    (!mustTakeTaps || clips[at]->Img().takesTaps) &&
                    node.LocalRect().Contains(node.ToLocal(event.pressWorld))) {
                    held = node;
                    index = at;
                    // Keeps the distance between finger and clip, so that the clip does not jump
                    // to the finger when the drag begins.
                    grip = node.WorldPosition() - event.pressWorld;
                }
            }
    }

    void OnDrag(const PointerEvent& event) override {
        if (!held)
            return;
        held->SetWorldPosition(event.world + grip);
        // The stage is thrown away at the next build, so the move lasts only because it is written
        // to the draft as well.
        ClipsOf(tool.draft).at(index)->info.position = held->Position();
    }

private:
    AuthoringTool& tool;
    Ref<Node> held;
    size_t index = 0;
    Vec2 grip;
};

Node& AuthoringTool::OpenScreen() {
    // Close finds the screen by its name, so the old one has to go before another of the same name
    // is created.
    Close();
    Debuger::I().EnableLog = true; // which is off in play, and has all that the commands say
    return Templates::I().Instantiate("UIPrefab/Authoring/Tool", Canvas::Create(screenName, aboveTheGame).GetNode());
}

void AuthoringTool::Close() {
    if (Node* screen = vistrel::Scene::Root().Find(screenName))
        screen->Destroy();
}

void AuthoringTool::Wake() {
    stage = &Field("layers")->Add<ClipScene>(dialects::authoring, *this);
    hand = Field("hand");
    hand->Add<Hand>(*this);
    tootipTf = Field("tootipTf");
    tootipText = Field<Label>("tootipText");
    Field<Button>("cancelBtn")->onClick.Add(this, [this] { HideTootip(); });
    Field<Button>("confirmBtn")->onClick.Add(this, [this] {
        // Hidden before the action runs, or a message that the action shows would vanish at once.
        HideTootip();
        // Works on a copy, because the action may call ShowTootip, which replaces PlayAction while
        // it is still running.
        if (const Action action = PlayAction)
            Attempt(action);
    });
    nameInput = &AddInput("ConfigName", "03");
    AddCommand("close", Close);
    GameCenterController::I().CanPopWindow.Hold(this); // the game below must not answer the back key
}

void AuthoringTool::Update() {
    if (Input::I().WasKeyPressed(Key::Back))
        HideTootip();
}

std::string AuthoringTool::ConfigName() const {
    return nameInput->Text();
}

void AuthoringTool::OpenLevel(const std::string& name) {
    nameInput->SetText(name);
    // A file that the tool already has is never overwritten here. The bundle is opened just when
    // there is none, and without a bundle or a description in it nothing is written.
    const BundlePtr bundle = files::Exists(GetPath(name)) ? nullptr : OpenBundle(name);
    if (const Bundle::Entry* config = bundle ? bundle->Find(DescriptionName()) : nullptr)
        files::Replace(GetPath(name), config->bytes);
    LocalLoad();
}

void AuthoringTool::ShowTootip(const std::string& text, Action onConfirm) {
    tootipText->SetText(text);
    // A message without an action clears the previous one, so confirming it merely hides the
    // panel.
    PlayAction = std::move(onConfirm);
    tootipTf->SetActive(true);
}

void AuthoringTool::HideTootip() {
    tootipTf->SetActive(false);
}

void AuthoringTool::Attempt(const Action& run) {
    // Catches what derives from std::exception, so a failed read or a bad name ends up as a
    // message instead of leaving the click handler.
    try {
        run();
    } catch (const std::exception& failure) {
        ShowTootip(failure.what());
    }
}

SceneLevel AuthoringTool::Frame() const {
    return {.layout = SceneLevel::Layout::PageList};
}

Node& AuthoringTool::AddCommand(const std::string& label, Action run) {
    Node& button = Templates::I().Instantiate("UIPrefab/Authoring/Command", *Field("commands"));
    button.name = label;
    button.Child<Label>("Text")->SetText(label);
    button.Get<Button>()->onClick.Add(this, [this, run = std::move(run)] { Attempt(run); });
    return button;
}

void AuthoringTool::AddEdit(const std::string& label, void (*edit)(Draft&)) {
    AddCommand(label, [this, edit] {
        // If the edit throws, the stage is not rebuilt and Attempt shows the message.
        edit(draft);
        BuildStage(false);
    });
}

TextField& AuthoringTool::AddInput(const std::string& name, const std::string& text) {
    Node& row = Templates::I().Instantiate("UIPrefab/Authoring/Input", *Field("inputs"));
    row.name = name;
    row.Child<Label>("Name")->SetText(name);
    TextField& input = *row.Child<TextField>("Well/Field");
    input.SetText(text);
    return input;
}

std::string AuthoringTool::GetPath(const std::string& name) const {
    // The name comes from a text field and becomes part of a path, so anything but a plain file
    // name is refused before a file is touched.
    if (!files::IsPlainName(name))
        throw std::runtime_error(Concat("\"", name, "\" is no name for a file"));
    return Concat(Folders::I().data, "/Output/", name, ".json");
}

Json AuthoringTool::ReadFile(const std::string& name) const {
    const std::string path = GetPath(name);
    std::string text;
    // A file that cannot be read and one that does not parse throw different types, both with the
    // path in the message.
    if (const std::error_code failure = files::ReadInto(path, text))
        throw std::runtime_error(Concat(path, ": ", failure.message()));
    std::string error;
    if (std::optional<Json> json = Json::Parse(text, &error))
        return std::move(*json);
    throw FormatError(Concat(path, ": ", error));
}

void AuthoringTool::WriteFile(const std::string& name, const Json& json) const {
    if (!files::Replace(GetPath(name), json.Dump(indent)))
        throw std::runtime_error("cannot write " + GetPath(name));
}

BundlePtr AuthoringTool::OpenBundle(const std::string& name) const {
    return Bundle::Open(Concat(Folders::I().content, "/cloud/levels_bytes/", BundlePrefix(), name, ".vexel3d"));
}

std::optional<SceneArt> AuthoringTool::LoadArt(const std::string& folder) const {
    const AtlasPtr atlas = Atlas::Load(folder);
    const BundlePtr bundle = OpenBundle(folder);
    // Either source is enough; the result is empty only when both are missing.
    if (!atlas && !bundle)
        return std::nullopt;
    std::vector<SpritePtr> sprites = atlas ? atlas->All() : std::vector<SpritePtr>();
    // The bundle also holds entries that are no pictures, such as the description; those fail to
    // decode and are passed over.
    for (const Bundle::Entry& entry : bundle ? bundle->Entries() : std::span<const Bundle::Entry>())
        if (std::optional<Pixels> pixels = Pixels::Decode(entry.bytes))
            sprites.push_back(Sprite::Whole(std::make_shared<Texture>(std::move(*pixels), entry.name)));
    return SceneArt(sprites, bundle);
}

void AuthoringTool::Replace(Draft newDraft, const std::string& pictureFolder) {
    draft = std::move(newDraft);
    // Without new pictures the art shown last stays in use.
    art = LoadArt(pictureFolder).value_or(art);
    BuildStage(false);
}

void AuthoringTool::BuildStage(bool play) {
    playing = play;
    // Dragging is possible only while the stage stands still, since animations move the clips
    // during play.
    hand->SetActive(!play);
    SceneLevel level = Frame();
    // The pages are flattened into a fresh level, so what happens on the stage does not touch the
    // draft.
    for (const DraftPage& page : draft)
        level.pages.push_back(page.Flattened());
    stage->contentRect = Field("view")->WorldBounds();
    stage->Build(level, art);

    const std::vector<DraftClip*> clips = ClipsOf(draft);
    for (size_t index = 0; ZuTrigger * clip : stage->Triggers()) {
        // Pairs the stage's clips with those of the draft by position in the list; at() throws if
        // the stage has more of them than the draft.
        if (clips.at(index++)->mask)
            clip->GetNode().Add<ImageMask>();
        if (play)
            continue;
        // Building may already have started animations that play by themselves. Stopping them
        // takes tweened clips back to their start, so that the still stage shows the poses of the
        // draft.
        clip->SetEnabled(false);
        for (BaseAnimation_Trigger* animation : AnimationsOf(clip->GetNode()))
            if (animation->OnPlayMode())
                animation->StopAnimation();
    }
    // Comes last, so that an override finds masks added and the still stage at rest.
    OnStageBuilt();
}

} // namespace vistrel::scenes
