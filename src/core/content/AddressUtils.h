#pragma once

#include "core/base/ZuSingleton.h"
#include "engine/io/AddressLoader.h"

#include <deque>

namespace vistrel {

enum class AddressType { None, Decode, BigMap };
enum class ResType { Common, Decode };

// Loads by address for the maps: one load serves all who ask for an address, and loads are released by group.
// T is one of the types of LoadedAsset; a result of another type arrives as null.
class AddressUtils : public ZuSingleton<AddressUtils> {
public:
    void ReleaseTarType(AddressType type);

    // Spares: nothing in the game calls these, so there is never anything to release.

    static constexpr int MaxSpriteFrame = 3;

    using Receiver = std::function<void(const LoadedAsset&)>;
    using ErrorAction = std::function<void(const std::string&)>;

    // Answers inside the call when the address is loaded. After a failure, `complete` waits for a later load.
    template <class T>
    void Load(Owner owner, AddressType type, const std::string& address, std::function<void(T)> complete,
              ErrorAction error = {}) {
        Load(owner, type, address, T{}, Typed(owner, std::move(complete)), std::move(error));
    }
    void AddCompleteAction(AddressType type, const std::string& address, Receiver action);
    // Waits its turn: one such load starts every few frames. A failure arrives as null.
    template <class T>
    static void LoadAsync(Owner owner, ResType type, const std::string& address, std::function<void(T)> completedCall) {
        I().Enqueue({type, address, T{}, Typed(std::move(owner), std::move(completedCall))});
    }
    // Starts at once.
    template <class T>
    static AddressHandle LoadAssetOperation(Owner owner, ResType type, const std::string& address,
                                            std::function<void(T)> completedCall, ErrorAction error = {}) {
        return I().StartOperation({type, address, T{}, Typed(owner, std::move(completedCall))}, owner,
                                  std::move(error));
    }
    static void ReleaseTar(const std::string& address);
    static void ReleaseTar(ResType type);
    static void ReleasAll();

    void Update() override;

private:
    using Key = std::pair<AddressType, std::string>;

    struct Operation {
        ResType type;
        std::string address;
        LoadedAsset ofType;
        Receiver completedCall;
    };

    struct HandleRes {
        ResType resType;
        std::string path;
        AddressHandle handle;
    };

    template <class T> static Receiver Typed(Owner owner, std::function<void(T)> callback) {
        return WhileAlive(std::move(owner), [callback = std::move(callback)](const LoadedAsset& asset) {
            Invoke(callback, AssetAs<T>(asset));
        });
    }
    void Load(Owner owner, AddressType type, const std::string& address, LoadedAsset ofType, Receiver complete,
              ErrorAction error);
    void OnLoaded(const Key& key);
    void ExcuteCompleteAction(const Key& key, const LoadedAsset& asset);
    void Enqueue(Operation operation);
    bool JoinRecorded(const Operation& operation);
    AddressHandle StartOperation(Operation operation, Owner owner, ErrorAction error);
    void ReleaseRecords(const std::function<bool(const HandleRes&)>& matches);

    std::map<Key, AddressHandle> handles;
    std::map<Key, std::vector<Receiver>> actions;
    std::map<Key, AddressHandle> loading;

    std::deque<Operation> operationTaskQueue;
    std::vector<HandleRes> records;
    int frame = 0;
};

} // namespace vistrel
