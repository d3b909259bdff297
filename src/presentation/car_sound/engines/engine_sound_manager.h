#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class AudioSource;
class IDravikProxy;

struct DistanceWithIndex {
    float dist = 0;  // m², from the listener
    int index = 0;   // of the car
};

// Lets only the engines nearest to the camera be heard.
class EngineSoundManager : public SubManager, public ILateUpdateInit {
public:
    static constexpr size_t maxAudioSource = 3;

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;                  // for good
    void LateUpdateInit(float deltaTime) override;  // after the camera has moved

    static void MoveNearestToFront(std::span<DistanceWithIndex> distances);  // as many as are heard

private:
    void OnAllSpawned();
    void OnLatePoliceCarSpawned(Ref<IDravikProxy> car);
    void OnAllCarsInRaceDestroyed() { finished = true; }
    void Add(const Ref<Transform>& car);

    Ref<Transform> listenerTransform;
    List<Ref<AudioSource>> audioSources;  // of those who race, then of the police
    List<DistanceWithIndex> distances;
    List<Ref<Transform>> lateCars;
    bool allSpawned = false;
    bool finished = false;
    Subscriptions subscriptions{this};
};
