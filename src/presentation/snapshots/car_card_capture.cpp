#include "presentation/snapshots/car_card_capture.h"

#include "engine/physics/wheel_collider.h"
#include "engine/render/camera.h"
#include "engine/render/drawing.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/texture.h"
#include "engine/text/format.h"
#include "engine/ui/sprite.h"
#include "foundation/graphics/blob_shadow_settings.h"
#include "foundation/helpers/snapshot_helper.h"
#include "presentation/car_references.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "vehicle_bridge/parts/lod_controller.h"

namespace {

struct FrontWheel {
    const char *model, *collider;
};
constexpr FrontWheel kFrontWheels[] = {{"Wheel Models/Pivot Wheel FL", "Wheel Colliders/Front Axle/WheelCollider_FL"},
                                       {"Wheel Models/Pivot Wheel FR", "Wheel Colliders/Front Axle/WheelCollider_FR"}};

// Takes back what was changed for a shot, also when the shot fails.
class PutBack {
public:
    void Later(std::function<void()> step) { steps.push_back(std::move(step)); }
    ~PutBack() {
        for (auto step = steps.rbegin(); step != steps.rend(); ++step) (*step)();
    }

private:
    std::vector<std::function<void()>> steps;
};

// Until they are put back: no driver, full detail, wheels that stand, and the front ones turned.
void PoseForShot(const SceneObject& car, Camera& camera, Quaternion view, PutBack& putBack) {
    const auto parts = car.Get<CarReferenceHolderOnCarPrefab>();
    const bool hadDriver = CarSnapshotHelper::SetDriverActive(*parts, false);
    putBack.Later([parts, hadDriver] { CarSnapshotHelper::SetDriverActive(*parts, hadDriver); });
    if (const Transform* blur = car.transform->Find("Addons/Wheel Blur")) {
        blur->object->SetActive(false);
        putBack.Later([blurred = Ref(blur->object)] { blurred->SetActive(true); });
    }
    for (const auto& levels : parts->lODControllers) {
        levels->lodGroupOnCar->ForceLevel(0);
        putBack.Later([levels] { levels->lodGroupOnCar->ForceLevel(levels->forcedLOD); });
    }
    putBack.Later([wheels = CarSnapshotHelper::SetWheelModels(car, view)] { CarSnapshotHelper::RevertWheelModels(wheels); });
    camera.fieldOfView = parts->thumbnailFOV;
}

int IsolateLights(const SceneObject& car, PutBack& putBack) {
    int count = 0;
    for (Light* light : std::vector<Light*>(Light::All())) {
        if (light->transform->IsChildOf(car.transform)) continue;
        light->SetEnabled(false);
        putBack.Later([light] { light->SetEnabled(true); });
        ++count;
    }
    return count;
}

}  // namespace

void CarSnapshotHelper::SetSnapshotCameraProperties(Camera& camera) {
    camera.kind = CameraKind::Preview;
    camera.usesReflectionProbes = false;  // a card does not show where the race has ended
    camera.near = 0.1f;
    camera.far = 20;
    camera.fieldOfView = 20;
    camera.clear = ClearMode::Color;
    camera.background = Color::Clear();
    camera.SetEnabled(false);
}

bool CarSnapshotHelper::HasSnapshotRig(const Transform& car, std::string* missingPart) {
    const auto lacks = [&](const char* part) {
        if (missingPart) *missingPart = part;
        return false;
    };
    const auto parts = car.Get<CarReferenceHolderOnCarPrefab>();
    if (!parts) return lacks("CarReferenceHolderOnCarPrefab");
    if (!parts->frontLeftCameraPosition) return lacks("frontLeftCameraPosition");
    if (parts->lODControllers.empty()) return lacks("LODControllers");
    for (const char* path : {"Wheel Models", kFrontWheels[0].model, kFrontWheels[1].model, "Wheel Colliders",
                             kFrontWheels[0].collider, kFrontWheels[1].collider})
        if (!car.Find(path)) return lacks(path);
    return true;
}

bool CarSnapshotHelper::SetDriverActive(const CarReferenceHolderOnCarPrefab& car, bool active) {
    if (!car.driverSeat) return false;
    const bool was = car.driverSeat->object->IsActiveSelf();
    car.driverSeat->object->SetActive(active);
    return was;
}

List<CarSnapshotHelper::WheelPose> CarSnapshotHelper::SetWheelModels(const SceneObject& car, Quaternion view, float multiplier) {
    const Transform& root = *car.transform;
    const float yaw = -multiplier * SignedAngle(root.Forward(), view * Vector3{0, 0, -1}, Vector3::Up());
    List<WheelPose> before;
    for (const FrontWheel& wheel : kFrontWheels) {
        Transform* model = root.Find(wheel.model);
        const WheelCollider& collider = *root.Find(wheel.collider)->Get<WheelCollider>();
        before.push_back({model, model->LocalPosition(), model->LocalRotation()});
        model->SetLocalAngles({0, yaw, 0});
        model->SetPosition(collider.transform->ToWorld(collider.center - Vector3::Up() * (collider.suspensionDistance / 2)));
    }
    return before;
}

void CarSnapshotHelper::RevertWheelModels(const List<WheelPose>& before) {
    for (const WheelPose& wheel : before) {
        wheel.model->SetLocalPosition(wheel.position);
        wheel.model->SetLocalRotation(wheel.rotation);
    }
}

void CarSnapshotHelper::RenderCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation,
                                  const Ref<RenderTarget>& into) {
    PutBack putBack;
    PoseForShot(car, camera, rotation, putBack);
    SnapshotHelper::RenderToTexture(car, camera, position, rotation, into);
}

void CarSnapshotHelper::TakeSnapshotOfCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation,
                                          const Ref<RenderTarget>& target, Texture& into) {
    PutBack putBack;
    PoseForShot(car, camera, rotation, putBack);
    SnapshotHelper::TakeSnapshot(car, camera, position, rotation, target, into);
}

Ref<Sprite> CarSnapshotHelper::TakeSnapshotOfCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation,
                                                 const Ref<RenderTarget>& target, const Ref<Sprite>& sprite) {
    PutBack putBack;
    PoseForShot(car, camera, rotation, putBack);
    return SnapshotHelper::TakeSnapshot(car, camera, position, rotation, target, sprite);
}

Ref<Texture> CarSnapshotHelper::TakeSnapshotOfCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation,
                                                  const Ref<RenderTarget>& target) {
    PutBack putBack;
    PoseForShot(car, camera, rotation, putBack);
    return SnapshotHelper::TakeSnapshot(car, camera, position, rotation, target);
}

CarCardCapture::ShadowModeScope::ShadowModeScope() : previous(BlobShadowSettings::Mode) {
    BlobShadowSettings::SetMode(BlobShadowMode::Legacy);
}
CarCardCapture::ShadowModeScope::~ShadowModeScope() { BlobShadowSettings::SetMode(previous); }

CarCardCapture::CarCardCapture(const Ref<Material>& resolveMaterial, int supersample)
    : resolveMaterial(resolveMaterial), supersample(supersample) {
    if (!resolveMaterial) throw std::invalid_argument("resolveMaterial");
    if (supersample <= 0) throw std::invalid_argument("supersample");
    camera = SceneObject::Make("Car Card Camera")->Add<Camera>();
    CarSnapshotHelper::SetSnapshotCameraProperties(*camera);
    camera->antiAliasing = false;
}

CarCardCapture::~CarCardCapture() {
    if (camera) Destroy(camera->object);
}

void CarCardCapture::Capture(SceneObject& car, Texture& card) {
    if (card.Width() != Width || card.Height() != Height)
        throw std::invalid_argument(
            Format("Card texture must be {0}x{1}, got {2}x{3}", Width, Height, card.Width(), card.Height()));
    const double began = Time::Real();
    PutBack putBack;
    LastIsolatedLights = IsolateLights(car, putBack);
    ShaderGlobals::Values().SetFloat("_QuenbrelCarLightHdr", 1);  // a card looks alike on every tier
    putBack.Later(&CarLightGlowRenderer::PushTierGlobal);
    const Ref<RenderTarget> overBlack = RenderOver(Color::Black(), false, car);
    const Ref<RenderTarget> overWhite = RenderOver(Color::White(), false, car);
    Resolve(overBlack, overWhite, RenderOver(Color::Clear(), true, car), card);
    LastCaptureMs = static_cast<float>((Time::Real() - began) * 1000);
}

Ref<RenderTarget> CarCardCapture::RenderOver(Color background, bool graded, SceneObject& car) const {
    const Transform& spot = *car.Get<CarReferenceHolderOnCarPrefab>()->frontLeftCameraPosition;
    const Ref<RenderTarget> picture = New<RenderTarget>(Width * supersample, Height * supersample);
    camera->background = background;
    camera->postEffects = camera->hdr = graded;
    CarSnapshotHelper::RenderCar(car, *camera, spot.Position(), spot.Rotation(), picture);
    camera->target = nullptr;
    return picture;
}

void CarCardCapture::Resolve(const Ref<RenderTarget>& overBlack, const Ref<RenderTarget>& overWhite,
                             const Ref<RenderTarget>& graded, Texture& card) const {
    const Ref<Material> material = resolveMaterial->Copy();
    material->SetTexture("_OverBlack", overBlack);
    material->SetTexture("_OverWhite", overWhite);
    material->SetTexture("_Graded", graded);
    const auto samples = static_cast<float>(supersample);
    material->SetVector("_CardResolveParams", {Width, Height, samples, samples * ShadowFadeRows});
    const auto resolved = New<RenderTarget>(Width, Height, RenderTarget::Options{.depth = false});
    Drawing::Blit(*graded, *resolved, *material);
    card.Write(resolved->Read());
}
