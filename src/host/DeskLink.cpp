#include "host/DeskLink.h"

#include "engine/Engine.h"
#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/scene/Scene.h"
#include "host/DeskNotice.h"
#include "host/GameEntrance.h"
#include "host/NativeBridge.h"
#include "host/VexelAgent.h"

namespace vistrel {

void DeskLink::Open(const std::string& scriptFile) {
    isDesk = NativeBridge::I().Open.Exists();
    if (!isDesk)
        return;
    NativeBridge::I().Open(Folders::I().data.c_str(), Folders::I().cache.c_str());
    StepNextFrame();

    if (scriptFile.empty())
        return;
    if (const OptionalText script = files::Read(scriptFile))
        AddScript(*script, scriptFile);
    else
        Log::Error(scriptFile, ": the host script cannot be read");
}

void DeskLink::AddScript(const std::string& json, std::string_view source) {
    if (!isDesk)
        return;
    if (const char* problem = NativeBridge::I().Script(json.c_str()))
        Log::Error(source, ": ", problem);
}

void DeskLink::StartGame() {
    const Node* node = Scene::Root().FindBelow(GameInfo::Entrance);
    IGameEntrance* entrance = node ? node->Get<IGameEntrance>() : nullptr;
    if (!entrance)
        return Log::Warning("There is no entrance to start the game through");
    entrance->StartGame(std::string(isDesk ? NativeBridge::I().StartText() : "0#0"));
}

void DeskLink::Step(double seconds) {
    if (const char* wish = NativeBridge::I().Step(seconds))
        Fulfil(Json::ParseOrLog(wish, "the desk host"));
}

// As posted work it comes before all components, so that an answer reaches them in the frame after its question.
void DeskLink::StepNextFrame() {
    MainThread::Post(WhileAlive(this, [this] {
        StepNextFrame();
        Step(Time::UnscaledDelta());
    }));
}

void DeskLink::Fulfil(const Json& wish) {
    const std::string what = wish["do"].AsString();
    const auto answer = [](bool accepted) { NativeBridge::I().AnswerNotice(accepted); };
    if (what == "video")
        DeskNotice::ShowVideo(wish["seconds"].AsFloat(), answer);
    else if (what == "purchase")
        DeskNotice::ShowPurchase({wish["name"].AsString(), wish["picture"].AsString("ui/gift"), wish["amount"].AsInt(),
                                  wish["price"].AsString()},
                                 answer);
    else if (what == "read")
        DeskNotice::ShowText(wish["title"].AsString(), wish["text"].AsString(), wish["picture"].AsString(), answer);
    else if (what == "open")
        VexelAgent::OpenURL(wish["link"].AsString());
    else if (what == "quit")
        Engine::I().Quit();
}

} // namespace vistrel
