#include "vehicle/effects/wheel_blur.h"

#include "engine/render/renderer.h"
#include "vehicle/core/addon.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_WheelBlur) {
    FIELD(targetMaterial).MayBeEmpty();
    FIELD(offset);
    FIELD(scale);
    FIELD(rotationSpeed);
    FIELD(smoothness);
}

namespace {

constexpr float kLeastShown = 0.02f;  // of the blur

// The rim may be repainted while the wheels stand.
std::optional<Color> RimColor(const Transform& wheelModel) {
    for (const Ref<Renderer>& renderer : wheelModel.GetAllInChildren<Renderer>())
        for (const Ref<Material>& material : renderer->SharedMaterials())
            if (material && material->name.find("Rim") != std::string::npos) return material->GetColor("_BaseColor");
    return {};
}

}  // namespace

bool Torvex_WheelBlur::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::WheelBlur, this); }

void Torvex_WheelBlur::DestroyRenderers() {
    for (Transform* child : transform->Children()) Destroy(child->object);
    wheelBlurRenderers.clear();
}

void Torvex_WheelBlur::CreateRenderers() {
    DestroyRenderers();
    if (!CarController() || !TorvexSettings() || !TorvexSettings()->wheelBlur) return;
    for (const Ref<Torvex_WheelCollider>& wheel : CarController()->GetAllInChildren<Torvex_WheelCollider>()) {
        const Ref<MeshRenderer> disc = Clone(TorvexSettings()->wheelBlur, transform)->GetInChildren<MeshRenderer>();
        if (disc && targetMaterial) disc->SetSharedMaterials({targetMaterial});
        if (disc) disc->forcedOff = true;  // until the wheel turns
        wheelBlurRenderers.push_back({disc, wheel});
    }
}

bool Torvex_WheelBlur::IsWhole(const Wheel& wheel) {
    return wheel.blurredWheel && wheel.wheelCollider && wheel.wheelCollider->wheelModel;
}

void Torvex_WheelBlur::LateUpdate() {
    constexpr float kDegreesPerRpm = 6, kSlowerThanTheWheel = 5, kFullBlurRpm = 2000;
    for (Wheel& wheel : wheelBlurRenderers) {
        if (!IsWhole(wheel)) continue;
        const float rpm = wheel.wheelCollider->WheelCollider()->Rpm();
        wheel.spin += Time::Delta() * rpm * kDegreesPerRpm / kSlowerThanTheWheel;
        wheel.blurIntensity = Lerp(wheel.blurIntensity, std::abs(rpm) / kFullBlurRpm, Time::Delta() * smoothness);
        Show(wheel);
    }
}

void Torvex_WheelBlur::Reload() {
    for (Wheel& wheel : wheelBlurRenderers) {
        wheel.spin = wheel.blurIntensity = 0;
        if (IsWhole(wheel)) Show(wheel);
    }
}

void Torvex_WheelBlur::Toggle() {
    for (const Wheel& wheel : wheelBlurRenderers)
        if (IsWhole(wheel)) Place(wheel, Torvex_GetBounds::GetBoundsCenter(*wheel.wheelCollider->wheelModel), wheel.spin);
}

void Torvex_WheelBlur::Show(const Wheel& wheel) {
    static const PropertyId kBlurIntensity("_BlurIntensity"), kBaseColor("_BaseColor");
    MeshRenderer& disc = *wheel.blurredWheel;
    const bool isHidden = wheel.blurIntensity < kLeastShown;
    if (std::exchange(disc.forcedOff, isHidden) && !isHidden)
        if (const auto color = RimColor(*wheel.wheelCollider->wheelModel)) {
            PropertyValues values = disc.Values();
            values.SetColor(kBaseColor, *color);
            disc.SetValues(std::move(values));
        }
    disc.SetValue(kBlurIntensity, wheel.blurIntensity);
    Place(wheel, wheel.wheelCollider->wheelModel->Position(), wheel.spin * rotationSpeed);
}

void Torvex_WheelBlur::Place(const Wheel& wheel, Vector3 position, float spin) {
    if (!CarController()) return;
    Transform &disc = *wheel.blurredWheel->transform, &root = *disc.Parent();
    const Vector3 middle = root.Parent()->ToLocal(position);
    const float side = middle.x > 0 ? 1 : -1;
    root.SetLocalPosition(middle + offset * side);
    root.SetRotation(CarController()->transform->Rotation() * Quaternion::Euler(0, 0, side * wheel.wheelCollider->camber) *
                     Quaternion::Euler(spin, wheel.wheelCollider->WheelCollider()->steerAngle, 0));
    disc.SetLocalAngles({0, side > 0 ? 180.f : 0.f, 90});
    disc.SetLocalScale(Vector3::One() * scale);
}
