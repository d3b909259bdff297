/*
 * Puts a customization camera into its opening pose when its screen is chosen, at once or eased,
 * and can point it at a part of the active car. The screen event starts the move and Update
 * carries it on, until the time is up or the orbit is no longer where the last step left it. A
 * click on the tab of the live camera raises the same event again, which is how the open screen
 * gets its camera back.
 */
#include "ui/garage_store/garage/cameras/customization_cam_value_setter.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/car_customization_manager.h"
#include "engine/camera/manager_camera.h"
#include "engine/camera/parts/orbital_follow.h"
#include "engine/camera/parts/rotation_composer.h"
#include "foundation/events/hubs.h"

DESCRIBE(CustomizationCamFollowTargetSetter) {
    FIELD(target);
    FIELD(customizationType);
}

DESCRIBE(CustomizationCamValueSetter) {
    FIELD(customizationCamState);
    FIELD(xCamValue);
    FIELD(yCamValue);
    FIELD(camFieldOfView);
    FIELD(reselectBlendTime);
    FIELD(resetAimOffset);
    FIELD(customizationCamFollowTargetSetter).MayBeEmpty();
}

DESCRIBE(TabClickRelay) {}
DESCRIBE(CustomizationCamReselectButton) { FIELD(tabButton).MayBeEmpty(); }

// Without a rig the curve has no keys, and Evaluate then uses the time share as it is.
Curve CustomizationCamEase::CurveOf(const Component& camera) {
    const Ref<StateDrivenCamera> rig = camera.GetInParents<StateDrivenCamera>(true);
    return rig ? rig->defaultBlend.WeightCurve() : Curve();
}

void CustomizationCamFollowTargetSetter::SetFollowTarget() {
    const Ref<Transform> car = AllCarsDatabase_SO::Instance()->ActiveCarDatabase()->RuntimeTransform;
    if (!car) return;
    const Ref<CarCustomizationManager> looks = car->Get<CarCustomizationManager>();
    const CarCustomizationManager::Manager manager = looks ? looks->GetCustomizationApplyManager(customizationType) : nullptr;
    const Transform* part = manager ? manager->ReturnMainLODTransform() : nullptr;
    // Without a manager or a part the whole car is the target, so the camera still has something
    // to follow.
    if (!part) part = car.Get();
    target->SetPose(part->Position(), part->Rotation());
    Get<VirtualCamera>()->follow = target;
    Get<VirtualCamera>()->lookAt = nullptr;
}

// --- the opening pose ---

void CustomizationCamValueSetter::OnEnable() {
    subscriptions.Add(CarHub::OnSetSelectedCustomizationFromMenuForCamera,
                      Bind<&CustomizationCamValueSetter::OnScreenSelected>(this));
}

void CustomizationCamValueSetter::OnDisable() {
    subscriptions.Clear();
    easeElapsed.reset();
}

void CustomizationCamValueSetter::OnScreenSelected(CustomizationCamState state) {
    if (state != customizationCamState) return;
    // Both start at the present pose; were written left from an earlier move, the first Update
    // would take the difference for the player's hand.
    from = written = OrbitPose::Of(*object);
    // The ease needs a time above 0, because Update divides by it. A camera that is not live takes
    // the pose at once.
    easeElapsed = reselectBlendTime > 0 && Get<VirtualCamera>()->IsLive() ? std::optional(0.f) : std::nullopt;
    if (!easeElapsed) ApplyOpeningPose(1);
    if (customizationCamFollowTargetSetter) customizationCamFollowTargetSetter->SetFollowTarget();
    if (resetAimOffset) Get<RotationComposer>()->targetOffset = {};
}

void CustomizationCamValueSetter::Update() {
    if (!easeElapsed) return;
    const OrbitPose now = OrbitPose::Of(*object);
    // Compares with what the last step wrote: if that was 30 degrees and the axis is now at 30.5,
    // the move ends and the camera stays with the player. DeltaAngle keeps a full turn from
    // counting as a difference.
    if (std::abs(DeltaAngle(now.horizontal, written.horizontal)) > 0.01f || std::abs(now.vertical - written.vertical) > 0.0001f)
        return easeElapsed.reset();  // the player has taken it
    *easeElapsed += Time::Delta();
    ApplyOpeningPose(CustomizationCamEase::Evaluate(CustomizationCamEase::CurveOf(*this), *easeElapsed / reselectBlendTime));
    if (*easeElapsed >= reselectBlendTime) easeElapsed.reset();
}

// Its aim is not the pose's business: the recentre may be moving that.
void CustomizationCamValueSetter::ApplyOpeningPose(float share) {
    const OrbitPose now = OrbitPose::Of(*object);
    written = Lerp(from, {xCamValue, yCamValue, Get<OrbitalFollow>()->radialAxis.center, camFieldOfView}, share);
    // The target pose above names no aim, so the mix would pull these two to their defaults. The
    // camera's present values go back in instead.
    written.aimOffset = now.aimOffset;
    written.screenPosition = now.screenPosition;
    written.ApplyTo(*object);
}

// --- its tab ---

void CustomizationCamReselectButton::Awake() {
    if (tabButton) relay = tabButton->GetOrAdd<TabClickRelay>();
}

void CustomizationCamReselectButton::OnEnable() {
    if (relay) relay->Clicked += Bind<&CustomizationCamReselectButton::OnTabClicked>(this);
}

void CustomizationCamReselectButton::OnDisable() {
    if (relay) relay->Clicked -= Bind<&CustomizationCamReselectButton::OnTabClicked>(this);
}

void CustomizationCamReselectButton::OnTabClicked() {
    // Only the live camera answers, so a click on the tab of a screen that is not open raises
    // nothing here.
    if (const Ref<VirtualCamera> camera = Get<VirtualCamera>(); camera && camera->IsLive())
        CarHub::SetSelectedCustomizationFromMenuForCamera(Get<CustomizationCamValueSetter>()->customizationCamState);
}
