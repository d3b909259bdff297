#pragma once

#include "engine/objects/transform.h"
#include "foundation/events/subscriptions.h"
#include "race/telemetry/race_run_row.h"
#include "race/telemetry/race_run_telemetry.h"

// One race of the player, from its start until it is closed: it listens and measures.
class RaceRun : public Object {
public:
    static constexpr float ContactGapSeconds = 0.5f;  // touches of one collider that follow each other sooner are one

    RaceRun();  // of the race that has just started

    const std::string Id;
    const std::string CarId;
    const RaceRunSources Sources;
    RaceRunTelemetry Telemetry;
    RaceRunDevice DeviceAtStart, DeviceAtEnd;
    int ChapterBefore = 0;
    bool BossFinishedBefore = false;

    PlaytestRaceRow Row;  // as at the start, until it is closed

    // Once it is closed
    bool Busted = false;
    float Damage = 0;

    void Tick();
    void OnPlayerCollision(const Collision& collision);
    void Close(std::string_view event);
    void StopListening() { subscriptions.Clear(); }

private:
    void Listen();
    void OnCheckPointPassed(const Ref<Transform>& car, int index);
    void OnCarRaceOver(const Ref<Transform>& car, float seconds);

    Ref<Transform> playerRoot, rivalRoot;
    std::optional<Vector2> PlayerXz, RivalXz;    // where they were last seen
    std::map<uint64_t, double> lastContactTime;  // by collider
    Subscriptions subscriptions{this};
};

// Beside the body of the player's car: hands its frames and contacts to the run.
class RaceRunProbe : public Component {
public:
    Ref<RaceRun> run;  // while it is open

    void Update();
    void OnCollisionEnter(const Collision& collision);
};
