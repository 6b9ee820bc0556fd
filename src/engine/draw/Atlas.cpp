#include "engine/draw/Atlas.h"

#include "engine/base/Log.h"
#include "engine/base/Workers.h"
#include "engine/data/Paths.h"
#include "engine/data/Record.h"
#include "engine/draw/PictureSize.h"
#include "engine/io/Resources.h"

namespace vistrel {
namespace {

// Smaller pictures are decoded in a tenth of a millisecond.
constexpr float leastPixelsForAWorker = 10'000;
constexpr size_t pictureHeaderSize = 2048;

// Also remembers what is missing, so that it is looked for once.
struct Cache : Single<Cache>, Object {
    Cache() {
        Resources::I().onReload.Add(this, [this] {
            atlases.clear();
            pictures.clear();
            decodedPages.clear();
        });
    }

    std::map<std::string, AtlasPtr, std::less<>> atlases;
    std::map<std::string, SpritePtr, std::less<>> pictures;
    std::map<std::string, Pixels, std::less<>> decodedPages; // ahead of their atlas
    bool decodesInBackground = false;
};

std::string PagePath(std::string_view atlasPath, const Json& page) {
    return Concat(paths::FolderOf(atlasPath), paths::WithoutExtension(page.AsString()));
}

void FillLater(const TexturePtr& texture, std::function<std::string()> read) {
    Workers::I().Run(
        Cache::I(), [read = std::move(read)] { return Pixels::Decode(read()); },
        [waiting = std::weak_ptr(texture), name = texture->Name()](std::optional<Pixels> pixels) {
            if (!pixels)
                Log::Error("the picture \"", name, "\" cannot be decoded");
            else if (const TexturePtr texture = waiting.lock())
                texture->Fill(std::move(*pixels));
        });
}

TexturePtr ReadTexture(std::string_view path) {
    const std::string name(paths::LastName(path));
    if (auto decoded = Cache::I().decodedPages.extract(std::string(path)))
        return std::make_shared<Texture>(std::move(decoded.mapped()), name);
    const std::optional<Resources::Peeked> file = Resources::I().Peek(path, pictureHeaderSize);
    if (!file)
        return nullptr;
    if (const Vec2 size = PictureSize(file->head).value_or(Vec2{});
        Cache::I().decodesInBackground && size.x * size.y >= leastPixelsForAWorker) {
        const auto texture = std::make_shared<Texture>(size, name);
        FillLater(texture, file->readAll);
        return texture;
    }
    std::string error;
    if (std::optional<Pixels> pixels = Pixels::Decode(file->readAll(), &error))
        return std::make_shared<Texture>(std::move(*pixels), name);
    Log::Error(path, ": ", error);
    return nullptr;
}

SpritePtr ReadSprite(const Json& json, std::span<const TexturePtr> pages) {
    const size_t page = json["page"].AsInt();
    const Vec2 corner{json["x"].AsFloat(), json["y"].AsFloat()};
    const Vec2 size{json["width"].AsFloat(), json["height"].AsFloat()};
    const Rect area{corner, corner + size};
    if (page >= pages.size() || size.x < 1 || size.y < 1 || area.Intersection({{}, pages[page]->Size()}) != area)
        return nullptr;
    return std::make_shared<Sprite>(json["name"].AsString(), pages[page], area, FromJson<Insets>(json["border"]));
}

AtlasPtr ReadAtlas(std::string_view path) {
    const std::optional<std::string> text = Resources::I().Read(path);
    const Json json = text ? Json::ParseOrLog(*text, path) : Json();
    if (!json["pages"].IsArray())
        return nullptr;

    std::vector<TexturePtr> pages;
    for (const Json& page : json["pages"].Items()) {
        if (!pages.emplace_back(ReadTexture(PagePath(path, page)))) {
            Log::Error(path, ": the page \"", page.AsString(), "\" cannot be read");
            return nullptr;
        }
    }
    std::vector<SpritePtr> sprites;
    for (const Json& entry : json["sprites"].Items())
        if (SpritePtr sprite = ReadSprite(entry, pages))
            sprites.push_back(std::move(sprite));
        else
            Log::Error(path, ": the sprite \"", entry["name"].AsString(), "\" is not on its page");
    return std::make_shared<Atlas>(std::move(sprites));
}

std::string_view NameOf(const SpritePtr& sprite) {
    return sprite->name;
}

} // namespace

Atlas::Atlas(std::vector<SpritePtr> unsorted) : sprites(std::move(unsorted)) {
    std::ranges::stable_sort(sprites, {}, NameOf);
}

AtlasPtr Atlas::Load(std::string_view path) {
    auto& atlases = Cache::I().atlases;
    const auto known = atlases.find(path);
    if (known != atlases.end())
        return known->second;
    // One that is there and could not be read is tried again the next time.
    AtlasPtr atlas = ReadAtlas(path);
    if (atlas || !Resources::I().FilePath(path))
        atlases.emplace(path, atlas);
    return atlas;
}

void Atlas::Preload(const std::string& path) {
    if (Cache::I().atlases.contains(path))
        return;
    const Json json = Json::Parse(Resources::I().Read(path).value_or("")).value_or(Json());
    for (const Json& page : json["pages"].Items()) {
        const std::string pagePath = PagePath(path, page);
        Workers::I().Run(
            Cache::I(), [bytes = Resources::I().Read(pagePath).value_or("")] { return Pixels::Decode(bytes); },
            [path, pagePath](std::optional<Pixels> pixels) {
                if (pixels && !Cache::I().atlases.contains(path))
                    Cache::I().decodedPages[pagePath] = std::move(*pixels);
            });
    }
}

SpritePtr Atlas::ReadPicture(std::string_view path) {
    return Sprite::Whole(ReadTexture(path));
}

void Atlas::DecodeInBackground() {
    Cache::I().decodesInBackground = true;
}

SpritePtr Atlas::Find(std::string_view name) const {
    const auto found = std::ranges::lower_bound(sprites, name, {}, NameOf);
    return found != sprites.end() && NameOf(*found) == name ? *found : nullptr;
}

SpritePtr Sprite::Load(std::string_view path) {
    if (const size_t slash = path.rfind('/'); slash != path.npos)
        if (const AtlasPtr atlas = Atlas::Load(path.substr(0, slash)))
            if (SpritePtr sprite = atlas->Find(path.substr(slash + 1)))
                return sprite;
    auto& pictures = Cache::I().pictures;
    const auto known = pictures.find(path);
    return known != pictures.end() ? known->second : pictures.emplace(path, Atlas::ReadPicture(path)).first->second;
}

} // namespace vistrel
