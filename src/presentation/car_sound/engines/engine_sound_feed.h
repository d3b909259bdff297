#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"
#include "vehicle_bridge/parts/car_component.h"

class AudioClip;
class AudioSource;
class CarSound_SO;
class DravikProxyControllerBase;
class EngineSynthPlayer;
class TextAsset;

// Gives a racing car the engine sound of its model, and tells that each frame how the car is driven. It stands on the
// object of the car's proxy, beside a source that plays when it is enabled.
class CarEngineSynthAudioManager : public RaceCarComponent, public IUpdateInit {
public:
    static constexpr float Pitch = 1;

    Ref<AudioSource> audioSource;
    Ref<EngineSynthPlayer> engineSimulator;  // from Init on

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;  // for good
    void UpdateInit(float deltaTime) override;

    void LoadEngine(const Ref<TextAsset>& model);
    void StartEngine();
    void DestroyEngine();

private:
    void SetEngineValues();
    void OnRaceStarted();
    float GetRpmForAUDIO() const;
    float GetCombustionRpm01() const;
    float GetElectricRpm01() const;

    Ref<CarSound_SO> carSoundSo;
    Ref<DravikProxyControllerBase> proxy;
    bool isCarElectric = false;
    bool isRaceStarted = false;
    Subscriptions subscriptions{this};
};

// The clip of ones that all engine sources play.
class CarEngineDummyAudioClip {
public:
    static const Ref<AudioClip>& Get();
};
