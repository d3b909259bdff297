#include "presentation/car_sound/surroundings/audio_zone.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"

DESCRIBE(AudioZone) {
    Field("zoneKind", &Self::kind);  // "kind" tells the class
    FIELD(blendSeconds);
}

// A car stands below its place on the grid, so it is its body that tells its root.
bool AudioZone::IsPlayer(const Collider& other) {
    const RigidBody* body = other.AttachedBody();
    return (body ? body->object : other.transform->Root()->object)->tag == "Player";
}

void AudioZone::OnTriggerEnter(Collider& other) {
    if (IsPlayer(other) && overlappingColliders++ == 0) InGameHub::RaceAudioZoneChanged(kind, true, blendSeconds);
}

void AudioZone::OnTriggerExit(Collider& other) {
    if (IsPlayer(other) && --overlappingColliders <= 0) Leave();
}

void AudioZone::OnDisable() {
    if (overlappingColliders > 0) Leave();
}

void AudioZone::Leave() {
    overlappingColliders = 0;
    InGameHub::RaceAudioZoneChanged(kind, false, blendSeconds);
}
