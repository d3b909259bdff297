// What a race can ask of the player. These hold the rule's data, its texts and its state; their controllers judge.
#pragma once

#include "career/catalogue/objective_base.h"

class ActiveCarDravikVariablesHolder_SO;
class FloatVariable;
class IntVariable;
class PoliceBehaviorProfileSO;

// What all kinds have in common: a box to tick during the race, and texts under their key.
class RaceObjective : public ObjectiveBase {
public:
    bool ShowObjectiveCheckBoxUIInGame() const override { return true; }
    std::pair<std::string, std::string> GetLocalizedVerbAndTarget(const Ref<Race_SO_Base>& race) const override;

protected:
    std::string ObjectiveText(std::string_view x = {}, std::string_view y = {}) const;
    std::string StatusText(std::string_view x) const;
    float ShareOf(float value, float target) const;  // 0 to 1; without a target, whether it is achieved
};

// An objective that names one rival.
class BeatOpponentObjectiveBase : public RaceObjective, public IOpponentObjective {
public:
    int opponentIndex = 0;  // among the race's opponents

    int OpponentIndex() const override { return opponentIndex; }
    // Of the race that is driven
    Ref<CarDatabase_SO> OpponentCarDatabase() const;
    Ref<ActiveCarDravikVariablesHolder_SO> OpponentActiveCarDravikVariablesHolderSO() const;
};

class BeatOpponentObjective : public BeatOpponentObjectiveBase {
public:
    static Ref<BeatOpponentObjective> CreateInstance(int opponentIndex, Ref<IntVariable> playerPosition);

    Ref<IntVariable> myPosition;

    ::ObjectiveType ObjectiveType() const override { return ObjectiveType::BeatOpponentObjective; }
    std::string LocalizeBaseKey() const override { return "BEAT_OPPONENT_X"; }
    std::string GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor = {}) const override;
    std::string GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const override;
    std::pair<std::string, std::string> GetLocalizedVerbAndTarget(const Ref<Race_SO_Base>& race) const override;
    float GetSuccessRatio() const override;
    bool HasPerformedProperly() const override;
};

class FinishFirstObjective : public RaceObjective {
public:
    static Ref<FinishFirstObjective> CreateInstance(Ref<IntVariable> playerPosition);

    Ref<IntVariable> myPosition;

    ::ObjectiveType ObjectiveType() const override { return ObjectiveType::FinishFirstObjective; }
    std::string LocalizeBaseKey() const override { return "FINISH_FIRST"; }
    std::string GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor = {}) const override;
    std::string GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const override;
    std::pair<std::string, std::string> GetLocalizedVerbAndTarget(const Ref<Race_SO_Base>&) const override { return {}; }
    float GetSuccessRatio() const override;
};

class TimeTrialObjective : public RaceObjective {
public:
    static Ref<TimeTrialObjective> CreateInstance(Ref<FloatVariable> finishTime);
    // Seconds that hold for a race in place of the model's, where they are above 0.
    [[clang::no_destroy]] static inline std::map<Ref<Race_SO_Base>, float> TargetOverrides;

    Ref<FloatVariable> finishTimeVariable;     // the player's
    float targetFinishSeconds = 60;            // as authored
    float initializedTargetFinishSeconds = 0;  // for the race that is driven

    float TargetFinishSeconds() const;
    void SetTargetFinishSeconds(float seconds) { initializedTargetFinishSeconds = seconds; }
    // Without a car: for the one that the player would drive.
    float GetTargetFinishSeconds(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car = {}) const;
    float ModelTargetSeconds(const Ref<Race_SO_Base>& race, Ref<CarDatabase_SO> car) const;
    float AuthoredTargetFinishSeconds(const Ref<Race_SO_Base>& race) const { return ModelTargetSeconds(race, {}); }

    ::ObjectiveType ObjectiveType() const override { return ObjectiveType::TimeTrialObjective; }
    std::string LocalizeBaseKey() const override { return "TIME_TRIAL_X"; }
    std::string GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor = {}) const override;
    std::string GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const override;
    void InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                        const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) override;
    float GetSuccessRatio() const override;

private:
    float SecondsOfContinues() const;
};

class EscapeFromPoliceObjective : public RaceObjective {
public:
    List<Ref<PoliceBehaviorProfileSO>> policeBehaviorProfiles;  // the police cars take them in turn

    float CaptureNormalized() const { return captureNormalized; }  // 1 is a bust
    void SetCaptureNormalized(float value) { captureNormalized = Clamp01(value); }
    Ref<PoliceBehaviorProfileSO> GetPoliceBehaviorProfile(int policeIndex) const;

    ::ObjectiveType ObjectiveType() const override { return ObjectiveType::EscapeFromPoliceObjective; }
    bool IsFailable() const override { return true; }
    bool EndsRaceOnFail() const override { return true; }
    std::string LocalizeBaseKey() const override { return "ESCAPE_POLICE_X"; }
    std::string GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor = {}) const override;
    std::string GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const override;
    void InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                        const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) override;
    float GetSuccessRatio() const override { return IsAchieved ? 1 : 0; }

private:
    float captureNormalized = 0;
};

class RiskScoreObjective : public RaceObjective {
public:
    float targetScore = 5000;          // as authored
    float initializedTargetScore = 0;  // for the race that is driven
    float currentScore = 0;

    float TargetScore() const { return initializedTargetScore > 0 ? initializedTargetScore : targetScore; }
    void SetCurrentScore(float score) { currentScore = score; }
    float GetTargetScore(const Ref<Race_SO_Base>& race) const;
    float AuthoredTargetScore(const Ref<Race_SO_Base>& race) const { return GetTargetScore(race); }

    ::ObjectiveType ObjectiveType() const override { return ObjectiveType::RiskScoreObjective; }
    std::string LocalizeBaseKey() const override { return "RISK_SCORE_X"; }
    std::string GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor = {}) const override;
    std::string GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const override;
    void InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                        const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) override;
    float GetSuccessRatio() const override { return ShareOf(currentScore, TargetScore()); }
};

class SpeedTrapObjective : public RaceObjective {
public:
    float targetAverageSpeedKmh = 140;  // as authored
    float initializedTargetKmh = 0;     // for the race that is driven
    float speedSumKmh = 0;
    int PassedCount = 0, TrapCount = 0;

    float TargetAverageSpeedKmh() const { return initializedTargetKmh > 0 ? initializedTargetKmh : targetAverageSpeedKmh; }
    float GetTargetAverageSpeedKmh(const Ref<Race_SO_Base>&) const { return targetAverageSpeedKmh; }
    void SetTrapCount(int count) { TrapCount = count; }
    void RegisterTrapSpeed(float kmh);
    float CurrentAverageKmh() const { return PassedCount > 0 ? speedSumKmh / static_cast<float>(PassedCount) : 0; }
    bool AllTrapsPassed() const { return TrapCount >= 1 && PassedCount == TrapCount; }

    // In the player's unit
    static std::string FormatSpeedValue(float kmh);  // "124"
    static std::string FormatSpeed(float kmh);       // "124 mph"
    std::string CurrentAverageValueText() const;     // "-" before the first trap

    ::ObjectiveType ObjectiveType() const override { return ObjectiveType::SpeedTrapObjective; }
    std::string LocalizeBaseKey() const override { return "SPEED_TRAP_AVG_X"; }
    std::string GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor = {}) const override;
    std::string GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const override;
    void InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                        const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) override;
    float GetSuccessRatio() const override { return ShareOf(CurrentAverageKmh(), TargetAverageSpeedKmh()); }
};
