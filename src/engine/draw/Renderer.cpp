#include "engine/draw/Renderer.h"

#include "engine/draw/Display.h"
#include "engine/draw/Screen.h"
#include "engine/ui/DrawOrder.h"

#include <SDL.h>
#include <SDL_opengl.h>

namespace vistrel {
namespace {

struct DestroyTexture {
    void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
};
using CardTexture = std::unique_ptr<SDL_Texture, DestroyTexture>;

SDL_BlendMode BlendMode(SDL_BlendFactor source, SDL_BlendFactor target) {
    return SDL_ComposeCustomBlendMode(source, target, SDL_BLENDOPERATION_ADD, source, target, SDL_BLENDOPERATION_ADD);
}

// All colours on the card are premultiplied: filtering then leaves no dark fringes.
SDL_BlendMode Over() {
    return BlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
}

SDL_BlendMode Cut() {
    return BlendMode(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA);
}

void Premultiply(Pixels& pixels) {
    for (uint8_t *pixel = pixels.rgba.data(), *end = pixel + pixels.rgba.size(); pixel != end; pixel += 4)
        if (const unsigned alpha = pixel[3]; alpha != 255)
            for (int channel = 0; channel < 3; ++channel)
                pixel[channel] = static_cast<uint8_t>(pixel[channel] * alpha / 255);
}

void Desaturate(Pixels& pixels) {
    for (uint8_t *pixel = pixels.rgba.data(), *end = pixel + pixels.rgba.size(); pixel != end; pixel += 4)
        pixel[0] = pixel[1] = pixel[2] = static_cast<uint8_t>((77 * pixel[0] + 150 * pixel[1] + 29 * pixel[2]) >> 8);
}

// In place; an odd last row or column is dropped, as OpenGL expects.
void Halve(Pixels& pixels) {
    const int width = std::max(pixels.width / 2, 1);
    const int height = std::max(pixels.height / 2, 1);
    const size_t pitch = size_t{4} * pixels.width;
    const size_t right = pixels.width > 1 ? 4 : 0;
    const size_t below = pixels.height > 1 ? pitch : 0;
    uint8_t* half = pixels.rgba.data();
    for (int y = 0; y < height; ++y) {
        const uint8_t* whole = pixels.rgba.data() + 2 * y * pitch;
        for (int x = 0; x < width; ++x, whole += 8)
            for (int at = 0; at < 4; ++at)
                *half++ = (whole[at] + whole[at + right] + whole[at + below] + whole[at + below + right] + 2) / 4;
    }
    pixels.width = width;
    pixels.height = height;
    pixels.rgba.resize(size_t{4} * width * height);
}

template <class Function> Function* Gl(const char* name) {
    return reinterpret_cast<Function*>(SDL_GL_GetProcAddress(name));
}

// A desktop window shows the art at a half or a third of its size, where plain linear filtering skips pixels. SDL has
// no mipmaps, so OpenGL is given one; a second would reach across the gaps of an atlas page.
// The pixels replace what the texture had, whatever its size: a driver that hears of the mipmap only after it has
// made room for the picture makes room a second time. False when this renderer cannot do it.
bool FillWithHalfSizeCopy(SDL_Texture* texture, Pixels& pixels) {
    // The copy takes over at 0.45 of the size; down to there the original is sharper.
    constexpr float sharpness = -0.65f;
    const auto setParameter = Gl<decltype(glTexParameterf)>("glTexParameterf");
    const auto setStorage = Gl<decltype(glPixelStorei)>("glPixelStorei");
    const auto setImage = Gl<decltype(glTexImage2D)>("glTexImage2D");
    float uvWidth = 0;
    if (SDL_GL_BindTexture(texture, &uvWidth, nullptr) != 0)
        return false;
    const bool takesAnySize = uvWidth == 1;
    if (takesAnySize) {
        setParameter(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 1);
        setParameter(GL_TEXTURE_2D, GL_TEXTURE_LOD_BIAS, sharpness);
        setParameter(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
        const auto fill = [&](int level) {
            setStorage(GL_UNPACK_ROW_LENGTH, pixels.width);
            setImage(GL_TEXTURE_2D, level, GL_RGBA8, pixels.width, pixels.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     pixels.rgba.data());
        };
        fill(0);
        // Left to Mesa's software driver, this would keep the texture alive long after it has been destroyed.
        Halve(pixels);
        fill(1);
    }
    SDL_GL_UnbindTexture(texture);
    return takesAnySize;
}

} // namespace

// SDL's renderer, with what it draws on beside the window.
struct Renderer::Card {
    explicit Card(SDL_Window* window) {
        // Asking for acceleration rules out SDL's software renderer, which has none of our blends.
        const bool shown = !(SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN);
        sdl = SDL_CreateRenderer(window, -1,
                                 SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE |
                                     (shown ? SDL_RENDERER_PRESENTVSYNC : 0));
        SDL_RendererInfo info;
        if (!sdl || SDL_GetRendererInfo(sdl, &info) != 0)
            throw std::runtime_error(Concat("OpenGL is needed and does not work here: ", SDL_GetError()));
        hasMipmaps = info.name == std::string_view("opengl");
        longestSide = info.max_texture_width;
        SDL_SetRenderDrawBlendMode(sdl, Over());
    }

    ~Card() {
        for (CardTexture* target : {&picture, &layer, &shape})
            target->reset();
        SDL_DestroyRenderer(sdl);
    }

    CardTexture Make(int access, int width, int height) const {
        CardTexture texture(SDL_CreateTexture(sdl, SDL_PIXELFORMAT_RGBA32, access, width, height));
        if (!texture)
            Log::Error("no texture of ", width, " x ", height, " could be made: ", SDL_GetError());
        SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
        SDL_SetTextureBlendMode(texture.get(), Over());
        return texture;
    }

    CardTexture Upload(Pixels premultiplied, bool withHalfSize) const {
        // Not a power of two, so that a renderer which pads textures to those shows it.
        constexpr int placeholderSide = 3;
        if (withHalfSize && hasMipmaps && std::max(premultiplied.width, premultiplied.height) <= longestSide)
            if (CardTexture texture = Make(SDL_TEXTUREACCESS_STATIC, placeholderSide, placeholderSide);
                FillWithHalfSizeCopy(texture.get(), premultiplied))
                return texture;
        CardTexture texture = Make(SDL_TEXTUREACCESS_STATIC, premultiplied.width, premultiplied.height);
        SDL_UpdateTexture(texture.get(), nullptr, premultiplied.rgba.data(), premultiplied.width * 4);
        return texture;
    }

    // Of what is being drawn on.
    Pixels Read(Vec2 size) const {
        Pixels pixels{static_cast<int>(size.x), static_cast<int>(size.y)};
        pixels.rgba.resize(size_t{4} * pixels.width * pixels.height);
        SDL_RenderReadPixels(sdl, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.rgba.data(), pixels.width * 4);
        return pixels;
    }

    Pixels Download(SDL_Texture* texture, Vec2 size) const {
        CardTexture copy;
        Clear(Sized(copy, size), Color::Clear());
        SDL_RenderCopy(sdl, texture, nullptr, nullptr);
        return Read(size);
    }

    SDL_Texture* Sized(CardTexture& target, Vec2 size) const {
        int width = 0;
        int height = 0;
        SDL_QueryTexture(target.get(), nullptr, nullptr, &width, &height);
        if (width != static_cast<int>(size.x) || height != static_cast<int>(size.y))
            target = Make(SDL_TEXTUREACCESS_TARGET, static_cast<int>(size.x), static_cast<int>(size.y));
        return target.get();
    }

    // What follows is drawn on this target.
    void Clear(SDL_Texture* target, Color color) const {
        const auto byte = [](float channel) { return static_cast<uint8_t>(Clamp01(channel) * 255 + 0.5f); };
        SDL_SetRenderTarget(sdl, target);
        SDL_SetRenderDrawColor(sdl, byte(color.r), byte(color.g), byte(color.b), byte(color.a));
        SDL_RenderClear(sdl);
    }

    void Clip(const Rect& clip, Vec2 screenSize) const {
        const SDL_Rect area{static_cast<int>(clip.min.x), static_cast<int>(screenSize.y - clip.max.y),
                            static_cast<int>(clip.Size().x), static_cast<int>(clip.Size().y)};
        SDL_RenderSetClipRect(sdl, clip.Size() == screenSize ? nullptr : &area);
    }

    SDL_Renderer* sdl = nullptr;
    bool hasMipmaps = false;
    int longestSide = 0; // of a texture
    CardTexture picture;
    CardTexture layer;
    CardTexture shape;
    // Of small pictures, such as the locked cards of a long list. They are quickly made again.
    std::vector<std::weak_ptr<UploadedTexture>> passingGreyCopies;
};

struct UploadedTexture {
    ~UploadedTexture() {
        // A renderer takes its textures with it.
        if (card.expired()) {
            std::ignore = colored.release();
            std::ignore = grey.release();
        }
    }

    std::weak_ptr<Renderer::Card> card;
    bool takesPatches;
    CardTexture colored;
    CardTexture grey;
    bool isDrawnGrey = false; // in the frame that is being drawn
};

Renderer::Renderer() : card(std::make_shared<Card>(Display::I().Handle())) {}

Renderer::~Renderer() = default;

Pixels Renderer::Capture() {
    ForgetScreen(); // the textures' changes are used up here
    ListScene();
    Draw(card->Sized(card->picture, Screen::I().pixelSize));
    return card->Read(list.PixelSize());
}

bool Renderer::DrawScene() {
    ListScene();
    if (IsOnScreen())
        return false;
    Draw(nullptr);
    shown = list;
    shownBackground = Screen::I().background;
    return true;
}

void Renderer::Present() {
    SDL_RenderPresent(card->sdl);
}

void Renderer::ListScene() {
    list.Reset(Screen::I().pixelSize);
    DrawOrder::I().Draw(list);
}

bool Renderer::IsOnScreen() const {
    const auto isSameBatch = [](const DrawList::Batch& now, const DrawList::Batch& then) {
        // A new texture may have the address of one that has gone, but it is not uploaded yet.
        const bool isStale = now.texture && (!now.texture->uploaded || !now.texture->patches.empty());
        return !isStale && now.texture == then.texture && now.step == then.step && now.grey == then.grey &&
               now.clip.min == then.clip.min && now.clip.max == then.clip.max && now.vertexCount == then.vertexCount &&
               now.indexCount == then.indexCount;
    };
    const auto isSameVertex = [](const DrawList::ScreenVertex& now, const DrawList::ScreenVertex& then) {
        return now.pixel == then.pixel && now.uv == then.uv && now.premultiplied == then.premultiplied;
    };
    return list.PixelSize() == shown.PixelSize() && Screen::I().background == shownBackground &&
           std::ranges::equal(list.Batches(), shown.Batches(), isSameBatch) &&
           std::ranges::equal(list.Vertices(), shown.Vertices(), isSameVertex) && list.Indices() == shown.Indices();
}

void Renderer::Draw(SDL_Texture* screen) {
    // Before anything is drawn, because making a grey copy changes the target.
    for (const DrawList::Batch& batch : list.Batches())
        if (batch.texture)
            Prepare(*batch.texture, batch.grey);
    std::erase_if(card->passingGreyCopies, [](const std::weak_ptr<UploadedTexture>& kept) {
        const std::shared_ptr<UploadedTexture> uploaded = kept.lock();
        if (uploaded && !std::exchange(uploaded->isDrawnGrey, false))
            uploaded->grey = nullptr;
        return !uploaded || !uploaded->grey;
    });
    card->Clear(screen, Screen::I().background.WithAlpha(1));
    for (const DrawList::Batch& batch : list.Batches())
        Submit(batch, screen);
}

void Renderer::Submit(const DrawList::Batch& batch, SDL_Texture* screen) {
    const auto lay = [&](const CardTexture& source, SDL_Texture* target, SDL_BlendMode blend) {
        SDL_SetRenderTarget(card->sdl, target);
        SDL_SetTextureBlendMode(source.get(), blend);
        card->Clip(batch.clip, list.PixelSize());
        SDL_RenderCopy(card->sdl, source.get(), nullptr, nullptr);
    };
    switch (batch.step) {
    case DrawList::Step::Triangles:
        return DrawTriangles(batch);
    case DrawList::Step::BeginLayer:
        return card->Clear(card->Sized(card->layer, list.PixelSize()), Color::Clear());
    case DrawList::Step::BeginShape:
        return card->Clear(card->Sized(card->shape, list.PixelSize()), Color::Clear());
    case DrawList::Step::CutByShape:
        return lay(card->shape, card->layer.get(), Cut());
    case DrawList::Step::EndLayer:
        return lay(card->layer, screen, Over());
    }
}

void Renderer::DrawTriangles(const DrawList::Batch& batch) {
    SDL_Texture* texture = nullptr;
    if (batch.texture) {
        if (!batch.texture->uploaded)
            return;
        const UploadedTexture& uploaded = *batch.texture->uploaded;
        texture = batch.grey ? uploaded.grey.get() : uploaded.colored.get();
        if (!texture || uploaded.card.expired())
            return;
    }
    constexpr int stride = sizeof(DrawList::ScreenVertex);
    const DrawList::ScreenVertex& first = list.Vertices()[batch.firstVertex];
    card->Clip(batch.clip, list.PixelSize());
    SDL_RenderGeometryRaw(card->sdl, texture, &first.pixel.x, stride,
                          reinterpret_cast<const SDL_Color*>(first.premultiplied.data()), stride, &first.uv.x, stride,
                          batch.vertexCount, &list.Indices()[batch.firstIndex], batch.indexCount, sizeof(int));
}

void Renderer::Prepare(const Texture& texture, bool grey) {
    if (!texture.uploaded) {
        if (texture.pixels.rgba.empty())
            return;
        Pixels pixels = std::exchange(texture.pixels, {});
        Premultiply(pixels);
        texture.uploaded =
            std::make_shared<UploadedTexture>(card, texture.changes, card->Upload(std::move(pixels), !texture.changes));
    }
    UploadedTexture& uploaded = *texture.uploaded;
    if (!uploaded.colored || uploaded.card.expired())
        return;

    // SDL does not know the size of a texture with a half-size copy, and so could not patch it.
    if (!texture.patches.empty() && !std::exchange(uploaded.takesPatches, true))
        uploaded.colored = card->Upload(card->Download(uploaded.colored.get(), texture.Size()), false);
    for (Texture::Patch& patch : std::exchange(texture.patches, {})) {
        const SDL_Rect area{patch.x, patch.y, patch.pixels.width, patch.pixels.height};
        Premultiply(patch.pixels);
        SDL_UpdateTexture(uploaded.colored.get(), &area, patch.pixels.rgba.data(), area.w * 4);
        uploaded.grey = nullptr;
    }
    uploaded.isDrawnGrey |= grey;
    if (grey && !uploaded.grey) {
        constexpr int smallPicture = 512 * 512;
        if (texture.Width() * texture.Height() <= smallPicture && !texture.changes)
            card->passingGreyCopies.push_back(texture.uploaded);
        Pixels pixels = card->Download(uploaded.colored.get(), texture.Size());
        Desaturate(pixels);
        uploaded.grey = card->Upload(std::move(pixels), !texture.changes);
    }
}

} // namespace vistrel
