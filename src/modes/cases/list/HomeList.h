#pragma once

#include "engine/scene/Node.h"
#include "engine/ui/ScrollView.h"
#include "modes/cases/module/GlobalManager.h"

namespace vistrel {
class Button;
class Image;
class Label;
} // namespace vistrel

namespace vistrel::cases {

// A scroll view whose flings go twice as fast as the finger did since it last turned.
class ScrollRectPro : public ScrollView {
public:
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

private:
    bool isDrag = false;
    int _lastForward = 0; // 1 up, -1 down
    double _lastTime = 0;
    float _lastWorldY = 0;
};

// One case in the list.
class HomeItem : public Component {
public:
    void SetContent(int newListIndex, int curIndex, SpritePtr picture, int alignment);
    void FixViewState(int curIndex);
    // Opens the list up to that case.
    static void Unlock(int listIndex);

    void Wake() override;

private:
    void OnClickItem() const;
    void OnClickUnLockItem() const;

    Image* img = nullptr;
    Label* label = nullptr;
    Node* rightObj = nullptr;
    Node* cover = nullptr;
    Node* lockObj = nullptr;
    Button* unlock_btn = nullptr;
    int listIndex = -1;
};

// The grid of all cases, and a last slot that announces more.
class HomeList : public Component, public OnLevelCompleteCallback {
public:
    void OnLevelComplete(int curLevel) override;

    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    void InitList();
    void CheckLoadListCompleted(const std::vector<SpritePtr>& sprites);
    void FixItemActive();

    ScrollView* scrollView = nullptr;
    Node* listObj = nullptr;
    std::vector<HomeItem*> homeItems;
    Vec2 fittedSize;
};

} // namespace vistrel::cases
