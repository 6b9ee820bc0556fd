// Who is on a floor beside its visitors: the supervisor, a pet, a member of the staff, and the figure of an event.

#include "modes/museum/floors/FloorVisitorDisplay.h"

#include "core/base/ABTests.h"
#include "core/base/ClickGate.h"
#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/income/ProfitManager.h"

namespace vistrel::museum {
namespace {

constexpr float strollRestSeconds = 3;
constexpr float usualStrollSpeed = 120;
constexpr float blendSeconds = 0.2f;

float StrollSpeed() {
    return Random::Range(90, 150);
}

template <class T> const T& AnyOf(const std::vector<T>& items) {
    return items[Random::Range(0, static_cast<int>(items.size()))];
}

const AvatarConfig* StaffMember(int id) {
    return FindRow(MuseumStore::I().museumAvatarConfig, &AvatarConfig::ID, id);
}

// Empty for a state that keeps the animation of the one before.
std::string_view EventAnimation(MuseumEventType type, int state) {
    using Names = std::array<std::string_view, 6>;
    const Names names = type == MuseumEventType::thief  ? Names{"walk", "action", "walk", "hit2", "hit1"}
                        : type == MuseumEventType::star ? Names{"walk1", "action", "", "", "walk2", "idle2"}
                                                        : Names{"walk", "idle", "idle"};
    return state >= 0 && state < std::ssize(names) ? names[state] : "";
}

} // namespace

std::vector<Visitor_ArtPlatInfo> FloorVisitorDisplay::Tables() const {
    std::vector<Visitor_ArtPlatInfo> tables = thisFloorInfo.artPlatsUnlock;
    std::erase_if(tables, [](const auto& stand) { return stand.seat != Visitor_ArtPlatInfo::table; });
    return tables;
}

void FloorVisitorDisplay::StepFigures() {
    if (avatarDisplay) {
        avatarDisplay->TimeGo(Time::Delta());
        if (Showing && avatarDisplay->state == AvatarDisplay::Walking)
            CollectAt(avatarDisplay->Contact());
    }
    if (eventAvatarDisplay)
        eventAvatarDisplay->TimeGo();
    ProfitManager& profit = ProfitManager::I();
    for (const auto& [stroller, rota] :
         {std::pair{&petDisplay, &profit.petRota}, {&avatar2Display, &profit.avatar2Rota}}) {
        if (!stroller->TimeGo(Time::Delta()))
            continue;
        DressStroller(*stroller);
        if (stroller->state == Walker::Off)
            rota->Release(thisFloorInfo.id, stroller->id);
    }
}

// The supervisor

void FloorVisitorDisplay::SetUpSupervisor() {
    const AvatarConfig* member = StaffMember(thisFloorInfo.avatarID);
    if (member && !avatarDisplay) {
        Node& root = MuseumResources::Instantiate("AvatarMasterRect", *thisFloorInfo.avatarLines.front());
        root.Child<Button>("Btn")->onClick.Add(this, [this] {
            if (ClickGate::I().Pass())
                Invoke(thisFloorInfo.avatarClickCall);
        });
        avatarDisplay = std::make_unique<AvatarDisplay>(root, thisFloorInfo.avatarLines, thisFloorInfo.avatarAnchors,
                                                        [this] { DressSupervisor(); });
    }
    if (avatarDisplay)
        avatarDisplay->Refresh(member);
}

void FloorVisitorDisplay::DressSupervisor() {
    constexpr const char* animations[] = {"idle", "action", "walk"};
    if (!avatarDisplay)
        return;
    AvatarDisplay& figure = *avatarDisplay;
    if (!Showing || !figure.curAvaConfig)
        return figure.skin.Shed();
    figure.skin.Wear(ProfitManager::I().avatarArmatures, figure.curAvaConfig->animatorKey, figure.rootRect,
                     personScale);
    figure.skin.Play(animations[figure.state], 1, blendSeconds);
}

// Strollers

void FloorVisitorDisplay::ShowAvatar2(int staffID) {
    const float speed = StrollSpeed();
    if (const AvatarConfig* member = StaffMember(staffID))
        BeginStroll(avatar2Display, staffID,
                    {.pool = &ProfitManager::I().avatarArmatures,
                     .key = member->animatorKey,
                     .walkRate = speed / usualStrollSpeed + 1},
                    speed, strollRestSeconds);
}

void FloorVisitorDisplay::ShowPet(int petID) {
    const MuseumStore& store = MuseumStore::I();
    ArmaturePool* pool = &ProfitManager::I().petArmatures;
    if (const Pet2_PetLevelInfo* level = store.GetPet2_PetLevelInfo(petID)) {
        const float speed = StrollSpeed();
        return BeginStroll(petDisplay, petID,
                           {pool, level->animation, personScale, "zoulu", "daiji", speed / usualStrollSpeed + 1}, speed,
                           strollRestSeconds);
    }
    const MuseumPetDataConfig* pet = store.GetPetDataConfigByPetID(petID);
    if (!pet)
        return;
    const float speed = Random::Range(static_cast<float>(pet->minSpeed), static_cast<float>(pet->maxSpeed));
    const auto rate = static_cast<float>((speed / ((pet->minSpeed + pet->maxSpeed) / 2) + 1) * pet->aniSpeed);
    const bool restsLikeStaff = ABTest_022::ContainNewAvatar();
    petDisplay.restDrift = restsLikeStaff ? 0 : std::max<float>(pet->actionMoveSpeed, 0);
    BeginStroll(petDisplay, petID, {pool, pet->animatorKey, personScale, "walk", "lick", rate}, speed,
                restsLikeStaff ? strollRestSeconds : static_cast<float>(pet->actionDur));
}

void FloorVisitorDisplay::BeginStroll(Stroller& stroller, int id, Stroller::Looks looks, float speed,
                                      float restSeconds) {
    const std::vector<Visitor_ArtPlatInfo> tables = Tables();
    if (tables.empty())
        return;
    const int side = Random::Range(0, 2);
    stroller.id = id;
    stroller.looks = std::move(looks);
    const auto line = &stroller == &petDisplay ? Visitor_FloorInfo::PetLine : Visitor_FloorInfo::StrollLine;
    stroller.SetTarget(*thisFloorInfo.lines[line], side == 0 ? -1 : 1, AnyOf(tables).sitPos[side], speed, restSeconds);
    DressStroller(stroller);
}

void FloorVisitorDisplay::DressStroller(Stroller& stroller) {
    if (!Showing || stroller.state == Walker::Off)
        return stroller.skin.Shed();
    const Stroller::Looks& looks = stroller.looks;
    const bool rests = stroller.state == Walker::Stopped;
    stroller.skin.Wear(*looks.pool, looks.key, *stroller.rootRect, looks.scale);
    stroller.skin.Play(rests ? looks.rest : looks.walk, rests ? 1 : looks.walkRate, blendSeconds);
}

// The figure of an event

void FloorVisitorDisplay::EventShow(EventAvatarDisplay& figure, int side, std::function<void(bool)> onEnd) {
    eventAvatarDisplay = figure;
    eventFloorCall = std::move(onEnd);
    figure.SetFloor(WhileAlive(this, [this](bool clicked) { EventAvatarCall(clicked); }));
    const bool isThief = figure.curConfig.event_type == MuseumEventType::thief;
    std::vector<float> path{side * offstageX, -side * offstageX};
    if (isThief)
        path.insert(path.begin() + 1, AnyOf(Tables()).sitPos[side < 0 ? 0 : 1]);
    figure.SetTarget(-side * figure.curConfig.moveSpeed,
                     *thisFloorInfo.lines[isThief ? Visitor_FloorInfo::ThiefLine : Visitor_FloorInfo::StrollLine],
                     std::move(path));
}

void FloorVisitorDisplay::EventAvatarCall(bool clicked) {
    EventAvatarDisplay* figure = eventAvatarDisplay.Get();
    if (!figure)
        return;
    if (figure->state < 0) {
        eventArmature.Shed();
        figure->SetRoot(false);
        eventAvatarDisplay = nullptr;
        return Invoke(std::exchange(eventFloorCall, {}), clicked);
    }
    // The shower is owed whether or not the floor is in view.
    if (clicked && figure->curConfig.event_type == MuseumEventType::rich && figure->state == 2)
        return OnRichManTapped(*figure);
    if (!Showing)
        return eventArmature.Shed();
    Node& root = figure->rootRect->GetNode();
    eventArmature.Wear(ProfitManager::I().eventAvatarArmatures, figure->curConfig.animatorKey, root, personScale);
    root.Child("anim")->MoveToFront();
    eventArmature.Play(EventAnimation(figure->curConfig.event_type, figure->state), 1, blendSeconds);
}

void FloorVisitorDisplay::OnRichManTapped(EventAvatarDisplay& figure) {
    MuseumStore& store = MuseumStore::I();
    MuseumEventData& event = figure.CurEventData();
    if (event.state > 1) {
        event.isTutorial = store.museumEventSaveData.richTut = false;
        EventBrustCoin(figure);
    }
    const bool isOver = event.state > figure.clickMax;
    event.readyHide |= isOver;
    store.WriteMuseumEventSaveData();
    if (isOver) {
        figure.pause = false;
        figure.state = 1;
        MuseumEvents::I().RichManEnd(figure);
    }
}

} // namespace vistrel::museum
