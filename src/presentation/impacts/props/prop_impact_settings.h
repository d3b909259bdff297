#pragma once

#include "engine/assets/asset.h"
#include "presentation/car_sound/contacts/prop_impact_audio_pool.h"

enum class PropDisarmMode { DestroyRigidbody, KeepAsleep };
enum class PropRestoreMode { DistanceBehind, RaceRestartOnly, Never };

// What holds for all props. Distances are metres.
class PropImpactSettings_SO : public DataAsset, public PropImpactAudioSettings {
public:
    static constexpr std::string_view ResourceName = "PropImpactSettings_SO";
    static PropImpactSettings_SO& Instance();

    bool systemEnabled = true;
    bool aiCarsCanTrigger = true;
    float armRadius = 90;
    float disarmRadiusMultiplier = 1.4f;
    float gridCellSize = 96;
    float armCheckInterval = 0.1f;  // s
    int maxArmedBodies = 128;
    int maxArmsPerTick = 12, maxDisarmsPerTick = 12;
    PropDisarmMode disarmMode = PropDisarmMode::DestroyRigidbody;

    float escapeSpeedFactor = 1.05f;      // of the car's speed, so that it does not run over what it has hit
    float escapeLateralFraction = 0.35f;  // of that push, sideways
    bool ignoreSweepContacts = true;      // cars do not sweep against props

    float despawnBehindDistance = 80;
    PropRestoreMode restoreMode = PropRestoreMode::DistanceBehind;
    float restoreDistance = 250;
    float carPenaltyBudgetKmhPerSecond = 45;
    std::string propLayerName = "Torvex_Prop";

    float GridCellSize() const { return std::max(gridCellSize, armRadius); }
    float EscapeSpeedFactor() const { return std::max(escapeSpeedFactor, 1.f); }
    void SetMaxArmedBodies(int count) { maxArmedBodies = std::max(count, 8); }
    void SetIgnoreSweepContacts(bool on);  // also for the props that are there
};
