#include "core/base/BigNum.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/data/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace vistrel {
namespace {

constexpr double thousand = 1000;
constexpr int keptDecimals = 6;
// Far beyond the last suffix. It keeps a damaged save from overflowing the unit.
constexpr int largestUnit = 100'000;

// Halves go to the even neighbour.
double Round(double value, int decimals) {
    const double scale = std::pow(10, decimals);
    return std::nearbyint(value * scale) / scale;
}

std::string Decimal(double value) {
    char text[std::numeric_limits<double>::max_exponent10 + 32];
    return {text, std::to_chars(text, std::end(text), Round(value, keptDecimals), std::chars_format::fixed).ptr};
}

// The mantissa of `amount` at a unit that is not below its own.
double MantissaAt(BigNum amount, int unit) {
    const int gap = unit - amount.Unit();
    return gap == 0 ? amount.TempValue() : gap == 1 ? amount.TempValue() / thousand : 0;
}

} // namespace

BigNum::BigNum(int value) : BigNum(Normalized(value, 0)) {}

BigNum::BigNum(double mantissa, int unit) : tempValue(mantissa) {
    SetUnit(unit);
}

BigNum::BigNum(std::string_view digits) {
    if (digits.empty())
        return;
    const bool isShort = digits.size() <= 3;
    const size_t head = (digits.size() - 1) % 3 + 1;
    const std::optional<double> mantissa =
        ParseDouble(isShort ? std::string(digits) : Concat(digits.substr(0, head), '.', digits.substr(head, 3)));
    if (!mantissa || (!isShort && digits.find_first_not_of("0123456789") != digits.npos))
        throw std::invalid_argument(Concat("not an amount: ", digits));
    *this = Normalized(*mantissa, static_cast<int>((digits.size() - 1) / 3));
}

BigNum BigNum::Normalized(double mantissa, int unit) {
    if (std::isnan(mantissa) || mantissa <= 0)
        return {};
    mantissa = std::min(mantissa, std::numeric_limits<double>::max());
    for (; mantissa >= thousand; ++unit)
        mantissa /= thousand;
    for (; mantissa < 1 && unit > 0; --unit)
        mantissa *= thousand;
    mantissa = Round(mantissa, keptDecimals);
    // Rounding may reach a full thousand, which would compare as less than its equal of the next unit.
    return mantissa < thousand ? BigNum(mantissa, unit) : BigNum(1, unit + 1);
}

void BigNum::SetTempValue(double mantissa) {
    *this = Normalized(mantissa, unit);
}

void BigNum::SetUnit(int thousands) {
    unit = std::clamp(thousands, 0, largestUnit);
}

std::string BigNum::ToString() const {
    const int decimals = tempValue >= 100 ? 0 : tempValue >= 10 ? 1 : 2;
    return Decimal(Round(tempValue, decimals)) + BigNumUnit::Suffix(unit);
}

std::string BigNum::ToValueStr() const {
    Log::Info("unit:", unit);
    // Two units use up the mantissa's decimals; the rest are zeros.
    const int multiplied = std::min(unit, 2);
    return Decimal(tempValue * std::pow(thousand, multiplied)) + std::string(3 * (unit - multiplied), '0');
}

BigNum operator+(BigNum a, BigNum b) {
    const int unit = std::max(a.unit, b.unit);
    return BigNum::Normalized(MantissaAt(a, unit) + MantissaAt(b, unit), unit);
}

BigNum operator-(BigNum a, BigNum b) {
    const int unit = std::max(a.unit, b.unit);
    return BigNum::Normalized(std::abs(MantissaAt(a, unit) - MantissaAt(b, unit)), unit);
}

float operator/(BigNum a, BigNum b) {
    if (a.unit - b.unit > 1)
        return std::numeric_limits<float>::max();
    const int unit = std::max(a.unit, b.unit);
    return static_cast<float>(MantissaAt(a, unit) / MantissaAt(b, unit));
}

BigNum operator*(BigNum a, double factor) {
    return BigNum::Normalized(a.tempValue * factor, a.unit);
}

BigNum operator/(BigNum a, double divisor) {
    return BigNum::Normalized(a.tempValue / divisor, a.unit);
}

std::string BigNumUnit::Suffix(int unit) {
    constexpr const char* named[] = {"", "K", "M", "B", "T"};
    constexpr int namedCount = std::size(named);
    constexpr int letters = 26;
    if (unit < namedCount)
        return named[std::max(unit, 0)];
    const int pair = std::min(unit - namedCount, letters * letters - 1);
    return {static_cast<char>('a' + pair / letters), static_cast<char>('a' + pair % letters)};
}

bool ReadJson(const Json& json, BigNum& value) {
    if (!json.IsObject())
        return false;
    value = BigNum(json["TempValue"].AsDouble(), json["Unit"].AsInt());
    value.FixValue();
    return true;
}

Json WriteJson(const BigNum& value) {
    return Json::Object({{"TempValue", value.TempValue()}, {"Unit", value.Unit()}});
}

} // namespace vistrel
