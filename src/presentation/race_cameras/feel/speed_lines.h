#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class IDravikProxy;

// Streaks that rush past the camera.
class SpeedLineManager_Base : public Component {
public:
    Ref<SceneObject> particleObject;

    void SetParticleObject(bool on);
    void ParticleStarter() { SetParticleObject(true); }
    void ParticleStopper() { SetParticleObject(false); }

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }

protected:
    Subscriptions subscriptions{this};
};

// They show while the player uses nitro or flies.
class SpeedLineManager_Street : public SpeedLineManager_Base {
public:
    void OnEnable();
    void Update();

private:
    void OnPlayerCarSpawned(Ref<IDravikProxy> car) { playerProxy = car; }
    void OnRaceStarted() { raceStarted = true; }
    void ActivateParticle(bool on);

    Ref<IDravikProxy> playerProxy;
    bool raceStarted = false;
    bool airTimeEnabled = false;
    float airTime = 0;        // s; below 0 after a landing, so that the next hop must last a moment
    int particleCounter = 0;  // reasons to show them
};
