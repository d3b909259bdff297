// Brings a police car back near the player when it is lost, turned round, flipped or left behind. Never where he can see it.
#pragma once

#include "race_ai/lanes/lane.h"

namespace RaceAI {

class PoliceRespawn : public DriverPart {
public:
    using DriverPart::DriverPart;

    bool RecoverWhenLost(float seconds);  // whether it was moved
    bool SpawnNearPlayer(float lead);     // when the chase asks for it: also in view
    bool IsVisible(Vector3 position) const;
    void OnPlayerReset() { wrongWayFor = farBehindFor = 0; }

private:
    struct Spot {
        const Lane* lane = nullptr;
        LanePlace place;
        float speed = 0;
    };

    Vector3 PlayersWay() const;
    bool IsLost(float ownLead);
    bool MoveAheadWhenOutrun(float ownLead);
    bool Respawn(float lead, float speedOverPlayer, bool onlyUnseen);
    std::optional<Spot> SpotOn(const Lane& lane, const LanePlace& wanted, float speed, bool onlyUnseen) const;
    bool SlowForTraffic(Spot& spot) const;  // false when something is too close
    void MoveTo(const Spot& spot);

    // s
    float checkTimer = 0;
    float wrongWayFor = 0, flippedFor = 0, farBehindFor = 0, outrunFor = 0;
};

}  // namespace RaceAI
