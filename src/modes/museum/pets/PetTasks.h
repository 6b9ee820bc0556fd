#pragma once

#include "engine/scene/Node.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel::museum {

// Shows its child "RedDot" while a pet task is finished and not claimed.
class PetHomeTaskRedDotDisplay : public Component, public MMEventListener<RedDotHelper::RedDotEvent> {
public:
    void OnEnable() override;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;

private:
    void Check() const;
};

} // namespace vistrel::museum
