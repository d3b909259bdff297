/*
 * Registers the fields of the traffic engine sound profile and, separately, those of the layers it
 * holds.
 */
#include "presentation/car_sound/traffic_engine_sound_profile.h"

#include "engine/audio/audio_clip.h"

DESCRIBE(TrafficEngineSoundProfile_SO::Layer) {
    FIELD(clip);
    FIELD(rpmCenter);
    FIELD(pitchMin);
    FIELD(pitchMax);
}

DESCRIBE(TrafficEngineSoundProfile_SO) {
    FIELD(layers);
    FIELD(gearTopSpeedsKmh);
    FIELD(shiftRpm01);
    FIELD(idleRpm01);
    FIELD(volume);
    FIELD(pitchMultiplier);
}
