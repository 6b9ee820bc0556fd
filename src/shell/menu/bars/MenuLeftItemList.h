#pragma once

#include "core/base/Events.h"
#include "host/MessageCallback.h"
#include "shell/menu/bars/Entrance.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {

class SalePackage;

// The offers that come and go beside a panel: the sale, the survey, the turntable and the removal of ads.
class MenuLeftItemList : public Component,
                         public IMessageCallback,
                         public MMEventListener<RedDotHelper::RedDotEvent>,
                         public MMEventListener<PurchaseEvent> {
public:
    bool openURL = false; // the survey is a web page
    // The test build's address and name. The game's own template gives neither.
    std::string testflightUrl;
    std::string testflightId;

    void CheckAllItem();
    // It still takes taps.
    void ChangeVisiable(bool show);

    void Wake() override;
    void Update() override;
    void OnMessageReceived(const Message& msg) override;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;
    void OnMMEvent(const PurchaseEvent&) override { CheckAdBtn(); }

    template <class F> friend void Describe(F& f, MenuLeftItemList& r) {
        f("openURL", r.openURL);
        f("testflightUrl", r.testflightUrl);
        f("testflightId", r.testflightId);
    }

private:
    void CheckSalePackage();
    void CheckQuestionnaire();
    void CheckTurnTable();
    void CheckIOSTestflight();
    void OpenTestflight();
    void CheckAdBtn();

    SalePackage* m_SalePackage = nullptr;
    Entrance m_Questionnaire;
    Entrance m_TurnTable;
    Entrance m_IOSTestflight;
    Entrance m_AdBtn;
};

} // namespace vistrel
