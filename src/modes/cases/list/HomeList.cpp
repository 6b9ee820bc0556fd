#include "modes/cases/list/HomeList.h"

#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"
#include "modes/cases/module/PrefsData.h"
#include "modes/cases/module/Widgets.h"
#include "modes/cases/play/GameMain.h"
#include "shell/ads/VideoOffer.h"

namespace vistrel::cases {

void ScrollRectPro::OnDrag(const PointerEvent& event) {
    constexpr float flingPixels = 10;
    const float stepPixels = event.worldDelta.y / Screen::worldPerUnit * Screen::I().PixelsPerUnit();
    isDrag = std::abs(stepPixels) >= flingPixels;
    if (const int forward = stepPixels > 0 ? 1 : -1; stepPixels != 0 && forward != _lastForward) {
        _lastForward = forward;
        _lastTime = Time::UnscaledNow();
        _lastWorldY = event.world.y;
    }
    ScrollView::OnDrag(event);
}

void ScrollRectPro::OnDragEnd(const PointerEvent& event) {
    ScrollView::OnDragEnd(event);
    const auto seconds = static_cast<float>(Time::UnscaledNow() - _lastTime);
    if (std::exchange(isDrag, false) && seconds > 0)
        velocity.y = 2 * GetNode().World().Inverse().Vector({0, event.world.y - _lastWorldY}).y / seconds;
    _lastForward = 0;
}

void HomeItem::Wake() {
    img = Field<Image>("img");
    label = Field<Label>("label");
    rightObj = Field("rightObj");
    cover = Field("cover");
    lockObj = Field("lockObj");
    unlock_btn = Field<Button>("unlock_btn");
    Child<Button>("item")->onClick.Add(this, [this] { OnClickItem(); });
    unlock_btn->onClick.Add(this, [this] { OnClickUnLockItem(); });
}

void HomeItem::SetContent(int newListIndex, int curIndex, SpritePtr picture, int alignment) {
    listIndex = newListIndex;
    GetNode().name = Concat("Case_", listIndex + 1);
    label->SetText(Concat("LV.", listIndex + 1));
    ShowCropped(*img, std::move(picture), alignment);
    FixViewState(curIndex);
}

void HomeItem::FixViewState(int curIndex) {
    const bool isLocked = listIndex > curIndex;
    const bool isOffered = listIndex == curIndex + 1;
    label->SetNodeActive(!isLocked || isOffered);
    rightObj->SetActive(listIndex < curIndex && PrefsData::IsLevelPass(listIndex));
    cover->SetActive(isLocked);
    lockObj->SetActive(isLocked && !isOffered);
    unlock_btn->SetNodeActive(isOffered);
    img->grey = isLocked;
    if (isOffered)
        VideoOffer{.adId = Concat(Bridge::FLAG, "_home_unlock_", listIndex)}.ReportShown();
}

void HomeItem::OnClickItem() const {
    if (listIndex <= PrefsData::GetCurLevel() && !GameMain::Find())
        GameMain::OpenGame(listIndex);
}

void HomeItem::OnClickUnLockItem() const {
    Bridge::ShowIncentiveVideo("early_Detective", {}, Concat(listIndex));
}

void HomeItem::Unlock(int listIndex) {
    const int curLevel = std::max(listIndex, PrefsData::GetCurLevel());
    PrefsData::UpCurLevel(curLevel);
    GlobalManager::I().OnLevelComplete(curLevel);
}

void HomeList::Start() {
    scrollView = Child<ScrollView>("Scroll View");
    listObj = Field("listObj");
    scrollView->onMoved.Add(this, [this] { FixItemActive(); });
    GlobalManager::I().AddLevelComplete(this);
    InitList();
}

void HomeList::InitList() {
    std::vector<std::string> paths;
    for (const int resIndex : BuildConfig::GetResList())
        paths.push_back(PathConstant::GetGameLvPath(resIndex) + "/preview");
    LoadUtil::I().LoadResAll(this, std::move(paths),
                             [this](const std::vector<SpritePtr>& sprites) { CheckLoadListCompleted(sprites); });
}

void HomeList::CheckLoadListCompleted(const std::vector<SpritePtr>& sprites) {
    const int curLevel = PrefsData::GetCurLevel();
    for (int index = 0; index < BuildConfig::GetResListCount(); ++index) {
        Node& slot = Templates::I().Instantiate("UIPrefab/Del/home_item", *listObj);
        homeItems.push_back(slot.Get<HomeItem>());
        homeItems.back()->SetContent(index, curLevel, sprites.at(index),
                                     BuildConfig::GetAlignment(BuildConfig::GetResList()[index]));
    }
    Templates::I().Instantiate("UIPrefab/Del/item_wait", *listObj);
    constexpr float tilts[] = {1.5f, -1, 2, -2, 1, -1.5f}; // photographs pinned by hand
    for (int index = 0; index < listObj->ChildCount(); ++index)
        listObj->ChildAt(index).SetRotation(tilts[index % std::size(tilts)]);
    Bridge::ChangeGameState(Bridge::GameState::LoadListComplete);
}

void HomeList::OnDestroy() {
    LoadUtil::I().ReleaseAllRes();
}

void HomeList::OnLevelComplete(int curLevel) {
    for (HomeItem* item : homeItems)
        item->FixViewState(curLevel);
}

void HomeList::Update() {
    if (std::exchange(fittedSize, listObj->Size()) != listObj->Size())
        FixItemActive();
}

void HomeList::FixItemActive() {
    const Rect view = scrollView->GetNode().WorldBounds();
    const float reach = 0.7f * view.Size().y;
    for (const auto& slot : listObj->Children()) {
        const Rect place = slot->WorldBounds();
        slot->Child("item")->SetActive(std::abs(place.Center().y - view.Center().y) <= reach + place.Size().y / 2);
    }
}

} // namespace vistrel::cases
