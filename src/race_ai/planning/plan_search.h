// The search for a plan. Its nodes are "in this lane at that step"; each edge between two is driven in thought against where the
// obstacles will be by then. The plan that gets farthest wins, less the costs of how it does so. It knows nothing of the scene.
#pragma once

#include "race_ai/perception/obstacle_scan.h"
#include "race_ai/planning/race_plan.h"

namespace RaceAI {

inline constexpr float kPlanLengthMargin = 0.5f;  // m between two bumpers that count as a collision

// What a search begins from.
struct PlanSituation {
    // Time
    float horizon = 3;
    HorizonDiscount discount;
    float hardCollisionTime = kNoLimit;  // an earlier collision ends a branch, a later one only costs
    bool heedsPlayerSpeed = true;        // not before the start
    bool sparesPlayer = true;            // when he is passing; police do not

    // The car
    float speed = 0, topSpeed = 0;
    float acceleration = 4.5f, plannedBrake = 9, fullBrake = 10;
    float lateral = 0, lateralSpeed = 0;
    float halfWidth = 0.95f;
    float followDistance = 12, followTimeGap = 0.3f;
    float bravery = 0;
    LateralModel model;
    float allowance = 0;      // m by which it may overlap a moving car
    float lineAllowance = 0;  // the same on a line between two lanes; 0: no lines

    // What it is inclined to
    float keptLateral = 0, keepBonus = 0;
    std::optional<float> escapeLateral;  // that the last plan meant to move to
    float escapeStartsIn = 0;
    std::optional<float> lockedLateral, avoidedLateral, goalLateral;
    float avoidPenalty = 0, goalBonus = 0, lineCost = 0, lateCollisionCost = 0;
};

class PlanSearch {
public:
    static constexpr int kMostLanes = 12, kMostSteps = 32;
    struct PlanLane {
        float lateral = 0;
        bool isLine = false;
    };

    explicit PlanSearch(const RivalTuning& tuning);

    void Prepare(const PlanSituation& situation, std::span<const float> laneCentres, std::span<const GapObstacle> seen);
    bool Find(RacePlan& plan);  // false, and the plan as it was, when every way ends in an early collision
    bool IsStillClear(const RacePlan& plan, float age) const;  // for the next second

    const std::vector<float>& Centres() const { return centres; }
    const std::vector<PlanLane>& Lanes() const { return lanes; }
    int Steps() const { return steps; }
    std::optional<float> GoalLateral() const;  // of the lane nearest to the goal
    void Shift(float by);

private:
    struct Obstacle {
        Band envelope;  // of all that it may do within the horizon
        LateralMotion motion;
        ForwardMotion forward;
        float reach = 0;    // m between the middles when the bumpers touch
        float follow = 0;   // m to keep behind it
        float ownHalf = 0;  // m of the own width that count against it
        bool isPlayer = false, maySplit = false;
        float overlapSide = 0;  // on which it overlaps the car already; 0: it does not
    };
    using Obstacles = std::vector<const Obstacle*>;

    struct Edge {
        int parent = -1;  // node; none for a first edge
        int lane = 0;     // that it leads to
        float from = 0, to = 0;
        float sweepFrom = 0;  // where the car really is when it has a lateral motion to stop first
        float startSpeed = 0;
        int firstStep = 0, hold = 0, duration = 1;  // steps
        bool onLine = false, stays = true;
    };
    struct Node {
        bool valid = false;
        Edge edge;  // into it
        float distance = 0, weightedDistance = 0, speed = 0;
        int changes = 0, trappedSteps = 0;
        int sweepLane = 0;  // the farthest lane of its opening moves in one direction
        float sweepDirection = 0;
        bool sweepOpen = false, usesLine = false, collidesLate = false;
        int escapeLane = -1, escapeStep = 0;  // its first move
    };
    // One step of an edge.
    struct Stride {
        int step = 0;
        float from = 0, to = 0;  // s
        Band band;
        float endLateral = 0;
    };

    // plan_search.cpp
    void CollectLanes(std::span<const float> laneCentres);
    void CollectObstacles(std::span<const GapObstacle> seen);
    int NearestLane(float lateral) const;
    void TryFirstEdges();
    void Expand(int lane, int step);
    void Try(Node node, const Obstacles& near);
    void Finish(const Node& node, float lateral);
    float Value(const Node& node, int step) const;
    float Bias(const Node& node) const;
    float CommitmentBias(const Node& node) const;
    void Store(RacePlan& plan);
    void StoreEdge(const Node& end, RacePlan& plan);
    int IndexOf(int lane, int step) const { return lane * (steps + 1) + step; }
    bool IsMove(float shift) const { return std::abs(shift) > tuning.gapSwitchMinDistance; }

    // plan_edges.cpp
    Edge MakeEdge(int parent, float from, bool fromLine, int lane, int firstStep, int hold, float sweepFrom) const;
    float LateralOn(const Edge& edge, int step) const;
    Stride StrideOf(const Edge& edge, int step, float startLateral) const;
    void CollectNear(const Edge& edge, Obstacles& near) const;
    const Obstacles& NearPair(int fromLane, const Edge& edge);
    enum class Outcome { Arrives, CollidesLate, Collides };
    Outcome Drive(Node& node, const Obstacles& near, float& lateral, std::vector<float>* speeds) const;
    float SpeedCap(const Node& node, const Stride& stride, const Obstacle& other) const;
    float StayingCap(const Node& node, const Stride& stride, float cap, float speed, float dodgeRoom) const;
    float DodgingCap(const Node& node, const Stride& stride, const Obstacle& other, float dodgeRoom) const;
    const Obstacle* FindHit(const Node& node, const Stride& stride, const Obstacles& near, float speed, float distance) const;
    bool Overlaps(const Obstacle& other, Band band, bool onLine, float speed, float from, float to) const;
    bool IsLeftAlone(const Obstacle& other, Band band) const;
    int BlockedSides(float lateral, float time, float distance) const;

    const RivalTuning& tuning;
    PlanSituation now;
    int steps = 0;
    float stepTime = 0;
    std::vector<float> centres;
    std::vector<PlanLane> lanes;
    float laneSpacing = 4;
    int keptLane = 0, goalLane = -1;
    float moveSign = 0;  // of the change of lanes that is under way

    // Kept between searches only for their memory
    std::vector<Obstacle> obstacles = WithRoom<Obstacle>(kUsualObstacles);
    std::vector<Node> nodes;
    Obstacles nearFirstEdge = WithRoom<const Obstacle*>(kUsualObstacles);
    std::array<Obstacles, kMostLanes * kMostLanes> nearPairs;
    std::array<bool, kMostLanes * kMostLanes> pairKnown{};
    Node best;
    float bestScore = 0;
};

}  // namespace RaceAI
