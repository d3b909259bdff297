// Where across the road the car had best be, by the last scan: where the planner says, or else in the gap that scores highest.
#pragma once

#include "race_ai/planning/escape_lane.h"

namespace RaceAI {

struct GapProposal {
    float lateral = 0;
    bool clearlyBetter = false;  // than staying
    bool pathBlocked = false;    // the way to the lateral that the car makes for now
    EscapeLane escape;
};

// One choice.
class GapChoice : public DriverPart {
public:
    explicit GapChoice(RivalDriver& driver);
    GapProposal Choose();

private:
    float AlongPlan(float planned) const;
    void ScoreAll(bool mayStay);
    void ScoreStaying();
    void ScoreGap(Band gap);
    void Score(float lateral, float gapWidth);
    void Take(float lateral, float score);
    float PoliceCosts(float lateral) const;
    bool IsReversal(float lateral) const;
    bool IsTooFastToSqueeze(Band gap) const;
    std::optional<float> NearestLaneIn(Band gap, float halfWidth) const;
    float OpennessWeight() const;
    float Openness(float lateral) const;  // 0 to 1: how long it stays free ahead
    float RivalFreeTime(float lateral) const;

    float present;  // the lateral that it makes for now
    bool weaves;    // a police car that neither rams nor blocks
    Band road;
    GapProposal best;
    std::optional<float> bestScore, presentScore;
};

}  // namespace RaceAI
