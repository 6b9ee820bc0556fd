#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace vistrel {

// Decides who sees a house ad, from what is known of the player and a condition such as
//
//     lang in (en, de) and not (channel = "my store" or version < 1.10)
//
// The operators are = != < <= > >= and `in`; `not` binds tightest, then `and`, then `or`. Numbers and versions are
// compared part by part, other texts whatever their case. An empty condition always holds.
class AdFilter {
public:
    using Facts = std::map<std::string, std::string, std::less<>>;

    explicit AdFilter(Facts facts) : facts(std::move(facts)) {}

    // None when the condition is broken or names an unknown fact; `problem` then says why.
    std::optional<bool> Matches(std::string_view condition, std::string* problem = nullptr) const;

private:
    Facts facts;
};

} // namespace vistrel
