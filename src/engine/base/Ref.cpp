#include "engine/base/Ref.h"

#include <stdexcept>

namespace vistrel {
namespace {

const std::shared_ptr<bool>& Dead() {
    static const auto* dead = new std::shared_ptr<bool>(std::make_shared<bool>(false));
    return *dead;
}

} // namespace

void Object::EndLife() {
    if (alive)
        *alive = false;
    else
        alive = {std::shared_ptr<bool>(), Dead().get()}; // borrows the flag without counting
}

Owner::Owner(const Object& object) {
    if (!object.alive)
        object.alive = std::make_shared<bool>(true);
    alive = object.alive;
}

Owner::Owner(const Object* object) : alive(object ? Owner(*object).alive : Dead()) {}

void ThrowNullRef() {
    throw std::logic_error("an object was used after it had gone");
}

} // namespace vistrel
