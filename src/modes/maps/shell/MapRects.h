#pragma once

#include "core/base/SubGameType.h"
#include "shell/menu/panels/BaseMenuRect.h"

namespace vistrel::maps {

// A panel of the menu that holds the list of a map mode. The first to be shown makes the application.
class MapRect : public BaseMenuRect {
public:
    explicit MapRect(SubGameType gameType) : _gameType(gameType) {}

    void Show(Action onComplete) override;
    void Hide() override;
    void ReleaseList() override { _gameList = nullptr; }

protected:
    const SubGameType _gameType;
    Ref<Node> _gameList;

private:
    void BlockMenu(bool block) const;
    void PlayShowAnimation(Action onComplete);

    Tween sq;
};

class BigMapRect : public MapRect {
public:
    BigMapRect() : MapRect(SubGameType::FindLarge) {}

    void ReleaseList() override;
};

class FindCatRect : public MapRect {
public:
    FindCatRect() : MapRect(SubGameType::BlackWhite) {}
};

class AIFindRect : public MapRect {
public:
    AIFindRect() : MapRect(SubGameType::AI) {}
};

// For scripts and tests: leaves whatever is being played, and shows the mode's list in the menu.
void OpenMapList(SubGameType gameType);

} // namespace vistrel::maps
