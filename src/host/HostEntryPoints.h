#pragma once

// The C interface of the host's library "vexel-agent". The game links to none of it: it looks each name up at run time.
// Texts end with a zero, bools are 0 or 1, and every buffer needs to stay valid only during its call.

#include <cstdint>

#pragma GCC visibility push(default)
extern "C" {

// The host may call these two from any of its threads.
using VexelMessageCallback = void (*)(int32_t key, int32_t state, const void* data, int32_t size, uint8_t type);
using VexelConnectionCallback = void (*)(int32_t key, int64_t token, const void* data, int32_t size);

constexpr int32_t vexelFolderCapacity = 4096;

void VexelAgent_SetMessageProxy(VexelMessageCallback callback);
void VexelAgent_SetConnectionCallback(VexelConnectionCallback callback);
void VexelAgent_VexelStarted();
void VexelAgent_VexelPostMessage(int32_t key, int32_t state, const void* data, int32_t size, uint8_t type);
void VexelAgent_CallNative(int32_t key, const void* data, int32_t size);
void* VexelAgent_CallNativeReturn(int32_t key, const void* data, int32_t size, int32_t* replySize);
void VexelAgent_DestroyByteArray(void* reply);
void VexelAgent_CallNativeCallBack(int32_t key, int64_t token, const void* data, int32_t size);
void VexelAgent_Return(int32_t state, int64_t code);
int64_t VexelAgent_TickCount();
void VexelAgent_GetFileDir(char* buffer, int32_t* length);
void VexelAgent_GetCacheDir(char* buffer, int32_t* length);
void VexelAgent_Share(const char* filePath, int32_t mediaType, int32_t target, int32_t showMark);
void VexelAgent_Save(const char* filePath, int32_t mediaType, int32_t showMark);
// Fills left, right, top and bottom.
void VexelAgent_GetNotchScreenOffset(int32_t* insets, int32_t width, int32_t height);

// Only the desk host has the rest. A phone application is there before the game and has a screen and a clock of its
// own; the desk host borrows the game's. Texts that it returns are valid until the next of these calls.

// Starts afresh. Never null.
void VexelDesk_Open(const char* dataFolder, const char* cacheFolder);
// Adds a script. Gives what is wrong with it, or null.
const char* VexelDesk_Script(const char* json);
const char* VexelDesk_StartText();
// Time passes, and what is due is sent. Gives what it wants of the game's window as JSON, or null.
const char* VexelDesk_Step(double seconds);
void VexelDesk_AnswerNotice(int32_t accepted);
// The record of all traffic, as a JSON list.
const char* VexelDesk_Traffic();
void VexelDesk_ClearTraffic();
}
#pragma GCC visibility pop
