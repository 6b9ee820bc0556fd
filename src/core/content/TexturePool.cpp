/*
 * Keeps two records under one picture name: the loaded texture, and a row with the number of its
 * users. Adding a texture runs a check that unloads pictures without a row, then unused ones while
 * the pool is over maxCount. Lowering a count unloads nothing by itself, so the picture stays
 * until a later check.
 */
#include "core/content/TexturePool.h"

#include "core/base/Search.h"
#include "core/content/ResourcesUtils.h"
#include "engine/base/Single.h"

namespace vistrel {
namespace {

struct Pool : Single<Pool> {
    struct Reference {
        std::string name;
        int count = 0;
    };

    Reference* FindReference(const std::string& name) { return FindRow(references, &Reference::name, name); }

    // The name must not be a string inside either container, since it is read again after the
    // texture's node is gone; CheckPool walks copies for this reason.
    void Drop(const std::string& name) {
        if (const auto pooled = textures.extract(name))
            pooled.mapped()->UnloadAsset();
        std::erase_if(references, [&](const Reference& reference) { return reference.name == name; });
    }

    std::map<std::string, ImageAssetPtr> textures;
    std::vector<Reference> references; // oldest first
};

} // namespace

void TexturePool::AddTexture(const std::string& name, ImageAssetPtr asset) {
    Pool::I().textures[name] = std::move(asset);
    CheckPool();
}

void TexturePool::AddReference(const std::string& name) {
    if (Pool::Reference* reference = Pool::I().FindReference(name))
        ++reference->count;
    else
        Pool::I().references.push_back({name, 1});
}

void TexturePool::AddReference(std::string_view assetName, std::string_view group) {
    AddReference(ResourcesUtils::GetLevelShowingCompletelyName(assetName, group));
}

void TexturePool::MinusReference(const std::string& name) {
    if (Pool::Reference* reference = Pool::I().FindReference(name))
        --reference->count;
}

void TexturePool::MinusReference(std::string_view assetName, std::string_view group) {
    MinusReference(ResourcesUtils::GetLevelShowingCompletelyName(assetName, group));
}

void TexturePool::CheckPool() {
    Pool& pool = Pool::I();
    for (const auto& [name, asset] : std::map(pool.textures))
        if (!pool.FindReference(name))
            pool.Drop(name);

    // Taken after the first pass. With 12 textures left, excess is 2, so at most two rows without
    // users go, oldest first.
    int excess = Count() - maxCount;
    for (const auto& [name, count] : std::vector(pool.references))
        if (count <= 0 && excess-- > 0)
            pool.Drop(name);
}

void TexturePool::CheckPool(const std::string& name) {
    if (Count() > maxCount && Pool::I().FindReference(name))
        Pool::I().Drop(name);
}

void TexturePool::ClearPool() {
    // Without rows, the first pass of CheckPool unloads every texture, even one in use.
    Pool::I().references.clear();
    CheckPool();
}

int TexturePool::Count() {
    return static_cast<int>(Pool::I().textures.size());
}

} // namespace vistrel
