// A flash on the cars ahead. Each gets three quads across the face that it turns to the lamps. The first, a little inside the car,
// marks the pixels where something stands before it; the second, just outside, takes the mark off what stands before that too.
// What is left is the car's face, and the third lights it.
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "presentation/lights/high_beam/car_high_beam_flash.h"
#include "presentation/lights/light_effects.h"

namespace {

// Keeps effects, shadows and coarser detail levels out of a car's box; the beam, whose name starts
// with "__", would stretch it far ahead. "Body" and "Body_LOD0" count, "Body_LOD1" does not.
bool IsBodyOfCar(const MeshFilter& filter) {
    const std::string& name = filter.object->name;
    const auto has = [&](const char* part) { return name.find(part) != name.npos; };
    if (name.starts_with("__") || has("Shadow") || (has("LOD") && !has("LOD0"))) return false;
    return filter.SharedMesh() && filter.Get<MeshRenderer>() && !filter.Get<CarLightGlowRenderer>();
}

// Measuring walks the whole car, so each box is kept and later changes to the car's shape go
// unseen. The reference holds only until a later call empties the map; copy what must last.
const CarHighBeamFlash::CarBox& KnownBoxOf(CarLightGlowRenderer& glow) {
    constexpr size_t kMostKnown = 512;
    // Never deleted, so no references are released while the program shuts down.
    static auto& boxes = *new std::map<Ref<CarLightGlowRenderer>, CarHighBeamFlash::CarBox>;
    if (boxes.size() > kMostKnown) boxes.clear();
    CarHighBeamFlash::CarBox& known = boxes[&glow];
    if (!known.car) known = CarHighBeamFlash::MeasureCar(glow);
    return known;
}

}  // namespace

CarHighBeamFlash::CarBox CarHighBeamFlash::MeasureCar(const CarLightGlowRenderer& glow) {
    // The car is the object of the controller, else that of a brake state above the glow, else the
    // glow's parent, else the glow itself.
    Ref<Component> owner = glow.controller;
    if (!owner) owner = glow.GetInParents<ICarLightBrakeState>(true).As<Component>();
    Transform* car = owner ? owner->transform : glow.transform->Parent() ? glow.transform->Parent() : glow.transform;

    std::optional<Bounds> box;
    for (const Ref<MeshFilter>& filter : car->GetAllInChildren<MeshFilter>()) {
        if (!IsBodyOfCar(*filter)) continue;
        // Taken into the car's own space, the box stays true while the car moves, which is what
        // lets it be kept.
        const Bounds piece = Moved(filter->SharedMesh()->GetBounds(), car->World().Inverse() * filter->transform->World());
        if (box) box->Include(piece);
        else box = piece;
    }
    return {car, box.value_or(Bounds())};
}

bool CarHighBeamFlash::LightsOtherCars() const {
    // Marking, clearing and lighting work only together, so one missing material turns the cards
    // off.
    return LampCount > 0 && settings.lightOtherCars && settings.otherCarsMaterial && settings.otherCarsMarkMaterial &&
           settings.otherCarsClearMaterial;
}

std::optional<float> CarHighBeamFlash::ScanCars(bool beamOn, bool cardsOn) {
    constexpr float kConeMargin = 12;  // degrees: a car's edge is lit before its middle
    candidates.clear();
    if (!beamOn && !cardsOn) return {};
    const Vector3 lamp = carRoot->ToWorld(lampCentre), axis = carRoot->DirectionToWorld(lampAxis);
    // A cone of 40 degrees lets in cars up to 20 + 12 = 32 degrees off the axis. The cap at 89
    // keeps out what lies behind.
    const float widest = std::cos(std::min(settings.otherCarsConeAngle / 2 + kConeMargin, 89.f) * kToRadians);
    // A rough limit on the glow's place, before any box is looked up. The margin allows for a glow
    // that sits away from the part of the car that is reached.
    const float limit = std::max(beamOn ? settings.beamLength : 0, cardsOn ? settings.otherCarsRange : 0) + ScanMargin;

    std::optional<float> clip;
    for (CarLightGlowRenderer* glow : CarLightGlowRenderer::Active()) {
        const Vector3 ahead = carRoot->ToLocal(glow->transform->Position()) - lampCentre;
        if (glow == glowRenderer.Get() || ahead.z < -ScanMargin || ahead.z > limit || std::abs(ahead.x) > limit) continue;
        const CarBox& other = KnownBoxOf(*glow);
        // Another glow renderer on this same car must not cut its beam.
        if (other.car->IsChildOf(carRoot.Get())) continue;
        if (const auto end = beamOn ? ClipBeamAt(other) : std::nullopt) clip = std::min(clip.value_or(*end), *end);

        const Vector3 way = other.car->ToWorld(other.box.center) - lamp;
        const float distance = way.Length();
        // Too close, the direction means little, and at 0 the division below would fail. The far
        // limit grows by half the car's length, as the distance is to its middle.
        const bool isInReach = distance >= 0.5f && distance <= settings.otherCarsRange + other.box.extents.z;
        if (cardsOn && isInReach && Dot(axis, way / distance) >= widest) candidates.push_back({distance, other});
    }
    return clip;
}

// Works on a box along this car's axes, measured from the lamps, and leaves height out. A near
// side at 12 m cuts the beam at 11.7. A car that already reaches past the lamps cuts it at 0.
std::optional<float> CarHighBeamFlash::ClipBeamAt(const CarBox& other) const {
    const Bounds box = Moved(other.box, carRoot->World().Inverse() * other.car->World());
    const Vector3 low = box.Low() - lampCentre, high = box.High() - lampCentre;
    const float band = lampHalfSpread + std::max(settings.beamStartWidth, settings.beamEndWidth) / 2;
    if (high.z < 0 || low.z > settings.beamLength || high.x < -band || low.x > band) return {};
    return std::max(low.z - BeamClipMargin, 0.f);
}

void CarHighBeamFlash::UpdateCards() {
    enum Part { Mark, Clear, Light };
    // Sorted before the cut, so that the nearest cars stay.
    std::ranges::sort(candidates, {}, &Candidate::distance);
    candidates.resize(std::min(candidates.size(), MaxLitCars));
    LitCarCount = static_cast<int>(candidates.size());
    if (!cards && LitCarCount > 0)
        KeepPiece(cards, "__High Beam Flash (cards)", carRoot.Get(),
                  {settings.otherCarsMarkMaterial, settings.otherCarsClearMaterial, settings.otherCarsMaterial});
    if (cards) cards->SetEnabled(LitCarCount > 0);
    if (LitCarCount == 0) return;

    LightMesh mesh;
    for (const auto& [distance, other] : candidates) {
        // Compares places along the other car's own z. For lamps 20 m behind it, side is -1 and
        // the rear face is lit.
        const float side = other.box.center.z < other.car->ToLocal(carRoot->ToWorld(lampCentre)).z ? 1 : -1;
        const float face = other.box.center.z + side * other.box.extents.z;
        mesh.AddQuad(Mark, mesh.Count());
        // Minus side goes into the car. This quad is also 1 m wider on either side, to catch what
        // stands before the car's edges.
        AddCardQuad(mesh, other, face - side * settings.otherCarsMaskDepth, side, 1);
        // Clear and Light take the same count and so share the four vertices added after them. The
        // part numbers must match the order of the materials given to KeepPiece.
        mesh.AddQuad(Clear, mesh.Count());
        mesh.AddQuad(Light, mesh.Count());
        AddCardQuad(mesh, other, face + side * 0.3f, side, 0.1f);
    }
    mesh.WriteTo(*cards->DrawnMesh());
}

void CarHighBeamFlash::AddCardQuad(LightMesh& mesh, const CarBox& other, float z, float side, float margin) const {
    const float half = settings.otherCarsConeAngle / 2 * kToRadians;
    // The shader gets two cosines, at 60% of the half angle and at the whole of it: for a cone of
    // 40 degrees, those of 12 and 20.
    const Vector4 cone{std::cos(0.6f * half), settings.otherCarsRange, settings.otherCarsFalloff,
                       settings.otherCarsIntensityBloom};
    for (const Vector2 corner : kQuadCorners) {
        // The margin widens the sides and the top, but the lower edge stays at the bottom of the
        // box.
        const Vector3 at{other.box.center.x + corner.x * (other.box.extents.x + margin),
                         corner.y < 0 ? other.box.Low().y : other.box.High().y + margin, z};
        // The cards hang below this car, so each corner goes from the other car's space through
        // the world into this one's. Both cars move, hence the new mesh each frame.
        mesh.Add(carRoot->ToLocal(other.car->ToWorld(at)), settings.tint,
                 {{corner.x, corner.y}, WithW(lampCentre, settings.otherCarsIntensity), WithW(lampAxis, std::cos(half)), cone});
        mesh.normals.push_back(carRoot->DirectionToLocal(other.car->Forward() * side));
    }
}
