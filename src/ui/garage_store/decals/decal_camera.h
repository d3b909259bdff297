#pragma once

#include "engine/tween/ease.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "ui/framework/buttons/button_base.h"

class PanTilt;

// On the menu's rig. The editor's camera goes round the selected decal, or the car, and looks from where the decal is projected.
class DecalCameraController : public Component {
public:
    Ref<Transform> decalLookAtTransform;
    Ref<PanTilt> panTilt;
    float tweenDuration = 0.3f;  // s
    Ease tweenEase = Ease::OutCubic;
    Vector2 openingPanTilt{135, 5};  // degrees, held until the rig has come to this camera

    static void LookAtCar(bool animate);  // from where the player looks now

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }
    void Update();

private:
    void OnSetSelectedCustomizationFromMenuForCamera(CustomizationCamState state);
    void OnChangeDecalLookAtPosition(Vector3 position, Quaternion rotation, bool animate);
    void OnChangeDecalCamera();
    bool IsLive() const;
    bool OpeningStillSettling() const;
    void SetOpeningRotation();
    void SetRotation(Quaternion rotation);

    int currentIndex = 0;  // of the fixed views
    bool holdOpeningPose = false;
    bool showsWholeCar = false;  // and not a decal
    Subscriptions subscriptions{this};
};

// Asks for the next of the fixed views.
class DecalCameraButton : public Button_Base {
public:
    void OnClick() override;
};
