#include "presentation/snapshots/car_card_capture.h"

#include "engine/physics/wheel_collider.h"
#include "engine/render/camera.h"
#include "engine/render/drawing.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/texture.h"
#include "engine/text/format.h"
#include "foundation/helpers/snapshot_helper.h"
#include "graphics/shadows/blob_shadow_settings.h"
#include "presentation/driver/driver_seat.h"
#include "vehicle_bridge/parts/car_references.h"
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

void SetWheelModels(const Transform& car, Quaternion view, PutBack& putBack) {
    const float yaw = -SignedAngle(car.Forward(), view * Vector3{0, 0, -1}, Vector3::Up());
    for (const FrontWheel& wheel : kFrontWheels) {
        Transform* model = car.Find(wheel.model);
        const WheelCollider& collider = *car.Find(wheel.collider)->Get<WheelCollider>();
        putBack.Later([model, place = model->LocalPosition(), turn = model->LocalRotation()] {
            model->SetLocalPosition(place);
            model->SetLocalRotation(turn);
        });
        model->SetLocalAngles({0, yaw, 0});
        model->SetPosition(collider.transform->ToWorld(collider.center - Vector3::Up() * (collider.suspensionDistance / 2)));
    }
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

void CarSnapshotHelper::RenderCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation,
                                  const Ref<RenderTarget>& into) {
    const auto parts = car.Get<CarReferenceHolderOnCarPrefab>();
    PutBack putBack;
    if (parts->driverSeat && parts->driverSeat->object->IsActiveSelf()) {
        parts->driverSeat->object->SetActive(false);
        putBack.Later([parts] { parts->driverSeat->object->SetActive(true); });
    }
    for (const auto& levels : parts->lODControllers) {
        levels->lodGroupOnCar->ForceLevel(0);
        putBack.Later([levels] { levels->lodGroupOnCar->ForceLevel(levels->forcedLOD); });
    }
    SetWheelModels(*car.transform, rotation, putBack);
    camera.fieldOfView = parts->thumbnailFOV;
    SnapshotHelper::RenderToTexture(car, camera, position, rotation, into);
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
    const Ref<Material> material = New<Material>(resolveMaterial->GetShader());
    material->SetTexture("_OverBlack", overBlack);
    material->SetTexture("_OverWhite", overWhite);
    material->SetTexture("_Graded", graded);
    const auto samples = static_cast<float>(supersample);
    material->SetVector("_CardResolveParams", {Width, Height, samples, samples * ShadowFadeRows});
    const auto resolved = New<RenderTarget>(Width, Height, RenderTarget::Options{.depth = false});
    Drawing::Blit(*graded, *resolved, *material);
    card.Write(resolved->Read());
}
