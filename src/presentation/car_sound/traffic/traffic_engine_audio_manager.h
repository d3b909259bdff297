#pragma once

#include "presentation/car_sound/traffic/traffic_audio_base.h"

class TrafficEngineVoice;

// Gives engine voices to the traffic cars that are nearest to the player.
class TrafficEngineAudioManager : public TrafficAudioBase {
public:
    int maxLayersPerVoice = 4;
    float keepBias = 0.7f;  // on the squared distance of a car that has a voice, so that voices do not flit about
    float dopplerLevel = 1;

    const List<Ref<TrafficEngineVoice>>& Voices() const { return voices; }

    TrafficEngineAudioManager();
    void Awake();
    void Update();
    void LateUpdate();
    void OnDisable();

private:
    struct Candidate {
        Ref<TrafficCar> car;
        float score = INFINITY;
    };
    void SelectNearest();
    void InsertNearest(const Candidate& candidate);
    void AssignVoices();
    TrafficEngineVoice* VoiceOf(const Ref<TrafficCar>& car) const;

    List<Ref<TrafficEngineVoice>> voices;
    List<Candidate> nearest;  // one for each voice, the nearest first
};
