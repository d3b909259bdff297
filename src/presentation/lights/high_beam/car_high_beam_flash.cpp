/*
 * Draws one car's high-beam flash as a ribbon for the lamps of each side and a strip on the road,
 * and hands the shaders the timing. Build lays out both meshes once, in an order that matters,
 * since each step reads what the one before it stored. On each frame of a flash FitToGround bends
 * the strip to the road below and remembers that road; UpdateCars must follow it, because it turns
 * the remembered road and the cars ahead into shader globals. Those globals have one value for the
 * whole scene, not one per car.
 */
#include "presentation/lights/high_beam/car_high_beam_flash.h"

#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "presentation/lights/car_light_glow.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "presentation/lights/light_effects.h"

namespace {

constexpr float kBeforeLamps = 0.1f;  // m from the foremost lamp to their centre

void PushPulses(Vector4 pulses, const HighBeamFlashSettings& settings, bool bloomTier) {
    ShaderGlobals::Values().SetVector("_QuenbrelHighBeamFlash", pulses);
    ShaderGlobals::Values().SetVector("_QuenbrelHighBeamFlashHalo", {bloomTier ? settings.haloBoostBloom : settings.haloBoost});
}

}  // namespace

// The shader gets the start, the lengths of the lit and dark spans and the number of pulses. A
// count below 1 becomes 1.
void CarHighBeamFlash::PushGlobals(const HighBeamFlashSettings& settings, float startClock, bool bloomTier) {
    const auto pulses = static_cast<float>(std::max(settings.pulses, 1));
    PushPulses({startClock, settings.pulseOnMs / 1000, settings.pulseOffMs / 1000, pulses}, settings, bloomTier);
}

void CarHighBeamFlash::PushHoldGlobals(const HighBeamFlashSettings& settings, bool bloomTier) {
    // It starts at -1,000,000 and lasts 10,000,000, so it ends at 9,000,000 on the clock.
    PushPulses({-1e6f, 1e7f, 0, 1}, settings, bloomTier);  // one pulse that covers all time
}

void CarHighBeamFlash::ClearGlobals() {
    for (const char* id : {"_QuenbrelHighBeamFlash", "_QuenbrelHighBeamClip", "_QuenbrelHighBeamGround"})
        ShaderGlobals::Values().SetVector(id, {});
}

// --- made once ---

void CarHighBeamFlash::Build(const HighBeamFlashSettings& next) {
    // The helpers below read the stored settings, and KeepPiece reads LampCount, so both are set
    // before any piece is touched.
    settings = next;
    const List<Vector3> lamps = HeadlightsPerSide();
    LampCount = lamps.Count();
    // FillBeam needs the axis from here, and FillGround the centre, the spread and the height of
    // the ground.
    SetLampCentre(lamps);
    // The beam hangs below the glows because the lamp places are in their space; the road strip is
    // laid out in the car's.
    KeepPiece(beam, "__High Beam Flash (beam)", glowRenderer ? glowRenderer->transform : nullptr, {settings.beamMaterial});
    KeepPiece(ground, "__High Beam Flash (road)", carRoot.Get(), {settings.groundMaterial});
    // The cards are only dropped: UpdateCards makes them anew, with the new materials, once a car
    // is lit.
    CarLightFxObjects::Destroy(std::exchange(cards, {}));
    if (beam) FillBeam(lamps);
    if (ground) FillGround();
}

// Averages the headlights on either side of the mirror line, so glows at x -0.8 and -0.6 on one
// side give a single beam at -0.7. A side without lamps adds nothing. The list therefore holds
// none, one or two places, the lower x first.
List<Vector3> CarHighBeamFlash::HeadlightsPerSide() const {
    if (!glowRenderer) return {};
    std::array<List<Vector3>, 2> sides;
    for (const Ref<CarLightGlow>& glow : glowRenderer->GetAllInChildren<CarLightGlow>(true)) {
        if (glow->lampType != CarLampType::Headlight || !glow->object->IsActiveSelf()) continue;
        const Vector3 at = glowRenderer->transform->ToLocal(glow->transform->Position());
        sides[at.x < glowRenderer->mirrorCentreX ? 0 : 1].push_back(at);
    }
    List<Vector3> means;
    for (const List<Vector3>& side : sides)
        if (!side.empty())
            means.push_back(std::accumulate(side.begin(), side.end(), Vector3()) / static_cast<float>(side.size()));
    return means;
}

void CarHighBeamFlash::SetLampCentre(const List<Vector3>& lamps) {
    lampAxis = Quaternion::Euler(settings.beamTilt, 0, 0) * Vector3::Forward();
    groundPlaneY = WheelContactHeight(*carRoot) + GroundLift;
    // The axis and the ground height are set even without lamps; the centre and the spread keep
    // their old values.
    if (lamps.empty()) return;
    const auto onCar = [&](Vector3 lamp) { return carRoot->ToLocal(glowRenderer->transform->ToWorld(lamp)); };
    // With one lamp, front and back are the same, so the centre lies before that lamp and the
    // spread is 0.
    const Vector3 left = onCar(lamps.front()), right = onCar(lamps.back());
    // Lamps at x -0.7 and 0.7, with z 1.9 and 2.0, give a centre at x 0, z 2.1 and a half spread
    // of 0.7.
    lampCentre = {(left.x + right.x) / 2, (left.y + right.y) / 2, std::max(left.z, right.z) + kBeforeLamps};
    lampHalfSpread = std::abs(right.x - left.x) / 2;
}

// A piece is there as long as it has lamps and materials. It begins hidden.
void CarHighBeamFlash::KeepPiece(Ref<MeshRenderer>& piece, const char* name, Transform* parent,
                                 const List<Ref<Material>>& materials) {
    // The reference is emptied as the object goes, so that later checks for the piece fail as they
    // should.
    if (LampCount == 0 || !materials.front()) return CarLightFxObjects::Destroy(std::exchange(piece, {}));
    if (!piece) {
        // LampCount above 0 means that the glow renderer was there to be searched, so it is used
        // here without a check.
        piece = CarLightFxObjects::Create(name, glowRenderer->object->layer, parent);
        if (glowRenderer->glowRenderer) piece->renderingLayers = glowRenderer->glowRenderer->renderingLayers;
        piece->SetEnabled(false);
    }
    // A piece that was kept from an earlier build gets the new materials too.
    piece->SetSharedMaterials(materials);
}

// Both vertices of a row lie on the axis: the shader spreads them across the view.
void CarHighBeamFlash::FillBeam(const List<Vector3>& lamps) {
    constexpr float kEdgeSoftness = 1.5f;
    const Vector4 levels{settings.beamIntensity, settings.beamIntensityBloom, settings.beamFalloff, settings.beamLength};
    LightMesh ribbons;
    for (const Vector3 lamp : lamps) {
        // The grid's indices start at the present vertex count, so it has to be added before its
        // vertices. Each ribbon has 9 rows of 2, and a second one starts at vertex 18.
        ribbons.AddGrid(0, ribbons.Count(), BeamSegments, 1);
        for (uint32_t row = 0; row <= BeamSegments; ++row) {
            const float along = static_cast<float>(row) / BeamSegments;
            const float halfWidth = Lerp(settings.beamStartWidth, settings.beamEndWidth, along) / 2;
            for (const float side : {-1.f, 1.f})
                ribbons.Add(lamp + lampAxis * (along * settings.beamLength), settings.tint,
                            {{side, along, halfWidth, kEdgeSoftness}, levels});
        }
    }
    ribbons.normals.assign(ribbons.Count(), lampAxis);
    Mesh& mesh = *beam->DrawnMesh();
    ribbons.WriteTo(mesh);
    // The vertices lie on the axis, so their bounds know nothing of the width. Without this margin
    // a beam could be culled while its edge is in view. Widths of 0.2 and 2 add 1 m each way.
    const float widest = std::max(settings.beamStartWidth, settings.beamEndWidth);
    mesh.SetBounds({mesh.GetBounds().center, mesh.GetBounds().extents + Vector3::One() * (widest / 2)});
}

void CarHighBeamFlash::FillGround() {
    const Vector4 levels{settings.groundIntensity, settings.groundIntensityBloom, lampHalfSpread, settings.groundLength};
    const Vector4 shape{settings.groundNearWidth, settings.groundFarWidth, settings.groundFalloff, 0};
    LightMesh strip;
    strip.AddGrid(0, 0, GroundRows - 1, 1);
    for (uint32_t row = 0; row < GroundRows; ++row) {
        const float share = static_cast<float>(row) / (GroundRows - 1), along = share * settings.groundLength;
        // The strip reaches two widths beyond the lamps. With a half spread of 0.7 and a width of
        // 1, its edge is at 2.7.
        const float width = Lerp(settings.groundNearWidth, settings.groundFarWidth, share), edge = lampHalfSpread + 2 * width;
        // The centre lies a little before the lamps; taking that off makes groundStart count from
        // the foremost lamp.
        const float z = lampCentre.z - kBeforeLamps + settings.groundStart + along;
        // Camber is probed one width beyond the lamps, but at most 3 m out: a width of 4 gives 3,
        // not 4.7.
        groundRowReach[row] = std::min(lampHalfSpread + width, MaxSideReach);
        for (const float x : {-edge, edge})
            strip.Add({lampCentre.x + x, groundPlaneY, z}, settings.tint, {{x, along}, levels, shape});
    }
    strip.WriteTo(*ground->DrawnMesh());
}

// Cards are only ever switched off here, since UpdateCards shows them when there is a car to
// light.
void CarHighBeamFlash::SetVisible(bool on) {
    if (beam) beam->SetEnabled(on);
    if (ground) ground->SetEnabled(on);
    if (cards && !on) cards->SetEnabled(false);
}

void CarHighBeamFlash::Destroy() {
    for (Ref<MeshRenderer>* piece : {&beam, &ground, &cards}) CarLightFxObjects::Destroy(std::exchange(*piece, {}));
}

// --- each frame of a flash ---

std::optional<float> CarHighBeamFlash::RoadHeight(float x, float z) const {
    constexpr uint32_t kAllButIgnored = ~(1u << 2);
    // The ray runs along the car's own up axis, so the probe leans with the car on a slope.
    const auto point = GroundAt(carRoot->ToWorld({x, groundPlaneY, z}), carRoot->Up(), kAllButIgnored, *carRoot);
    // The lift that keeps the strip off the surface is already in this height; whoever wants the
    // road itself must take it off.
    return point ? std::optional(carRoot->ToLocal(*point).y + GroundLift) : std::nullopt;
}

float CarHighBeamFlash::CamberAt(float z, float height, float reach) const {
    float sum = 0, count = 0;
    for (const float aside : {-reach, reach}) {
        const std::optional<float> there = RoadHeight(lampCentre.x + aside, z);
        if (!there || std::abs(*there - height) > MaxCamber * reach) continue;
        sum += (*there - height) / aside;
        ++count;
    }
    return count > 0 ? sum / count : 0;
}

void CarHighBeamFlash::FitToGround() {
    // Forgotten first, so that a hidden strip or missing ground leaves no road from an earlier
    // frame.
    road.reset();
    if (!ground || !ground->IsEnabled()) return;
    Mesh& mesh = *ground->DrawnMesh();
    std::vector<Vector3> positions = mesh.Positions();
    // The loop counts on the two vertices per row that FillGround lays down.
    if (positions.size() != 2 * GroundRows) return;
    std::vector<Color> colors(positions.size());
    for (uint32_t row = 0; row < GroundRows; ++row) {
        const float z = positions[2 * row].z;
        const std::optional<float> height = RoadHeight(lampCentre.x, z);
        const float camber = height ? CamberAt(z, *height, groundRowReach[row]) : 0;
        for (const uint32_t vertex : {2 * row, 2 * row + 1}) {
            positions[vertex].y = height.value_or(groundPlaneY) + camber * (positions[vertex].x - lampCentre.x);
            // A row without ground below it stays at the flat height and turns black.
            colors[vertex] = height ? settings.tint : Color::Black();
        }
        if (!height) continue;
        const Vector3 point{lampCentre.x, *height - GroundLift, z};
        // The first row with ground sets the near end and the camber. The far end moves on until
        // it has passed the beam's end: for an end at 30 and rows at 20, 28, 36 and 44, it stops
        // at 36.
        if (!road) road = Road{point, point, camber};
        else if (road->far.z < lampCentre.z + settings.beamLength) road->far = point;
    }
    mesh.SetPositions(std::move(positions));
    mesh.SetColors(std::move(colors));
}

// In the world: the beam fades where it nears it.
Vector4 CarHighBeamFlash::RoadPlane() const {
    // Points within 1 m of each other give too unsure a slope, so the flat plane below the car
    // serves instead.
    const bool isKnown = road && road->far.z - road->near.z > 1;
    // The order of the factors matters: forward crossed with right points up here, and swapped it
    // would point into the road.
    const Vector3 up = isKnown ? Cross(road->far - road->near, {1, road->camber, 0}) : Vector3::Up();
    const Vector3 normal = carRoot->DirectionToWorld(up).Normalized();
    // With this last component, the dot product with a world position plus w is the height above
    // the road.
    return WithW(normal, -Dot(normal, carRoot->ToWorld(isKnown ? road->near : Vector3{0, groundPlaneY - GroundLift, 0})));
}

void CarHighBeamFlash::UpdateCars() {
    const bool beamOn = beam && beam->IsEnabled();
    // Also fills the candidates from which UpdateCards draws, so it has to run first.
    const std::optional<float> clip = ScanCars(beamOn, LightsOtherCars());
    ShaderGlobals::Values().SetVector("_QuenbrelHighBeamGround", beamOn ? RoadPlane() : Vector4());
    // The 1 tells a beam that is cut at 0 m from one that meets no car.
    ShaderGlobals::Values().SetVector("_QuenbrelHighBeamClip", clip ? Vector4{*clip, BeamClipFade, 1, 0} : Vector4());
    UpdateCards();
}
