#include "shell/windows/GameUtility.h"

#include "core/base/Debuger.h"
#include "core/reports/ReportSink.h"
#include "engine/base/Random.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Templates.h"
#include "host/text/I18n.h"
#include "shell/ads/AdManager.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

#include <numeric>

namespace vistrel {
namespace {

constexpr std::string_view rightToLeftMark = "\xE2\x80\x8F";

// In UTF-8, the letters of the Arabic block begin with these bytes and nothing else does.
bool BeginsArabicLetter(char byte) {
    const auto value = static_cast<unsigned char>(byte);
    return value >= 0xD8 && value <= 0xDB;
}

template <class F> std::string TextOrEmpty(F getText) {
    try {
        return GameUtility::GetArabicText(getText());
    } catch (const std::exception& failure) {
        Debuger::LogError(failure.what());
        return {};
    }
}

int NothingToDraw() {
    Debuger::LogWarning("The weights leave nothing to draw");
    return 0;
}

} // namespace

std::string GameUtility::GetText(std::string_view key) {
    return TextOrEmpty([&] { return I18n::I().GetText(key); });
}

std::string GameUtility::FormatText(std::string_view key, std::span<const TextArgument> arguments) {
    return TextOrEmpty([&] { return FormatList(I18n::I().GetText(key), arguments); });
}

std::string GameUtility::GetArabicText(std::string_view text) {
    const bool needsMark = I18n::I().CurrentLanguage() == SystemLanguage::Arabic &&
                           std::ranges::any_of(text, BeginsArabicLetter) && !BeginsArabicLetter(text.front()) &&
                           !text.starts_with(rightToLeftMark);
    return needsMark ? Concat(rightToLeftMark, text) : std::string(text);
}

const Node* GameUtility::LoadUIResource(std::string_view name) {
    return Templates::I().Find(Concat("UIPrefab/", name));
}

void GameUtility::ShowTip(std::string text) {
    UICenterMasterManager::I().ShowWindow(WindowID_Tooltip, TooltipContextData{.context = std::move(text)});
}

bool GameUtility::MayInterrupt() {
    return Settings::I()["popups.unasked"].AsBool();
}

void GameUtility::ShowAdsNotReady() {
    ShowTip(GetText("AdsNotReady"));
}

void GameUtility::UmengAdjust(std::string_view event, std::string_view key, std::string_view value) {
    ReportSink::PostLegacy(event, key, value);
}

int GameUtility::GetIndexByWeight(std::span<const int> weights) {
    if (weights.empty())
        return -1;
    const int64_t sum = std::accumulate(weights.begin(), weights.end(), int64_t{0});
    if (sum <= 0 || sum > std::numeric_limits<int>::max())
        return NothingToDraw();
    int64_t left = 1 + Random::Range(0, static_cast<int>(sum));
    for (size_t i = 0; i < weights.size(); ++i)
        if ((left -= weights[i]) <= 0)
            return static_cast<int>(i);
    return 0;
}

int GameUtility::GetIndexByWeight(std::span<const int> weights, std::span<const float> factors) {
    if (weights.empty() || factors.empty()) {
        Debuger::LogError("参数错误！ A draw from ", weights.size(), " weights and ", factors.size(), " factors");
        return -1;
    }
    if (weights.size() != factors.size()) {
        Debuger::LogError("参数数量不对！ A draw from ", weights.size(), " weights and ", factors.size(), " factors");
        return -1;
    }
    const float sum = std::inner_product(weights.begin(), weights.end(), factors.begin(), 0.f);
    if (!std::isfinite(sum) || sum <= 0)
        return NothingToDraw();
    const float drawn = Random::Range(0.f, sum);
    float running = 0;
    for (size_t i = 0; i < weights.size(); ++i)
        if ((running += weights[i] * factors[i]) >= drawn && running > 0)
            return static_cast<int>(i);
    return 0;
}

std::vector<int> GameUtility::GetRandomRangeIndex(int min, int max, int count) {
    if (count < 0 || max - min < count) {
        Debuger::LogError("随机数量不足: ", count, " different numbers from ", min, " to below ", max);
        return {};
    }
    std::vector<int> numbers(max - min);
    std::iota(numbers.begin(), numbers.end(), min);
    for (int i = 0; i < count; ++i)
        std::swap(numbers[i], numbers[Random::Range(i, max - min)]);
    numbers.resize(count);
    return numbers;
}

Vec2 GameUtility::WorldToScreenPoint(Vec2 world) {
    return Screen::I().ToPixel(world);
}

bool RectTransformExtensions::IsContact(const Node& a, const Node& b) {
    return a.WorldBounds().Overlaps(b.WorldBounds());
}

// Spares: nothing in the game calls these.
Vec2 GameUtility::ScreenToWorldPoint(Vec2 screenPixel) {
    return Screen::I().ToWorld(screenPixel);
}

bool GameUtility::SendADMessageButtonClick(int videoName, std::vector<std::string> contexts) {
    return AdManager::I().ShowAdVideo(videoName, defaultAdScene, std::move(contexts));
}

} // namespace vistrel
