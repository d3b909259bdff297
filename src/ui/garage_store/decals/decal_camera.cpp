/*
 * Turns the CarHub camera events into a look-at point and a pan and tilt for the decal editor's
 * virtual camera. A decal change moves the point and normally takes the rotation sent with it,
 * while the camera button steps through fixed views around the car. On entry from the menu the
 * opening pose is held until the rig has finished blending to this camera. LookAtCar sends the
 * same event as a decal change and then marks the whole car as the subject, which Update reads
 * each frame for the zoom.
 */
#include "ui/garage_store/decals/decal_camera.h"

#include "engine/camera/manager_camera.h"
#include "engine/camera/parts/pan_tilt.h"
#include "engine/physics/collider.h"
#include "engine/tween/shorthands.h"
#include "presentation/car_references.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/garage/cameras/camera_drag_controller.h"

DESCRIBE(DecalCameraController) {
    FIELD(decalLookAtTransform);
    FIELD(panTilt);
    FIELD(tweenDuration);
    FIELD(tweenEase);
    FIELD(openingPanTilt);
}
DESCRIBE(DecalCameraButton) {}

namespace {

constexpr float kBodyHeight = 0.7f;  // m above the pad

// At the left side, the right side, the roof, the tail and the nose.
constexpr std::array<Vector3, 5> kFixedViews{{{0, 90, 0}, {0, -90, 0}, {89, 0, 0}, {1, 0, 0}, {1, 180, 0}}};

// The length is the z size of the checkpoint trigger box, so the framing follows that collider and
// not the visible mesh.
float LengthOf(const Transform& car) {
    return car.Get<CarReferenceHolderOnCarPrefab>()->checkPointTriggerCollider->Get<BoxCollider>()->Size().z;
}

// 350 becomes -10, while 180 and anything below it pass unchanged.
float AroundZero(float degrees) { return degrees > 180 ? degrees - 360 : degrees; }

}  // namespace

void DecalCameraController::LookAtCar(bool animate) {
    const Ref<Transform> car = EditedCar::Place();
    const Ref<DecalCameraController> rig = Scenes::FindFirst<DecalCameraController>();
    // The real camera is a frame behind: it would take back the fixed view that was just asked for.
    if (!car || !rig) return;
    CarHub::ChangeDecalLookAtPosition(car->ToWorld({0, kBodyHeight, 0}), rig->panTilt->Orientation(), animate);
    // Set after the event, because its handler clears this flag on the rig.
    rig->showsWholeCar = true;
}

void DecalCameraController::OnEnable() {
    using Self = DecalCameraController;
    subscriptions.Add(CarHub::OnChangeDecalCamera, Bind<&Self::OnChangeDecalCamera>(this));
    subscriptions.Add(CarHub::OnChangeDecalLookAtPosition, Bind<&Self::OnChangeDecalLookAtPosition>(this));
    subscriptions.Add(CarHub::OnSetSelectedCustomizationFromMenuForCamera,
                      Bind<&Self::OnSetSelectedCustomizationFromMenuForCamera>(this));
}

// From above a car stands upright on the screen, and is longer than the screen is high.
void DecalCameraController::Update() {
    const Ref<Transform> car = showsWholeCar ? EditedCar::Place() : nullptr;
    // The product is the share of the car's length that runs up the screen. From the roof view,
    // tilted 89 degrees, nearly the whole length counts; from a side view the two directions are
    // at right angles and the result is 0.
    panTilt->Get<PositionComposerZoom>()->heightToShow =
        car ? LengthOf(*car) * std::abs(Dot(car->Forward(), panTilt->Orientation() * Vector3::Up())) : 0;
}

bool DecalCameraController::IsLive() const { return Get<StateDrivenCamera>()->LiveChild() == panTilt->Get<VirtualCameraBase>(); }

bool DecalCameraController::OpeningStillSettling() const {
    return holdOpeningPose && (Get<StateDrivenCamera>()->IsBlending() || !IsLive());
}

void DecalCameraController::OnSetSelectedCustomizationFromMenuForCamera(CustomizationCamState state) {
    // If this camera is already live, the player's current angles are kept.
    if (state != CustomizationCamState::Decal || IsLive()) return;
    holdOpeningPose = true;
    SetOpeningRotation();
}

void DecalCameraController::OnChangeDecalLookAtPosition(Vector3 position, Quaternion rotation, bool animate) {
    showsWholeCar = false;
    // A tween still running would drag the point away from the new position, even when that one is
    // set without animation.
    KillTweens(decalLookAtTransform);
    if (animate) TweenPosition(decalLookAtTransform.Get(), position, tweenDuration)->SetEase(tweenEase);
    else decalLookAtTransform->SetPosition(position);
    // The hold ends for good at the first request after the blend, until the menu selects decals
    // again. The position is taken either way; only the rotation is withheld.
    holdOpeningPose = OpeningStillSettling();
    if (holdOpeningPose) SetOpeningRotation();
    else SetRotation(rotation);
}

void DecalCameraController::OnChangeDecalCamera() {
    holdOpeningPose = false;
    // The index starts at 0, so the first click shows entry 1, the right side, and entry 4 is
    // followed by 0.
    currentIndex = (currentIndex + 1) % static_cast<int>(kFixedViews.size());
    SetRotation(EditedCar::Place()->Rotation() * Quaternion::Euler(kFixedViews[currentIndex]));
}

void DecalCameraController::SetOpeningRotation() {
    panTilt->panAxis.value = openingPanTilt.x;
    panTilt->tiltAxis.value = openingPanTilt.y;
}

void DecalCameraController::SetRotation(Quaternion rotation) {
    // Only pitch and yaw are kept, since the two axes have no place for roll.
    const Vector3 angles = rotation.EulerAngles();
    panTilt->tiltAxis.value = AroundZero(angles.x);
    panTilt->panAxis.value = AroundZero(angles.y);
}

void DecalCameraButton::OnClick() {
    Button_Base::OnClick();
    CarHub::ChangeDecalCamera();
}
