/*
 * Holds what the traffic sound managers share: the settings of their sources, the timing of their
 * selection and the test of distance. IsSelectionDue finds the traffic controller first, so a
 * caller may use trafficController once it has returned true.
 */
#include "presentation/car_sound/traffic/traffic_audio_base.h"

#include "traffic/car/traffic_car.h"
#include "traffic/spawning/traffic_controller.h"

DESCRIBE(TrafficAudioBase) {
    FIELD(mixerGroup).MayBeEmpty();
    FIELD(voiceCount);
    FIELD(maxDistance);
    FIELD(selectionInterval);
    FIELD(sourceMinDistance);
    FIELD(sourceMaxDistance);
    FIELD(priority);
    FIELD(rolloff);
}

bool IsOnTheRoad(const Ref<TrafficCar>& car) { return car && car->IsActiveAndEnabled(); }

VoiceSettings TrafficAudioBase::SourceSettings() const {
    return {.group = mixerGroup,
            .minDistance = sourceMinDistance,
            .maxDistance = sourceMaxDistance,
            .rolloff = AudioRolloff::Logarithmic,
            .rolloffCurve = rolloff,
            .priority = priority,
            .loop = true,
            .volume = 0};
}

bool TrafficAudioBase::IsSelectionDue() {
    // The timer runs only while there is no controller. It starts at 0, so the first call searches
    // at once.
    if (!trafficController && (controllerSearchTimer -= Time::UnscaledDelta()) <= 0) {
        controllerSearchTimer = ControllerSearchInterval;
        trafficController = Scenes::FindFirst<TrafficController>();
    }
    // Without a controller the selection timer stands still.
    if (!trafficController || (selectionTimer -= Time::Delta()) > 0) return false;
    selectionTimer = selectionInterval;
    return true;
}

bool TrafficAudioBase::IsInReach(const Ref<TrafficCar>& car) const {
    // Both sides are squared, which saves a root for each car.
    return IsOnTheRoad(car) && car->PlayerDistanceSqr() <= maxDistance * maxDistance;
}
