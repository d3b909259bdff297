// The times and scores that the progression model asks for.
#include "career/catalogue/chapter.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/random_track_race.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/progression/progression_model.h"
#include "career/progression/track_time_model.h"

namespace {

// Builds the error without throwing it, so callers have to write throw themselves.
std::logic_error TargetFault(const Ref<Race_SO_Base>& race, const std::string& what) {
    return std::logic_error("[ProgressionModel_SO] " + race->name + ": " + what);
}

// -1 when it is none of the race's mastery tiers.
int TierIndexOf(const Ref<Race_SO_Base>& race, const Ref<const ObjectiveBase>& objective) {
    // Compares identifiers, takes the first match, and finds nothing for an empty objective.
    for (int tier = 0; tier < race->masteryTiers.Count(); ++tier)
        if (objective && race->masteryTiers[tier].objective.Id() == objective.Id()) return tier;
    return -1;
}

}  // namespace

TrackTimeModel_SO& ProgressionModel_SO::TrackTime() const {
    if (!trackTime) throw std::logic_error("[ProgressionModel_SO] Track Time Model atanmamış.");
    return *trackTime;
}

float ProgressionModel_SO::TrackSeconds(const Race& race, float vehiclePoint) const {
    return TrackTime().AiSeconds(race->Track(), vehiclePoint, race->ResolveTrafficDensity());
}

// --- time trials ---

bool ProgressionModel_SO::HasTimeTarget(const Race& race) {
    // IsValid has to be asked before the tier's objective is read.
    return race->GameMode() == GameMode::TimeTrial || std::ranges::any_of(race->masteryTiers, [](const MasteryTier& tier) {
               return tier.IsValid() && tier.objective->ObjectiveType() == ObjectiveType::TimeTrialObjective;
           });
}

float ProgressionModel_SO::MainTimeTarget(const Race& race, float expectedVehiclePoint, float raceDifficulty) const {
    // Comes before the test for random tracks, so that such a race can still get a table entry
    // when it asks for no time.
    if (!HasTimeTarget(race)) return std::numeric_limits<float>::quiet_NaN();
    if (race.As<RandomTrack_Race_SO>())
        throw TargetFault(race, "rastgele pistli yarışta modelin süre hedefi yok (pist start'ta seçiliyor).");
    if (useGhostTimeTargets) {
        // The rival's point is the given one times the ratio for this difficulty. The driver's
        // loss goes on top of his track time, and the slack curve is not used.
        const float ghost =
            expectedVehiclePoint * OpponentDifficultySettings_SO::Instance()->GetVehiclePointRatio(raceDifficulty);
        return RoundTime(TrackSeconds(race, ghost) * (1 + GhostDriverRatio(raceDifficulty)));
    }
    // With the default settings, 100 s on the track become 110 s with the allowance, and 115.5 s
    // with the slack of 0.05 at difficulty 4.
    const float seconds = TrackSeconds(race, expectedVehiclePoint) * (1 + humanAllowanceRatio);
    return RoundTime(seconds * (1 + timeSlackByDifficulty.At(raceDifficulty)));
}

float ProgressionModel_SO::TierTimeTarget(const Race& race, float main, int tier) const {
    if (tier >= masteryTimeFactors.Count()) throw TargetFault(race, Format("tier {0} için süre çarpanı yok.", tier));
    // Starts from the rounded main target: 115.5 s times 0.92 is 106.26 s, which rounds to 106.5
    // s.
    return RoundTime(masteryTimeFactors[tier] * main);
}

float ProgressionModel_SO::GetTimeTarget(const Race& race, const Ref<const ObjectiveBase>& objective, float authoredSeconds,
                                         const Ref<CarDatabase_SO>& car) {
    const int tier = TierIndexOf(race, objective);
    // Has to come before the test of the source: UsesModel is false outside the chapters, where
    // timed deliveries still take their limit from the track.
    if (tier < 0 && UsesTrackDeliveryTime(race)) return GetDeliveryTimeLimit(race, car);
    if (!UsesModel(race->raceCategoryListHolder, ProgressionValue::TimeTarget)) return authoredSeconds;
    // An objective that is no mastery tier has a model time in a time trial only.
    if (tier < 0 && race->GameMode() != GameMode::TimeTrial) return authoredSeconds;

    const bool isAnchored = IsAnchoredToPlayer(race);
    // AnchorVehiclePoint reads the car, so an empty one has to stop here.
    if (isAnchored && !car)
        throw TargetFault(race, Format("süre hedefi sürülen arabaya bağlı ({0} çapası), araba verilmedi.", GetAnchor(race)));
    // An anchored target follows the car's or the garage's strength and is computed per call; a
    // fixed one was computed with the table.
    const float main =
        isAnchored ? MainTimeTarget(race, AnchorVehiclePoint(race, car), GetRaceDifficulty(race)) : GetEntry(race).MainTimeTarget;
    // Happens for a tier whose race is no time trial and has no time objective. A comparison with
    // the NaN would be false, hence isnan.
    if (std::isnan(main)) throw TargetFault(race, "modelde süre hedefi yok (Time Trial değil, süre tier'ı yok).");
    return tier < 0 ? main : TierTimeTarget(race, main, tier);
}

// Tells a caller beforehand whether GetTimeTarget may ask for a car. It judges the race and not
// one objective, so it can say yes where a given objective would do without. IsAnchoredToPlayer
// comes last because it can throw.
bool ProgressionModel_SO::TimeTargetNeedsCar(const Race& race) const {
    return UsesTrackDeliveryTime(race) || (UsesModel(race->raceCategoryListHolder, ProgressionValue::TimeTarget) &&
                                           HasTimeTarget(race) && IsAnchoredToPlayer(race));
}

// --- deliveries ---

bool ProgressionModel_SO::IsTimedDelivery(const Race& race) {
    return race->GameMode() == GameMode::Delivery || race->GameMode() == GameMode::Ambulance;
}

bool ProgressionModel_SO::UsesTrackDeliveryTime(const Race& race) const {
    const auto& series = race->raceCategoryListHolder;
    // Chapter deliveries follow the source of their time targets; outside the chapters a timed
    // delivery needs no entry in sources.
    return IsTimedDelivery(race) &&
           (!series.As<ChapterRaceCategoryListHolder_SO>() || UsesModel(series, ProgressionValue::TimeTarget));
}

float ProgressionModel_SO::GetDeliveryTimeLimit(const Race& race, const Ref<CarDatabase_SO>& car) {
    // Asked for with a fixed anchor too, since the overload below reads the car before it looks at
    // the anchor.
    if (!car) throw TargetFault(race, "teslimat süresi sürülen arabaya bağlı, araba verilmedi.");
    // The limit is the time of a rival at offset 0, who has the race's full difficulty. At
    // difficulty 4 the default driver ratio makes 105 s out of 100 s.
    const float seconds = TrackSeconds(race, TargetVehiclePoint(race, AnchorVehiclePoint(race, car), 0));
    return RoundTime((1 + GhostDriverRatio(GetRaceDifficulty(race))) * seconds);
}

// --- risk ---

float ProgressionModel_SO::GetRiskScoreTarget(const Race& race, float authoredScore) {
    if (!UsesModel(race->raceCategoryListHolder, ProgressionValue::RiskScoreTarget)) return authoredScore;
    const RaceEntry& entry = GetEntry(race);
    // Uses the expected vehicle point, so the target stays the same whatever car is driven. At
    // difficulty 0, 100 s, 1000 points and medium traffic the defaults give 475 * 100 * 1 * 0.6 =
    // 28500.
    const float score = RiskScorePerSecond(entry.Difficulty) * TrackSeconds(race, entry.ExpectedVehiclePoint) *
                        RiskScoreVehiclePointFactor(entry.ExpectedVehiclePoint) *
                        RiskScoreTrafficMultiplier(race->ResolveTrafficDensity()) * riskScoreTargetMultiplier;
    return Round(score, 10);
}

float ProgressionModel_SO::RiskScoreVehiclePointFactor(float vehiclePoint) const {
    // 1000 points are the neutral mark with factor 1; 500 points give about 0.62 with the default
    // exponent.
    return std::pow(vehiclePoint / 1000, riskScoreVehiclePointExponent);
}

float ProgressionModel_SO::RiskScoreTrafficMultiplier(TrafficDensity density) const {
    const auto factor = std::ranges::find(riskScoreTrafficFactors, density, &RiskScoreTrafficFactor::Density);
    // A density without a factor is an error, so one that races use has to be in the list.
    if (factor == riskScoreTrafficFactors.end())
        throw std::logic_error(Format("[{0}] Risk Score: {1} yoğunluğunun çarpanı yok.", "ProgressionModel_SO", density));
    return factor->Multiplier;
}
