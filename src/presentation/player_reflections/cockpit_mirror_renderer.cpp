/*
 * Draws one rearward picture from the driver's eye and shows it on the car's mirror glasses
 * through a shared runtime material. Init finds the glasses with their original materials and
 * sorts the mirror centres into three slots; camera mode and settings then switch the effect
 * through Refresh and SetActive. Before main camera pictures, BeforePicture corrects the materials
 * and, at the chosen interval, has UpdatePose place the camera and publish the slots' values
 * before it renders. The glasses read the picture and those values from shader globals.
 */
#include "presentation/player_reflections/cockpit_mirror_renderer.h"

#include "cars/paint/car_material_name.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "presentation/car_references.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "presentation/player_reflections/side_camera.h"
#include "presentation/race_cameras/rig/camera_director.h"

DESCRIBE(CockpitMirrorRenderer) {
    FIELD(mirrorShader).MayBeEmpty();
    FIELD(mirrorMaterialName);
    FIELD(verticalFov);
    FIELD(sideYaw);
    FIELD(sidePitch);
    FIELD(centerPitch);
    FIELD(sideZoom);
    FIELD(centerZoom);
    FIELD(nearClipMargin);
    FIELD(farClipRatio);
    FIELD(lodBiasRatio);
    FIELD(excludedLayers);
}

namespace {

// Indexed by quality, 0 to 2; all three are three times as wide as high.
constexpr Vector2 kMirrorResolutions[] = {{240, 80}, {384, 128}, {528, 176}};

// Where a direction lies in the picture, 0 to 1.
Vector2 InMirrorPicture(const Matrix& toPicture, Vector3 way) {
    // A w of 0 makes this a direction, so no translation applies. Dividing by the resulting w
    // gives -1 to 1, which becomes 0 to 1. The lower limit on w avoids a division by zero and a
    // flipped sign for directions beside or behind the camera.
    const Vector4 seen = toPicture * Vector4{way.x, way.y, way.z, 0};
    return Vector2{seen.x, seen.y} / std::max(seen.w, 0.001f) * 0.5f + Vector2{0.5f, 0.5f};
}

}  // namespace

int CockpitMirrorRenderer::Interval() {
    // Anything below 1 falls back to the constant, so the modulo in BeforePicture never sees zero.
    return CockpitMirrorSettings::DebugFrameInterval >= 1 ? CockpitMirrorSettings::DebugFrameInterval.Value() : FrameInterval;
}

void CockpitMirrorRenderer::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    const CarReferenceHolderOnCarPrefab& car = *controller->Get<CarReferenceHolderOnCarPrefab>();
    director = car.raceCameraDirector;
    carRoot = car.transform;
    // Needs carRoot, which is set just above.
    FindGlasses();

    const auto back = [](float pitch, float yaw) { return Quaternion::Euler(pitch, yaw, 0) * -Vector3::Forward(); };
    // The outer slots share pitch and zoom and have opposite yaw, so they look back symmetrically
    // about the car's middle.
    slots = {Slot{.looksAlong = back(sidePitch, sideYaw), .zoom = sideZoom},
             Slot{.looksAlong = back(centerPitch, 0), .zoom = centerZoom},
             Slot{.looksAlong = back(sidePitch, -sideYaw), .zoom = sideZoom}};
    for (int i = 0; i < car.cockpitMirrorCenters.Count(); ++i) {
        const Vector3 center = car.cockpitMirrorCenters[i];
        // With the threshold at 0.4, an x of -0.5 goes to slot 0, 0.1 to slot 1 and 0.5 to slot 2.
        // Of two centres in the same slot the later one stays.
        Slot& slot = slots[center.x < -SideThreshold ? 0 : center.x > SideThreshold ? 2 : 1];
        slot.center = center;
        // A missing height becomes 0, which makes NormalAndZoom keep the slot's zoom unfitted.
        slot.halfHeight = i < car.cockpitMirrorHalfHeights.Count() ? car.cockpitMirrorHalfHeights[i] : 0;
    }
}

void CockpitMirrorRenderer::FindGlasses() {
    for (const Ref<MeshRenderer>& renderer : carRoot->GetAllInChildren<MeshRenderer>(true)) {
        // Glows have wide bounds, and hide nothing.
        if (renderer->SharedMaterial() && !renderer->SharedMaterial()->IsSeeThrough()) {
            // Bounds are brought into the car's space so that parts with different transforms can
            // be compared along one axis.
            const Bounds onCar = Moved(renderer->LocalBounds(), carRoot->World().Inverse() * renderer->transform->World());
            carRearLocalZ = std::min(carRearLocalZ, onCar.Low().z);
        }
        // A renderer may have several materials, so a glass is remembered by renderer and part
        // together, with the material to give back.
        for (int part = 0; part < renderer->SharedMaterials().Count(); ++part)
            if (const auto material = renderer->SharedMaterial(part);
                material && CarMaterialName::Matches(material->name, mirrorMaterialName))
                glasses.push_back({renderer, part, material});
    }
}

void CockpitMirrorRenderer::OnEnableInit() {
    if (director) director->ModeChanged += Bind<&CockpitMirrorRenderer::OnModeChanged>(this);
    subscriptions.Add(CockpitMirrorSettings::Changed, Bind<&CockpitMirrorRenderer::Refresh>(this));
    subscriptions.Add(Camera::OnBeforeRender, Bind<&CockpitMirrorRenderer::BeforePicture>(this));
    // Sets the starting state, as the event reports later changes only. Without a director the
    // mode is Unset, and the mirrors stay off.
    OnModeChanged(RaceCameraMode::Unset, director ? director->ActiveMode : RaceCameraMode::Unset);
}

void CockpitMirrorRenderer::OnDisableInit() {
    if (director) director->ModeChanged -= Bind<&CockpitMirrorRenderer::OnModeChanged>(this);
    subscriptions.Clear();
    // Also gives the glasses their original materials back if the effect was on.
    SetActive(false);
}

void CockpitMirrorRenderer::OnDestroy() {
    // Comes before the camera is destroyed, because the texture is reached through it.
    ReleaseTexture();
    if (mirrorCamera) Destroy(mirrorCamera->object);
}

void CockpitMirrorRenderer::OnModeChanged(RaceCameraMode, RaceCameraMode current) {
    inCockpit = current == RaceCameraMode::Cockpit;
    Refresh();
}

void CockpitMirrorRenderer::Refresh() {
    const bool hasMirror =
        !glasses.empty() && std::ranges::any_of(slots, [](const Slot& slot) { return slot.center.has_value(); });
    SetActive(inCockpit && CockpitMirrorSettings::Enabled() && hasMirror && mirrorShader);
}

void CockpitMirrorRenderer::SetActive(bool on) {
    // Runs even when already active, so a new quality setting resizes the picture. On first use it
    // must precede the lines below, which hand out the camera and the runtime material.
    if (on) EnsureResources();
    else if (CockpitMirrorSettings::LowMemoryOff) ReleaseTexture();
    if (std::exchange(active, on) == on) return;
    CockpitMirrorSettings::ActiveCamera = on ? mirrorCamera : nullptr;
    SwapGlasses();
}

// From within, the glasses show the road whatever they look like from outside, as on a ghost.
void CockpitMirrorRenderer::SwapGlasses() {
    for (const Glass& glass : glasses) {
        // Skips a glass that is already as it should be, which lets BeforePicture call this for
        // each main camera picture. While inactive, a material that other code has put on is left
        // alone too.
        if (!glass.renderer || (glass.renderer->SharedMaterial(glass.part) == runtimeMaterial) == active) continue;
        List<Ref<Material>> materials = glass.renderer->SharedMaterials();
        materials[glass.part] = active ? runtimeMaterial : glass.original;
        glass.renderer->SetSharedMaterials(materials);
    }
}

void CockpitMirrorRenderer::EnsureResources() {
    // Starting again from 0 makes the next main camera picture render the mirrors at once,
    // whatever the interval.
    pictures = 0;
    if (!mirrorCamera) {
        runtimeMaterial = New<Material>(mirrorShader);
        runtimeMaterial->name = "CockpitMirror (Runtime)";
        mirrorCamera = MakeSideCamera("CockpitMirrorCamera", *transform, verticalFov);
        // The mask is worked out once, when the camera is made; a later change of the excluded
        // layers does not reach it.
        mirrorCamera->cullingMask = MainCameraMask() & ~MaskOfKnownLayers(excludedLayers);
    }
    constexpr float kMostScale = 8;
    const float scale = std::min<float>(CockpitMirrorSettings::DebugResolutionScale, kMostScale);
    // A scale of 0 or less means full size. At quality 1 a scale of 0.5 gives 192 by 64.
    const Vector2 size = kMirrorResolutions[Clamp(CockpitMirrorSettings::Quality, 0, 2)] * (scale > 0 ? scale : 1);
    const int width = std::max(RoundToInt(size.x), 1), height = std::max(RoundToInt(size.y), 1);
    // A reference to the camera's own target, so the assignment below also redirects the camera.
    Ref<RenderTarget>& picture = mirrorCamera->target;
    if (picture && picture->Width() == width && picture->Height() == height) return;
    picture = New<RenderTarget>(width, height, RenderTarget::Options{.depth = false});
    picture->name = "CockpitMirrorRT";
    ShaderGlobals::Values().SetTexture("_CockpitMirrorTex", picture);
}

void CockpitMirrorRenderer::ReleaseTexture() {
    if (mirrorCamera && std::exchange(mirrorCamera->target, {})) ShaderGlobals::Values().Remove("_CockpitMirrorTex");
}

void CockpitMirrorRenderer::BeforePicture(Camera& camera) {
    // The material exists from the first activation on; before that no glass can have been
    // swapped.
    if (!runtimeMaterial || &camera != Camera::Main().Get()) return;
    SwapGlasses();  // the car may have become a ghost, or have ceased to be one
    // The count moves only while active: with an interval of 2, pictures 0, 2 and 4 render and
    // those between reuse the last image.
    if (!active || pictures++ % Interval() != 0) return;
    if (UpdatePose()) RenderSideCamera(*mirrorCamera, *mirrorCamera->target, lodBiasRatio);
}

bool CockpitMirrorRenderer::UpdatePose() {
    const Ref<Camera> main = Camera::Main();
    if (!main || !mirrorCamera) return false;
    const Vector3 eye = main->transform->Position();
    // Follows the car's axes and not the driver's head, so looking around does not swing the
    // mirror picture.
    const Quaternion backwards = Quaternion::LookRotation(-carRoot->Forward(), carRoot->Up());
    const float detail = CockpitMirrorSettings::DetailDistance;
    Camera& camera = *mirrorCamera;
    camera.transform->SetPose(eye, backwards);
    // Moves the near plane behind the car's rear, so that its own body is cut away: eye at 0.2,
    // rear at -2.1 and a margin of 0.3 give 2.6 m.
    camera.near = std::max(0.05f, carRoot->ToLocal(eye).z - carRearLocalZ + nearClipMargin);
    // A detail distance of 400 with a ratio of 0.25 gives 100 m; without one the main camera's far
    // plane is scaled instead.
    camera.far = (detail > 0 ? detail : main->far) * farClipRatio;
    camera.layerDistances = CockpitMirrorSettings::LayerCullDistances;
    camera.layerDistancesAreSpherical = detail > 0;

    // Built from the rotation without the eye's position, since it is applied to directions.
    const Matrix toPicture = camera.Projection() * Matrix::Place({}, backwards.Inverse(), Vector3::One());
    PropertyValues& globals = ShaderGlobals::Values();
    // The cast compiles only while a matrix is exactly as large as four vectors.
    globals.SetArray("_CockpitMirrorVP", std::bit_cast<std::array<Vector4, 4>>(toPicture));
    std::array<Vector2, 3> middles;
    for (size_t i = 0; i < slots.size(); ++i) {
        static const PropertyId normals[] = {"_CockpitMirrorN0", "_CockpitMirrorN1", "_CockpitMirrorN2"};
        middles[i] = InMirrorPicture(toPicture, carRoot->DirectionToWorld(slots[i].looksAlong));
        globals.SetVector(normals[i], NormalAndZoom(slots[i], toPicture, eye));
    }
    globals.SetVector("_CockpitMirrorC01", {middles[0].x, middles[0].y, middles[1].x, middles[1].y});
    globals.SetVector("_CockpitMirrorC2", {middles[2].x, middles[2].y, SideThreshold, 0});
    const Vector3 right = carRoot->Right();
    // The dot product of xyz with a world point, plus w, is the point's distance to the right of
    // the car's origin, the measure that SideThreshold uses.
    globals.SetVector("_CockpitMirrorAxis", {right.x, right.y, right.z, -Dot(right, carRoot->Position())});
    return true;
}

// The glass is turned so that it sends the driver's look along the slot's. It shows as much as the picture has above and below.
Vector4 CockpitMirrorRenderer::NormalAndZoom(const Slot& slot, const Matrix& toPicture, Vector3 eye) const {
    if (!slot.center) return {0, 0, -1, slot.zoom};
    const auto lookAt = [&](float above) { return (carRoot->ToWorld(*slot.center + Vector3{0, above, 0}) - eye).Normalized(); };
    // A mirror's normal lies halfway between the reflected direction and the reversed incoming
    // one, hence the difference of the two unit vectors.
    const Vector3 along = carRoot->DirectionToWorld(slot.looksAlong), normal = (along - lookAt(0)).Normalized();
    const float middle = InMirrorPicture(toPicture, along).y;
    float zoom = slot.zoom;
    // Reflects the look at the lower and the upper edge and lowers the zoom until both fit; the
    // tighter edge decides.
    for (const float edge : {-slot.halfHeight, slot.halfHeight}) {
        const float away = InMirrorPicture(toPicture, Reflect(lookAt(edge), normal)).y - middle;
        // From a middle of 0.5 there is 0.49 of room. An edge landing 0.35 away then allows a zoom
        // of 1.4, which replaces a slot zoom of 1.8.
        const float room = away > 0 ? 1 - EdgeMargin - middle : middle - EdgeMargin;
        // The lower limit of 0.1 keeps the zoom positive when the middle itself lies outside the
        // picture, where room is negative. Tiny distances are skipped, as they would divide by
        // almost nothing.
        if (slot.halfHeight > 0 && std::abs(away) > 0.0001f) zoom = std::min(zoom, std::max(room / std::abs(away), 0.1f));
    }
    return {normal.x, normal.y, normal.z, zoom};
}
