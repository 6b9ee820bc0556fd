#include "shell/windows/effects/Confetti.h"

#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/draw/Mesh.h"

namespace vistrel {
namespace {

constexpr int scrapCount = 90;
constexpr Vec2 halfSize{15, 9};
constexpr float lifeSeconds = 2.4f;
constexpr float fadeSeconds = 0.6f;
constexpr float gravity = 1500;
constexpr float drag = 3.2f; // a second

} // namespace

void Confetti::Burst() {
    age = 0;
    scraps.clear();
    for (int i = 0; i < scrapCount; ++i) {
        const float angle = Radians(Random::Range(25.f, 155.f));
        scraps.push_back({.velocity = Vec2{std::cos(angle), std::sin(angle)} * Random::Range(900.f, 2900.f),
                          .phase = Random::Range(0.f, 2 * Pi),
                          .spin = Random::Range(-7.f, 7.f)});
    }
}

void Confetti::Update() {
    const float step = Time::Delta();
    age += step;
    if (age >= lifeSeconds)
        scraps.clear();
    for (Scrap& scrap : scraps) {
        scrap.velocity = scrap.velocity * std::exp(-drag * step) - Vec2{0, gravity * step};
        scrap.position += scrap.velocity * step;
    }
}

void Confetti::Draw(DrawList& list) {
    if (scraps.empty() || colors.empty())
        return;
    const float alpha = Clamp01((lifeSeconds - age) / fadeSeconds);
    Mesh mesh;
    for (size_t i = 0; i < scraps.size(); ++i) {
        const Scrap& scrap = scraps[i];
        const float turn = scrap.phase + scrap.spin * age;
        const Vec2 along = Vec2{std::cos(turn), std::sin(turn)} * halfSize.x;
        // It also tumbles about its long side, which shows as a changing width.
        const Vec2 across = Vec2{-std::sin(turn), std::cos(turn)} * (halfSize.y * std::cos(scrap.phase + 9 * age));
        const Vec2 at = scrap.position;
        const std::vector<Vec2> corners{at - along - across, at + along - across, at + along + across,
                                        at - along + across};
        mesh.AddFan(corners, colors[i % colors.size()].WithAlpha(alpha));
    }
    list.AddMesh({}, mesh.vertices, mesh.indices);
}

} // namespace vistrel
