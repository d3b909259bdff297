#pragma once

#include "engine/assets/asset.h"

// What a driver's hands do as the wheel turns: at which of its angles one lets go, where it waits, and where it grabs again.
// The wheel's angles are negative to the left. A `clock` is a place on the rim: 0 at the top, 30 degrees an hour.
class DriverSteeringTimeline : public DataAsset {
public:
    enum class ActionType { Keep, Grab, Wait };
    enum class Route { Shortest, ViaTop, ViaBottom };
    enum class ArmLayer { Auto, Over, Under, None };
    enum class GearShiftTrigger { AllShifts, ManualAndReverse, Never };

    struct GripPoint {
        std::string name = "Point";
        bool home = false;  // the hand's own, whatever the clock says
        float clock = 0;
    };
    struct WaitPose {
        std::string name = "Wait";
        float clock = 0;
        float towardDriver = 0.06f, outward = 0.02f;  // m off the rim
    };
    struct HandAction {
        ActionType type = ActionType::Keep;
        int target = 0;   // among the grip points, or the wait poses
        float delay = 0;  // s
        float speed = 1;  // times the timeline's
        Route route = Route::Shortest;
        ArmLayer layer = ArmLayer::Auto;
        float arc = -1;   // m; below 0: the timeline's
        int poseSet = 0;  // of the grip poses, after a grab
    };
    struct Key {
        float angle = 0;
        HandAction left, right;
    };
    // The trip to the gear lever.
    struct GearShift {
        GearShiftTrigger trigger = GearShiftTrigger::AllShifts;
        float delay = 0;              // s
        float maxDefer = 0.4f;        // s that it waits for a calm wheel
        float travelSpeed = 1.4f;     // m/s
        float minTravelTime = 0.15f;  // s
        float holdTime = 0.2f;        // s on the lever
        float arc = 0.04f;            // m
        float maxWheelSpeed = 150;    // degrees a second that count as calm
        float abortLag = 10;          // degrees that the wheel may lag for want of this hand
    };

    List<GripPoint> gripPoints;
    List<WaitPose> waitPoses;
    List<Key> leftTurn;           // by falling angle
    bool mirrorRightTurn = true;  // a right turn plays those, with the hands swapped
    List<Key> rightTurn;          // by rising angle
    float travelSpeed = 1.6f;     // m/s
    float minTravelTime = 0.12f;  // s, as the next two
    float releaseTime = 0.05f;    // in which the fingers open
    float landTime = 0.08f;       // in which they close, at the end of a travel
    float arc = 0.04f;            // m that a travelling hand lifts
    float hysteresis = 4;         // degrees that the wheel must turn back before a key is undone
    float holdMargin = 10;        // degrees that a hand lets the wheel turn beyond its next key
    GearShift gearShift;

    static Ref<DriverSteeringTimeline> CreateDefault();
    void ResetToDefault();  // points, poses and keys: hand over hand

    const List<Key>& Keys(bool rightSide) const { return rightSide && !mirrorRightTurn ? rightTurn : leftTurn; }
    void SortKeys();
    void OnLoaded() override { SortKeys(); }
};
