// Places to drive into, where a car that has a customizer can be changed. Each stands beside a trigger collider.
#pragma once

#include "vehicle/core/generic_component.h"

class Torvex_CarController;

// Opens the dashboard's panel.
class Torvex_CustomizationStation : public Torvex_GenericComponent {
public:
    void OnTriggerEnter(Collider& other);
};

// Takes the car to the scene's showroom. It works again once the car has been well away.
class Torvex_CustomizationTrigger : public Torvex_GenericComponent {
public:
    Ref<SceneObject> trigger;           // what marks it; hidden while it does not work
    Ref<Torvex_CarController> vehicle;  // that entered

    void OnTriggerEnter(Collider& other);
    void Update();
};

// The showroom: it holds a car still while its panel is open.
class Torvex_CustomizationDemo : public Torvex_GenericComponent {
public:
    static Ref<Torvex_CustomizationDemo> Instance();  // empty when the scene has none

    Ref<Transform> location;                  // where it puts the car; may be missing, like the next three
    Ref<SceneObject> drivingCamera;           // hidden meanwhile
    Ref<SceneObject> showroomCamera, canvas;  // shown meanwhile
    Ref<Torvex_CarController> vehicle;

    void EnableCustomization(const Ref<Torvex_CarController>& car);
    void DisableCustomization();  // lets it drive off

private:
    void ShowShowroom(bool shown);
};
