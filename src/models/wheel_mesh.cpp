#include "models/wheel_mesh.h"

#include "models/solid.h"
#include "models/turned.h"

DESCRIBE_ENUM(WheelPart, Tyre, Rim, Disc);
DESCRIBE(WheelMesh) {
    FIELD(radius);
    FIELD(width);
    FIELD(rimRadius);
    FIELD(spokes);
    FIELD(spokeWidth);
    FIELD(split);
    FIELD(dish);
    FIELD(cell);
}

void WheelMesh::OnLoaded() {
    MakeWhenNeeded({{}, {width * 0.51f, radius, radius}}, [this] { Build(); });
}

void WheelMesh::Build() {
    const float half = width / 2, r = radius, rim = rimRadius;
    const int around = Clamp(RoundToInt(0.53f / cell), 14, 48);
    MeshBuilder builder;
    builder.BeginPart(static_cast<int>(WheelPart::Tyre));
    const float wall = r - rim, groove = 0.006f;
    std::vector<Vector2> tyre = {{half * 0.80f, rim - 0.004f},       {half * 0.95f, rim + wall * 0.15f},
                                 {half * 1.02f, rim + wall * 0.45f}, {half * 0.98f, rim + wall * 0.75f},
                                 {half * 0.88f, r - 0.008f},         {half * 0.76f, r - 0.001f}};
    for (float at : {0.5f, 0.f, -0.5f})
        for (Vector2 step : {Vector2{0.07f, 0}, Vector2{0.05f, groove}, Vector2{-0.05f, groove}, Vector2{-0.07f, 0}})
            tyre.push_back({half * (at + step.x), r - step.y});
    for (size_t i = 6; i-- > 0;) tyre.push_back({-tyre[i].x, tyre[i].y});
    AddTurned(builder, tyre, around);

    // The rim's inside, and the brake's disc.
    builder.BeginPart(static_cast<int>(WheelPart::Rim));
    AddTurned(builder,
              {{-half * 0.82f, rim},
               {-half * 0.8f, rim - 0.014f},
               {half * 0.6f, rim - 0.020f},
               {half * 0.76f, rim - 0.016f},
               {half * 0.84f, rim - 0.010f},
               {half * 0.84f, rim - 0.004f},
               {half * 0.80f, rim}},
              around);
    builder.BeginPart(static_cast<int>(WheelPart::Disc));
    const float disc = rim * 0.78f;
    AddTurned(builder, {{half * 0.05f, 0.02f}, {half * 0.05f, disc}, {-half * 0.1f, disc}, {-half * 0.1f, 0.02f}}, around);
    builder.Fill(*this);

    // Spokes grow out of the hub, up to the edge. z runs along the axis here, outwards.
    const float turn = 2 * kPi / static_cast<float>(std::max(spokes, 1));
    const Solid shape = [&](Vector3 p) {
        const float out = std::hypot(p.x, p.y), part = Clamp01(out / rim);
        float angle = std::atan2(p.x, p.y);
        angle -= turn * std::round(angle / turn);
        float aside = std::abs(out * std::sin(angle));
        if (split > 0) aside = std::abs(aside - Clamp01((part - 0.25f) * 1.6f) * split * 0.05f);
        const float face = half * 0.80f - dish * (1 - part * part), thick = 0.015f;
        const float spokeHalf = spokeWidth / 2 * (1 - part / 3) * (1 - split * 0.45f);
        const float depth = std::abs(p.z - face + thick) - thick;
        const float spoke = std::max({Common(aside - spokeHalf, depth, 0.016f), out - rim + 0.004f, -std::cos(angle)});
        const float hub = Common(out - 0.058f, std::abs(p.z - face + 0.02f) - 0.022f, 0.012f);
        const float cap = Common(out - 0.03f, std::abs(p.z - face) - 0.007f, 0.006f);
        return Melt(Melt(spoke, hub, 0.03f), cap, 0.003f);
    };
    Skin skin(shape, Bounds::Between({-rim - 0.03f, -rim - 0.03f, half * 0.2f}, {rim + 0.03f, rim + 0.03f, half + 0.03f}), cell);
    skin.Paint(static_cast<int>(WheelPart::Rim), [](Vector3) { return -1.f; });
    skin.AddTo(*this, 0, Quaternion::Euler(0, 90, 0));
}
