#pragma once

#include "engine/scene/Component.h"

#include <cstdint>
#include <optional>
#include <string>

namespace vistrel {

// What the host starts the game with.
struct GameInfo {
    // The name under which the host finds the entrance's node.
    static constexpr std::string_view Entrance = "_TN_GE_";

    // From "map#archive" or "map#archive#param". None, and logged, for any other text.
    static std::optional<GameInfo> Create(std::string_view text);

    int64_t Map = 0;
    int64_t Archive = 0;
    std::optional<std::string> Param;
};

class IGameEntrance {
public:
    virtual void StartGame(std::string_view text) = 0;

protected:
    ~IGameEntrance() = default;
};

// The component through which the host starts the game. A derived Wake calls this one.
class AbsGameEntrance : public Component, public IGameEntrance {
public:
    void StartGame(std::string_view text) override { StartGame(GameInfo::Create(text)); }
    void Wake() override;
    // Gets none when the start text does not parse.
    virtual void StartGame(const std::optional<GameInfo>& info) = 0;
};

} // namespace vistrel
