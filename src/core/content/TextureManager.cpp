/*
 * Turns level bundles into sprites and descriptions, and fetches single pictures. A level request
 * gets its asset from ResourcesUtils and goes through RequestLevel, which starts the routine
 * ReadLevel at once or when the asset completes. ReadLevel decodes pictures and parses texts in
 * the background, gathers them in a Level and hands that to the callback, where each public method
 * converts it to its own records. A Layout tells which entries of a bundle are texts and which are
 * pictures. Level assets are returned without StartDownload being called on them here.
 */
#include "core/content/TextureManager.h"

#include "core/base/Debuger.h"
#include "core/base/MonoInstance.h"
#include "core/config/LevelMode.h"
#include "core/content/Download.h"
#include "core/content/FindObjConfig.h"
#include "core/content/ImageHeader.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TexturePool.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/motion/Background.h"
#include "host/text/I18n.h"

namespace vistrel {

template class ZuSingleton<TextureManager>;
namespace {

template <class T> using Shared = TextureManager::Shared<T>;

// What the bundles of a mode hold, besides pictures.
struct Layout {
    // Says how entries of kind Data are taken: all but the texts are pictures, or those with
    // skeleton names are left out as well, or none is a picture.
    enum class Data { Pictures, PicturesAndSkeletons, Unused };

    bool IsPicture(const Bundle::Entry& entry) const {
        if (entry.kind != Bundle::Kind::Data || data == Data::Unused || std::ranges::count(texts, entry.name) > 0)
            return false;
        // With sceneLayout "cat" is a picture while "cat_tex" and "cat_ske" are not; with
        // pictureLayout all three are.
        const bool isSkeleton =
            entry.name.find("_tex") != entry.name.npos || entry.name.find("_ske") != entry.name.npos;
        return data == Data::Pictures || !isSkeleton;
    }

    std::array<std::string_view, 3> texts; // the description first
    Data data;
};

constexpr Layout pictureLayout{{"config"}, Layout::Data::Pictures};
constexpr Layout sceneLayout{{"config", "tips", "tipsSort"}, Layout::Data::PicturesAndSkeletons};
// The same roles as in sceneLayout under other names. ParseTexts goes by position: description,
// tips, order of the tips.
constexpr Layout storyLayout{{"config", "Tips", "Sort"}, Layout::Data::PicturesAndSkeletons};
constexpr Layout bigMapLayout{{"_Config"}, Layout::Data::PicturesAndSkeletons};
constexpr Layout puzzleLayout{{"config"}, Layout::Data::Unused};

// A level as its bundle has it; all empty when it cannot be had.
struct Level {
    template <class Record> Shared<Record> DescriptionAs() const {
        // A missing description stays null, so a callback can tell it from an empty record.
        return description ? std::make_shared<Record>(FromJson<Record>(*description)) : nullptr;
    }

    SpriteList sprites;
    Shared<Json> description;
    Json tips;
    Json tipsSort;
    // False means that the texts could not be read, which makes ReadLevel discard the asset.
    bool isSound = false;
};

using LevelCallback = std::function<void(const Level&)>;

// Null for a text that is absent or empty. Throws when it is broken.
Json ParseText(const Bundle& bundle, std::string_view name) {
    // Layouts with fewer than three texts leave the rest of the names empty, and those give null
    // here without a search.
    const Bundle::Entry* entry = name.empty() ? nullptr : bundle.Find(name);
    if (!entry || entry->bytes.empty())
        return {};
    std::string error;
    std::optional<Json> json = Json::Parse(entry->bytes, &error);
    if (!json)
        throw std::runtime_error(Concat(name, ": ", error));
    return std::move(*json);
}

// Runs in the background. A runtime error from a text is logged and becomes an empty Level, so
// ReadLevel learns of it through isSound and not through an exception.
Level ParseTexts(const Bundle& bundle, const Layout& layout, std::string_view bundleName) {
    try {
        Json description = ParseText(bundle, layout.texts[0]);
        // A puzzle in which nothing is hidden needs none.
        if (description.IsNull() && layout.data == Layout::Data::Unused)
            return {.isSound = true};
        // An array will do only for the modes with skeletons; elsewhere the description must be an
        // object. A missing text is neither and fails here too.
        if (!description.IsObject() && !(description.IsArray() && layout.data == Layout::Data::PicturesAndSkeletons))
            throw std::runtime_error("it has no description");
        // The sprites are left empty because ReadLevel makes them.
        return {{},
                std::make_shared<Json>(std::move(description)),
                ParseText(bundle, layout.texts[1]),
                ParseText(bundle, layout.texts[2]),
                true};
    } catch (const std::runtime_error& error) {
        Debuger::LogError("Vexel:TextureManager Exception:", bundleName, ": ", error.what());
        return {};
    }
}

// The entry points into the bundle, so the bundle must be held as long as the Picture is used.
struct Picture {
    const Bundle::Entry* entry;
    Background<std::optional<Pixels>> decoding;
};

// The bundle's own sprites come first.
std::vector<Picture> StartDecoding(const BundlePtr& bundle, const Layout& layout) {
    std::vector<Picture> pictures;
    // The decodes are all started before the first one is awaited, so they can overlap. Each task
    // holds the bundle itself, because its entry lies in it.
    for (const Bundle::Entry& entry : bundle->Entries())
        if (entry.kind == Bundle::Kind::Sprite || layout.IsPicture(entry))
            pictures.push_back({&entry, Background([bundle, &entry] { return Pixels::Decode(entry.bytes); })});
    // Stable, so that within both groups the order of the bundle is kept.
    std::ranges::stable_partition(pictures,
                                  [](const auto& picture) { return picture.entry->kind == Bundle::Kind::Sprite; });
    return pictures;
}

// Takes its arguments by value because the routine is suspended in between, when references to a
// caller's variables would have ended.
Routine ReadLevel(ABAssetPtr asset, Layout layout, LevelCallback callback) {
    // Held to the end of the routine, so the entries stay readable even if the asset lets go of
    // its bundle meanwhile.
    const BundlePtr bundle = asset->Asset();
    if (!bundle) {
        if (layout.data == Layout::Data::Pictures)
            Debuger::Log("没有找到ab包:<color=red>", asset->Name(), "</color>");
        else
            Debuger::Log("<color=red>没有找到ab包</red> ", asset->Name());
        // A missing bundle is answered as well, with an empty Level, so the requester is not left
        // waiting.
        callback({});
        co_return;
    }

    // Started before the pictures, so the texts are parsed while those decode.
    const Background parsing([bundle, layout, name = asset->Name()] { return ParseTexts(*bundle, layout, name); });
    SpriteList sprites;
    for (const Picture& picture : StartDecoding(bundle, layout)) {
        // A frame is given up before each Data picture, which spreads the making of textures. With
        // two sprites and five such pictures the reading takes at least five frames.
        if (picture.entry->kind == Bundle::Kind::Data)
            co_await NextFrame{};
        co_await picture.decoding;
        // A picture that cannot be decoded is logged and left out; the level goes on without it.
        if (SpritePtr sprite = ImageHeader::Parser2Sprite(std::move(picture.decoding.Result()), picture.entry->name))
            sprites.push_back(std::move(sprite));
    }
    co_await parsing;

    Level& level = parsing.Result();
    // Only broken texts cause this; a failed picture does not.
    if (!level.isSound)
        asset->Discard();
    // Without a description the sprites are withheld, so the callback gets both or neither. A
    // puzzle is the exception and keeps its sprites.
    if (level.description || layout.data == Layout::Data::Unused)
        level.sprites = std::move(sprites);
    callback(level);
}

// WaitForStart leaves the reading to the asset's complete actions even if the asset is already
// loaded.
enum class IfLoaded { WaitForStart, ReadAtOnce };

ABAssetPtr RequestLevel(Owner owner, std::string_view assetName, std::string_view group, const Layout& layout,
                        IfLoaded ifLoaded, LevelCallback callback) {
    const ABAssetPtr asset =
        ResourcesUtils::GetABAsset(ResourcesUtils::GetLevelAssetCompletelyName(assetName, group), group);
    // The action is stored in the asset, so it holds only a weak pointer; a strong one would make
    // the asset keep itself alive. The callback is tied to the owner separately, since the owner
    // may go while ReadLevel is still running.
    const auto read = [weak = std::weak_ptr(asset), layout, callback = WhileAlive(owner, std::move(callback))] {
        MonoInstance::Mono().StartRoutine(ReadLevel(weak.lock(), layout, callback));
    };
    // In this case the callback is started from here and no action is added to the asset.
    if (ifLoaded == IfLoaded::ReadAtOnce && asset->IsValid())
        read();
    else
        asset->AddCompleteAction(std::move(owner), read);
    return asset;
}

// In the player's language, or else in English.
Shared<TipClause> ChooseTips(const Json& tips) {
    const std::string_view language = I18n::I().CurrentLanguageExtend().Name;
    // The clauses call this language "ChineseSimplified", so the name is changed before the
    // comparison.
    const std::string_view wanted = language == "Chinese" ? "ChineseSimplified" : language;
    // English is only kept until something better comes. For clauses in French, English and German
    // with German wanted, English is chosen first and then replaced by German, which ends the
    // search. Without either the result stays null.
    const Json* chosen = nullptr;
    for (const Json& clause : tips.Items()) {
        const std::string type = clause["type"].AsString();
        if (type == wanted || type == "English")
            chosen = &clause;
        if (type == wanted)
            break;
    }
    return chosen ? std::make_shared<TipClause>(FromJson<TipClause>(*chosen)) : nullptr;
}

// The asset outlives its own actions.
Action DeliverPicture(const ImageAsset& asset, TextureManager::TextureCallback callback) {
    return [&asset, callback = std::move(callback)] {
        // A failed picture is only logged and the callback is not called, unlike a level, which is
        // answered with an empty Level.
        if (asset.IsValid())
            Invoke(callback, asset.Texture2D());
        else
            Debuger::Log("<color=yellow>没有加载到名称为", asset.Name(), "图片</color>");
    };
}

} // namespace

ABAssetPtr TextureManager::GetLevelAsset(Owner owner, std::string_view assetName, std::string_view groupType,
                                         SiteLevelCallback callback) {
    // For any other group the result is null and the callback is never called.
    if (groupType != ResourcesUtils::GroupType_FindHide && groupType != ResourcesUtils::GroupType_Different &&
        groupType != ResourcesUtils::GroupType_PvpDifferent)
        return nullptr;
    return RequestLevel(
        owner, assetName, groupType, pictureLayout, IfLoaded::WaitForStart,
        [callback](const Level& level) { callback(level.sprites, level.DescriptionAs<LevelTextureConfig>()); });
}

ABAssetPtr TextureManager::GetLevelAsset_FindObj(Owner owner, std::string_view assetName, FindObjCallback callback) {
    return RequestLevel(
        owner, assetName, ResourcesUtils::GroupType_FindObj, pictureLayout, IfLoaded::WaitForStart,
        [callback](const Level& level) { callback(level.sprites, level.DescriptionAs<FindObjConfig>()); });
}

ABAssetPtr TextureManager::GetLevelAsset_Decode(Owner owner, std::string_view assetName, DecodeCallback callback) {
    // The order of the tips is a list of strings here, while ReadStory reads a list of numbers.
    const auto deliver = [callback](const Level& level) {
        callback(level.sprites, level.description, ChooseTips(level.tips),
                 FromJson<std::vector<std::string>>(level.tipsSort));
    };
    return RequestLevel(owner, assetName, ResourcesUtils::GroupType_Decode, sceneLayout, IfLoaded::ReadAtOnce, deliver);
}

ABAssetPtr TextureManager::GetLevelAsset_BigMap(Owner owner, std::string_view assetName, BigMapCallback callback) {
    return RequestLevel(owner, assetName, ResourcesUtils::GroupType_BigMap, bigMapLayout, IfLoaded::ReadAtOnce,
                        [callback](const Level& level) { callback(level.sprites, level.description); });
}

ABAssetPtr TextureManager::GetLevelAsset_ClassicPuzzle(Owner owner, std::string_view assetName,
                                                       ClassicPuzzleCallback callback) {
    const auto deliver = [callback](const Level& level) {
        SpriteMap sprites;
        // Keyed by name, so of two sprites with the same name the later one stays.
        for (const SpritePtr& sprite : level.sprites)
            sprites[sprite->name] = sprite;
        // A missing bundle has been logged by ReadLevel already and brings no description, so it
        // is not logged again.
        if (sprites.empty() && level.description)
            Debuger::Log("<color=red>没有找到ab包下的图片资源</red>");
        callback(sprites, level.DescriptionAs<LevelTextureConfig>());
    };
    return RequestLevel(owner, assetName, ResourcesUtils::GroupType_ClassicPuzzle, puzzleLayout, IfLoaded::ReadAtOnce,
                        deliver);
}

ABAssetPtr TextureManager::GetSceneAsset(Owner owner, std::string_view assetName, std::string_view groupType,
                                         SceneCallback callback) {
    return RequestLevel(owner, assetName, groupType, sceneLayout, IfLoaded::ReadAtOnce, [callback](const Level& level) {
        callback(level.sprites, level.description, ChooseTips(level.tips));
    });
}

void TextureManager::ReadStory(Owner owner, const ABAssetPtr& asset, StoryCallback callback) {
    // Made before the owner is moved into AddCompleteAction below, since both need it.
    const LevelCallback deliver = WhileAlive(owner, [callback](const Level& level) {
        callback(level.sprites, level.description, ChooseTips(level.tips), FromJson<std::vector<int>>(level.tipsSort));
    });
    asset->AddCompleteAction(std::move(owner), [weak = std::weak_ptr(asset), deliver] {
        MonoInstance::Mono().StartRoutine(ReadLevel(weak.lock(), storyLayout, deliver));
    });
}

void TextureManager::GetLevelShowingSprite(Owner owner, std::string_view assetName, std::string_view groupType,
                                           TextureCallback callback, bool force) {
    // The preview comes from the register and is queued if it is not loaded. The caller's action
    // is added first and the pool's second.
    const std::string name = ResourcesUtils::GetLevelShowingCompletelyName(assetName, groupType);
    const ImageAssetPtr asset = ResourcesUtils::GetImageAsset(name, groupType);
    if (asset->IsValid())
        return Invoke(callback, asset->Texture2D());

    asset->AddCompleteAction(std::move(owner), DeliverPicture(*asset, std::move(callback)));
    // Also when the caller has gone, or nobody would ever unload the picture.
    asset->AddCompleteAction(this, [weak = std::weak_ptr(asset)] {
        // The pool receives a strong pointer only after a good load; until then the action holds a
        // weak one.
        if (const ImageAssetPtr loaded = weak.lock(); loaded->IsValid())
            TexturePool::AddTexture(loaded->Name(), loaded);
    });
    // Starts the load now instead of leaving it to the queue. The actions are in place by then.
    if (force)
        asset->StartDownload();
}

void TextureManager::GetTextrueNoPool(Owner owner, const std::string& fullName, std::string_view groupType,
                                      TextureCallback callback) {
    // Passes by both the download queue and TexturePool, so the caller has to see to the
    // unloading.
    const ImageAssetPtr asset = ResourcesUtils::GetImageAssetDirectly(fullName, groupType);
    asset->AddCompleteAction(std::move(owner), DeliverPicture(*asset, std::move(callback)));
    asset->StartDownload();
}

void TextureManager::PerLoadNextLevelAsset(std::string_view assetName, std::string_view groupType) {
    const LevelMode* mode = LevelModes::Find(&LevelMode::name, groupType);
    // A copy that lives to the end of the method, since the iterator and next refer into it.
    const std::vector<NormalLevelConfig> levels = mode ? mode->levels() : std::vector<NormalLevelConfig>();
    const auto current = std::ranges::find(levels, assetName, &NormalLevelConfig::assetName);
    // The distance is 0 when the level is not in the list and 1 when it is the last, so neither
    // has a successor. In a list of five, the fourth gives 2 and the fifth is fetched.
    if (levels.end() - current < 2)
        return;
    const NormalLevelConfig& next = *std::next(current);
    // The group decides the file name as well as the folder, so it has to be that of the next
    // level, not of the current one.
    const std::string_view group =
        groupType == ResourcesUtils::GroupType_Decode ? ResourcesUtils::GroupOfDecodeLevel(next) : groupType;
    const std::string file = ResourcesUtils::GetLevelAssetCompletelyName(next.assetName, group);
    const std::string saved = ResourcesUtils::GetSavedPathByName(file);
    const std::string url = ResourcesUtils::GetLevelWebUrlByName(file);
    // Only the file is fetched, to the saved path that GetABAsset gives the asset later; no asset
    // is made here. An empty url also covers a name for which there is no saved path.
    if (!url.empty() && !files::Exists(saved) &&
        !files::Exists(ResourcesUtils::GetLevelStreamingPathByName(file, group)))
        nextLevel = Download::StartOrJoin(url, saved);
}

} // namespace vistrel
