#include "shell/ads/NativeAdView.h"

#include "core/base/Debuger.h"
#include "engine/base/Workers.h"
#include "engine/draw/PictureSize.h"
#include "engine/input/Device.h"
#include "engine/io/Http.h"
#include "engine/scene/Node.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace vistrel {

namespace {

constexpr size_t pictureSizeLimit = 4 << 20;

void ShowPicture(Image& image, SpritePtr sprite) {
    image.SetNodeActive(sprite != nullptr);
    image.sprite = std::move(sprite);
}

} // namespace

void NativeAdView::Wake() {
    m_picture = Child<Image>("picture");
    m_caption = Child<Label>("caption");
    GetNode().GetOrAdd<Button>().onClick.Add(this, [this] {
        if (IsSecureAddress(ad.link))
            Device::I().OpenLink(ad.link);
    });
    Draw();
}

void NativeAdView::SetAd(const BlockAds::BlockAd* newAd, ImageAssetPtr storedPicture) {
    ad = newAd ? *newAd : BlockAds::BlockAd{};
    stored = std::move(storedPicture);
    if (m_picture)
        Draw();
}

void NativeAdView::Draw() {
    binding = std::make_unique<Object>();
    m_caption->SetText(ad.CurrentLocale().Caption);
    const bool isRemote = IsSecureAddress(ad.image);
    ShowPicture(*m_picture, isRemote || ad.image.empty() ? nullptr : Sprite::Load(ad.image));
    if (stored)
        LoadStoredPicture();
    else if (isRemote)
        FetchPicture();
}

void NativeAdView::LoadStoredPicture() {
    const auto show = [this] {
        if (stored->IsValid())
            ShowPicture(*m_picture, Sprite::Whole(stored->Texture2D()));
    };
    if (stored->IsValid())
        return show();
    stored->AddCompleteAction(*binding, WhileAlive(this, show));
    stored->StartDownload();
}

void NativeAdView::FetchPicture() {
    const auto show = [this](std::optional<Pixels> pixels) {
        if (pixels)
            ShowPicture(*m_picture, Sprite::Whole(std::make_shared<Texture>(std::move(*pixels), ad.pkg)));
        else
            Debuger::LogWarning("The house ad ", ad.pkg, " has no usable picture");
    };
    const auto decode = [this, show](const HttpReply& reply) {
        if (!reply.Succeeded())
            return show(std::nullopt);
        const auto work = [bytes = reply.body] { return DecodeSinglePicture(bytes); };
        Workers::I().Run(*binding, work, WhileAlive(this, show));
    };
    Http::I().Send(*binding, {.url = ad.image, .sizeLimit = pictureSizeLimit}, WhileAlive(this, decode));
}

} // namespace vistrel
