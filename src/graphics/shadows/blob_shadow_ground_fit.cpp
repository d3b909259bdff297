/*
 * Replaces a car's shadow plane with a blob fitted to the ground. Awake measures the plane and
 * picks four corner wheels; LateUpdate then applies the mode, skips blobs out of sight, lets Fit
 * renew the pose, and submits it with an alpha made of ground contact and camera distance. Cars
 * with wheels read their contacts directly. The others register with the ray batch, whose hits
 * arrive through ApplyRaycastResults before this LateUpdate, as the batch has the lower order.
 */
#include "graphics/shadows/blob_shadow_ground_fit.h"

#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/time/clock.h"
#include "foundation/graphics/blob_shadow_settings.h"
#include "graphics/shadows/blob_shadow_raycast_batch.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE_ENUM(BlobShadowMode, Off, Legacy, GroundFit);
DESCRIBE(BlobShadowGroundFit) {
    Order(900);  // when cars and cameras have moved
    FIELD(groundFitTemplate).MayBeEmpty();
    FIELD(groundFitShader).MayBeEmpty();
    FIELD(footprintSize);
    FIELD(footprintOffset);
    FIELD(lift);
    FIELD(maxCurvatureLift);
    FIELD(airborneFadeSpeed);
    FIELD(fadeStartDistance);
    FIELD(fadeEndDistance);
    FIELD(groundMask);
    FIELD(rayStartHeight);
    FIELD(rayLength);
    FIELD(axleSampleFactor);
}

namespace {

// The order matters: the front pair comes first, and within each pair the side with positive x.
// Wheels, contacts and pose corners share it, so index / 2 is the axle.
constexpr Vector2 kSides[] = {{1, 1}, {-1, 1}, {1, -1}, {-1, -1}};  // of the corners
constexpr float kCullMargin = 3;                                    // m
constexpr float kFaintest = 0.003f;

// Not clamped: from -1 to 1, a value of 1.4 gives 1.2, which carries a corner beyond the wheels.
// Bounds that nearly coincide give the middle instead of a division by almost zero.
float ShareBetween(float low, float high, float value) { return high - low < 1e-5f ? 0.5f : (value - low) / (high - low); }

bool IsInSight(const Bounds& box) {
    static int frame = -1;
    [[clang::no_destroy]] static std::vector<std::array<Plane, 6>> frusta;
    // The first question in a frame collects the frusta for all blobs; later ones reuse them. With
    // no camera the list is empty and nothing is in sight.
    if (std::exchange(frame, Time::Frame()) != Time::Frame()) {
        frusta.clear();
        for (const Ref<Camera>& camera : {Camera::Main(), CockpitMirrorSettings::ActiveCamera})
            if (camera) frusta.push_back(camera->Frustum());
    }
    return std::ranges::any_of(frusta, [&box](const auto& frustum) { return Touches(frustum, box); });
}

}  // namespace

Vector3 BlobShadowGroundFit::Ground::Below(Vector3 place) const {
    if (std::abs(normal.y) < 1e-6f) return place;
    // Height above the plane measured straight down, not along the normal. Over level ground at 0,
    // a place at 0.4 drops by 0.4; one at -1 is lifted to 0, but one at -3 is more than 2 m under
    // and stays where it is. The check above keeps near-vertical surfaces out of the division.
    const float down = Dot(place - point, normal) / normal.y;
    return down > -2 ? place - Vector3::Up() * down : place;
}

std::optional<BlobShadowGroundFit::Ground> BlobShadowGroundFit::GroundOf(const Torvex_WheelCollider& wheel) {
    // Also turns away a contact whose normal is zero or far too short to be normalized sensibly.
    if (!wheel.isGrounded || Dot(wheel.wheelHit.normal, wheel.wheelHit.normal) < 0.5f) return std::nullopt;
    return Ground{wheel.wheelHit.point, wheel.wheelHit.normal.Normalized()};
}

void BlobShadowGroundFit::Awake() {
    plane = Get<MeshRenderer>();
    body = GetInParents<RigidBody>(true);
    carRoot = body ? body->transform : transform->Root();
    const Vector3 middle = carRoot->ToLocal(transform->Position());
    planeHeight = middle.y;
    planeRotation = carRoot->Rotation().Inverse() * transform->Rotation();
    // An unset size is measured from the plane, and the offset is then replaced as well. The mesh
    // is 10 wide, so the distance from its middle to local 10, twice as far out as its edge, is
    // the full width.
    if (footprintSize == Vector2()) {
        const auto length = [&](Vector3 edge) { return Distance(carRoot->ToLocal(transform->ToWorld(edge)), middle); };
        footprintSize = {length({10, 0, 0}), length({0, 0, 10})};
        footprintOffset = {middle.x, middle.z};
    }
    if (!groundMask) groundMask = LayerMask({"Road"});
    ResolveWheels();
    fitMaterial = BuildFitMaterial();
}

Ref<Material> BlobShadowGroundFit::Template() const {
    if (groundFitTemplate) return groundFitTemplate;
    const Ref<Shader> shader = groundFitShader ? groundFitShader : Shader::Find("Quenbrel/Shadows/Blob Ground Fit");
    if (!shader) {
        LogError("[BlobShadowGroundFit] Shader missing; staying on the legacy plane.");
        return nullptr;
    }
    LogWarning(
        "[BlobShadowGroundFit] No template material assigned; the instancing variant may be stripped from the player build.");
    return New<Material>(shader);
}

Ref<Material> BlobShadowGroundFit::BuildFitMaterial() const {
    constexpr Vector4 kWholePicture = {1, 1, 0, 0};
    const Ref<Material> model = Template(), own = plane->SharedMaterial();
    if (!model) return nullptr;
    if (!own) {
        LogWarning("[BlobShadowGroundFit] '" + object->name +
                   "' has no material on its ShadowPlane; the blob will be invisible in every mode.");
        return BlobShadowMaterialCache::Get(*model, nullptr, Color::White(), kWholePicture);
    }
    const std::string map = own->Has("_BaseMap") ? "_BaseMap" : "_MainTex";
    const Ref<Texture> texture = own->GetTexture(PropertyId(map));
    if (!texture)
        LogWarning("[BlobShadowGroundFit] '" + own->name + "' has no blob texture; the ground-fit blob will be invisible.");
    // The placing goes with whichever picture property was found: _BaseMap leads to _BaseMap_ST,
    // _MainTex to _MainTex_ST.
    const PropertyId placing(map + "_ST"), tint(own->Has("_BaseColor") ? "_BaseColor" : "_Color");
    return BlobShadowMaterialCache::Get(*model, texture, own->Has(tint) ? own->GetColor(tint) : Color::White(),
                                        texture && own->Has(placing) ? own->GetVector(placing) : kWholePicture);
}

void BlobShadowGroundFit::ResolveWheels() {
    const List<Ref<Torvex_WheelCollider>> all = carRoot->GetAllInChildren<Torvex_WheelCollider>(true);
    // With two wheels or fewer the array stays empty, and this is what sends the car to the rays.
    if (all.size() <= 2) return;
    const auto placeOf = [this](const Ref<Torvex_WheelCollider>& wheel) {
        return carRoot->ToLocal(wheel->transform->Position());
    };
    float middle = 0;
    // The mean along the car divides front from rear. Axles at 1.5, -1 and -2 have their mean at
    // -0.5, so the last two both count as rear.
    for (const auto& wheel : all) middle += placeOf(wheel).z / static_cast<float>(all.size());
    for (size_t corner = 0; corner < wheels.size(); ++corner)
        for (const auto& wheel : all) {
            // Keeps the wheel furthest out on the corner's side; on a tie the first one found
            // stays.
            const bool isOutermost = !wheels[corner] || (placeOf(wheel).x - placeOf(wheels[corner]).x) * kSides[corner].x > 0;
            if ((placeOf(wheel).z >= middle) == (kSides[corner].y > 0) && isOutermost) wheels[corner] = wheel;
        }
    // Any wheel of a half fills both its empty corners, so testing one front and one rear corner
    // is enough. If all wheels stand at the same z, the rear stays empty and the car falls back to
    // rays.
    if (!wheels.front() || !wheels.back()) return wheels.fill({});
    wheelsLow = wheelsHigh = placeOf(wheels[0]);
    for (const auto& wheel : wheels) {
        wheelsLow = Min(wheelsLow, placeOf(wheel));
        wheelsHigh = Max(wheelsHigh, placeOf(wheel));
    }
}

void BlobShadowGroundFit::OnEnable() {
    appliedRevision = -1;
    // Nothing from before a pause may be reused: old hits would lay the blob where the car once
    // was.
    pose.reset();
    everGrounded = false;
    grounding = 1;
    frontHit = rearHit = std::nullopt;
    if (wheels[0]) return;
    if (const auto batch = BlobShadowRaycastBatch::Instance()) batch->Register(*this);
}

void BlobShadowGroundFit::OnDisable() {
    // Existing, not Instance, so that switching off does not create a batch.
    if (const auto batch = BlobShadowRaycastBatch::Existing()) batch->Unregister(*this);
}

void BlobShadowGroundFit::ApplyMode() {
    appliedRevision = BlobShadowSettings::Revision;
    appliedMode = BlobShadowSettings::Mode;
    // Without a material to draw the blob with, the plane must stay visible, as the next line
    // hides it in every mode but Legacy.
    if (appliedMode == BlobShadowMode::GroundFit && !fitMaterial) appliedMode = BlobShadowMode::Legacy;
    plane->SetEnabled(appliedMode == BlobShadowMode::Legacy);
}

void BlobShadowGroundFit::LateUpdate() {
    if (appliedRevision != BlobShadowSettings::Revision) ApplyMode();
    // Set before the early returns, so Alpha() reports 0 for a frame in which no blob is
    // submitted.
    alpha = 0;
    if (appliedMode != BlobShadowMode::GroundFit) {
        BlobShadowSettings::VisibleThisFrame += plane->IsEnabled();
        return;
    }
    if (IsCulled()) return;

    // In the air Fit keeps the last pose, so the blob fades where it last lay; at speed 4 that
    // takes a quarter of a second. After OnEnable the first Fit yields a pose even without ground,
    // which is why the pose can be dereferenced below.
    grounding = MoveTowards(grounding, Fit() ? 1.f : 0.f, airborneFadeSpeed * Time::Delta());
    if (plane->forcedOff || grounding * DistanceFade() <= kFaintest) return;
    alpha = grounding * DistanceFade();
    ++BlobShadowSettings::VisibleThisFrame;
    BlobShadowInstancedRenderer::Submit(fitMaterial, *pose, alpha);
}

Vector2 BlobShadowGroundFit::EffectiveFootprint() const { return footprintSize * BlobShadowSettings::FootprintScale; }

float BlobShadowGroundFit::DistanceFade() const {
    const Ref<Camera> camera = Camera::Main();
    if (BlobShadowSettings::DisableDistanceFade || !camera || fadeStartDistance >= fadeEndDistance) return 1;
    return 1 - InverseLerp(fadeStartDistance, fadeEndDistance, Distance(camera->transform->Position(), transform->Position()));
}

bool BlobShadowGroundFit::IsCulled() const {
    // Shared by the batch's Update and this LateUpdate, so a blob that was refused rays as culled
    // is not drawn later in the same frame when the camera has moved.
    if (std::exchange(cullFrame, Time::Frame()) != Time::Frame()) culled = ComputeCulled();
    return culled;
}

bool BlobShadowGroundFit::ComputeCulled() const {
    if (BlobShadowSettings::DisableCulling || !Camera::Main()) return false;
    // A footprint of 2 by 4.5 m gives 2.25 + 3 = 5.25 m, whichever way the car is turned.
    const float half = std::max(EffectiveFootprint().x, EffectiveFootprint().y) / 2 + kCullMargin;
    const bool fades = !BlobShadowSettings::DisableDistanceFade && fadeStartDistance < fadeEndDistance;
    if (fades && Distance(Camera::Main()->transform->Position(), transform->Position()) > fadeEndDistance + kCullMargin)
        return true;
    return !IsInSight({transform->Position(), Vector3::One() * half});
}

bool BlobShadowGroundFit::WantsRaycastSample() const {
    // Asks the setting itself, as appliedMode is only brought up to date in LateUpdate, after the
    // rays are chosen.
    return !wheels[0] && IsActiveAndEnabled() && BlobShadowSettings::Mode == BlobShadowMode::GroundFit && !IsCulled();
}

void BlobShadowGroundFit::BuildRayCommands(RaycastCommand& front, RaycastCommand& rear) const {
    const auto downAt = [this](float along) {
        // The start is raised along the car's own up, but the ray goes straight down in the world.
        const Vector3 start = carRoot->ToWorld(PlanePointInCarRoot({0, along}) + Vector3::Up() * rayStartHeight);
        return RaycastCommand{{start, -Vector3::Up()}, rayLength, groundMask};
    };
    front = downAt(axleSampleFactor);
    rear = downAt(-axleSampleFactor);
}

void BlobShadowGroundFit::ApplyRaycastResults(const RayHit& front, const RayHit& rear) {
    const auto groundAt = [](const RayHit& hit) {
        // A miss clears the earlier hit, so lost ground is noticed.
        return hit.collider ? std::optional(Ground{hit.point, hit.normal}) : std::nullopt;
    };
    frontHit = groundAt(front);
    rearHit = groundAt(rear);
}

bool BlobShadowGroundFit::Fit() {
    // A kinematic car with wheels ignores their contacts; it takes the pose of its plane and
    // counts as grounded.
    const bool isPlaced = wheels[0] && body && body->IsKinematic();
    auto sampled = isPlaced ? std::nullopt : wheels[0] ? SampleFromWheels() : SampleFromRaycasts();
    if (sampled) {
        for (Vector3& corner : sampled->corners) corner += sampled->normal * lift;
        everGrounded = true;
    } else if (isPlaced || !everGrounded) {
        sampled = PoseFromCarPlane();
    }
    if (sampled) pose = sampled;
    return sampled.has_value();
}

Vector3 BlobShadowGroundFit::PlanePointInCarRoot(Vector2 side) const {
    const Vector2 half = EffectiveFootprint() / 2;
    return Vector3{footprintOffset.x, planeHeight, footprintOffset.y} +
           planeRotation * Vector3{half.x * side.x, 0, half.y * side.y};
}

BlobShadowPose BlobShadowGroundFit::PoseFromCarPlane() const {
    BlobShadowPose flat{.normal = carRoot->Up()};
    for (size_t corner = 0; corner < 4; ++corner) flat.corners[corner] = carRoot->ToWorld(PlanePointInCarRoot(kSides[corner]));
    return flat;
}

std::optional<BlobShadowPose> BlobShadowGroundFit::SampleFromWheels() const {
    std::array<std::optional<Ground>, 4> grounds;
    std::array<Vector3, 2> axleNormals;
    Vector3 points;
    float touching = 0;
    for (size_t i = 0; i < 4; ++i)
        if ((grounds[i] = GroundOf(*wheels[i]))) {
            axleNormals[i / 2] += grounds[i]->normal;
            points += grounds[i]->point;
            ++touching;
        }
    if (touching == 0) return std::nullopt;

    // Stands in for wheels without contact: they are dropped onto the mean plane of those that
    // touch.
    const Ground mean{points / touching, (axleNormals[0] + axleNormals[1]).Normalized()};
    std::array<Vector3, 4> contacts;
    for (size_t i = 0; i < 4; ++i) contacts[i] = grounds[i].value_or(mean).Below(wheels[i]->transform->Position());
    BlobShadowPose fitted{.normal = mean.normal};
    for (size_t corner = 0; corner < 4; ++corner) {
        const Vector3 point = PlanePointInCarRoot(kSides[corner]);
        const float right = ShareBetween(wheelsLow.x, wheelsHigh.x, point.x),
                    ahead = ShareBetween(wheelsLow.z, wheelsHigh.z, point.z);
        // Blends between the two wheels of an axle, then between the axles. With wheels at x -0.8
        // and 0.8, a corner at 1.1 has a share of 1.1875 and so lies beyond the wheel on the same
        // slope.
        const auto across = [&](size_t axle) { return contacts[axle + 1] + (contacts[axle] - contacts[axle + 1]) * right; };
        fitted.corners[corner] = across(2) + (across(0) - across(2)) * ahead;
    }
    // An axle with no contact has a sum of zero and takes the mean normal.
    for (Vector3& normal : axleNormals) normal = normal.Length() < 0.5f ? mean.normal : normal.Normalized();
    fitted.sagitta = Sagitta(axleNormals[0], axleNormals[1], contacts[0] + contacts[1] - contacts[2] - contacts[3]);
    return fitted;
}

std::optional<BlobShadowPose> BlobShadowGroundFit::SampleFromRaycasts() const {
    if (!frontHit && !rearHit) return std::nullopt;

    const Ground ends[] = {frontHit ? *frontHit : *rearHit, rearHit ? *rearHit : *frontHit};
    const Vector3 middle = (ends[0].point + ends[1].point) / 2, span = ends[0].point - ends[1].point;
    const Vector3 forward = span.Length() < 0.01f ? carRoot->Rotation() * planeRotation * Vector3::Forward() : span.Normalized();
    BlobShadowPose fitted{.normal = (ends[0].normal + ends[1].normal).Normalized(),
                          .sagitta = Sagitta(ends[0].normal, ends[1].normal, span)};
    for (size_t corner = 0; corner < 4; ++corner) {
        const Ground& end = ends[corner / 2];
        const Vector3 aside = Cross(end.normal, forward).Normalized() * (kSides[corner].x * EffectiveFootprint().x / 2);
        // The rays fall short of the ends, so their distance is stretched: 2.025 m at a factor of
        // 0.9 becomes 2.25 m, half of a 4.5 m blob. The lower bound prevents division by zero.
        fitted.corners[corner] = middle + (end.point - middle) / std::max(axleSampleFactor, 0.1f) + aside;
    }
    return fitted;
}

// Of an arc as long as the blob that turns from one normal to the other.
float BlobShadowGroundFit::Sagitta(Vector3 frontNormal, Vector3 rearNormal, Vector3 forward) const {
    // For a flat arc the height is length times angle / 8: 4.5 m turning by 0.1 rad rises about
    // 0.056 m. The sign is positive over a crest, where the normals lean apart, and negative in a
    // dip.
    const float height = Angle(frontNormal, rearNormal) * kToRadians * std::max(EffectiveFootprint().y, 0.1f) / 8;
    return std::copysign(std::min(height, maxCurvatureLift), Dot(frontNormal - rearNormal, forward));
}
