#include "Host.h"

namespace vistrel::desk {
namespace {

// Frames are sums of floats, and sixty of them should still make a second.
constexpr double timeSlack = 1e-4;

} // namespace

Host::Host(std::string data, std::string cache)
    : dataFolder(std::move(data)), cacheFolder(std::move(cache)),
      account(dataFolder.empty() ? "" : dataFolder + "/desk-account.json") {
    AddScript(defaultScript);
}

void Host::AddScript(std::string_view text) {
    for (const Answer& answer : script.Add(text))
        Schedule(answer, Packet());
}

void Host::Hear(const Packet& packet) {
    traffic.Add(packet);
    const std::vector<Answer>* answers = script.AnswersTo(packet.key);
    if (!answers)
        return AnswerAsUsual(packet);
    for (const Answer& answer : *answers)
        Schedule(answer, packet);
}

std::optional<Bytes> Host::Ask(const Packet& packet) {
    Json reply = UsualReturn(packet);
    const std::vector<Answer>* answers = script.AnswersTo(packet.key);
    if (answers)
        for (const Answer& answer : *answers)
            if (answer.Returned())
                reply = *answer.Returned();

    // A call that is turned down sets nothing going.
    if (reply == Json(false))
        traffic.Add(packet);
    else
        Hear(packet);
    return RecordOf(reply);
}

void Host::Schedule(const Answer& answer, const Packet& cause) {
    const auto act = [this, answer, cause] {
        const std::optional<Packet> packet = answer.ToPacket(cause);
        for (int i = 0; i < answer.Times(); ++i) {
            if (answer.IsUsual())
                AnswerAsUsual(cause);
            else if (packet)
                outbox.push_back(*packet);
        }
    };
    if (answer.After() > 0)
        agenda.emplace(now + answer.After(), act);
    else
        act();
}

void Host::Send(int key, int state) {
    outbox.push_back({Packet::Kind::Send, key, state});
}

void Host::Send(int key, int state, const Json& text) {
    outbox.push_back(Packet::WithText(Packet::Kind::Send, key, state, TextOf(text)));
}

std::vector<Packet> Host::Step(double seconds) {
    now += seconds;
    while (!agenda.empty() && agenda.begin()->first <= now + timeSlack)
        agenda.extract(agenda.begin()).mapped()();
    for (const Packet& packet : outbox)
        traffic.Add(packet);
    return std::exchange(outbox, {});
}

Json Host::TakeWish() {
    if (wishes.empty())
        return {};
    Json wish = std::move(wishes.front());
    wishes.pop_front();
    return wish;
}

void Host::AnswerNotice(bool accepted) {
    if (const auto onAnswer = std::exchange(onNoticeAnswer, {}))
        onAnswer(accepted);
}

} // namespace vistrel::desk
