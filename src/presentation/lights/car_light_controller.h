// All lamps of one car. It draws nothing itself: each kind of lamp gets a copy of its material, into which it writes whenever
// the state changes. What blinks does so in the shaders, by the blink clock and a phase.
//
//     car_light_controller.cpp   life, brake      car_lamps.cpp   the copies      turn_signals.cpp
//     sirens.cpp                 high_beam_control.cpp
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"
#include "foundation/types/races.h"
#include "presentation/lights/lamp_slots.h"
#include "vehicle_bridge/extras/car_light_states.h"
#include "vehicle_bridge/parts/car_component.h"

class AudioSource;
class CarHighBeamFlash;
class CarLightProfile_SO;
class CarSirenGroundLight;
class DravikProxyControllerBase;
class RaceCameraDirector;
class Texture;
enum class TurnSignalButton;

enum class EmissionMapSource { Profile, BaseMap, MaterialOnly };

// The siren lamps within this box, in their renderer's space, flash with that group.
struct SirenZone {
    Vector3 center, size;
    SirenGroup group = SirenGroup::Left;
};

class CarLightController : public CarComponent, public IUpdateInit {
public:
    static constexpr int MaxSirenZones = 32;
    static constexpr float SignalBlinkRate = 1.5f;  // a second
    static constexpr float SignalDutyCycle = 0.5f;

    Ref<CarLightProfile_SO> profile;  // without one it does nothing
    EmissionMapSource emissionMapSource = EmissionMapSource::Profile;
    List<LampMaterialSlot> headlightSlots, tailLightSlots, brakeLightSlots;
    List<LampMaterialSlot> leftSignalSlots, rightSignalSlots;
    List<LampMaterialSlot> leftSignalHeadSlots, rightSignalHeadSlots;  // signals inside the headlights
    List<LampMaterialSlot> leftSignalTailSlots, rightSignalTailSlots;  // and inside the tail lights
    Ref<Texture> gradientMask;
    List<Vector4> gradientMaskProjection;              // u and v of headlight, tail light and brake light, as planes
    Vector4 sequentialTailSteps, sequentialHeadSteps;  // segments; x of the lamp's inner and outer end
    float sequentialLeftSign = 1;
    List<LampMaterialSlot> sirenSlots;
    List<SirenZone> sirenZones;

    // --- life ---

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;
    void OnDestroy();

    // --- steady lamps ---

    static bool IsBloomTier();
    bool IsBraking() const { return braking; }
    bool IsReversing() const { return reversing; }
    bool AreLightsOff() const { return lightsOff; }
    bool HasGradientMask() const { return gradientMask && gradientMaskProjection.Count() > 5; }
    List<LampMaterialSlot> AllTailLightSlots() const;
    void SetBrake(bool on);
    void SetLightsOff(bool off);  // until anything changes
    void RefreshTier();

    // --- turn signals ---

    static float BlinkClock();  // s
    static float CurrentSignalPhase(float rate = SignalBlinkRate);
    static void PushSignalBlinkGlobal();
    TurnSignal Signal() const { return signal; }
    float SignalPhase() const { return signalPhase; }
    float CurrentPhase() const { return CurrentSignalPhase(SignalTiming().x); }
    void SetSignal(TurnSignal next) { SetSignal(next, CurrentPhase()); }  // it begins lit
    void SetSignal(TurnSignal next, float phase);
    bool IsSignalLit() const;
    Vector2 SignalTiming() const;     // blinks a second, and the lit share of one
    Vector4 OwnSignalTiming() const;  // the same for shaders; zero where it blinks like all others

    // Signals whose segments light up one after the other.
    bool WantsSequential() const;
    bool HasSequentialSteps() const { return SegmentCount() > 0; }
    bool SequentialTimed() const { return WantsSequential() && SegmentCount() > 1.5f; }
    bool HasOwnSignalTiming() const { return SequentialTimed(); }
    float SequentialLitTime() const;                        // s
    float SequentialStart(int segment, bool isTail) const;  // in shares of that; -1 for none

    // --- siren ---

    bool sirenOn = false;  // to be read
    bool HasSiren() const;
    bool IsSirenLit(SirenGroup group) const;  // in this frame, as the shaders have it
    float SirenPhase() const { return sirenPhase; }
    int SirenPatternRow() const { return sirenRow; }
    const CarSirenGroundLight* RoadLight() const { return captureZone.get(); }
    void SetSiren(bool on);  // at a phase by chance
    void SetSiren(bool on, float phase);
    float captureZoneRadius = 0;      // m around a police car in which it arrests
    bool captureZoneVisible = false;  // while the siren is on
    void SetCaptureZone(float radius, bool visible);

    // --- high beams ---

    static inline bool HighBeamFlashAllowed = true;  // by the player's camera
    [[clang::no_destroy]] static inline constinit Event<bool> HighBeamFlashAllowedChanged;
    const CarHighBeamFlash* HighBeamFlash() const { return highBeamFlash.get(); }
    bool IsHighBeamFlashing() const { return highBeamActive; }
    bool IsHighBeamHeld() const { return highBeamActive && highBeamHold; }
    void StartHighBeamFlash(float clock) { BeginHighBeam(clock, false); }
    void HoldHighBeamFlash() { BeginHighBeam(highBeamStart, true); }
    void StopHighBeamFlash();
    void TickHighBeamFlash();
    void PushHighBeamGlobals() const;

private:
    enum Lamp { Head, Tail, Brake, LeftSignal, RightSignal, LeftHead, RightHead, LeftTail, RightTail, LampCount };

    void BindMaterials();
    void BindSteadyLamp(Lamp lamp, const List<LampMaterialSlot>& slots, std::string_view label);
    void BindSignalLamp(Lamp lamp, const List<LampMaterialSlot>& slots, std::string_view label);
    bool BindGradient(Lamp lamp);
    void Apply();
    void ApplyGradients();
    void OnBloomChanged();
    void OnQualityChanged(int) { OnBloomChanged(); }

    void OnTurnSignalPressed(TurnSignalButton button);
    float SegmentCount() const { return std::max(sequentialTailSteps.x, sequentialHeadSteps.x); }
    float SequentialRate() const;
    void ApplySignals(Color head, Color tail);
    void ApplySequence();
    void ClickWithSignal();

    bool IsSirenWantedInRace() const;
    void StartSiren(float phase);
    void StopSiren();
    void ApplySiren();
    void RefreshRoadLight();
    void DestroyRoadLight();

    void InitHighBeam();
    bool MakeHighBeamFlash();
    void BeginHighBeam(float clock, bool hold);
    void OnHighBeamPressed();
    void OnModeChanged(RaceCameraMode, RaceCameraMode) { RefreshHighBeamPermission(); }
    void OnOverrideChanged(RaceCameraOverrideMode, RaceCameraOverrideMode) { RefreshHighBeamPermission(); }
    void RefreshHighBeamPermission();
    static void AllowHighBeam(bool allowed);

    Ref<DravikProxyControllerBase> dravikProxy;
    bool isPlayerCar = false;
    bool initialized = false;  // the copies are in their slots
    bool bloomTier = false;
    bool braking = false, reversing = false, lightsOff = false;
    ReplacedSlots originals;
    std::array<Ref<Material>, LampCount> copies;
    std::array<bool, LampCount> hasGradient{};
    Color brakeLightBaseColor;

    TurnSignal signal = TurnSignal::Off;
    float signalPhase = 0;
    bool sequentialBound = false;
    bool signalSoundLit = false;
    Ref<AudioSource> signalAudio;

    ReplacedSlots sirenOriginals;
    std::map<Ref<Material>, Ref<Material>> sirenCopies;  // by their source
    float sirenPhase = 0;
    int sirenRow = 0;
    std::shared_ptr<CarSirenGroundLight> captureZone;
    bool captureDirty = true;

    Ref<RaceCameraDirector> cameraDirector;
    std::shared_ptr<CarHighBeamFlash> highBeamFlash;
    bool highBeamActive = false, highBeamHold = false, highBeamLit = false;
    float highBeamStart = 0;  // on the blink clock
    Subscriptions subscriptions{this};
};
