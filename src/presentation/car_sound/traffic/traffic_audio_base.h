#pragma once

#include "engine/audio/voices.h"

class TrafficCar;
class TrafficController;

// What shares a few voices among the traffic near the player.
class TrafficAudioBase : public Component {
public:
    static constexpr float ControllerSearchInterval = 1;  // s, unscaled

    Ref<AudioMixerGroup> mixerGroup;
    int voiceCount = 0;
    float maxDistance = 0;                               // m from the player, within which a car may get a voice
    float selectionInterval = 0.1f;                      // s
    float sourceMinDistance = 0, sourceMaxDistance = 0;  // m
    int priority = 128;
    Curve rolloff = Curve::Linear({{0.014f, 1}, {0.41f, 0.35f}, {1, 0}});  // over parts of sourceMaxDistance

protected:
    VoiceSettings SourceSettings() const;  // of a loop that is silent to begin with
    bool IsSelectionDue();                 // call it once a frame; never without traffic
    bool IsInReach(const Ref<TrafficCar>& car) const;

    Ref<TrafficController> trafficController;

private:
    float controllerSearchTimer = 0, selectionTimer = 0;  // s
};

bool IsOnTheRoad(const Ref<TrafficCar>& car);
