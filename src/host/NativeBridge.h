#pragma once

#include "engine/base/Single.h"
#include "engine/io/SharedLibrary.h"
#include "host/HostEntryPoints.h"
#include "host/NativeData.h"

namespace vistrel {

// The entry points of the host's library, each bound by name at its first call. Where the library or the name is
// missing, every call throws. It is made on the main thread; after that any thread may call.
class NativeBridge : public Single<NativeBridge> {
    SharedLibrary library;

public:
    // The library beside the program, or else wherever the system finds one.
    NativeBridge();
    explicit NativeBridge(std::string path) : library(std::move(path)) {}

    // The argument of a call as the host gets it. No record, or one of no bytes, has no address.
    class Argument {
    public:
        explicit Argument(const INativeDataWriter* record) : bytes(record ? ToPayload(*record) : Bytes()) {}

        const void* Data() const { return bytes.empty() ? nullptr : bytes.data(); }
        int32_t Size() const { return static_cast<int32_t>(bytes.size()); }

    private:
        Bytes bytes;
    };

// The member's name, its type and the name that is looked up must never drift apart.
#define VEXEL_ENTRY(prefix, name)                                                                                      \
    SharedFunction<decltype(prefix##_##name)> name { library, #prefix "_" #name }
    VEXEL_ENTRY(VexelAgent, SetMessageProxy);
    VEXEL_ENTRY(VexelAgent, SetConnectionCallback);
    VEXEL_ENTRY(VexelAgent, VexelStarted);
    VEXEL_ENTRY(VexelAgent, VexelPostMessage);
    VEXEL_ENTRY(VexelAgent, CallNative);
    VEXEL_ENTRY(VexelAgent, CallNativeReturn);
    VEXEL_ENTRY(VexelAgent, DestroyByteArray);
    VEXEL_ENTRY(VexelAgent, CallNativeCallBack);
    VEXEL_ENTRY(VexelAgent, Return);
    VEXEL_ENTRY(VexelAgent, TickCount);
    VEXEL_ENTRY(VexelAgent, GetFileDir);
    VEXEL_ENTRY(VexelAgent, GetCacheDir);
    VEXEL_ENTRY(VexelAgent, Share);
    VEXEL_ENTRY(VexelAgent, Save);
    VEXEL_ENTRY(VexelAgent, GetNotchScreenOffset);

    VEXEL_ENTRY(VexelDesk, Open);
    VEXEL_ENTRY(VexelDesk, Script);
    VEXEL_ENTRY(VexelDesk, StartText);
    VEXEL_ENTRY(VexelDesk, Step);
    VEXEL_ENTRY(VexelDesk, AnswerNotice);
    VEXEL_ENTRY(VexelDesk, Traffic);
    VEXEL_ENTRY(VexelDesk, ClearTraffic);
#undef VEXEL_ENTRY

    // Spares: nothing in the game calls these.
    static void DebugInfo(std::string_view text);
};

} // namespace vistrel
