#include "engine/base/Single.h"

#include <vector>

namespace vistrel {
namespace {

std::vector<void (*)()> drops;

} // namespace

void Singles::Add(void (*drop)()) {
    drops.push_back(drop);
}

void Singles::DropAll() {
    // A destructor may bring an instance back to life; it then goes on a later turn.
    while (!drops.empty()) {
        const auto drop = drops.back();
        drops.pop_back();
        drop();
    }
}

} // namespace vistrel
