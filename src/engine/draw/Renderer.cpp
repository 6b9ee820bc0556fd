#include "engine/draw/Renderer.h"

#include "engine/draw/ChangedAreas.h"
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

SDL_Rect ToSdl(const Rect& area) {
    return {static_cast<int>(area.min.x), static_cast<int>(area.min.y), static_cast<int>(area.Size().x),
            static_cast<int>(area.Size().y)};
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
        const bool shown = !(SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN);
        sdl = SDL_CreateRenderer(window, -1,
                                 SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE |
                                     (shown ? SDL_RENDERER_PRESENTVSYNC : 0));
        SDL_RendererInfo info;
        if (!sdl || SDL_GetRendererInfo(sdl, &info) != 0)
            throw std::runtime_error(Concat("OpenGL is needed and does not work here: ", SDL_GetError()));
        // SDL's software renderer has none of our blends, and the environment may ask for it all the same.
        if (!(info.flags & SDL_RENDERER_ACCELERATED))
            throw std::runtime_error("OpenGL is needed, but SDL_RENDER_DRIVER asks for another renderer");
        hasMipmaps = info.name == std::string_view("opengl");
        longestSide = info.max_texture_width;
        SDL_SetRenderDrawBlendMode(sdl, Over());
    }

    ~Card() {
        for (CardTexture* target : {&picture, &kept, &layer, &shape})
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
        Clear(Sized(copy, size), {{}, size}, Color::Clear());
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

    // What follows is drawn on this target, within this area.
    void Clear(SDL_Texture* target, const Rect& area, Color color) const {
        const auto byte = [](float channel) { return static_cast<uint8_t>(Clamp01(channel) * 255 + 0.5f); };
        const SDL_Rect pixels = ToSdl(area);
        SDL_SetRenderTarget(sdl, target);
        SDL_SetRenderDrawColor(sdl, byte(color.r), byte(color.g), byte(color.b), byte(color.a));
        SDL_RenderSetClipRect(sdl, &pixels);
        SDL_Rect whole{};
        SDL_GetRendererOutputSize(sdl, &whole.w, &whole.h);
        if (SDL_RectEquals(&pixels, &whole)) {
            SDL_RenderClear(sdl);
            return;
        }
        SDL_SetRenderDrawBlendMode(sdl, SDL_BLENDMODE_NONE);
        SDL_RenderFillRect(sdl, &pixels);
        SDL_SetRenderDrawBlendMode(sdl, Over());
    }

    void Lay(const CardTexture& source, SDL_Texture* target, const Rect& area, SDL_BlendMode blend) const {
        const SDL_Rect pixels = ToSdl(area);
        SDL_SetRenderTarget(sdl, target);
        SDL_SetTextureBlendMode(source.get(), blend);
        SDL_RenderSetClipRect(sdl, &pixels);
        SDL_RenderCopy(sdl, source.get(), nullptr, nullptr);
    }

    SDL_Renderer* sdl = nullptr;
    bool hasMipmaps = false;
    int longestSide = 0; // of a texture
    CardTexture picture;
    CardTexture kept;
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
    const Rect whole{{}, list.PixelSize()};
    Draw(card->Sized(card->picture, list.PixelSize()), {&whole, 1});
    return card->Read(list.PixelSize());
}

bool Renderer::DrawScene() {
    ListScene();
    std::vector<Rect> areas = FindChanges();
    if (areas.empty())
        return false;
    const Rect whole{{}, list.PixelSize()};
    SDL_Texture* copy = areas.front() == whole ? nullptr : card->Sized(card->kept, list.PixelSize());
    const bool wasKept = std::exchange(isKept, copy != nullptr);
    if (!copy || !wasKept)
        areas = {whole};
    Draw(copy, areas);
    if (copy)
        card->Lay(card->kept, nullptr, whole, SDL_BLENDMODE_NONE);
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

std::vector<Rect> Renderer::FindChanges() const {
    if (list.PixelSize() != shown.PixelSize() || Screen::I().background != shownBackground)
        return {{{}, list.PixelSize()}};
    return ChangedAreas(list, shown, [](const Texture& texture) -> Rect {
        constexpr Rect all{{0, 0}, {1, 1}};
        // It may have the address of one that has gone.
        if (!texture.uploaded)
            return all;
        if (texture.patches.empty())
            return {};
        // The first patch replaces the texture by one without a half-size copy.
        if (!texture.uploaded->takesPatches)
            return all;
        const Vec2 texel{1 / texture.Size().x, 1 / texture.Size().y};
        Rect renewed{{1, 1}, {0, 0}};
        for (const Texture::Patch& patch : texture.patches) {
            const auto toUv = [&](int x, int y) { return Vec2{static_cast<float>(x), static_cast<float>(y)} * texel; };
            // Filtering reaches a pixel further.
            const Vec2 first = toUv(patch.x - 1, patch.y - 1);
            const Vec2 last = toUv(patch.x + patch.pixels.width + 1, patch.y + patch.pixels.height + 1);
            renewed = {{std::min(renewed.min.x, first.x), std::min(renewed.min.y, first.y)},
                       {std::max(renewed.max.x, last.x), std::max(renewed.max.y, last.y)}};
        }
        return renewed;
    });
}

void Renderer::Draw(SDL_Texture* screen, std::span<const Rect> areas) {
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
    for (const Rect& area : areas) {
        card->Clear(screen, area, Screen::I().background.WithAlpha(1));
        for (const DrawList::Batch& batch : list.Batches())
            if (const Rect seen = ClipArea(list, batch).Intersection(area); PixelCount(seen) > 0)
                Submit(batch, screen, seen);
    }
}

void Renderer::Submit(const DrawList::Batch& batch, SDL_Texture* screen, const Rect& area) {
    switch (batch.step) {
    case DrawList::Step::Triangles:
        return DrawTriangles(batch, area);
    case DrawList::Step::BeginLayer:
        return card->Clear(card->Sized(card->layer, list.PixelSize()), area, Color::Clear());
    case DrawList::Step::BeginShape:
        return card->Clear(card->Sized(card->shape, list.PixelSize()), area, Color::Clear());
    case DrawList::Step::CutByShape:
        return card->Lay(card->shape, card->layer.get(), area, Cut());
    case DrawList::Step::EndLayer:
        return card->Lay(card->layer, screen, area, Over());
    }
}

void Renderer::DrawTriangles(const DrawList::Batch& batch, const Rect& area) {
    SDL_Texture* texture = nullptr;
    if (batch.texture) {
        if (!batch.texture->uploaded)
            return;
        const UploadedTexture& uploaded = *batch.texture->uploaded;
        texture = batch.grey ? uploaded.grey.get() : uploaded.colored.get();
        if (!texture || uploaded.card.expired())
            return;
    }
    const std::span<const int> indices = TrianglesIn(batch, area);
    if (indices.empty())
        return;
    constexpr int stride = sizeof(DrawList::ScreenVertex);
    const DrawList::ScreenVertex& first = list.Vertices()[batch.firstVertex];
    const SDL_Rect clip = ToSdl(area);
    SDL_RenderSetClipRect(card->sdl, &clip);
    SDL_RenderGeometryRaw(card->sdl, texture, &first.pixel.x, stride,
                          reinterpret_cast<const SDL_Color*>(first.premultiplied.data()), stride, &first.uv.x, stride,
                          batch.vertexCount, indices.data(), static_cast<int>(indices.size()), sizeof(int));
}

// All of a batch that is wholly in there, and else only the triangles that reach into the area.
std::span<const int> Renderer::TrianglesIn(const DrawList::Batch& batch, const Rect& area) {
    const std::span<const int> all = std::span(list.Indices()).subspan(batch.firstIndex, batch.indexCount);
    if (area == ClipArea(list, batch))
        return all;
    seenIndices.clear();
    for (size_t i = 0; i < all.size(); i += 3)
        if (const auto corners = all.subspan(i).first<3>(); TriangleArea(list, batch, corners).Overlaps(area))
            seenIndices.insert(seenIndices.end(), corners.begin(), corners.end());
    return seenIndices;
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
