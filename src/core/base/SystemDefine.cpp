#include "core/base/SystemDefine.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "engine/draw/Screen.h"

namespace vistrel {
namespace {

constexpr int oldPlayerType = 2;

// By id. An empty key is an id that is not in use.
constexpr const char* tutorialKeys[] = {"startTutorial",
                                        "Level1Tutorial",
                                        "Level2Tutorial",
                                        "Level3Tutorial",
                                        "findFiveItem",
                                        "glassTutorial",
                                        "",
                                        "menuTutotail",
                                        "decodeTutotail",
                                        "",
                                        "",
                                        "decodeEnterTutorial",
                                        "decodeFirstLevel",
                                        "decodeSecondLevel",
                                        "decodeThirdLevel",
                                        "halloweenTutorial",
                                        "christmasTutorial",
                                        "festivalChapterTutorial",
                                        "fixGameFirstLevel",
                                        "fixGameEnterTutorial",
                                        "newFindHideGuide",
                                        "newBigMap"};
constexpr const char* museumTutorialKeys[] = {"",
                                              "FirstTutorial",
                                              "SecondTutorial",
                                              "Second2Tutorial",
                                              "ThirdTutorial",
                                              "",
                                              "DecorationTutorial",
                                              "PetTutorial",
                                              "StartFromMuseumTutorial",
                                              "PetTutorial2",
                                              "MuseumNewPet_1",
                                              "MuseumNewPet_2",
                                              "MuseumNewAvatar_1",
                                              "MuseumNewAvatar_2"};

std::string KeyAt(std::span<const char* const> keys, int id) {
    return id >= 0 && id < std::ssize(keys) ? keys[id] : "";
}

void MarkDone(const std::string& key) {
    if (!key.empty())
        KeyValueUtils::SetFlag(key);
}

} // namespace

bool SystemDefine::HasTutorial(int id) {
    const std::string key = GetTutorialStr(id);
    return !key.empty() && !KeyValueUtils::HasKey(key);
}

std::string SystemDefine::GetTutorialStr(int id) {
    return KeyAt(tutorialKeys, id);
}

void SystemDefine::WriteTutorial(int id) {
    MarkDone(GetTutorialStr(id));
}

bool SystemDefine::CompletedMuseumTutorial(int id) {
    const std::string key = GetMuseumTutorialStr(id);
    return !key.empty() && KeyValueUtils::HasKey(key);
}

std::string SystemDefine::GetMuseumTutorialStr(int id) {
    return KeyAt(museumTutorialKeys, id);
}

void SystemDefine::WriteMuseumTutorial(int id) {
    MarkDone(GetMuseumTutorialStr(id));
}

void SystemDefine::ResetMuseumTutorial(int id) {
    KeyValueUtils::DeleteKey(GetMuseumTutorialStr(id));
}

bool SystemDefine::IsWidthScaler() {
    const Vec2 pixels = Screen::I().pixelSize;
    return pixels.x / pixels.y <= Screen::widestMatchedByWidth;
}

float SystemDefine::RealWidth() {
    return IsWidthScaler() ? Screen::designSize.x : Screen::I().CanvasSize().x;
}

float SystemDefine::RealHeight() {
    return IsWidthScaler() ? Screen::I().CanvasSize().y : Screen::designSize.y;
}

std::string SystemDefine::SkuInfiniteGlass() {
    return ABTest_028::UseNewPuchaseID() ? sku_infinite_glass_b : sku_infinite_glass;
}

std::string SystemDefine::SkuPackage() {
    return ABTest_028::UseNewPuchaseID() ? sku_package_b : sku_package;
}

std::string SystemDefine::SkuTakeoutad() {
    return ABTest_028::UseNewPuchaseID() ? sku_takeoutad_b : sku_takeoutad;
}

bool SystemDefine::IsFirstPurchase() {
    return !KeyValueUtils::HasKey(FirstPurchase);
}

void SystemDefine::WriteFirstPurchase() {
    KeyValueUtils::SetFlag(FirstPurchase);
}

bool SystemDefine::IsNewwelfare() {
    return !KeyValueUtils::HasKey(Newwelfare);
}

void SystemDefine::WriteNewwelfare() {
    KeyValueUtils::SetFlag(Newwelfare);
}

bool SystemDefine::IsOldPlayer() {
    return KeyValueUtils::GetInt(Player_Type) == oldPlayerType;
}

// Spares: nothing in the game calls these.
void SystemDefine::ResetTutorial(int id) {
    KeyValueUtils::DeleteKey(GetTutorialStr(id));
}

float SystemDefine::GetRealScale() {
    const Vec2 pixels = Screen::I().pixelSize;
    return std::max(pixels.x / Screen::designSize.x, pixels.y / Screen::designSize.y);
}

float SystemDefine::CalculateZoomValue(float currentScale) {
    return Clamp01((currentScale - StandardScale) / (MaxScale - StandardScale)) * TotalZoomScaleValue;
}

} // namespace vistrel
