#pragma once

#include "Account.h"
#include "Script.h"

#include <functional>

namespace vistrel::desk {

// The stand-in for the phone application. It hears the game, decides by its script or its usual ways what to answer,
// and hands that out when it is due. Its time passes only in Step, so a run repeats itself. One thread at a time.
class Host {
public:
    Host(std::string dataFolder, std::string cacheFolder);

    // Throws when the script is faulty.
    void AddScript(std::string_view text);

    void Hear(const Packet& packet);
    // The same for a call that is answered at once.
    std::optional<Bytes> Ask(const Packet& packet);

    // Gives what is to be sent to the game now.
    std::vector<Packet> Step(double seconds);
    // The next thing that it wants of the game's window; null when there is none.
    Json TakeWish();
    void AnswerNotice(bool accepted);

    std::string StartText() const { return script["start"].AsString(); }
    std::string FilesFolder() const { return script["filesFolder"].AsString(dataFolder); }
    const std::string& CacheFolder() const { return cacheFolder; }
    int64_t TickCount() const { return static_cast<int64_t>(now * 1000); }

    Traffic traffic;

private:
    void Schedule(const Answer& answer, const Packet& cause);
    void Send(int key, int state = 0);
    void Send(int key, int state, const Json& text);

    // The usual ways, in Services.cpp
    Json UsualReturn(const Packet& packet) const;
    void AnswerAsUsual(const Packet& packet);
    void ShowNotice(Json notice, std::function<void(bool)> onAnswer);
    void PlayVideo(std::function<void(bool)> onEnd);
    void SendPrices();
    void AskToBuy(const std::string& product);
    void Deliver(const std::string& product);
    void Restore();
    void SignIn(int provider);
    std::string ParameterText(std::string_view name) const;
    void PushParameter(const std::string& name);

    std::string dataFolder;
    std::string cacheFolder;
    Script script;
    Account account;

    double now = 0;
    std::multimap<double, std::function<void()>> agenda;
    std::vector<Packet> outbox;
    std::deque<Json> wishes;
    std::function<void(bool)> onNoticeAnswer; // set while a notice is up
    // The game also asks to restore by itself, after its load and each list of prices: so many of these are to come.
    int unaskedRestores = 0;
};

} // namespace vistrel::desk
