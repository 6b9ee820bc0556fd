// The library's C face. Every entry point takes the one lock, and none holds it while the game is called.

#include "Host.h"
#include "host/HostEntryPoints.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <thread>

using namespace vistrel;
using namespace vistrel::desk;

namespace {

using Kind = Packet::Kind;

std::mutex mutex;
std::unique_ptr<Host> current;
std::string lastText;
std::atomic<VexelMessageCallback> messageCallback;
std::atomic<VexelConnectionCallback> connectionCallback;

// The host, locked until the end of the expression.
class Locked {
public:
    Host* operator->() const {
        if (!current)
            current = std::make_unique<Host>("", "");
        return current.get();
    }

private:
    std::lock_guard<std::mutex> lock{mutex};
};

const char* Keep(std::string text) {
    lastText = std::move(text);
    return lastText.c_str();
}

std::optional<Bytes> Copy(const void* data, int32_t size) {
    const auto* bytes = static_cast<const uint8_t*>(data);
    return bytes && size >= 0 ? std::optional(Bytes(bytes, bytes + size)) : std::nullopt;
}

Packet CallPacket(Kind kind, int32_t key, const void* data, int32_t size, int64_t token = 0) {
    return {kind, key, 0, Message::TypeNativeData, Copy(data, size), token};
}

void GiveFolder(const std::string& folder, char* buffer, int32_t* length) {
    *length = static_cast<int32_t>(folder.copy(buffer, vexelFolderCapacity));
}

void SendToGame(const Packet& packet) {
    const void* data = !packet.data ? nullptr : packet.data->empty() ? "" : AsText(*packet.data).data();
    const int32_t size = packet.data ? static_cast<int32_t>(packet.data->size()) : 0;
    if (packet.kind == Kind::Reply) {
        if (const VexelConnectionCallback reply = connectionCallback)
            reply(packet.key, packet.token, data, size);
    } else if (const VexelMessageCallback send = messageCallback) {
        send(packet.key, packet.state, data, size, packet.type);
    }
}

} // namespace

void VexelAgent_SetMessageProxy(VexelMessageCallback callback) {
    messageCallback = callback;
}

void VexelAgent_SetConnectionCallback(VexelConnectionCallback callback) {
    connectionCallback = callback;
}

void VexelAgent_VexelStarted() {
    Locked()->Hear({Kind::Started});
}

void VexelAgent_VexelPostMessage(int32_t key, int32_t state, const void* data, int32_t size, uint8_t type) {
    Locked()->Hear({Kind::Post, key, state, type, Copy(data, size)});
}

void VexelAgent_CallNative(int32_t key, const void* data, int32_t size) {
    Locked()->Hear(CallPacket(Kind::Call, key, data, size));
}

void* VexelAgent_CallNativeReturn(int32_t key, const void* data, int32_t size, int32_t* replySize) {
    const std::optional<Bytes> reply = Locked()->Ask(CallPacket(Kind::Ask, key, data, size));
    *replySize = reply ? static_cast<int32_t>(reply->size()) : 0;
    if (!reply)
        return nullptr;
    if (reply->empty())
        return replySize; // any address will do, since an empty reply is never handed back
    auto* block = new uint8_t[reply->size()];
    std::ranges::copy(*reply, block);
    return block;
}

void VexelAgent_DestroyByteArray(void* reply) {
    delete[] static_cast<uint8_t*>(reply);
}

void VexelAgent_CallNativeCallBack(int32_t key, int64_t token, const void* data, int32_t size) {
    Locked()->Hear(CallPacket(Kind::Request, key, data, size, token));
}

void VexelAgent_Return(int32_t state, int64_t code) {
    Locked()->Hear(Packet::WithText(Kind::Return, 0, state, std::to_string(code)));
}

int64_t VexelAgent_TickCount() {
    return Locked()->TickCount();
}

void VexelAgent_GetFileDir(char* buffer, int32_t* length) {
    GiveFolder(Locked()->FilesFolder(), buffer, length);
}

void VexelAgent_GetCacheDir(char* buffer, int32_t* length) {
    GiveFolder(Locked()->CacheFolder(), buffer, length);
}

void VexelAgent_Share(const char* filePath, int32_t mediaType, int32_t, int32_t) {
    Locked()->Hear(Packet::WithText(Kind::Share, 0, mediaType, filePath));
}

void VexelAgent_Save(const char* filePath, int32_t mediaType, int32_t) {
    Locked()->Hear(Packet::WithText(Kind::Save, 0, mediaType, filePath));
}

void VexelAgent_GetNotchScreenOffset(int32_t* insets, int32_t, int32_t) {
    std::fill_n(insets, 4, 0);
}

void VexelDesk_Open(const char* dataFolder, const char* cacheFolder) {
    const std::lock_guard lock(mutex);
    current = std::make_unique<Host>(dataFolder, cacheFolder);
}

const char* VexelDesk_Script(const char* json) {
    try {
        Locked()->AddScript(json);
        return nullptr;
    } catch (const std::exception& error) {
        return Keep(error.what());
    }
}

const char* VexelDesk_StartText() {
    return Keep(Locked()->StartText());
}

const char* VexelDesk_Step(double seconds) {
    // From a thread of the host's, as on a phone; waiting for it makes every run the same.
    const std::vector<Packet> due = Locked()->Step(seconds);
    if (!due.empty())
        std::thread([&] { std::ranges::for_each(due, SendToGame); }).join();

    const Json wish = Locked()->TakeWish();
    return wish.IsNull() ? nullptr : Keep(wish.Dump());
}

void VexelDesk_AnswerNotice(int32_t accepted) {
    Locked()->AnswerNotice(accepted != 0);
}

const char* VexelDesk_Traffic() {
    return Keep(Locked()->traffic.ToJson().Dump());
}

void VexelDesk_ClearTraffic() {
    Locked()->traffic.Clear();
}
