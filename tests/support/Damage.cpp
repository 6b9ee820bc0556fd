/*
 * Tests a reader against broken input. Each round takes a fresh copy of the sound bytes, makes one
 * to three random edits and counts whether the reader accepts the result. Without the environment
 * variable the seed is fixed, so a failure comes back on the next run.
 */
#include "support/Damage.h"

#include "engine/base/Strings.h"

#include <chrono>
#include <gtest/gtest.h>
#include <random>

namespace vistrel {
namespace {

void Damage(std::string& bytes, std::mt19937& random) {
    constexpr int32_t edgeWords[] = {0, -1, -2, -9, 9, 255, 256, -256, 65535, INT32_MAX, INT32_MIN};
    constexpr std::string_view edgeTexts[] = {"null", "[]", "{}", "-", "e99", "99999999999999999999", "\\ud800"};
    // The end itself is a valid place, which also keeps the division sound for empty bytes.
    const size_t at = random() % (bytes.size() + 1);
    switch (random() % 8) {
    case 0:
        bytes.insert(at, 1, static_cast<char>(random()));
        break;
    case 1:
        bytes.erase(at, 1 + random() % 3);
        break;
    case 2:
        bytes.resize(at);
        break;
    case 3:
        // Near the end fewer than four bytes are replaced, so the copy grows: by three when one
        // byte is left.
        bytes.replace(at, 4, reinterpret_cast<const char*>(&edgeWords[random() % std::size(edgeWords)]), 4);
        break;
    case 4:
        bytes.insert(at, edgeTexts[random() % std::size(edgeTexts)]);
        break;
    case 5:
        bytes.insert(random() % (bytes.size() + 1), bytes.substr(at, random() % 24));
        break;
    // Two of the eight draws land here, so overwriting one byte is the likeliest edit.
    default:
        bytes.replace(at, 1, 1, static_cast<char>(random()));
    }
}

} // namespace

void Fuzz(std::string_view sound, int rounds, const std::function<bool(std::string_view)>& accepts) {
    using namespace std::chrono;
    const char* longer = std::getenv("VISTREL_FUZZ_SECONDS");
    const auto end = steady_clock::now() + seconds(longer ? ParseInt(longer).value_or(0) : 0);
    const unsigned seed = longer ? std::random_device()() : 1;
    if (longer)
        std::printf("fuzzing with seed %u\n", seed);

    std::mt19937 random(seed);
    int round = 0, accepted = 0;
    for (; (round < rounds || steady_clock::now() < end) && !testing::Test::HasFailure(); ++round) {
        std::string damaged(sound);
        for (int left = 1 + random() % 3; left > 0; --left)
            Damage(damaged, random);
        // A string keeps a zero behind its last byte, which would hide a read one past the end.
        const std::vector<char> block(damaged.begin(), damaged.end());
        accepted += accepts({block.data(), block.size()});
    }
    if (longer)
        std::printf("%d rounds, %d accepted\n", round, accepted);
    EXPECT_GT(accepted, 0);
    EXPECT_LT(accepted, round);
}

} // namespace vistrel
