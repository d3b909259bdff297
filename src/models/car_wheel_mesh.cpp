/*
 * Turns profiles, given as pairs of x and radius, about x into a tyre and a rim, and sets spokes
 * between the rim's hub and its edge. Both meshes build themselves when loaded, from the same
 * kRimRadius and kRimFace, so that tyres and rims meet in whatever pairs they are used. AddSpoke
 * reads the rim's fields and adds one bar to the builder, which fills the mesh at the end.
 */
#include "models/car_wheel_mesh.h"

#include "models/turned.h"

DESCRIBE(CarTyreMesh) { FIELD(segments); }
DESCRIBE(CarRimMesh) {
    FIELD(segments);
    FIELD(spokes);
    FIELD(hubWidth);
    FIELD(tipWidth);
    FIELD(fork);
    FIELD(twist);
    FIELD(dish);
    FIELD(lip);
}

namespace {

constexpr float kRimRadius = 0.245f, kTyreSide = kModelWheelWidth / 2, kRimFace = kTyreSide * 0.92f;

// A bar with a ridge along its face, from the hub to the edge.
void AddSpoke(MeshBuilder& builder, const CarRimMesh& rim, float hubDegrees, float tipDegrees) {
    const auto at = [](float degrees, float radius, float x) {
        return Vector3{x, std::cos(degrees * kToRadians) * radius, std::sin(degrees * kToRadians) * radius};
    };
    const Vector3 hub = at(hubDegrees, 0.035f, kRimFace - rim.dish);
    // The tip reaches 4 mm into the lip, so that no gap opens: 0.245 - 0.014 + 0.004 = 0.235 m,
    // where the lip begins at 0.231.
    const Vector3 tip = at(tipDegrees, kRimRadius - rim.lip + 0.004f, kRimFace - 0.004f);
    const Vector3 aside = Cross(Vector3::Right(), tip - hub).Normalized();
    constexpr Vector2 kSection[] = {{-0.5f, -0.04f}, {-0.5f, -0.007f}, {0, 0}, {0.5f, -0.007f}, {0.5f, -0.04f}};  // across, out
    const auto corner = [&](Vector3 middle, float width, Vector2 of) {
        return middle + aside * (of.x * width) + Vector3{of.y, 0, 0};
    };
    // Five points make four strips; the back and both ends stay open.
    for (size_t i = 0; i + 1 < std::size(kSection); ++i) {
        const Vector3 a = corner(hub, rim.hubWidth, kSection[i]), b = corner(tip, rim.tipWidth, kSection[i]);
        const Vector3 c = corner(tip, rim.tipWidth, kSection[i + 1]), d = corner(hub, rim.hubWidth, kSection[i + 1]);
        const Vector3 normal = Cross((b - a).Normalized(), (d - a).Normalized()).Normalized();
        // A strip shares no corners with its neighbour, as a common normal would blur the ridge.
        const uint32_t first = builder.Add({a, normal});
        for (Vector3 place : {b, c, d}) builder.Add({place, normal});
        builder.AddQuad(first, first + 1, first + 2, first + 3);
    }
}

}  // namespace

void CarTyreMesh::OnLoaded() {
    constexpr float r = kModelWheelRadius;
    MeshBuilder builder;
    AddTurned(builder,
              {{kRimFace - 0.006f, kRimRadius - 0.004f},
               {kTyreSide, r - 0.05f},
               {kTyreSide - 0.008f, r - 0.016f},
               {kTyreSide - 0.035f, r},
               {0.035f - kTyreSide, r},
               {-kTyreSide, r - 0.03f},
               {-kTyreSide, 0}},
              segments);
    // Closes the wheel behind the spokes. It belongs to the first part, so it has to come before
    // BeginPart.
    AddTurned(builder, {{0, 0}, {0, kRimRadius}}, segments / 2);
    builder.BeginPart(1);
    AddTurned(builder, {{0.025f, 0}, {0.025f, kRimRadius * 0.74f}}, segments / 2);
    builder.Fill(*this);
}

void CarRimMesh::OnLoaded() {
    const float inner = kRimRadius - lip, hubFace = kRimFace - dish;
    MeshBuilder builder;
    AddTurned(builder,
              {{0, inner - 0.008f}, {kRimFace - 0.006f, inner}, {kRimFace, kRimRadius - 0.004f}, {kRimFace - 0.008f, kRimRadius}},
              segments);
    AddTurned(builder, {{hubFace + 0.01f, 0}, {hubFace + 0.008f, 0.045f}, {hubFace - 0.03f, 0.07f}}, segments / 2);
    for (int i = 0; i < spokes; ++i) {
        const float degrees = 360.f * static_cast<float>(i) / static_cast<float>(spokes);
        // Only the tip moves: with 5 spokes, a twist of 10 and a fork of 8, the second spoke
        // leaves the hub at 72 degrees and ends at 90 and 74.
        AddSpoke(builder, *this, degrees, degrees + twist + fork);
        // Without a fork the second bar would lie exactly in the first.
        if (fork > 0) AddSpoke(builder, *this, degrees, degrees + twist - fork);
    }
    builder.Fill(*this);
}
