#include "shell/ads/AdFilter.h"

#include "engine/base/Strings.h"

#include <compare>

namespace vistrel {

namespace {

constexpr std::string_view blanks = " \t\r\n";
constexpr std::string_view wordEnds = " \t\r\n()=!<>,\"";
constexpr int maxDepth = 64; // the condition comes from a server, and the stack is finite

struct BrokenCondition : std::runtime_error {
    using runtime_error::runtime_error;
};

struct Operator {
    std::string_view sign;
    bool (*holds)(std::partial_ordering);
    bool needsNumber;
};

// The longer signs first, so that "<=" is not taken for "<".
constexpr Operator operators[] = {
    {"!=", [](std::partial_ordering order) { return order != 0; }, false},
    {"<=", [](std::partial_ordering order) { return order <= 0; }, true},
    {">=", [](std::partial_ordering order) { return order >= 0; }, true},
    {"=", [](std::partial_ordering order) { return order == 0; }, false},
    {"<", [](std::partial_ordering order) { return order < 0; }, true},
    {">", [](std::partial_ordering order) { return order > 0; }, true},
};

// "1.10.0" gives 1 and 10: zeros at the end say nothing.
std::optional<std::vector<int64_t>> ParseVersion(std::string_view text) {
    std::vector<int64_t> parts;
    for (const std::string& part : Split(text, '.')) {
        const std::optional<int64_t> number = ParseInt64(part);
        if (!number)
            return std::nullopt;
        parts.push_back(*number);
    }
    while (parts.size() > 1 && parts.back() == 0)
        parts.pop_back();
    return parts;
}

std::partial_ordering Compare(std::string_view fact, std::string_view value) {
    const auto left = ParseVersion(fact);
    const auto right = ParseVersion(value);
    if (left && right)
        return *left <=> *right;
    return ToLower(fact) == ToLower(value) ? std::partial_ordering::equivalent : std::partial_ordering::unordered;
}

// Evaluates while it reads. It never cuts short, so that a mistake is found whoever the player is.
class Evaluator {
public:
    Evaluator(std::string_view condition, const AdFilter::Facts& facts) : rest(condition), facts(facts) {}

    bool Whole() {
        const bool result = AtEnd() || AnyOf(0);
        if (!AtEnd())
            Fail("the end");
        return result;
    }

private:
    bool AnyOf(int depth) {
        bool result = AllOf(depth);
        while (TakeKeyword("or"))
            result |= AllOf(depth);
        return result;
    }

    bool AllOf(int depth) {
        bool result = Term(depth);
        while (TakeKeyword("and"))
            result &= Term(depth);
        return result;
    }

    bool Term(int depth) {
        if (depth > maxDepth)
            throw BrokenCondition("nested too deeply");
        if (TakeKeyword("not"))
            return !Term(depth + 1);
        if (!TakeSign("("))
            return Comparison();
        const bool result = AnyOf(depth + 1);
        ExpectSign(")");
        return result;
    }

    bool Comparison() {
        const std::string& fact = Fact();
        if (TakeKeyword("in"))
            return IsInList(fact);
        for (const Operator& candidate : operators) {
            if (!TakeSign(candidate.sign))
                continue;
            const std::string_view value = Value();
            if (candidate.needsNumber && !ParseVersion(value))
                throw BrokenCondition(Concat("'", value, "' is no number"));
            return candidate.holds(Compare(fact, value));
        }
        Fail("an operator");
    }

    bool IsInList(std::string_view fact) {
        bool found = false;
        ExpectSign("(");
        do
            found |= Compare(fact, Value()) == 0;
        while (TakeSign(","));
        ExpectSign(")");
        return found;
    }

    const std::string& Fact() {
        const std::string_view name = Word("a name");
        const auto found = facts.find(name);
        if (found == facts.end())
            throw BrokenCondition(Concat("unknown name '", name, "'"));
        return found->second;
    }

    std::string_view Value() {
        if (!TakeSign("\""))
            return Word("a value");
        const std::string_view quoted = Take(rest.find('"'));
        ExpectSign("\"");
        return quoted;
    }

    std::string_view Word(std::string_view expected) {
        const size_t length = NextWord().size();
        if (length == 0)
            Fail(expected);
        return Take(length);
    }

    bool TakeKeyword(std::string_view keyword) {
        if (ToLower(NextWord()) != keyword)
            return false;
        Take(keyword.size());
        return true;
    }

    bool TakeSign(std::string_view sign) {
        SkipBlanks();
        if (!rest.starts_with(sign))
            return false;
        Take(sign.size());
        return true;
    }

    void ExpectSign(std::string_view sign) {
        if (!TakeSign(sign))
            Fail(sign);
    }

    std::string_view NextWord() {
        SkipBlanks();
        return rest.substr(0, rest.find_first_of(wordEnds));
    }

    bool AtEnd() {
        SkipBlanks();
        return rest.empty();
    }

    void SkipBlanks() { Take(rest.find_first_not_of(blanks)); }

    std::string_view Take(size_t length) {
        const std::string_view taken = rest.substr(0, length);
        rest.remove_prefix(taken.size());
        return taken;
    }

    [[noreturn]] void Fail(std::string_view expected) const {
        throw BrokenCondition(Concat("expected ", expected, " before '", rest, "'"));
    }

    std::string_view rest;
    const AdFilter::Facts& facts;
};

} // namespace

std::optional<bool> AdFilter::Matches(std::string_view condition, std::string* problem) const {
    try {
        return Evaluator(condition, facts).Whole();
    } catch (const BrokenCondition& broken) {
        if (problem)
            *problem = broken.what();
        return std::nullopt;
    }
}

} // namespace vistrel
