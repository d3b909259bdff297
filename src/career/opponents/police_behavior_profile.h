// What makes one police car behave otherwise than another. A chase hands each car a copy that is scaled to its difficulty.
#pragma once

#include "career/opponents/police_common_settings.h"
#include "engine/assets/asset.h"

class PoliceDifficultyTable;

enum class PoliceRole { Auto, RearRammer, FrontBlocker };

class PoliceBehaviorProfileSO : public DataAsset {
public:
    PoliceRole role = PoliceRole::Auto;
    bool enableRearRamming = false;      // engages the player from behind
    bool enablePitSpin = false;          // presses his rear corner
    bool enableRamPushForce = false;     // pushes him from behind with an added force
    bool enableSidePush = false;         // and from the side
    bool enableFrontCutIn = false;       // cuts in ahead of him and blocks
    bool enableFrontBrakeCheck = false;  // brakes in his way
    bool enableSideCrowding = false;
    float speedBonusKmh = 80;                // on top of the car's own top speed
    float formationLeadDistance = 0;         // m ahead of the player where it wants to be
    float launchMatchAcceleration = 15;      // m/s²
    float maxBehindFormationDistance = 150;  // m; farther back it counts as lost
    float blockAheadDistance = 20;           // m ahead of the player beyond which a blocker in his lane brakes
    float blockSpeedUnderPlayerKmh = 60;
    float rearRamForce = 12;  // m/s²
    PoliceCommonSettings common;

    // Only scaling sets these.
    float PitPressStrength = 1;      // 0 to 1; at 0 it does not press at all
    float LaneMerge = 1;             // 0: it escorts the player, to 1: it aims at his corner
    float LateralApproachSpeed = 1;  // 0 to 1, when it judges a cut-in
    float ContactHoldTime = std::numeric_limits<float>::infinity();  // s against the player before it backs off
    float Bravery = 0;                                               // 0 to 1
    float BrakeCapability = 0;                                       // m/s²
    float RearPressure = 0;                                          // 0 to 1
    float EngineTorqueMultiplier = 1;

    bool IsFrontRole() const { return role == PoliceRole::FrontBlocker || (role == PoliceRole::Auto && enableFrontCutIn); }
    bool IsRearRole() const { return role == PoliceRole::RearRammer || (role == PoliceRole::Auto && formationLeadDistance < 0); }

    // The numbers with their floors. Those of `common` are worked out once: a profile in use does not change.
    const PoliceCommonSettings& Common() const;
    float SpeedBonusKmh() const { return std::max(0.f, speedBonusKmh); }
    float LaunchMatchAcceleration() const { return std::max(0.f, launchMatchAcceleration); }
    float MaxBehindFormationDistance() const { return std::max(10.f, maxBehindFormationDistance); }
    float BlockAheadDistance() const { return std::max(0.f, blockAheadDistance); }
    float BlockSpeedUnderPlayerKmh() const { return std::max(0.f, blockSpeedUnderPlayerKmh); }
    float RearRamForce() const { return std::max(0.f, rearRamForce); }

    Ref<PoliceBehaviorProfileSO> CreateScaled(const PoliceDifficultyTable& table, const PoliceCommonSettings& commonSettings,
                                              float difficulty04) const;

private:
    mutable std::optional<PoliceCommonSettings> tamed;
};
