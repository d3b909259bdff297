// What the car will run into if it keeps its course: the nearest thing in the corridor between where it is and where it is going.
#pragma once

#include "race_ai/lanes/lane.h"
#include "race_ai/perception/footprint.h"

class Collider;

namespace RaceAI {

struct Blocker {
    float gap = 0;    // m from bumper to bumper
    float speed = 0;  // m/s along the lane, 0 or more
    float lateral = 0, halfWidth = 0;
    float ownLateral = 0;
    bool isPlayer = false;
};

struct BlockerAhead {
    std::optional<Blocker> blocker;
    float staticGap = kNoLimit;  // m to the nearest thing that stands in the corridor

    bool IsPlayer() const { return blocker && blocker->isPlayer; }
};

// One search.
class BlockerScan : public DriverPart {
public:
    explicit BlockerScan(RivalDriver& driver);
    BlockerAhead Find();

private:
    void SearchTraffic();
    void SearchPlayer();
    void SearchVehicles();
    void SearchStatics();

    std::optional<LanePlace> PlaceIfNearer(Vector3 position) const;
    float GapTo(const Footprint& other) const;
    bool IsAlongside(const Footprint& other) const { return GapTo(other) < -0.5f; }
    bool IsInCorridor(const Footprint& other, bool isTraffic) const;
    bool WillBeCleared(const Footprint& other) const;
    bool IsShieldedByPlayer(const Collider& collider, const Footprint& other) const;
    void Take(const Footprint& other, bool isPlayer);

    LanePlace frame;
    float actual = 0, wanted = 0;  // laterals
    float lookAhead = 0;           // m
    float nearest = kNoLimit;      // m to the middle of the blocker so far
    BlockerAhead found;
};

}  // namespace RaceAI
