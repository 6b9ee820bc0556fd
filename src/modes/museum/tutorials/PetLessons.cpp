// The lessons on both generations of pets.

#include "engine/ui/Label.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/pets/PetTouchArea.h"
#include "modes/museum/pets/ResultWindows.h"
#include "modes/museum/pets/UIPet2Window.h"
#include "modes/museum/pets/UIPetGashaponWindow.h"
#include "modes/museum/pets/UIPetWindow.h"
#include "modes/museum/tutorials/Lessons.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

using enum Overlay::Gesture;

constexpr WindowID machineID = WindowID_PetGashaponWindow;
constexpr double drawSeconds = 10;

// Drawn pets are no such items, so the first draw does not end the lesson that follows it.
bool HoldsPetItem() {
    return !PropsHelper::GetAllUnlockedPetIDs().empty();
}

bool HasFood() {
    return std::ranges::any_of(MuseumStore::I().pet2_FoodConfigs,
                               [](const Pet2_FoodConfig& food) { return PropsHelper::GetProp_Pet2Food(food.id) > 0; });
}

// Ends the lesson when it is not there.
template <class T> T& Needed(T* thing) {
    if (!thing)
        throw Overlay::EarlyEnd();
    return *thing;
}

UIPet2Window& Home() {
    return Needed(Shown<UIPet2Window>(WindowID_Pet2Window));
}

Routine StrokeUntilPaid(Overlay& overlay) {
    if (Home().GetPetTouchArea()->IsPetContent())
        co_return;
    const Object listening;
    bool isPaid = false;
    Home().GetPetTouchArea()->AddTouchAction(WhileAlive(listening, [&] { isPaid = true; }));
    overlay.Say("Pet2guide_2", -470);
    co_await overlay.Guide(NodeOf([] { return Home().GetPetTouchArea(); }), {.gesture = Stroke},
                           [&] { return isPaid; });
    if (!Shown<PetResultWindow>(WindowID_PetMoodGetGoldWindow))
        co_return;
    overlay.Say("Pet2guide_3", -740);
    co_await overlay.Click(In(WindowID_PetMoodGetGoldWindow, &PetResultWindow::GetCloseBtn), {});
}

Routine DrawFood(Overlay& overlay) {
    const Object listening;
    bool isDrawn = false;
    co_await overlay.Click([] { return Home().GetGashaponBtn(); }, {.highlight = spot});
    UIPetGashaponWindow& machine = Needed(Shown<UIPetGashaponWindow>(machineID));
    machine.SetAnimOverAction(WhileAlive(listening, [&] { isDrawn = true; }));
    machine.SetTutorial(listening);
    overlay.Say("Pet2guide_5", -410);
    co_await overlay.Click(In(machineID, &UIPetGashaponWindow::GetADBtn), {.highlight = spot});
    co_await overlay.Await([&] { return isDrawn; }, drawSeconds);
    co_await Seconds{0.5};
    co_await overlay.Click(In(WindowID_Pet2AcquireFoodWindow, &UIPet2AcquireFoodWindow::GetConfirmBtn),
                           {.highlight = spot});
    overlay.Say("Pet2guide_6", -630);
    co_await overlay.Click(In(machineID, &UIPetGashaponWindow::GetCloseBtn), {.highlight = spot});
}

Routine ServeFood(Overlay& overlay) {
    if (!Home().CanEat())
        co_return;
    const Object listening;
    bool isFed = false;
    const auto findAndListen = [&] {
        Pet2FoodItem* food = Home().GetFoodItem();
        if (food)
            food->SetFeedAction(WhileAlive(listening, [&] { isFed = true; }));
        return food;
    };
    co_await overlay.Guide(NodeOf(findAndListen), {.handAt = &Home().GetPetTouchArea()->GetNode(), .gesture = Drag},
                           [&] { return isFed; });
}

} // namespace

Routine Tutorial_Pet(Overlay& overlay) {
    if (HoldsPetItem())
        co_return;
    // A stand's panel would cover the button.
    Page().paintingListWindow->HideWindow({});
    co_await Seconds{0.5};
    co_await overlay.Click(OnPage(&MuseumRect::PetBtn),
                           {.highlight = spot, .say = "Pet_Description", .mirrored = true});
    overlay.Report(1);
    co_await overlay.Click(In(WindowID_PetWindow, &UIPetWindow::GashaponButton), {});
    co_await overlay.Click(In(machineID, &UIPetGashaponWindow::openButton), {});
    overlay.Report(2);
}

Routine Tutorial_Pet2(Overlay& overlay) {
    if (HoldsPetItem())
        co_return;
    if (const auto* result = Shown<UIAcquirePetWindow>(WindowID_AcquirePetWindow))
        co_await overlay.Click(In(WindowID_AcquirePetWindow, &PetResultWindow::GetCloseBtn),
                               {.handAt = &result->GetContinueText()->GetNode()});
    if (Shown<UIPetGashaponWindow>(machineID))
        co_await overlay.Click(In(machineID, &UIPetGashaponWindow::GetCloseBtn), {});
    if (const auto area = In(WindowID_PetWindow, &UIPetWindow::GetPetTouchArea); area() && !area()->IsPetContent())
        co_await overlay.Guide(NodeOf(area), {.gesture = Stroke}, [&] { return Needed(area()).showedCoin; });
}

Routine Tutorial_10(Overlay& overlay) {
    co_await Seconds{0.5};
    overlay.Say("Pet2guide_1", -200);
    co_await overlay.WaitForAnyTap(1, &Page().PetBtn->GetNode());
}

Routine Tutorial_11(Overlay& overlay) {
    co_await NextFrame{};
    co_await StrokeUntilPaid(overlay);
    overlay.Say("Pet2guide_4", -410);
    co_await overlay.Click([] { return Home().GetFeedBtn(); }, {.highlight = spot});
    if (!HasFood())
        co_await DrawFood(overlay);
    co_await ServeFood(overlay);
    overlay.Say("Pet2guide_7", -400);
    co_await overlay.WaitForAnyTap(0.5f);
}

} // namespace vistrel::museum
