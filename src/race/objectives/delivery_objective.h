#pragma once

#include "race/objectives/objectives.h"
#include "race/scoring/crash_info.h"

struct CrashSettings;

enum class DeliveryDamageCause { None, Crash, Scrape, Cooling };

// Something fragile must reach the finish. Its condition, 0 to 1, suffers from crashes, scrapes and cooling; a patient's shows
// as a heart rate, and recovers while the drive is calm.
class DeliveryObjective : public RaceObjective {
public:
    DeliverySubType subType = DeliverySubType::Cargo;

    // --- the car ---

    bool dailyRandomCar = false;  // each day another one of these classes
    List<CarClass> dailyRandomCarClasses = {CarClass::A, CarClass::S};
    List<Ref<CarDatabase_SO>> overrideCarDatabases;  // the only ones that may be driven

    Ref<CarDatabase_SO> DailyRandomCar() const;
    Ref<CarDatabase_SO> PickDailyCar(int64_t day) const;
    Ref<CarDatabase_SO> PlayerCarOverride() const override;
    bool RestrictsPlayerCarSelection() const override { return !PlayerCarOptions().empty(); }
    List<Ref<CarDatabase_SO>> PlayerCarOptions() const override;

    // --- the condition ---

    float startCondition = 1;
    float failThreshold = 0.1f;  // below it the delivery has failed
    float crashBudgetMultiplier = 1;
    float coolingPerSec = 0;
    float bpmBaseline = 80, bpmDanger = 180, maxHeartRateBpm = 180, shockThresholdBpm = 200;
    float bpmRecoveryDelay = 5;  // s after the last loss
    float bpmRecoveryPerSec = 3;

    float currentCondition = 1, lowestCondition = 1;
    float crashBudget = 0;  // heavy crashes from the start down to the threshold
    float conditionPerHeavyCrash = 0;
    bool isConditionDepleted = false;
    DeliveryDamageCause depletedBy = DeliveryDamageCause::None;
    int crashCount = 0;
    float crashDamage = 0;  // in heavy crashes
    float scrapeSeconds = 0;
    int continuesUsed = 0;

    float GetCrashBudget(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) const {
        return ModelCrashBudget(race, car);
    }
    float ModelCrashBudget(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) const;
    float ModelCrashBudget(const Ref<Race_SO_Base>& race) const;  // at the race's own difficulty
    static float ConditionPerCrash(float start, float failThreshold, float budget);
    static float SourceFactor(CrashSource source, const CrashSettings& settings);
    static float CrashSeverity(const CrashInfo& crash, const CrashSettings& settings);  // 1 is a heavy crash
    static float ScrapeSeverity(float seconds, const CrashInfo& window, const CrashSettings& settings);

    void ResetDamageState(float budget);
    // Each tells whether it was this call that depleted the condition.
    bool ApplyCrash(const CrashInfo& crash, const CrashSettings& settings);
    bool ApplyScrape(float seconds, const CrashInfo& window, const CrashSettings& settings);
    bool DrainCondition(float amount, DeliveryDamageCause cause);
    void TickRecovery(float deltaTime);
    void RestoreAfterContinue(float restoreCrashes);
    float RestoredCondition(float restoreCrashes) const;

    bool CanTakeDamage() const { return !IsTerminallyFailed && !isConditionDepleted; }
    float RemainingCrashes() const;
    float BpmRatio() const { return BpmRatioAt(currentCondition); }  // 0 at rest, 1 at the threshold
    float CurrentBpm() const { return Lerp(bpmBaseline, maxHeartRateBpm, BpmRatio()); }
    float PeakBpm() const { return Lerp(bpmBaseline, maxHeartRateBpm, BpmRatioAt(lowestCondition)); }

    ::ObjectiveType ObjectiveType() const override { return ObjectiveType::DeliveryObjective; }
    bool IsFailable() const override { return true; }
    bool EndsRaceOnFail() const override { return true; }
    std::string LocalizeBaseKey() const override;
    std::string GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor = {}) const override;
    std::string GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const override;
    void InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                        const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) override;
    float GetSuccessRatio() const override { return currentCondition; }

private:
    void Recover(float condition);
    float BpmRatioAt(float condition) const { return InverseLerp(1, failThreshold, condition); }

    mutable int64_t dailyCarDay = -1;
    mutable Ref<CarDatabase_SO> dailyCar;  // a stock copy
    float timeSinceDrain = 0;              // s
    float mergedCrashSeverity = 0;         // what the crash that is still going on has been charged
    bool mergedCrashCounted = false;
};

// Which of so many candidates is that day's. Each comes once in a round of as many days, and none on two days in a row.
int DailyCandidate(int count, int64_t day);
