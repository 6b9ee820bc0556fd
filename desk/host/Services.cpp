// What the desk host does where no script says otherwise: shop, videos, sign-in and online parameters.

#include "Host.h"
#include "host/Codes.h"
#include "host/NativeRecords.h"

#include <chrono>

namespace vistrel::desk {
namespace {

const std::string weekCard = "inapp_weekly_1";

std::string FieldOf(const Packet& packet, std::string_view name) {
    return Json::Parse(packet.Text()).value_or(Json())[name].AsString();
}

// By the keys of the game's texts.
Json Reading(const char* title, const char* text, const char* picture = "ui/scroll") {
    return Json::Object({{"do", "read"}, {"title", title}, {"text", text}, {"picture", picture}});
}

Packet VideoReply(const Packet& request, bool watched) {
    using Status = VexelAgentAdsReturn::AdsStatus;
    const VexelAgentAdsReturn result(watched ? Status::Successful : Status::Failed,
                                     watched ? OptionalText() : "closed early");
    return {Packet::Kind::Reply, request.key, 0, Message::TypeNativeData, ToPayload(result), request.token};
}

} // namespace

Json Host::UsualReturn(const Packet& packet) const {
    switch (packet.key) {
    case HostCodes::IncentiveVideo:
    case ConnectionRetain::HasIncentiveVideo:
        return !onNoticeAnswer;
    case HostCodes::GetOnlineParameter:
    case ConnectionRetain::GetOnlineParam:
        return ParameterText(packet.Text());
    case HostCodes::CheckLogin:
        return account.IsSignedIn();
    case HostCodes::CheckNotifyOpen: // there are none to be allowed, so nobody is asked
        return true;
    case HostCodes::VexelDebugLog:
    case ConnectionRetain::HasInterstitial:
    case ConnectionRetain::HasBanner:
        return false;
    case ConnectionRetain::GetBannerHeight:
        return 0.0;
    default:
        return {};
    }
}

void Host::AnswerAsUsual(const Packet& packet) {
    if (packet.kind == Packet::Kind::Return && packet.state != static_cast<int>(ReturnState::Refresh))
        return wishes.push_back(Json::Object({{"do", "quit"}}));

    switch (packet.key) {
    case HostCodes::GetPriceCode:
        return SendPrices();
    case HostCodes::PurchaseCode:
        return AskToBuy(FieldOf(packet, "order_id"));
    case HostCodes::Restore:
        return Restore();
    case HostCodes::PolicyCode:
        return ShowNotice(Reading("Policy", "Desk_Policy"), [](bool) {});
    case HostCodes::ServiceyCode:
        return ShowNotice(Reading("Service", "Desk_Terms"), [](bool) {});
    case HostCodes::GradeCode:
        return ShowNotice(Reading("Comment", "Desk_Rating", "ui/heart"),
                          [this](bool) { Send(HostCodes::CloseCommentVice); });
    case HostCodes::FeedbakCode:
    case HostCodes::ShowCustomFeedBack:
        return ShowNotice(Reading("Feedback", "Desk_Feedback", "ui/mail"), [](bool) {});
    case HostCodes::OpenNotify:
        return ShowNotice(Reading("Message_5", "Desk_Notifications", "ui/megaphone"),
                          [this](bool) { Send(HostCodes::OpenNotify, 1); });
    case HostCodes::MoreGame:
        return ShowNotice(Reading("Desk_MoreGamesTitle", "Desk_MoreGames", "ui/gamepad"), [](bool) {});
    case HostCodes::Weekcard_OverDue:
        return Send(HostCodes::Weekcard_OverDue, 1);
    case HostCodes::IncentiveVideo:
        return PlayVideo([this, packet](bool watched) { Send(HostCodes::IncentiveVideo, watched, packet.Text()); });
    case ConnectionRetain::ShowIncentiveVideo:
        return PlayVideo([this, packet](bool watched) { outbox.push_back(VideoReply(packet, watched)); });
    case HostCodes::GetOnlineParameter:
        if (packet.kind == Packet::Kind::Post)
            PushParameter(FieldOf(packet, "key"));
        return;
    case HostCodes::OpenUrl:
        wishes.push_back(Json::Object({{"do", "open"}, {"link", packet.Text()}}));
        return ShowNotice(Reading("Desk_LinkTitle", "Desk_Link", "ui/globe"), [](bool) {});
    case HostCodes::GameLoadOver:
        ++unaskedRestores;
        [[fallthrough]];
    case HostCodes::GetUserId:
        return Send(HostCodes::GetUserId, 0, script["user"]["id"]);
    case HostCodes::ShowLogin:
        account.SetSignedIn(true);
        Send(HostCodes::ShowLogin, 1);
        return ShowNotice(Reading("Account_1", "Desk_SignedIn"), [](bool) {});
    case HostCodes::Account_Login:
        return SignIn(packet.state);
    case HostCodes::Account_GetXToken:
        return account.IsSignedIn() ? Send(HostCodes::Account_GetXToken, 1, script["user"]["token"])
                                    : Send(HostCodes::Account_GetXToken, 0);
    case HostCodes::Logout:
    case HostCodes::Account_Unbind:
        return account.SetSignedIn(false);
    }
}

void Host::ShowNotice(Json notice, std::function<void(bool)> onAnswer) {
    const std::string mode = script["notices"].AsString();
    if (mode != "show" || onNoticeAnswer)
        return onAnswer(mode == "accept");
    onNoticeAnswer = std::move(onAnswer);
    wishes.push_back(std::move(notice));
}

void Host::PlayVideo(std::function<void(bool)> onEnd) {
    ShowNotice(Json::Object({{"do", "video"}, {"seconds", script["videoSeconds"]}}), std::move(onEnd));
}

void Host::SendPrices() {
    Json::Array prices;
    for (const auto& [product, details] : script["products"].Entries())
        prices.push_back(Json::Object({{"sku", product}, {"price", details["price"]}}));
    Send(HostCodes::GetPriceCode, 0, prices);
    ++unaskedRestores;
}

void Host::AskToBuy(const std::string& product) {
    if (product.empty())
        return;
    Json notice = script["products"][product];
    notice.Set("do", "purchase");
    ShowNotice(std::move(notice), [this, product](bool accepted) {
        if (accepted)
            Deliver(product);
    });
}

void Host::Deliver(const std::string& product) {
    if (const Json* lasting = script["products"][product].Find("restores"))
        account.SetOwned(lasting->AsString(), true);

    Send(HostCodes::PurchaseCode, 0, product);
    if (product == weekCard)
        Send(HostCodes::Weekcard_ReBuy);
}

// Not the week card: the game takes that for a new one once its own has run out.
void Host::Restore() {
    for (const std::string& product : account.Owned())
        Send(HostCodes::PurchaseCode, 0, product);
    if (unaskedRestores > 0)
        --unaskedRestores;
    else
        ShowNotice(Reading("RestorePurchase", "Complete", "ui/receipt"), [](bool) {});
}

void Host::SignIn(int provider) {
    account.SetSignedIn(true);
    const Json& user = script["user"];
    Send(HostCodes::Account_Login, 1,
         Json::Object({{"UID", user["id"]}, {"UserName", user["name"]}, {"accountType", provider}}));
}

// What comes round each month has that as its version, so that the game takes it for a new one.
std::string Host::ParameterText(std::string_view name) const {
    using namespace std::chrono;
    Json value = script["parameters"][name];
    if (value["version"].AsString() == "monthly") {
        const year_month_day today(floor<days>(system_clock::now()));
        value.Set("version",
                  static_cast<int>(today.year()) * 12 + static_cast<int>(static_cast<unsigned>(today.month())));
    }
    return TextOf(value);
}

void Host::PushParameter(const std::string& name) {
    if (script["parameters"].Find(name))
        Send(HostCodes::GetOnlineParameter, 0, Json::Object({{"key", name}, {"context", ParameterText(name)}}));
}

} // namespace vistrel::desk
