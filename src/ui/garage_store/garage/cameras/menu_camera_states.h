// Which of the menu's cameras is live. The rig has a state for each member of MenuCameraState and of CustomizationCamState.
#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/hub.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"

class StateDrivenCamera;

// A new member also needs its entry in the DESCRIBE_ENUM list of the .cpp.
enum class MenuCameraState { Initial, Customization, Color, Body, Height, Neon, Plate };

namespace CamRigEventManager {
// Listeners subscribe to the first name; calling the second, as Click does, raises the event.
EVENT_AS(OnMenuCameraChanged, ChangMenuCamera, MenuCameraState);
}

// For a button's click.
class MenuCameraStateButton : public Component {
public:
    MenuCameraState state = MenuCameraState::Initial;

    void Click() { CamRigEventManager::ChangMenuCamera(state); }
};

class MainMenuCameraStateController : public Component {
public:
    Ref<StateDrivenCamera> cameraAnimator;

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }

private:
    void OnMenuCameraChanged(MenuCameraState state);

    Subscriptions subscriptions{this};
};

class CustomizationCameraStateController : public Component {
public:
    Ref<StateDrivenCamera> cameraAnimator;
    // Must match the name of a state in the rig, since it is passed to Play unchanged.
    std::string panelClosedStateName = "Initial";

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }

private:
    void OnScreenSelected(CustomizationCamState state);
    void OnPanelClosed();

    // Filled in OnEnable and emptied in OnDisable, so a disabled controller no longer switches
    // cameras and enabling it again does not subscribe twice.
    Subscriptions subscriptions{this};
};
