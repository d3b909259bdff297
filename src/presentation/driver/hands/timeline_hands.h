#pragma once

#include "presentation/driver/hands/steering_hand.h"
#include "presentation/driver/hands/steering_timeline.h"

struct SteeringTimelineProblem {
    float angle = 0;  // of the key
    std::string text;
};

// Plays a steering timeline for two hands: it moves them along the rim, and tells how far the wheel may turn while they hold it.
// `theta` is the wheel's angle.
class SteeringTimelineHands {
public:
    // top: the angle of 12 o'clock in the wheel's plane. The hands must outlive this.
    void Setup(const Ref<DriverSteeringTimeline>& played, SteeringHand& leftHand, SteeringHand& rightHand, float topAngle,
               float radius);
    const Ref<DriverSteeringTimeline>& Timeline() const { return timeline; }

    void Update(float theta, float deltaTime);
    void Snap(float theta);                            // both hands are at once where they belong
    bool NarrowToHolds(float& min, float& max) const;  // false: no hand holds
    int PoseSet(bool isLeft) const { return (isLeft ? left : right).Current.PoseSet; }

    // Lending a hand, which only goes while both hold and nothing is about to change that.
    bool TrySuspend(bool isLeft);
    void Rejoin(bool isLeft, float theta);  // it turns back, to where it belongs by now
    void Resume(bool isLeft);               // it is there

    // For posing: the wheel's angle at which a hand holds with that set, so far up from its home. Not a number for none.
    float FindAngleFor(bool isLeft, int poseSet, float offset, float largestAngle);
    // Whether a hand holds the wheel all the way up to that angle.
    static std::optional<SteeringTimelineProblem> Validate(const DriverSteeringTimeline* timeline, float largestAngle);

    // Degrees to turn by from one angle to another.
    float RouteDelta(float from, float to, DriverSteeringTimeline::Route route) const;
    static bool Crosses(float from, float to, float point);

private:
    using HandAction = DriverSteeringTimeline::HandAction;
    using Key = DriverSteeringTimeline::Key;
    static constexpr int kFirstLeftSource = 1, kFirstRightSource = 1001;

    // Where a hand is to be.
    struct Target {
        int Source = 0;  // the key that says so; 0: none, it is at home
        bool Grab = true;
        float Alpha = 0, Phi = 0;
        float Toward = 0, Outward = 0;  // m, while it waits
        float Min = 0, Max = 0;         // the wheel's angles between which it stays in force
        int PoseSet = 0;
        HandAction Action;  // how the hand gets there
    };
    // A hand on its way, and how things stood when it set out.
    struct Travel {
        float Time = 0, Duration = 0;  // s
        float Phi0 = 0, Delta0 = 0, Theta0 = 0, Toward0 = 0, Outward0 = 0, Finger0 = 0;
        float Arc = 0;  // m
        CrossPath Layer = CrossPath::None;
    };
    struct Track {
        bool IsLeft = false;
        SteeringHand* Hand = nullptr;
        Target Current;
        std::optional<Target> Pending;
        float DelayLeft = 0;  // s
        std::optional<Travel> Moving;
        bool Suspended = false;
    };

    Track& TrackOf(bool isLeft) { return isLeft ? left : right; }
    float RightAngle(const Key& key) const { return timeline->mirrorRightTurn ? -key.angle : key.angle; }
    void AdvanceKeys(float theta, bool exact);
    Target Assign(const Track& track) const;
    void Apply(const Track& track, const Key& key, bool mirrored, int source, Target& target) const;
    void Interval(const Track& track, Target& target) const;

    void Schedule(Track& track);
    void Step(Track& track, const Track& other, float theta, float deltaTime);
    void Begin(Track& track, const Track& other, float theta);
    void Move(Track& track, float theta, float deltaTime);
    static void Arrive(Track& track, const Target& target, float theta);

    Track left{.IsLeft = true}, right;
    Ref<DriverSteeringTimeline> timeline;
    float top = 0;
    float rimRadius = 0.05f;                // m
    int leftApplied = 0, rightApplied = 0;  // how many keys of each turn are in force
};
