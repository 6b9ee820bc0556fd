#include "engine/io/AddressLoader.h"

#include "engine/data/Files.h"
#include "engine/data/Paths.h"
#include "engine/io/Bundle.h"
#include "engine/io/Resources.h"
#include "engine/motion/Background.h"
#include "engine/scene/Templates.h"

namespace vistrel {
namespace {

const Bundle::Entry* FindEntry(const Bundle& bundle, std::string_view address) {
    const auto found = std::ranges::find(bundle.Entries(), paths::Stem(address), &Bundle::Entry::name);
    return found == bundle.Entries().end() ? nullptr : &*found;
}

Routine MakeAsset(BundlePtr bundle, const Bundle::Entry* entry, LoadedAsset& asset) {
    if (std::holds_alternative<TextPtr>(asset)) {
        asset = TextPtr(bundle, &entry->bytes);
    } else if (std::holds_alternative<AudioClipPtr>(asset)) {
        asset = AudioClip::FromBytes(entry->name, entry->bytes);
    } else if (std::holds_alternative<TemplatePtr>(asset)) {
        asset = TemplatePtr(Templates::I().Parse(entry->bytes, entry->name));
    } else {
        const Background decoding([bundle, entry] { return Pixels::Decode(entry->bytes); });
        co_await decoding;
        if (!decoding.Result())
            co_return;
        const auto texture = std::make_shared<Texture>(std::move(*decoding.Result()), entry->name);
        if (std::holds_alternative<TexturePtr>(asset))
            asset = texture;
        else
            asset = Sprite::Whole(texture);
    }
}

} // namespace

// A bundle, opening or open.
struct AddressLoad::Group {
    explicit Group(const std::string& path) : path(path), opening([path] { return Bundle::Open(path); }) {}

    const std::string path;
    Background<BundlePtr> opening;
};

void AddressLoad::Release() {
    group.reset();
    result = {};
    if (!done) {
        error = "it was released";
        completed.Clear();
    }
}

void AddressLoad::ReportUnusable() const {
    if (group)
        Invoke(AddressLoader::I().onUnusable, group->path);
}

AddressLoader::AddressLoader() {
    const Json catalogue = Json::ParseOrLog(Resources::I().Read("Addresses").value_or("[]"), "Addresses");
    for (const Json& group : catalogue.Items()) {
        const ResourceLocation location{ResourceLocation::Type::Bundle, group["location"].AsString(),
                                        group["key"].AsString()};
        for (const Json& address : group["addresses"].Items())
            locations[address.AsString()] = location;
    }
}

AddressHandle AddressLoader::Load(const std::string& address, LoadedAsset ofType) {
    const auto load = std::make_shared<AddressLoad>();
    auto found = locations.find(address);
    if (found == locations.end())
        found = locations.find(std::string(paths::FolderOf(address)));
    if (found != locations.end())
        load->group = GroupAt(found->second);
    else
        load->error = "there is no such address";
    Routines::I().Start(Owner::None(), Run(load, address, std::move(ofType)));
    return load;
}

Routine AddressLoader::Run(AddressHandle load, std::string address, LoadedAsset asset) {
    co_await NextFrame{};
    BundlePtr bundle;
    if (const auto group = load->group) {
        co_await group->opening;
        bundle = group->opening.Result();
        if (!bundle)
            Invoke(I().onUnusable, group->path);
    }
    if (const Bundle::Entry* entry = bundle ? FindEntry(*bundle, address) : nullptr)
        co_await MakeAsset(bundle, entry, asset);

    const bool made = std::visit([](const auto& pointer) { return pointer != nullptr; }, asset);
    if (!made && load->error.empty())
        load->error = bundle ? "its group holds nothing of that name and type" : "its group cannot be opened";
    if (load->error.empty())
        load->result = std::move(asset);
    else
        load->group.reset(); // so that the next load looks at the file again
    load->done = true;
    load->completed.Emit(*load);
    load->completed.Clear();
}

std::shared_ptr<AddressLoad::Group> AddressLoader::GroupAt(const ResourceLocation& location) {
    const std::string id = idTransform ? idTransform(location) : location.internalId;
    std::shared_ptr<AddressLoad::Group> group = openGroups[id].lock();
    if (!group) {
        group = std::make_shared<AddressLoad::Group>(
            id.starts_with('/') || id.empty() ? id : Folders::I().content + "/" + id);
        openGroups[id] = group;
    }
    return group;
}

} // namespace vistrel
