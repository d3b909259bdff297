#include "presentation/race_cameras/feel/speed_lines.h"

#include "cars/spawning/dravik_proxy.h"
#include "foundation/events/hubs.h"

DESCRIBE(SpeedLineManager_Base) {
    FIELD(particleObject);
    Operation("ParticleStarter", &Self::ParticleStarter);
    Operation("ParticleStopper", &Self::ParticleStopper);
}

DESCRIBE(SpeedLineManager_Street) {}

void SpeedLineManager_Base::OnEnable() {
    subscriptions.Add(CarHub::OnAllCarsInRaceDestroyed, Bind<&SpeedLineManager_Base::ParticleStopper>(this));
}

void SpeedLineManager_Base::SetParticleObject(bool on) {
    if (particleObject) particleObject->SetActive(on);
}

void SpeedLineManager_Street::OnEnable() {
    SpeedLineManager_Base::OnEnable();
    subscriptions.Add(RaceHub::OnPlayerCarUseNitro, Bind<&SpeedLineManager_Street::ActivateParticle>(this));
    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&SpeedLineManager_Street::OnPlayerCarSpawned>(this));
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&SpeedLineManager_Street::OnRaceStarted>(this));
}

void SpeedLineManager_Street::ActivateParticle(bool on) {
    particleCounter += on ? 1 : -1;
    if (particleCounter == (on ? 1 : 0)) SetParticleObject(on);
}

void SpeedLineManager_Street::Update() {
    constexpr float kShortestHop = 0.2f;  // s
    if (!raceStarted || !playerProxy) return;
    if (playerProxy->Dravik_GroundedWheelCount() == 0) {
        airTime += Time::Delta();
        if (airTime > 0 && !std::exchange(airTimeEnabled, true)) ActivateParticle(true);
    } else if (std::exchange(airTimeEnabled, false)) {
        ActivateParticle(false);
        airTime = -kShortestHop;
    }
}
