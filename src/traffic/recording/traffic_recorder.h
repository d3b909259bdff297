// For developers: records what happens around the player, and draws it again from above.
//
// As steps of the scripted player, with files in the data folder:
//     { "record": "run.trrec", "for": 20 }
//     { "replay": "run.trrec", "at": 12 }      that second, for the next picture
#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"
#include "traffic/recording/traffic_replay_data.h"

class TrafficController;

// Beside a traffic controller that knows its player.
class TrafficRecorder : public Component {
public:
    float interval = 0.1f;  // s from frame to frame

    const TrafficReplayData& Run() const { return run; }
    static void Draw(const TrafficReplayData& run, float time);

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    void AddCar(const Transform& car, TrafficReplayData::Agent agent, float speed, bool crashed);
    void AddEvent(TrafficReplayData::EventKind kind, const Transform& at, int otherId);
    void OnPlayerVehicleContact(Ref<Transform> other);

    Ref<TrafficController> traffic;
    TrafficReplayData run;
    std::set<int> wrecks;
    std::map<int, double> lastTouched;  // by the player; s
    Subscriptions subscriptions{this};
};
