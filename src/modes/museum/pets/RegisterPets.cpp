#include "modes/museum/pets/RegisterPets.h"

#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/MuseumStore.h"
#include "core/config/Pets.h"
#include "engine/draw/Screen.h"
#include "engine/input/Reach.h"
#include "engine/scene/Templates.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/museum/pets/PetStage.h"
#include "modes/museum/pets/PetTasks.h"
#include "modes/museum/pets/PetTouchArea.h"
#include "modes/museum/pets/UIPet2Window.h"
#include "modes/museum/pets/UIPetWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

using Text = const std::string&;

void Stroke(Pilot& pilot, const Script::Words& words) {
    constexpr float reachInUnits = 80;
    constexpr int framesForAStroke = 4;
    const Node& area = pilot.WaitFor("PetTouchArea");
    const auto isInReach = [&] { return FrontAt(Pilot::MiddlePixel(area)) == &area; };
    if (!pilot.RunUntil(isInReach, pilot.patience))
        throw std::runtime_error("the pet cannot be reached");
    const Vec2 middle = Pilot::MiddlePixel(area);
    Vec2 finger = middle;
    Pilot::FingerDown(finger);
    for (int stroke = 0; stroke < Script::Integer(words[0]); ++stroke) {
        pilot.Frames(framesForAStroke);
        finger.x = middle.x + (stroke % 2 ? -reachInUnits : reachInUnits) * Screen::I().PixelsPerUnit();
        Pilot::FingerTo(finger);
    }
    pilot.Frames(framesForAStroke);
    Pilot::FingerUp(finger);
    pilot.Frames(2);
}

void Feed(Pilot& pilot, const Script::Words&) {
    const Node& bag = pilot.WaitFor("UIPet2Window/FoodBag");
    pilot.Frames();
    const Pet2FoodItem* food = bag.Get<Pet2FoodBag>()->GetFoodItem();
    if (!food)
        throw std::runtime_error("the food bag is empty");
    const Vec2 wayInPixels = Pilot::MiddlePixel(pilot.WaitFor("FoodContactArea")) - Pilot::MiddlePixel(food->GetNode());
    pilot.Drag(food->GetNode(), wayInPixels / Screen::I().PixelsPerUnit());
}

std::string MoodKey(Text number) {
    const std::vector<Pet> pets = Pet::All();
    if (const Pet* pet = FindRow(pets, &Pet::number, Script::Integer(number)))
        return pet->moodKey;
    throw std::runtime_error("there is no pet " + number);
}

Pet2_PetSaveData& SecondPet(Text id) {
    if (Pet2_PetSaveData* pet = MuseumStore::I().GetPet2_PetSaveDataByID(Script::Integer(id)))
        return *pet;
    throw std::runtime_error("there is no pet " + id);
}

void RegisterScriptWords() {
    const std::string optionKey = Concat("ABTestOption_", ABTest_022::key);
    ScriptVocabulary& words = ScriptVocabulary::I();
    words.commands["stroke"] = {1, Stroke};
    words.commands["feed"] = {0, Feed};
    words.values["museum.option"] = {[=](Text) { return KeyValueUtils::GetString(optionKey); },
                                     [=](Text, Text letter) { KeyValueUtils::SetString(optionKey, letter); }};
    words.values["pets"] = {[](Text) { return Concat(ConfigurationManager::I().GetPetCount()); }, {}};
    words.values["pet.mood"] = {
        [](Text pet) { return Concat(KeyValueUtils::GetInt(MoodKey(pet))); },
        [](Text pet, Text mood) { KeyValueUtils::SetInt(MoodKey(pet), Script::Integer(mood)); }};
    words.values["pet.level"] = {[](Text id) { return Concat(SecondPet(id).cLevel); },
                                 [](Text id, Text level) {
                                     Pet2_PetSaveData& pet = SecondPet(id);
                                     pet.cLevel = Script::Integer(level);
                                     pet.unlock = pet.cLevel > 0;
                                     MuseumStore::I().WriteMuseumPet2_PetData();
                                 }};
}

} // namespace

constexpr WindowRow petWindows[] = {
    {WindowID_Pet2AcquireFoodWindow, "Pet2AcquireFoodWindow", ClassOf<class UIPet2AcquireFoodWindow>},
    {WindowID_Pet2Window, "Pet2Window", ClassOf<UIPet2Window>},
    {WindowID_Pet2DetailWindow, "Pet2DetailWindow", ClassOf<class UIPet2DetailWindow>},
    {WindowID_Pet2LevelUpWindow, "Pet2LevelUpWindow", ClassOf<class UIPet2LevelUpWindow>},
    {WindowID_PetWindow, "PetWindow", ClassOf<UIPetWindow>},
    {WindowID_PetFreeWindow, "PetFreeWindow", ClassOf<class UIPetFreeWindow>},
    {WindowID_PetGashaponWindow, "PetGashaponWindow", ClassOf<class UIPetGashaponWindow>},
    {WindowID_AcquirePetWindow, "AcquirePetWindow", ClassOf<class UIAcquirePetWindow>},
    {WindowID_PetMoodGetGoldWindow, "PetMoodGetGoldWindow", ClassOf<class UIPetMoodGetGoldWindow>},
    {WindowID_PetTask, "PetTask", ClassOf<class UIPetTaskWindow>},
};

void RegisterPets() {
    WindowTable::I().Add(petWindows);
    Templates& templates = Templates::I();
    templates.Register<Pet2FoodBag>("Museum.Pet2FoodBag");
    templates.Register<Pet2FoodItem>("Museum.Pet2FoodItem");
    templates.Register<Pet2PetBag>("Museum.Pet2PetBag");
    templates.Register<PetFigure>("Museum.PetFigure");
    templates.Register<PetHomeTaskRedDotDisplay>("Museum.PetHomeTaskRedDotDisplay");
    templates.Register<PetItem>("Museum.PetItem");
    templates.Register<PetSpeech>("Museum.PetSpeech");
    templates.Register<PetTouchArea>("Museum.PetTouchArea");
    RegisterScriptWords();
}

} // namespace vistrel::museum
