#pragma once

#include <compare>
#include <concepts>
#include <string>
#include <string_view>

namespace vistrel {

class Json;

// Money of any size: a mantissa of six decimals, times a power of one thousand. It is never negative. The mantissa
// lies in [1, 1000), but for amounts below one, which stay at unit 0.
class BigNum {
public:
    BigNum() = default;
    BigNum(int value);
    // Taken as given, without normalising.
    BigNum(double mantissa, int unit);
    // Up to three characters of any number, or digits only. Throws std::invalid_argument on anything else.
    explicit BigNum(std::string_view digits);
    BigNum(double) = delete; // it would lose its fraction on the way to int

    double TempValue() const { return tempValue; }
    void SetTempValue(double mantissa);
    int Unit() const { return unit; }
    void SetUnit(int thousands);
    // Normalises what was given as mantissa and unit.
    void FixValue() { SetTempValue(tempValue); }
    void Clear() { *this = {}; }

    // As the player sees it: "999", "12.5K", "1.2ab".
    std::string ToString() const;
    // All its digits.
    std::string ToValueStr() const;

    // An amount two units below the other is too small to count.
    friend BigNum operator+(BigNum a, BigNum b);
    // The distance between the two: compare before spending.
    friend BigNum operator-(BigNum a, BigNum b);
    // A float counts in the amount's own unit: 2K + 1.f is 3K. A whole number counts as an amount.
    friend BigNum operator+(BigNum a, std::same_as<float> auto more) { return Normalized(a.tempValue + more, a.unit); }
    friend BigNum operator-(BigNum a, std::same_as<float> auto less) { return a + -less; }
    friend float operator/(BigNum a, BigNum b);
    friend BigNum operator*(BigNum a, double factor);
    friend BigNum operator/(BigNum a, double divisor);
    BigNum& operator+=(BigNum other) { return *this = *this + other; }
    BigNum& operator-=(BigNum other) { return *this = *this - other; }
    BigNum& operator*=(double factor) { return *this = *this * factor; }

    auto operator<=>(const BigNum&) const = default;

private:
    static BigNum Normalized(double mantissa, int unit);

    int unit = 0; // first, because it decides a comparison
    double tempValue = 0;
};

struct Extend {
    // Spares: nothing in the game calls these.
    static BigNum ToBigNum(int value) { return value; }
};

// The suffixes of the units: none, "K", "M", "B", "T", then "aa" to "zz".
struct BigNumUnit {
    static std::string Suffix(int unit);
};

bool ReadJson(const Json& json, BigNum& value);
Json WriteJson(const BigNum& value);

} // namespace vistrel
