#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/Signal.h"
#include "engine/base/Single.h"
#include "engine/draw/Sprite.h"

#include <map>
#include <variant>

namespace vistrel {

class Node;
class Routine;

using TextPtr = std::shared_ptr<const std::string>;
using TemplatePtr = std::shared_ptr<const Node>;
// What an address can be loaded as.
using LoadedAsset = std::variant<TextPtr, TexturePtr, SpritePtr, AudioClipPtr, TemplatePtr>;

// Null when it is of another type.
template <class T> T AssetAs(const LoadedAsset& asset) {
    const T* typed = std::get_if<T>(&asset);
    return typed ? *typed : nullptr;
}

struct ResourceLocation {
    enum class Type { Asset, Bundle };

    Type resourceType = Type::Bundle;
    std::string internalId; // what will be opened: a path, absolute or in the content, or a web address
    std::string primaryKey;
};

// One load by address. It completes in a later frame than the one that started it.
class AddressLoad {
public:
    bool IsDone() const { return done; }
    bool Succeeded() const { return done && error.empty(); }
    const std::string& Error() const { return error; }
    const LoadedAsset& Result() const { return result; }
    // Lets go of the result and of its group. Those who wait for a load that still runs hear no more of it.
    void Release();
    // For what was loaded and makes no sense: its group's file is treated like one that cannot be opened.
    void ReportUnusable() const;

    Signal<const AddressLoad&> completed;

private:
    friend class AddressLoader;
    struct Group;

    std::shared_ptr<Group> group;
    LoadedAsset result;
    std::string error;
    bool done = false;
};
using AddressHandle = std::shared_ptr<AddressLoad>;

// Loads assets by address. The resource "Addresses" lists the groups, each a bundle that stays open while a load holds
// it: [{"key": "map1.vexel3d", "location": "DefaultRes/map1.vexel3d", "addresses": ["Map1/ground.png"]}].
// An address means the entry that is named like its last part. One that is listed with a final "/" stands for all in
// that folder.
class AddressLoader : public Single<AddressLoader> {
public:
    using IdTransform = std::function<std::string(const ResourceLocation&)>;

    AddressLoader();

    // T is one of the types of LoadedAsset.
    template <class T> AddressHandle Load(const std::string& address) { return Load(address, T{}); }
    AddressHandle Load(const std::string& address, LoadedAsset ofType);

    // Says which file to open for a location. Nothing is downloaded here: a group on the web needs a transform that
    // points at its saved copy.
    IdTransform idTransform;
    // Hears of a group's file that cannot be opened, so that a download can be thrown away.
    std::function<void(const std::string& path)> onUnusable;

private:
    static Routine Run(AddressHandle load, std::string address, LoadedAsset asset);
    std::shared_ptr<AddressLoad::Group> GroupAt(const ResourceLocation& location);

    std::map<std::string, ResourceLocation> locations;
    std::map<std::string, std::weak_ptr<AddressLoad::Group>> openGroups;
};

} // namespace vistrel
