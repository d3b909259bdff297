/*
 * Gives a particle system a built-in look, made from a table of materials, meshes and curves, with
 * lifetime and size from the effect's settings. Configure reads the row of the given type and
 * writes it into the system, using Gradient for the fade.
 */
#include "presentation/impacts/impact_fx_placeholders.h"

#include "engine/particles/particle_system.h"
#include "engine/render/mesh.h"

namespace {

// Growth holds the size factors at the start and end of a particle's life; holdUntil is the share
// of its life before it starts to fade.
struct PlaceholderLook {
    const char* material;
    const char* mesh = nullptr;
    Color from = Color::White(), to = Color::White();
    float holdUntil = 0;
    Vector2 growth = {1, 1};
    float stretch = 0, lengthScale = 1, drag = 0;
    float spin = 0;  // radians a second, at most
};

// In the order of ImpactFxType.
const PlaceholderLook kPlaceholderLooks[ImpactFxSettings_SO::TypeCount] = {
    {.material = "M_Sparks", .from = {1, 1, 0.9f}, .to = {1, 0.45f, 0.1f}, .growth = {1, 0.35f}, .stretch = 0.035f,
     .lengthScale = 1.5f, .drag = 0.6f},
    {.material = "M_Flash", .to = {1, 0.6f, 0.3f}, .growth = {0.6f, 1.2f}},
    {.material = "M_Pieces", .mesh = "BoxMesh", .holdUntil = 0.8f},
    {.material = "M_Smoke", .holdUntil = 0.15f, .growth = {0.6f, 1.8f}, .spin = 0.6f},
    {.material = "M_Pieces", .mesh = "FlakeMesh", .holdUntil = 0.75f, .drag = 1.5f},
    {.material = "M_Flame", .from = {1, 0.95f, 0.8f}, .to = {1, 0.3f, 0.05f}, .holdUntil = 0.3f, .stretch = 0.03f,
     .lengthScale = 1.6f},
};

}  // namespace

void ImpactFxPlaceholders::Configure(ImpactFxType type, ParticleSystem& system, const FxType& fx) {
    // The enum value is the row number, so a new or moved type needs its row at the same place in
    // the table.
    const PlaceholderLook& look = kPlaceholderLooks[static_cast<int>(type)];
    system.speed = {0, 0};
    // Lifetime and size both take the upper bound of the setting at either end, so the system adds
    // no spread of its own.
    system.lifetime = {fx.lifetime.y, fx.lifetime.y};
    system.size = {fx.size.y, fx.size.y};
    system.colorOverLife = Gradient(look.from, look.to, 1, 0, look.holdUntil);
    system.sizeOverLife = Curve::Linear({{0, look.growth.x}, {1, look.growth.y}});
    system.stretch = look.stretch;
    system.lengthScale = look.lengthScale;
    system.drag = look.drag;
    // Turns go both ways: 0.6 radians a second becomes about -34 to 34 degrees.
    system.spin = Vector2{-look.spin, look.spin} * kToDegrees;
    system.SetSharedMaterials({Assets::Load<Material>(look.material)});
    if (look.mesh) system.meshes = {Assets::Load<Mesh>(look.mesh)};
}

::Gradient ImpactFxPlaceholders::Gradient(Color from, Color to, float alphaFrom, float alphaTo, float holdUntil) {
    ::Gradient gradient{{{0, from.WithAlpha(alphaFrom)}}};
    // The colour already moves while the alpha holds, so this stop needs the blended colour. For
    // the flame, green has gone from 0.95 to 0.755 at 0.3, with the alpha still at 1. Without a
    // hold, two stops are enough.
    if (holdUntil > 0) gradient.stops.push_back({holdUntil, Lerp(from, to, holdUntil).WithAlpha(alphaFrom)});
    gradient.stops.push_back({1, to.WithAlpha(alphaTo)});
    return gradient;
}
