// The seven kinds of driving that earn points.
#pragma once

#include "race/scoring/crash_info.h"
#include "race/scoring/in_race_bonus_controller_base.h"

// For passing a rival.
class SkarvoltInRaceBonusController : public InRaceBonusController_Base {
public:
    InGameBonusType BonusType() const override { return InGameBonusType::Skarvolt; }
    void OnEnableInit() override;

private:
    struct Rival {
        bool wasAhead = false;
        std::optional<double> lastPassed;  // s of game time
    };
    void OnCheckPointPassed(Ref<Transform> car, int) { carsWithCheckpoint.insert(car); }
    void OnPositionsUpdated();

    std::set<Ref<Transform>> carsWithCheckpoint;  // before its first one a car's place means nothing
    std::map<Ref<Transform>, Rival> rivals;
};

class TradingPaintInRaceBonusController : public InRaceBonusController_Base {
public:
    InGameBonusType BonusType() const override { return InGameBonusType::TradingPaint; }
    void OnEnableInit() override;

private:
    void OnPlayerTradingPaint(Ref<Transform>);
};

class NearMissInRaceBonusController : public InRaceBonusController_Base {
public:
    InGameBonusType BonusType() const override { return InGameBonusType::NearMiss; }
    void OnEnableInit() override;

private:
    void OnPlayerNearMiss(Ref<Transform>, Vector3, float);
};

class DraftInRaceBonusController : public InRaceBonusController_Base {
public:
    static constexpr float kTickSeconds = 0.2f;

    InGameBonusType BonusType() const override { return InGameBonusType::Drafting; }
    void UpdateInit(float deltaTime) override;

private:
    float draftingTimer = 0;  // s
};

// For staying near the car's top speed.
class SpeedInRaceBonusController : public InRaceBonusController_Base {
public:
    InGameBonusType BonusType() const override { return InGameBonusType::Speed; }
    void UpdateInit(float deltaTime) override;

private:
    void Init() override;

    float speedThresholdKmh = std::numeric_limits<float>::max();
    float aboveThresholdTimer = 0;  // s
};

// For going fast without a serious crash.
class CleanRaceInRaceBonusController : public InRaceBonusController_Base {
public:
    InGameBonusType BonusType() const override { return InGameBonusType::CleanRace; }
    void OnEnableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnPlayerCrash(CrashInfo crash);

    float cleanTimer = 0;  // s; it waits while the car is slow
};

// For daring a hard race. It is there from the start, and never announced.
class DifficultyInRaceBonusController : public InRaceBonusController_Base {
public:
    InGameBonusType BonusType() const override { return InGameBonusType::Difficulty; }

private:
    void Init() override;
};
