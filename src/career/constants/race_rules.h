// The numbers behind the rules of a race: crashes, bonuses, the police of the emergency lane, speed traps, continues.
#pragma once

#include "career/catalogue/race_types.h"
#include "engine/assets/layer_set.h"
#include "engine/core/object.h"
#include "engine/math/curve.h"
#include "engine/math/vector.h"

class CarDatabase_SO;
class ObjectiveBase;

// The speeds are what an impact changes of the car's own, in km/h.
struct CrashSettings {
    // Up to this change Severity is 0, and from heavyDeltaVKmh on it is 1. Keep the heavy speed
    // clearly above the tap speed, or the scale shrinks to a step 0.1 km/h wide.
    float tapDeltaVKmh = 5;
    float heavyDeltaVKmh = 40;
    // A threshold apart from the severity scale: at the default, a crash turns serious at a
    // severity of about 0.21, and moving the tap or heavy speed does not move this point.
    float seriousCrashDeltaVKmh = 12.27f;
    float crashMergeWindowSeconds = 0.5f;
    float scrapeMaxDeltaVKmh = 11;
    float scrapeCrashFractionPerSecond = 0.1f;
    // Between the two keys the factor grows evenly, so a car of 3000 kg gets 1.15.
    Curve massFactorByKg = Curve::Linear({{1500, 1}, {4500, 1.3f}});
    float propDamageFactor = 0.5f;
    LayerSet trafficLayers, vehicleLayers;

    float MassFactor(float massKg) const { return massFactorByKg.At(massKg); }
    float Severity(float deltaVKmh) const;  // 0 for a tap to 1 for a heavy crash
    // The threshold itself already counts as serious.
    bool IsSerious(float deltaVKmh) const { return deltaVKmh >= seriousCrashDeltaVKmh; }
};

struct EmergencyLanePoliceModeToggle {
    GameMode gameMode = GameMode::StandardStreetRace;
    bool policeChaseInEmergencyLane = false;

    // Looks at the mode only, whatever policeChaseInEmergencyLane says.
    bool IsEscape() const { return gameMode == GameMode::EscapeFromPolice; }
};

struct EmergencyLanePoliceSettings {
    // Added once for each car beyond the end of spawnDistances, away from the player.
    static constexpr float ExtraSpawnSpacing = 15;  // m

    float secondsToTrigger = 5;
    List<float> heatRateByDifficulty{0.75f, 1, 1.25f, 1.5f};  // at 0.5, 1.5, 2.5 and 3.5
    float drainPerSecond = 0.5f;
    float policeDifficulty04 = 1.5f;
    int policeCount = 2;
    // The sign tells the side of the player. The order matters too: the last entry decides on
    // which side the cars beyond the list line up.
    List<float> spawnDistances{180, -30};  // m along the road from the player
    Ref<CarDatabase_SO> policeCar;
    Ref<ObjectiveBase> policeTemplate;  // an escape from the police
    float laneEdgeOffset = 2.6f;        // m
    float maxEdgeOffset = 7;            // m
    float detectionInterval = 0.1f;     // s

    float GetSpawnDistance(int policeIndex) const;
    float GetHeatRate(float raceDifficulty04) const;
    static bool IsEscapeObjective(const Ref<ObjectiveBase>& objective);  // also true of none
};

struct RiskScoreComboSource {
    InGameBonusType bonusType = InGameBonusType::Drifting;
    // Separate from whether the bonus counts at all: having a row makes it count, and this flag
    // only tells whether it drives the combo.
    bool drivesCombo = false;
};

struct InRaceBonusSettings {
    using enum InGameBonusType;

    float cashPerPoint = 0.1f;
    // The order is the ranking, since GetPriority returns the place in this list: 0 for Skarvolt,
    // 6 for Difficulty. Moving an entry changes its rank.
    List<InGameBonusType> priority{Skarvolt, TradingPaint, NearMiss, Drafting, Speed, CleanRace, Difficulty};

    int skarvoltPoints = 300;             // for passing a rival
    float skarvoltSameRivalCooldown = 3;  // s

    int tradingPaintPoints = 250;
    LayerSet tradingPaintLayers;
    float tradingPaintMinRelativeSpeed = 0.75f;
    float tradingPaintSameCarCooldown = 2;  // s
    float tradingPaintMinSpeedKmh = 100;

    int nearMissPoints = 150;
    float nearMissMinSpeedKmh = 120;

    int draftPointsPerSecond = 100;
    float draftMinSpeedKmh = 70;
    float draftStartSeconds = 1;
    LayerSet vehicleContactLayers;
    float draftContactBlockSeconds = 0.5f;

    int speedPoints = 100;
    float speedMaxSpeedRatio = 0.8f;
    float speedSeconds = 5;

    int cleanRacePoints = 50;
    float cleanRaceSeconds = 5;
    float cleanRaceMinSpeedKmh = 120;

    int difficultyBasePoints = 500;
    float difficultyNormalMultiplier = 0.25f, difficultyHardMultiplier = 1, difficultyExtremeMultiplier = 2;

    // Skarvolt and Difficulty have no row, so by default TryGetRiskScoreSource returns null for
    // them. Drafting, Speed and CleanRace are found, but with drivesCombo false.
    List<RiskScoreComboSource> riskScoreSources{
        {TradingPaint, true}, {NearMiss, true}, {Drafting, false}, {Speed, false}, {CleanRace, false}};

    // The type needs its leading colons because the using enum above brings in an enumerator
    // called Difficulty, which hides the type's name inside this struct.
    float GetDifficultyMultiplier(::Difficulty difficulty) const;
    int GetPriority(InGameBonusType bonusType) const;                                    // the lowest comes first
    const RiskScoreComboSource* TryGetRiskScoreSource(InGameBonusType bonusType) const;  // null when it does not count
};

struct SpeedTrapSettings {
    int trapCount = 4;
    float startMarginMeters = 150;
    float trapTargetFactorMin = 0.85f, trapTargetFactorMax = 1.15f;
    float curvatureWindowMeters = 60;
    float maxHeadingDeltaDeg = 45;
    int trapTargetRoundingKmh = 5;
};

// Going on after a failure. Times are seconds.
struct RaceContinueSettings {
    int maxContinuesPerRace = 1;
    float autoGameOverDelay = 2;
    float cancelShowDelay = 2;
    float cancelFadeDuration = 0.35f;
    float policeRespawnBehindDistance = 30;  // m
    float policeGraceAfterContinue = 4;
    float conditionGraceAfterContinue = 3;
    float countdownStepSeconds = 1;
    float fadeBlinkPeriod = 1;
    Vector2 fadeAlphaMinMax{0.35f, 1};
    float fadeSwapPeriod = 1;
};

// An object held by reference, so all who hold the same offer see the same Reason, and the latest
// one set replaces the one before. It has to be set before the three methods that compare it are
// asked.
class RaceContinueOffer : public Object {
public:
    // Off by default, so a mode offers no continue until its settings switch this on.
    bool enabled = false;
    std::string titleTerm;
    std::string icon;  // an address
    bool showRewarded = true, showCancel = true, showBonusText = true;
    float bonusSeconds = 20;
    float bustReduceRatio = 0.3f;
    float restoreCrashes = 1;
    Color fadeColorLeft{1, 1, 1, 1}, fadeColorRight{1, 1, 1, 1};
    float fadeMidAlpha = 1;
    bool fadeSwapSides = false, fadeRandomColors = false;
    RaceContinueReason Reason = RaceContinueReason::TimeUp;  // for which it was last asked

    // Being enabled comes first: showRewarded is true by default, yet has no effect on an offer
    // that is off.
    bool ShowRewardedOptions() const { return enabled && showRewarded; }
    // Since Reason holds one value, at most one of this method and the two after it is true at a
    // time.
    bool ShowTimeUpOptions() const { return ShowRewardedOptions() && Reason == RaceContinueReason::TimeUp; }
    bool ShowBustedOptions() const { return ShowRewardedOptions() && Reason == RaceContinueReason::Busted; }
    bool ShowConditionOptions() const { return ShowRewardedOptions() && Reason == RaceContinueReason::ConditionFailed; }
};

struct RaceContinueModeSettings {
    GameMode gameMode = GameMode::StandardStreetRace;
    // The initialisers run anew for a row built from defaults, so its three offers are its own and
    // tuning them leaves other such rows alone.
    Ref<RaceContinueOffer> timeUp = New<RaceContinueOffer>();
    Ref<RaceContinueOffer> busted = New<RaceContinueOffer>();
    Ref<RaceContinueOffer> conditionFailed = New<RaceContinueOffer>();

    // Hands out the stored offer even when it is disabled, and leaves its Reason as it was. The
    // caller has to check enabled and set the reason.
    const Ref<RaceContinueOffer>& Get(RaceContinueReason reason) const;
};

struct DriftSettings {
    float NotDriftingTimePercentage = 0;
    List<float> DriftScoreClassTargetMultipliers;  // by class
};
