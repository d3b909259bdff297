#pragma once

#include "engine/objects/component.h"
#include "foundation/types/races.h"

// On a trigger in a tunnel or the like: tells the race while the player's car is inside.
class AudioZone : public Component {
public:
    RaceAudioZoneKind kind = RaceAudioZoneKind::Tunnel;
    float blendSeconds = 0.35f;

    void OnTriggerEnter(Collider& other);
    void OnTriggerExit(Collider& other);
    void OnDisable();

private:
    static bool IsPlayer(const Collider& other);
    void Leave();

    int overlappingColliders = 0;  // of the player's car
};
