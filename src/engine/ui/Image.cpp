#include "engine/ui/Image.h"

#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "engine/draw/Mesh.h"

namespace vistrel {
namespace {

constexpr float mostTilesAcross = 200;

// From one number to another along an axis.
struct Span {
    float from;
    float to;

    float At(float fraction) const { return Lerp(from, to, fraction); }
    float Fraction(float value) const { return (value - from) / (to - from); }
};

// A stretch of the rectangle along one axis, and the part of the texture that it shows.
struct Strip {
    Span place;
    Span uv;
};

std::vector<Strip> Slices(Strip whole, float textureSide, Span borderPixels, float scale) {
    const float towardsEnd = std::copysign(1 / textureSide, whole.uv.to - whole.uv.from);
    const Strip middle{{whole.place.from + borderPixels.from * scale, whole.place.to - borderPixels.to * scale},
                       {whole.uv.from + borderPixels.from * towardsEnd, whole.uv.to - borderPixels.to * towardsEnd}};
    return {{{whole.place.from, middle.place.from}, {whole.uv.from, middle.uv.from}},
            middle,
            {{middle.place.to, whole.place.to}, {middle.uv.to, whole.uv.to}}};
}

// The first and the last tile may reach beyond the whole.
std::vector<Strip> Tiles(Strip whole, float tileLength, float offset) {
    const float length = std::max(tileLength, (whole.place.to - whole.place.from) / mostTilesAcross);
    const float start = whole.place.from - (offset - std::floor(offset)) * length;
    std::vector<Strip> tiles;
    for (int i = 0; i <= mostTilesAcross && start + i * length < whole.place.to; ++i)
        tiles.push_back({{start + i * length, start + (i + 1) * length}, whole.uv});
    return tiles;
}

std::optional<Strip> Crop(const Strip& strip, Span to) {
    const Span place{std::max(strip.place.from, to.from), std::min(strip.place.to, to.to)};
    if (place.from >= place.to)
        return std::nullopt;
    return Strip{place, {strip.uv.At(strip.place.Fraction(place.from)), strip.uv.At(strip.place.Fraction(place.to))}};
}

// Draws one image once. `picture` is where the whole sprite would lie, `shown` is what is seen of it.
class Painter {
public:
    Painter(const Image& image, DrawList& list)
        : image(image), list(list), sprite(image.sprite.get()), color(image.color),
          material{sprite ? sprite->texture.get() : nullptr, image.additive ? Blend::Add : Blend::Normal, image.grey},
          uv(sprite ? sprite->Uv() : Rect{}), picture(image.GetNode().LocalRect()), shown(picture) {}

    void Paint() {
        if (sprite && (image.preserveAspect || image.cover))
            KeepAspect();
        const bool partial = image.fillAmount < 1;
        if (partial && image.fillMethod == FillMethod::Radial)
            return PaintSector();
        if (partial)
            Shorten();

        if (image.cornerRadius > 0)
            PaintRounded();
        else if (sprite && (image.tiled || image.uvOffset != Vec2{}))
            PaintTiled();
        else if (sprite && sprite->border != Insets{})
            PaintSliced();
        else if (shown == picture)
            PaintQuad(shown, uv);
        else
            PaintQuad(shown, {UvAt({shown.min.x, shown.max.y}), UvAt({shown.max.x, shown.min.y})});
    }

private:
    void KeepAspect() {
        const auto [fitting, covering] =
            std::minmax({shown.Size().x / sprite->Size().x, shown.Size().y / sprite->Size().y});
        picture = Rect::Around(shown.Center(), sprite->Size() * (image.cover ? covering : fitting));
        if (!image.cover)
            shown = picture;
    }

    void Shorten() {
        float Vec2::* axis = image.fillMethod == FillMethod::Horizontal ? &Vec2::x : &Vec2::y;
        const float empty = shown.Size().*axis * (1 - image.fillAmount);
        if (image.fillReversed)
            shown.min.*axis += empty;
        else
            shown.max.*axis -= empty;
    }

    void PaintSliced() {
        const Insets& border = sprite->border;
        // Both axes shrink alike, so that round corners stay round.
        const float scale = std::min({image.borderScale, shown.Size().x / (border.left + border.right),
                                      shown.Size().y / (border.top + border.bottom)});
        const Vec2 textureSize = sprite->texture->Size();
        PaintGrid(Slices(Across(shown), textureSize.x, {border.left, border.right}, scale),
                  Slices(Upwards(shown), textureSize.y, {border.bottom, border.top}, scale));
    }

    void PaintTiled() {
        const Vec2 tile = image.tiled ? sprite->Size() * image.tileScale : picture.Size();
        PaintGrid(Tiles(Across(picture), tile.x, image.uvOffset.x), Tiles(Upwards(picture), tile.y, image.uvOffset.y));
    }

    void PaintGrid(const std::vector<Strip>& columns, const std::vector<Strip>& rows) {
        for (const Strip& row : rows)
            if (const std::optional<Strip> y = Crop(row, Upwards(shown).place))
                for (const Strip& column : columns)
                    if (const std::optional<Strip> x = Crop(column, Across(shown).place))
                        PaintQuad({{x->place.from, y->place.from}, {x->place.to, y->place.to}},
                                  {{x->uv.from, y->uv.to}, {x->uv.to, y->uv.from}});
    }

    void PaintQuad(const Rect& place, const Rect& part) {
        if (image.gradientTop == image.gradientBottom)
            return list.AddQuad(material, place, part, Tint(image.gradientTop));
        const Color top = ColorAt(place.max.y);
        const Color bottom = ColorAt(place.min.y);
        const Vertex corners[] = {{{place.min.x, place.max.y}, part.min, top},
                                  {place.max, {part.max.x, part.min.y}, top},
                                  {{place.max.x, place.min.y}, part.max, bottom},
                                  {place.min, {part.min.x, part.max.y}, bottom}};
        constexpr int indices[] = {0, 1, 2, 0, 2, 3};
        list.AddMesh(material, corners, indices);
    }

    void PaintRounded() {
        const float halfPixel = 0.5f / list.PixelsPerUnit();
        const RoundedOutline outline(shown, image.cornerRadius, list.PixelsPerUnit());
        const std::vector<Vec2> inside = outline.Points(-halfPixel);
        Mesh mesh;
        const int inner = mesh.AddFan(inside, Color::White());
        const int outer = mesh.AddPoints(outline.Points(halfPixel), Color::White().WithAlpha(0));
        mesh.JoinRings(inner, outer, static_cast<int>(inside.size()));
        PaintMesh(mesh);
    }

    void PaintSector() {
        const Vec2 toCorner = shown.Size() * Vec2{image.fillReversed ? -0.5f : 0.5f, 0.5f};
        const auto onEdge = [&](float turns) {
            const Vec2 direction{std::sin(turns * 2 * Pi), std::cos(turns * 2 * Pi)};
            return shown.Center() + direction * toCorner / std::max(std::abs(direction.x), std::abs(direction.y));
        };
        std::vector<Vec2> points{shown.Center(), onEdge(0)};
        for (float corner = 0.125f; corner < image.fillAmount; corner += 0.25f)
            points.push_back(onEdge(corner));
        points.push_back(onEdge(image.fillAmount));
        Mesh mesh;
        mesh.AddFan(points, Color::White());
        PaintMesh(mesh);
    }

    void PaintMesh(Mesh& mesh) {
        for (Vertex& vertex : mesh.vertices) {
            vertex.uv = UvAt(vertex.position);
            vertex.color = vertex.color * ColorAt(vertex.position.y);
        }
        list.AddMesh(material, mesh.vertices, mesh.indices);
    }

    Strip Across(const Rect& rect) const { return {{rect.min.x, rect.max.x}, {uv.min.x, uv.max.x}}; }
    Strip Upwards(const Rect& rect) const { return {{rect.min.y, rect.max.y}, {uv.max.y, uv.min.y}}; }

    Vec2 UvAt(Vec2 point) const {
        const Strip x = Across(picture);
        const Strip y = Upwards(picture);
        return {x.uv.At(x.place.Fraction(point.x)), y.uv.At(y.place.Fraction(point.y))};
    }

    Color ColorAt(float y) const {
        return Tint(Lerp(image.gradientBottom, image.gradientTop, Upwards(shown).place.Fraction(y)));
    }

    Color Tint(Color gradient) const {
        const Color tint = color * gradient;
        if (!image.grey)
            return tint;
        const float brightness = 0.3f * tint.r + 0.59f * tint.g + 0.11f * tint.b;
        return {brightness, brightness, brightness, tint.a};
    }

    const Image& image;
    DrawList& list;
    const Sprite* sprite;
    Color color;
    DrawList::Material material;
    Rect uv;
    Rect picture;
    Rect shown;
};

} // namespace

bool ReadJson(const Json& json, FillMethod& method) {
    constexpr std::string_view names[] = {"horizontal", "vertical", "radial"};
    return ReadChoice(json, names, method);
}

void Image::SetSprite(std::string_view path) {
    if (SpritePtr found = Sprite::Load(path))
        sprite = std::move(found);
    else
        Log::Error(GetNode().Path(), ": there is no sprite \"", path, "\"");
}

void Image::SetNativeSize() {
    if (sprite)
        GetNode().SetSize(sprite->Size());
}

bool Image::Flips() const {
    const bool isBar = fillAmount < 1 && fillMethod == FillMethod::Horizontal;
    return flips || isBar || (sprite && sprite->border.left + sprite->border.right > 0);
}

Vec2 Image::PreferredSize() {
    return sprite && sprite->border == Insets{} ? sprite->Size() : GetNode().Size();
}

void Image::Draw(DrawList& list) {
    const Vec2 size = GetNode().Size();
    if (color.a > 0 && fillAmount > 0 && size.x > 0 && size.y > 0 && list.Transform().Determinant() != 0)
        Painter(*this, list).Paint();
}

Tween tween::Fill(Image& image, float amount, float seconds) {
    const auto get = [&image] { return image.fillAmount; };
    const auto set = [&image](float value) { image.fillAmount = value; };
    return To(image.GetNode(), get, set, amount, seconds).EndsWith(image);
}

} // namespace vistrel
