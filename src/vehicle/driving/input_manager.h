#pragma once

#include "vehicle/core/drivetrain_types.h"
#include "vehicle/core/singleton.h"
#include "vehicle/driving/inputs.h"

class InputAction;
class InputActionAsset;
class InputActionMap;
struct InputContext;

// What the player does: one shared record, filled every frame, and an event for each key that does something once.
// On-screen buttons raise the same events: Torvex_InputManager::OnGearShiftedUp().
class Torvex_InputManager : public Torvex_Singleton<Torvex_InputManager> {
public:
    const Ref<Torvex_Inputs>& GetInputs() const { return inputs; }
    // This record holds in place of the devices, until DisableOverrideInputs.
    void OverrideInputs(const Ref<Torvex_Inputs>& record);
    void DisableOverrideInputs() { overrideInputs = false; }
    static bool IsTypingInInputField();  // then keys don't drive

    static inline Event<> OnGearShiftedUp, OnGearShiftedDown;
    static inline Event<int> OnGearShiftedTo;  // from 0; -1: reverse
    static inline Event<> OnGearShiftedToN;
    static inline Event<TransmissionType> OnGearToggle;
    static inline Event<SemiAutomaticDNRPGear> OnAutomaticGear;
    static inline Event<> OnChangedCamera;
    static inline Event<bool> OnLookBackCamera, OnHoldOrbitCamera;  // while it is held
    static inline Event<> OnPressedLowBeamLights, OnPressedHighBeamLights;
    static inline Event<> OnPressedLeftIndicatorLights, OnPressedRightIndicatorLights, OnPressedIndicatorLights;
    static inline Event<> OnStartEngine, OnStopEngine;
    static inline Event<> OnSteeringHelper, OnTractionHelper, OnAngularDragHelper, OnABS, OnESP, OnTCS;
    static inline Event<> OnRecord, OnReplay, OnTrailerDetach, OnOptions, OnFeatureLab;

    void Awake();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void InitializeInputSystem();
    void CleanupInputSystem();
    Ref<InputActionMap> FindMap(std::string_view name) const;
    void ReadDevices();
    void ReadMobileInputs();
    void OnPause(bool paused);

    void SubscribeToAllEvents();
    void UnsubscribeFromAllEvents();
    void OnPress(const Ref<InputActionMap>& map, const std::string& action, std::function<void()> raise);
    void OnHold(const Ref<InputActionMap>& map, const std::string& action, Event<bool>& event);

    Ref<Torvex_Inputs> inputs = New<Torvex_Inputs>();
    bool overrideInputs = false;
    Ref<InputActionAsset> inputActionsInstance;  // the asset itself
    Ref<InputActionMap> drivingMap, cameraMap, replayMap;

    struct Subscription {
        Ref<InputAction> action;
        Event<const InputContext&> InputAction::*notice;
        Handler<const InputContext&> handler;
    };
    std::vector<Subscription> subscriptions;
};
