#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class AudioSource;
class IDravikProxy;

// Lets only the engines nearest to the camera be heard.
class EngineSoundManager : public SubManager, public ILateUpdateInit {
public:
    static constexpr size_t maxAudioSource = 3;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void LateUpdateInit(float deltaTime) override;

private:
    void OnCarSpawned(Ref<IDravikProxy> car);
    void OnAllCarsInRaceDestroyed() { audioSources.clear(); }

    List<Ref<AudioSource>> audioSources;  // the nearest first
    Subscriptions subscriptions;
};
