#pragma once

#include "core/content/AssetBase.h"
#include "engine/draw/Sprite.h"
#include "engine/io/Bundle.h"

namespace vistrel {

// A bundle: a level, or the previews of a mode.
class ABAsset : public AssetBase {
public:
    using AssetBase::AssetBase;

    const BundlePtr& Asset() const { return bundle; }
    bool IsValid() const override { return bundle != nullptr; }

    // For a bundle that opened but cannot be played: its saved copy goes too, so that it is fetched anew.
    void Discard();
    // The same for one that is still in use.
    void DeleteSavedCopy() const;

private:
    void FailReport() override;
    Routine ReadFile(std::string path, std::string& error) override;
    void DropContent() override { bundle.reset(); }
    const char* KindName() const override { return "AB包"; }

    BundlePtr bundle;
};
using ABAssetPtr = std::shared_ptr<ABAsset>;

// A single picture: a level's preview, or a house ad.
class ImageAsset : public AssetBase {
public:
    using AssetBase::AssetBase;

    const TexturePtr& Texture2D() const { return texture; }
    bool IsValid() const override { return texture != nullptr; }

private:
    Routine ReadFile(std::string path, std::string& error) override;
    void DropContent() override { texture.reset(); }
    const char* KindName() const override { return "Texture"; }

    TexturePtr texture;
};
using ImageAssetPtr = std::shared_ptr<ImageAsset>;

// A table that the cloud may renew. The saved or else the shipped text is there as soon as it is started; the newer
// one is fetched in the background, for the next run.
class ConfigAsset : public AssetBase {
public:
    ConfigAsset(std::string name, AssetLocations locations, bool isJson);

    const std::string& Context() const { return context; }
    bool IsValid() const override { return !context.empty(); }
    void StartDownload() override;

private:
    void LoadAssetForStreaming() override;
    void LoadAssetForSaved() override;
    void LoadAssetForWeb() override;
    Routine IEWebLoad() override;
    void DropContent() override { context.clear(); }

    bool IsUsable(const std::string& text) const;
    void CompleteWithoutRefresh();

    std::string context;
    bool isJson;
};
using ConfigAssetPtr = std::shared_ptr<ConfigAsset>;

// Makes sure that the file of an address group is in the cache, without opening it. LoadAsset is content with a saved
// copy; StartDownload fetches a new one.
class AddrAsset : public AssetBase {
public:
    AddrAsset(const std::string& name, std::string savedPath, std::string webPath);

    bool IsValid() const override { return state == AssetState::LoadSuccess; }
    void StartDownload() override;

private:
    void LoadAssetForSaved() override;
    void FailReport() override;
};
using AddrAssetPtr = std::shared_ptr<AddrAsset>;

} // namespace vistrel
