#include "modes/stories/DetectiveGameWindow.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/content/TextureManager.h"
#include "engine/base/Time.h"
#include "engine/data/SaveStore.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/views/OpenAnimation.h"
#include "modes/level/views/Surroundings.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/engine/DecodePage.h"
#include "modes/scenes/format/SceneLevel.h"
#include "modes/stories/DetectiveManager.h"
#include "modes/stories/EndWindows.h"
#include "modes/stories/PlHelper.h"
#include "modes/stories/StoryTestButtons.h"
#include "shell/guides/GuideBubble.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/effects/EffectManager.h"

namespace vistrel::stories {
namespace {

using Facade = BigMapMiddlewareUtil;

constexpr float GoalAreaMutiple = 1.2f;
constexpr float MinSize = 150;
constexpr float edgeScrollSpeed = 0.6f;

// Takes the taps of a goal, in an area larger than its picture. However long they last, they count.
class GoalArea : public Component, public ClickHandler {
public:
    GoalArea(const DetectiveGameWindow& window, scenes::ZuTrigger& goal) : window(window), goal(goal) {
        goal.isTappedByHost = true;
    }

    void OnClick(const PointerEvent& event) override {
        const bool isOnClipInFront = event.pressed != &GetNode();
        if (!isOnClipInFront && DetectiveManager::I().CanClick())
            GoalMeantAt(event.screenPixel).CheckAction_Click(true);
    }

private:
    // Areas overlap, and then a tap means what is asked for.
    scenes::ZuTrigger& GoalMeantAt(Vec2 screenPixel) const {
        for (const Node* hit : Input::I().RayCast(screenPixel)) {
            const GoalArea* area = hit->Get<GoalArea>();
            if (!area)
                break;
            if (window.IsAskedFor(area->goal))
                return area->goal;
        }
        return goal;
    }

    const DetectiveGameWindow& window;
    scenes::ZuTrigger& goal;
};

// Throws when the story could not be played to its end.
scenes::SceneLevel ReadStory(const Json& description, const std::vector<int>& order) {
    scenes::SceneLevel level = scenes::ReadLevel(description, scenes::dialects::detective);
    Vec2 size;
    for (const scenes::ScenePage& page : level.pages)
        size = {std::max(size.x, page.mainSize.x), std::max(size.y, page.mainSize.y)};
    if (order.empty() || size.x <= 0 || size.y <= 0)
        throw scenes::FormatError("it has no question, or no picture");
    level.layout = scenes::SceneLevel::Layout::ScrolledPages;
    level.scrollInfo = {.size = size, .moveSpeed = edgeScrollSpeed, .currentPos = {0.5f, 0.5f}, .active = true};
    return level;
}

} // namespace

void DetectiveGameWindow::Wake() {
    m_TopRt = Field("m_TopRt");
    m_BottomRt = Field("m_BottomRt");
    m_AboveBanner = Field("aboveBanner");
    m_View = Field("storyView");
    m_ImmovableRoot = Field("m_ImmovableRoot");
    m_Progress = Field("storyProgress");
    m_Cover = Field("m_Cover");
    m_SettingBtn = Field("m_SettingBtn");
    m_BackBtn = Field("m_BackBtn");
    m_ReturnBtn = Field("m_ReturnBtn");
    m_GlassBtn = Field("m_GlassBtn");
    m_EndDialog = Field("m_EndDialog");
    m_EndDesText = Field<Label>("m_EndDesText");
    m_GlassNum = Field<BoosterCount>("m_GlassNum");
    m_Surroundings = Field<Surroundings>("surroundings");
    m_WrongItemTip = Field<GuideBubble>("m_WrongItemTip");
    m_WrongItemTip->ceiling = 0.86f; // below the top bar, and above the heads of those who stand high in the picture
    scene = &Field("recttf_layers")->Add<scenes::ClipScene>(scenes::dialects::detective, *this);
    m_Dialog = &m_BottomRt->Add<DialogManager>();
    m_LoadAnim = Field<OpenAnimation>("m_LoadAnim");
    m_GameOverWindow = &Field("m_GameOverWindow")->Add<GameOverWindow>();
    m_GiftWindow = &Field("m_GiftWindow")->Add<GiftWindow>();
    BindButtons();
    if (Settings::I()["developer.tools"].AsBool())
        Templates::I().Instantiate("UIPrefab/stories/TestButtons", *m_TopRt).Add<StoryTestButtons>(*this);
    GameCenterController::I().AddPropChangeListener(this, [this] { RefreshPropNum(); });
    Facade::AddSwitchListener(this, [](bool music, bool, bool) {
        if (!music)
            DetectiveManager::StopBgm();
    });
}

void DetectiveGameWindow::BindButtons() {
    const auto onClick = [this](Node* button, Action action) {
        DetectiveManager::OnGatedClick(*button, this, std::move(action));
    };
    const Action resume = WhileAlive(this, [this] { isPaused = false; });
    // The pause window shows an interstitial of its own on the way back.
    onClick(m_SettingBtn, [this, resume] {
        isPaused = true;
        Facade::PauseBtnOnClick(this, [this] { RestartGame(); }, [this] { Hide(); }, resume);
    });
    onClick(Field("m_SkipBtn"), [this, resume] {
        isPaused = true;
        const auto pass = [left = story] {
            DetectiveManager::I().progress.Pass(left);
            DetectiveManager::I().progress.WriteInfo();
        };
        const std::function<void(int)> show = WhileAlive(play.get(), [this](int paidBy) { SkipCurLevel(paidBy); });
        DetectiveManager::ShowSkipWindow(story, pass, show, resume);
    });
    m_Dialog->GetTipBackBtn().Get<Button>()->onClick.Add(this, [this] {
        if (phase != Phase::Asking)
            return;
        const auto skip = [this, inPlay = Ref(play.get()), left = story, asked = curIndex,
                           answer = AnswerTo(questions[curIndex])] {
            if (inPlay && asked == curIndex)
                return SkipCurQuestion();
            if (inPlay)
                return;
            DetectiveManager::I().progress.Complete(left, answer);
            DetectiveManager::I().progress.WriteInfo();
        };
        DetectiveManager::ShowVideo(Owner::None(), skip, "ad_skip_detective");
    });
    onClick(m_BackBtn, [this] { Hide(); });
    onClick(Field("m_ShopBtn"), DetectiveManager::ShowShop);
    onClick(m_GlassBtn, [this] { CheckUseGlass(); });
    m_ReturnBtn->Get<Button>()->onClick.Add(this, [this] { Hide(); });

    m_GameOverWindow->onClose.Add(this, [this] { ReturnMenu(); });
    m_GameOverWindow->onNext.Add(this, [this] {
        const Story next = *DetectiveManager::I().progress.Next(story);
        DetectiveManager::ShowInterstitial(play.get(), [this, next] { Show(next); }, Interstitial::NextStory);
    });
}

NormalLevelInfo& DetectiveGameWindow::Info() const {
    return DetectiveManager::I().progress.Info(story);
}

std::string DetectiveGameWindow::GetTextStr(std::string_view key) const {
    const TipClip* text = texts ? FindRow(texts->contexts, &TipClip::name, key) : nullptr;
    return text ? GameUtility::GetArabicText(text->context) : "";
}

void DetectiveGameWindow::RefreshPropNum() {
    m_GlassNum->Show(Facade::GetGlassNum(), Facade::HasInfiniteGlass());
    m_GlassNum->GetNode().Child<Label>("Text")->SetText(Concat(Facade::GetGlassNum()));
}

// The picture scrolls only sideways, so all of its height must fit. A wide window shows all of it.
void DetectiveGameWindow::Adapt() {
    m_AboveBanner->Stretch({.bottom = Facade::GetBannerHeight(true) / Screen::I().PixelsPerUnit()});
    fitted = m_View->Size();
    const Vec2 size = scene->GetNode().Size();
    const float filling = fitted.y / size.y;
    scene->GetNode().SetScale(Screen::I().IsWide() ? std::min(fitted.x / size.x, filling) : filling);
    scene->contentRect = m_View->WorldBounds();
}

bool DetectiveGameWindow::CanScroll() const {
    return scene->GetNode().WorldBounds().Size().x > m_View->WorldBounds().Size().x;
}

void DetectiveGameWindow::ScrollTo(float x) {
    ScrollView& view = *scene->GetNode().Get<ScrollView>();
    view.StopMovement();
    scene->GetNode().SetPosition(view.Clamped({x * scene->GetNode().Scale().x, 0}));
}

void DetectiveGameWindow::Show(Story newStory, bool restart) {
    TearDown();
    story = std::move(newStory);
    play = std::make_unique<Object>();

    const bool isFirst = story.chapterID == 1 && story.levelID == 1;
    m_BackBtn->SetActive(isFirst);
    m_SettingBtn->SetActive(!isFirst);
    Adapt();
    Facade::ShowAd(AdType::BANNER, this, {});
    DetectiveManager::PlayBgm();
    RefreshPropNum();
    Routines::I().Start(play.get(), Load(restart));
}

Routine DetectiveGameWindow::Load(bool restart) {
    const auto isPlayable = std::make_shared<std::optional<bool>>();
    m_ReturnBtn->SetActive(true);
    asset = DetectiveManager::I().GetAbAsset(story.assetName);
    TextureManager::ReadStory(
        play.get(), asset,
        [this, isPlayable, restart](const SpriteList& sprites, std::shared_ptr<const Json> description,
                                    std::shared_ptr<const TipClause> clause, const std::vector<int>& order) {
            texts = std::move(clause);
            m_ReturnBtn->SetActive(false);
            *isPlayable = description && Build(*description, scenes::SceneArt(sprites, asset->Asset()), order, restart);
        });
    asset->StartDownload();
    m_LoadAnim->Close();
    co_await Seconds{OpenAnimation::closeSeconds};
    if (!isPlayable->has_value() && asset->UseDownLoad)
        m_LoadAnim->ShowTitle(GameUtility::GetText("Loading"));
    co_await WaitUntil([&isPlayable] { return isPlayable->has_value(); });
    if (!**isPlayable) {
        if (asset->IsValid())
            asset->Discard();
        GameUtility::ShowTip(GameUtility::GetText("LoadFail"));
        ReturnMenu();
        co_return;
    }
    for (Node* part : {m_View, m_TopRt, m_BottomRt})
        part->SetActive(true);
    m_LoadAnim->ShowTitle(Format("{0}-{1} {2}", story.chapterID, story.levelID, GetTextStr("ChapterName")));
    co_await Seconds{1.6};
    co_await m_LoadAnim->Open();
    phase = Phase::Asking;
    m_Cover->SetActive(false);
    CheckToturial();
}

bool DetectiveGameWindow::Build(const Json& description, scenes::SceneArt art, const std::vector<int>& order,
                                bool restart) {
    // All of it is read before anything is forgotten, so a broken story leaves the saves alone.
    scenes::SceneLevel level;
    try {
        level = ReadStory(description, order);
    } catch (const scenes::FormatError& error) {
        Debuger::LogError("The story ", story.assetName, " cannot be played: ", error.what());
        return false;
    }

    const std::string path = StoryProgress::GetMapSavePath(story.assetName);
    const auto isComplete = [this](int id) { return std::ranges::count(Info().completeQuestions, id) > 0; };
    const bool startsOver = restart || Info().allPass || std::ranges::all_of(order, isComplete);
    if (startsOver) {
        Info().StartOver();
        SaveStore::I().Erase(path);
        DetectiveManager::I().progress.WriteInfo();
    }
    for (const int id : order)
        questions.push_back({id});
    curIndex = static_cast<int>(std::ranges::find_if_not(order, isComplete) - order.begin());

    AudioManager::I().LoadMusicFile(art.bundle);
    scene->BuildFromSave(level, std::move(art), path);
    scene->ShowSurroundings(*m_Surroundings);
    // Only now are the clips there that a script shows in place of an answer.
    for (const Question& question : questions)
        for (scenes::ZuTrigger* goal : question.goals)
            if (goal->found)
                goal->HideItem();
    // Only those of the last page answer questions.
    for (Question& question : questions)
        std::erase_if(question.goals, [this](const scenes::ZuTrigger* goal) {
            return goal->home->GetAbove<scenes::DecodePage>() != scene->Pages().back();
        });
    if (std::ranges::any_of(questions, [](const Question& question) { return question.goals.empty(); })) {
        Debuger::LogError("The story ", story.assetName, " cannot be played: a question has no answer");
        scene->Clear();
        return false;
    }
    if (startsOver)
        scene->SaveSoon();
    scene->ActiveScroll(true);
    Adapt();
    ScrollTo(0);
    ShowQuestion();
    Facade::EnterLevel(SubGameType::Detective, Concat(story.chapterID), story.index + 1);
    PlHelper::LvStart(story, curIndex);
    // After the reports, which choose the music of the menu.
    DetectiveManager::PlayBgm();
    return true;
}

void DetectiveGameWindow::ClipLoaded(scenes::ZuTrigger& clip) {
    if (!clip.Script().goalItem)
        return;
    const auto question = std::ranges::find(questions, clip.Script().belongTo, &Question::id);
    if (question == questions.end())
        return clip.ChangeRaycast(false);
    question->goals.push_back(&clip);

    // The picture may be shown smaller than it is drawn.
    const float minSize = MinSize / std::min(scene->GetNode().Scale().y, 1.f);
    const Vec2 size = clip.GetNode().Size();
    const float x = (size.x - std::max(size.x * GoalAreaMutiple, minSize)) / 2;
    const float y = (size.y - std::max(size.y * GoalAreaMutiple, minSize)) / 2;
    clip.Img().tapPadding = {x, y, x, y};
    clip.found = std::ranges::count(Info().foundClips, clip.Id()) > 0;
    clip.ChangeRaycast(true);
    clip.GetNode().Add<GoalArea>(*this, clip);
}

void DetectiveGameWindow::ContactMissed() {
    DetectiveManager::PlaySound(AudioName::SecondError);
    Facade::DoShake();
}

void DetectiveGameWindow::PlaySound(const std::string& name, bool loop) {
    DetectiveManager::PlaySound(name, loop);
}

// A story's scripts silence all sounds at once.
void DetectiveGameWindow::OperateSound(const std::string&, scenes::AnimationOperationType operation) {
    if (operation == scenes::AnimationOperationType::Stop || operation == scenes::AnimationOperationType::Pause)
        AudioManager::I().StopAllSound();
}

void DetectiveGameWindow::SetImmovableItem(scenes::ZuTrigger& clip) {
    clip.GetNode().SetParent(*m_ImmovableRoot);
    clip.GetNode().SetPosition({});
}

void DetectiveGameWindow::Update() {
    if (m_View->Size() != fitted)
        Adapt();
    if (isPaused || phase == Phase::Loading || phase == Phase::Over)
        return;
    const int before = static_cast<int>(playedSeconds);
    playedSeconds += Time::Delta();
    if (static_cast<int>(playedSeconds) > before)
        KeyValueUtils::SetCounter(DurationKey(), before + 1);
}

void DetectiveGameWindow::ScriptOverran() {
    asset->DeleteSavedCopy();
}

std::string DetectiveGameWindow::DurationKey() const {
    return "GameDurationRecord_" + story.assetName;
}

// When the game is quit, the window goes without being hidden.
void DetectiveGameWindow::OnDisable() {
    if (scene)
        scene->SaveAndClear();
}

void DetectiveGameWindow::TearDown() {
    DetectiveManager::I().HideTutorialWindow();
    play.reset();
    scene->SaveAndClear();
    questions.clear();
    texts.reset();
    if (const std::shared_ptr<ABAsset> bundle = std::exchange(asset, {})) {
        bundle->StopDownload();
        bundle->UnloadAsset();
        AudioManager::I().StopAllSound();
        AudioManager::I().UnloadABAudioClip();
    }

    phase = Phase::Loading;
    curIndex = skipKind = wrongGoalID = 0;
    playedSeconds = 0;
    isPaused = freeUseGlass = false;
    m_Dialog->Hide();
    for (Node* root : {m_ImmovableRoot, m_Progress})
        root->DestroyChildren();
    m_Surroundings->Clear();
    EffectManager::I().Clear();
    // The bars come back behind the curtain.
    for (Node* node : {m_View, m_TopRt, m_BottomRt, m_EndDialog, &m_WrongItemTip->GetNode(),
                       &m_GameOverWindow->GetNode(), &m_GiftWindow->GetNode()})
        node->SetActive(false);
    m_Cover->SetActive(true);
}

void DetectiveGameWindow::Hide() {
    if (!play)
        return;
    PlHelper::LvExit(story, curIndex, static_cast<int>(playedSeconds));
    TearDown();
    SetNodeActive(false);
    DetectiveManager::I().ExitGame();
}

void DetectiveGameWindow::RestartGame() {
    DetectiveManager::ShowInterstitial(play.get(), [this] { Show(story, true); }, Interstitial::Replay);
}

void DetectiveGameWindow::ReturnMenu() {
    DetectiveManager::ShowInterstitial(play.get(), [this] { Hide(); }, Interstitial::ReturnMenu);
}

// Spares: nothing in the game calls these.
int DetectiveGameWindow::GetGameDuration() const {
    return KeyValueUtils::GetInt(DurationKey());
}

int DetectiveGameWindow::GetPhaseDuration(int number) const {
    return KeyValueUtils::GetInt(Concat(DurationKey(), '_', number));
}

void DetectiveGameWindow::SetPhaseDuration(int number) const {
    KeyValueUtils::SetInt(Concat(DurationKey(), '_', number), static_cast<int>(playedSeconds));
}

} // namespace vistrel::stories
