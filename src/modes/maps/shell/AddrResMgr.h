#pragma once

#include "engine/io/AddressLoader.h"

namespace vistrel::maps {

// Loads by address, and holds all that it has loaded until ReleaseAll.
class AddrResMgr : public Single<AddrResMgr>, public Object {
public:
    // Spares: nothing in the game calls these.

    // T is one of the types of LoadedAsset. One of the two actions runs, in a later frame.
    template <class T>
    void Load(const std::string& address, std::function<void(T)> onLoaded,
              std::function<void(const std::string&)> onError = {}) {
        const AddressHandle handle = AddressLoader::I().Load<T>(address);
        handle->completed.Add(this, [this, own = std::weak_ptr(handle), onLoaded, onError](const AddressLoad& load) {
            if (!load.Succeeded())
                return Invoke(onError, load.Error());
            list_AOH.push_back(own.lock());
            Invoke(onLoaded, AssetAs<T>(load.Result()));
        });
    }
    void ReleaseAll() {
        for (const AddressHandle& handle : std::exchange(list_AOH, {}))
            handle->Release();
    }

private:
    std::vector<AddressHandle> list_AOH; // two loads of one address are two
};

} // namespace vistrel::maps
