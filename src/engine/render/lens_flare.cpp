#include "engine/render/lens_flare.h"

#include "engine/render/mesh_builder.h"

DESCRIBE(LensFlare) {
    FIELD(intensity);
    FIELD(occlusionRadius);
    FIELD(occlusionOffset);
    FIELD(occlusionSamples);
    FIELD(maxAttenuationDistance);
    FIELD(maxAttenuationScale);
}

// Squares whose corners tell the shader where each lies between the light (0) and the middle (1), and how large it is.
Mesh* LensFlare::DrawnMesh() const {
    [[clang::no_destroy]] static const Ref<Mesh> squares = [] {
        constexpr struct {
            float along, size;
            Color color;
        } kSpots[] = {{0, 0.55f, {1, 0.9f, 0.75f, 0.5f}},
                      {0.45f, 0.05f, {1, 0.7f, 0.4f, 0.12f}},
                      {0.8f, 0.09f, {0.5f, 1, 0.7f, 0.06f}},
                      {1.3f, 0.04f, {0.6f, 0.7f, 1, 0.14f}},
                      {1.6f, 0.16f, {0.8f, 0.5f, 1, 0.05f}}};
        MeshBuilder builder;
        for (const auto& spot : kSpots)
            builder.AddGrid(1, 1, [&](float u, float v) {
                return MeshBuilder::Vertex{{2 * u - 1, 2 * v - 1, 0}, {}, {spot.along, spot.size}, spot.color};
            });
        const Ref<Mesh> mesh = New<Mesh>();
        builder.Fill(*mesh);
        return mesh;
    }();
    return squares.Get();
}

void LensFlare::LateUpdate() {
    static const PropertyId occlusion("_Occlusion"), fading("_Fading");
    const Vector4 hiding{occlusionRadius, occlusionOffset, static_cast<float>(occlusionSamples), 0},
        strength{intensity, maxAttenuationDistance, maxAttenuationScale, 0};
    if (HasValues() && Values().Find(occlusion)->number == hiding && Values().Find(fading)->number == strength) return;
    PropertyValues values;
    values.SetVector(occlusion, hiding);
    values.SetVector(fading, strength);
    SetValues(std::move(values));
}
