/*
 * Lays one mesh of light patches around a car onto the road. Build places the vertices on level
 * ground, keeps them in flat and ends with Tick(true), which measures the surroundings at once.
 * Later ticks move the mesh with the car and cast a few rays each into pending; when a round of
 * samples is full, RoadRelief resolves it and Refit lifts the vertices to the new heights. Tick
 * does nothing until Build has made the renderer.
 */
#include "presentation/lights/siren/car_siren_ground_light.h"

#include "engine/assets/content.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "presentation/lights/car_light_profile.h"
#include "presentation/lights/light_effects.h"

namespace {

// The pieces of the patch. Their kind stands in uv0.w: 0 a wedge, 1 the ring, 2 the curtain.
struct SirenPatch {
    static constexpr uint32_t kWedgeSteps = 8, kRingSteps = 72;
    const EmergencyLightsSettings& look;
    float radius;
    Vector4 rhythm;  // pattern row, phase, radius, wedge length
    LightMesh mesh;

    static Vector3 Way(float degrees) { return {std::sin(degrees * kToRadians), 0, std::cos(degrees * kToRadians)}; }
    static Vector4 Channels(Color color) { return {color.r, color.g, color.b, color.a}; }

    void Add(Vector3 at, Vector4 within, Vector4 levels, Color ringColor) {
        mesh.Add(at, look.wedgeRightColor, {within, levels, rhythm, Channels(look.wedgeLeftColor), Channels(ringColor)});
    }

    void AddWedge(float towards) {
        // The grid comes before its vertices, because mesh.Count() is at this moment the index of
        // the first of them.
        mesh.AddGrid(0, mesh.Count(), kWedgeSteps, kWedgeSteps);
        const Vector4 levels{look.wedgeIntensity, look.wedgeIntensityBloom, look.wedgeFalloff, look.wedgeDarkLevel};
        for (uint32_t column = 0; column <= kWedgeSteps; ++column)
            for (uint32_t row = 0; row <= kWedgeSteps; ++row) {
                // Column 6 of 8 gives 0.5, so in a wedge of 40 degrees it stands 10 degrees
                // clockwise of the middle. In row 0 the length is 0 and all columns meet at the
                // car's origin.
                const float across = static_cast<float>(column) / kWedgeSteps * 2 - 1;
                const float radii = look.wedgeLength * static_cast<float>(row) / kWedgeSteps;
                const Vector3 at = Way(towards + look.wedgeAngle / 2 * across) * (radii * radius);
                Add(at, {across, radii, at.x, 0}, levels, Color::Clear());
            }
    }

    void AddRing() {
        mesh.AddGrid(0, mesh.Count(), kRingSteps, 1);
        const Vector4 levels{look.ringIntensity, look.ringIntensityBloom, look.ringDarkLevel, look.ringFadeIn};
        // The last step lies on the first, so that round can reach 1 there instead of running back
        // to 0 within the closing cell.
        for (uint32_t step = 0; step <= kRingSteps; ++step)
            for (const float edge : {-1.f, 1.f}) {
                const float round = static_cast<float>(step) / kRingSteps;
                // One centimetre above the wedges, or both would share a plane and flicker where
                // they overlap.
                const Vector3 at = Way(round * 360) * (radius + look.ringWidth * edge / 2) + Vector3{0, 0.01f, 0};
                Add(at, {edge, round, 0, 1}, levels, look.ringColor);
            }
    }

    void AddCurtain() {
        // A part of its own, because it is drawn with the second material that Build hands over.
        mesh.AddGrid(1, mesh.Count(), kRingSteps, 1);
        const Vector4 levels{look.curtainIntensity, look.curtainIntensityBloom, look.ringDarkLevel, look.ringFadeIn};
        for (uint32_t step = 0; step <= kRingSteps; ++step)
            for (const float up : {0.f, 1.f}) {
                const float round = static_cast<float>(step) / kRingSteps;
                const Vector3 at = Way(round * 360) * radius + Vector3{0, up * look.curtainHeight, 0};
                Add(at, {up, round, look.curtainHeight, 2}, levels, look.ringColor);
            }
    }
};

}  // namespace

void CarSirenGroundLight::SetPlayerPosition(Vector3 position) {
    PlayerPosition = position;
    // The w of 1 tells a set position from the zeros of ClearPlayerPosition, even at the world's
    // origin.
    ShaderGlobals::Values().SetVector("_QuenbrelSirenPlayer", WithW(position, 1));
}

void CarSirenGroundLight::ClearPlayerPosition() {
    PlayerPosition.reset();
    ShaderGlobals::Values().SetVector("_QuenbrelSirenPlayer", {});
}

uint32_t CarSirenGroundLight::RoadMask() {
    static const int road = LayerNamed("Road");
    // Without a usable road layer the rays take every layer but number 2. Index 0 counts as not
    // found.
    return road > 0 ? 1u << road : ~(1u << 2);
}

void CarSirenGroundLight::Build(const EmergencyLightsSettings& settings, float radius, int patternRow, float phase,
                                bool withRing) {
    // RoadRelief::HeightAt divides by the radius, so it must stay above 0.
    relief.radius = radius = std::max(radius, 1.f);
    restY = WheelContactHeight(*carRoot);
    const bool withCurtain = withRing && settings.curtainMaterial && settings.curtainHeight > 0;

    SirenPatch patch{settings, radius, {static_cast<float>(patternRow), phase, radius, settings.wedgeLength}};
    for (const float towards : {0.f, 90.f, 180.f, 270.f}) patch.AddWedge(towards);
    if (withRing) patch.AddRing();
    if (withCurtain) patch.AddCurtain();
    // Refit starts from these each time; adding to the mesh's own positions would pile one relief
    // on another.
    flat = patch.mesh.positions;

    if (!renderer) renderer = CarLightFxObjects::Create(ObjectName, layer);
    List<Ref<Material>> materials{settings.groundMaterial};
    if (withCurtain) materials.push_back(settings.curtainMaterial);
    renderer->SetSharedMaterials(materials);
    patch.mesh.WriteTo(*renderer->DrawnMesh());

    constexpr float kSlopeRoom = 4.5f;  // m above and below
    const float reach = std::max(settings.wedgeLength * radius, withRing ? radius + settings.ringWidth : 0);
    const float halfHeight = withCurtain ? settings.curtainHeight / 2 : 0;
    // A curtain of 2 m at restY 0 gives a centre at 1 and a half height of 5.5, so the box runs
    // from 4.5 m below the road to 4.5 m above the curtain.
    bounds = {{0, restY + halfHeight, 0}, {reach, halfHeight + kSlopeRoom, reach}};

    nextSample = 0;
    // The mesh has just been written flat, so the next Refit must not be skipped, even if the
    // heights are the same as before.
    fitted.reset();
    Tick(true);
}

void CarSirenGroundLight::Place() {
    // The patch turns about the vertical only; slopes come from the relief. A car that points
    // almost straight up or down has no heading left, and the patch then takes the default
    // rotation.
    const Vector3 ahead = carRoot->Forward().Flat();
    renderer->transform->SetPose(carRoot->Position(),
                                 ahead.LengthSquared() > 1e-4f ? Quaternion::LookRotation(ahead) : Quaternion());
}

void CarSirenGroundLight::Tick(bool allSamples) {
    if (!renderer) return;
    Place();
    // The pose is kept up even while nobody sees the patch; only the rays are saved.
    if (!allSamples && !renderer->WasSeen()) return;
    const Transform& patch = *renderer->transform;
    // At 3 rays a tick, 17 samples are complete in the sixth tick, whose last ray already begins
    // the next round.
    for (int rays = allSamples ? RoadRelief::Samples - nextSample : RaysPerFrame; rays > 0; --rays) {
        const auto ground = GroundAt(patch.ToWorld(relief.Offset(nextSample)), Vector3::Up(), RoadMask(), *carRoot);
        pending[nextSample] = ground ? std::optional(ground->y - patch.Position().y) : std::nullopt;
        if (++nextSample < RoadRelief::Samples) continue;
        nextSample = 0;
        relief.Resolve(pending, restY);
        Refit();
    }
}

void CarSirenGroundLight::Refit() {
    const auto isNear = [](float a, float b) { return std::abs(a - b) < RefitThreshold; };
    // Compared with what the mesh shows, not with the last round, so that many small changes still
    // add up to a refit.
    if (fitted && std::ranges::equal(*fitted, relief.heights, isNear)) return;
    fitted = relief.heights;
    std::vector<Vector3> positions = flat;
    // Foot and top of the curtain share x and z, so both rise by the same height.
    for (Vector3& position : positions) position.y += relief.HeightAt(position) + Lift;
    renderer->DrawnMesh()->SetPositions(std::move(positions));
    renderer->DrawnMesh()->SetBounds(bounds);
}

void CarSirenGroundLight::Destroy() { CarLightFxObjects::Destroy(std::exchange(renderer, {})); }
