/*
 * Keeps the condition of a delivery, and picks the car it may be driven with. InitBeforeRace turns
 * the race's difficulty into a budget of heavy crashes and from it the condition that one such
 * crash costs. Crashes and scrapes are first weighed as fractions of a heavy crash, then pass
 * through DrainCondition, the one place where condition is lost and depletion noted. After
 * depletion no more damage is taken until RestoreAfterContinue or a new reset. The daily car is
 * chosen from the date alone and cached until the day changes outside a race.
 */
#include "race/objectives/delivery_objective.h"

#include "career/catalogue/race_cars.h"
#include "career/constants/race_rules.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/all_cars_database.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/online_time.h"
#include "race/scoring/crash_classifier.h"

DESCRIBE_ENUM(DeliveryDamageCause, None, Crash, Scrape, Cooling);
// Only the settings are listed. The running state, such as currentCondition, is set anew by
// ResetDamageState.
DESCRIBE(DeliveryObjective) {
    FIELD(subType);
    FIELD(dailyRandomCar);
    FIELD(dailyRandomCarClasses);
    FIELD(overrideCarDatabases);
    FIELD(startCondition);
    FIELD(failThreshold);
    FIELD(crashBudgetMultiplier);
    FIELD(coolingPerSec);
    FIELD(bpmBaseline);
    FIELD(bpmDanger);
    FIELD(maxHeartRateBpm);
    FIELD(shockThresholdBpm);
    FIELD(bpmRecoveryDelay);
    FIELD(bpmRecoveryPerSec);
}

// --- texts ---

std::string DeliveryObjective::LocalizeBaseKey() const { return "DELIVERY_" + StringHelper::ToUpperCase(EnumName(subType)); }

std::string DeliveryObjective::GetLocalizedUIText(const Ref<Race_SO_Base>&, std::string_view valueColor) const {
    // The threshold is a fraction and the text wants percent: 0.1 is shown as 10.
    return ObjectiveText(ColorizeValue(StringHelper::Score(failThreshold * 100), valueColor));
}

std::string DeliveryObjective::GetLocalizedStatusUIText(const Ref<Race_SO_Base>&) const {
    return StatusText(StringHelper::Score(failThreshold * 100));
}

// --- the car ---

namespace {

// The same on every machine, and untouched by the game's own chances.
List<int> ShuffledRound(int count, int64_t round) {
    List<int> order(count);
    std::iota(order.begin(), order.end(), 0);
    uint64_t state = static_cast<uint64_t>(round) * 0x9E3779B97F4A7C15 + 0x632BE59BD9B4E019;
    // Shuffles from the back: each place i swaps with one from 0 to i. The state comes from the
    // round number alone, so the same round gives the same order again.
    for (size_t i = order.size(); i-- > 1;) {
        state = (state ^ state >> 30) * 0xBF58476D1CE4E5B9;
        state = (state ^ state >> 27) * 0x94D049BB133111EB;
        state ^= state >> 31;
        std::swap(order[i], order[state % (i + 1)]);
    }
    return order;
}

}  // namespace

int DailyCandidate(int count, int64_t day) {
    // With 5 candidates, day 12 lies in round 2 and takes place 2 of its order. The count must not
    // be 0.
    List<int> order = ShuffledRound(count, day / count);
    // A round may open with the candidate that closed the one before, and then its first two
    // places change. With three or more candidates this leaves the last place alone, so the next
    // round can compare with the plain shuffle.
    if (count >= 2 && order.front() == ShuffledRound(count, day / count - 1).back()) std::swap(order[0], order[1]);
    return order[day % count];
}

Ref<CarDatabase_SO> DeliveryObjective::PickDailyCar(int64_t day) const {
    const AllCarsDatabase_SO& cars = *AllCarsDatabase_SO::Instance();
    const List<Ref<CarDatabase_SO>> prizes = RaceRewardCars::Collect();
    List<Ref<CarDatabase_SO>> candidates = cars.InGameItems();
    std::erase_if(candidates, [&](const Ref<CarDatabase_SO>& car) {
        // The null test must stay first, as the others read the car. Cars that races give as
        // prizes are left out.
        return !car || !dailyRandomCarClasses.Contains(car->CarClass()) ||
               cars.removedCarManufacturers.Contains(car->Manufacturer()) || prizes.Contains(car);
    });
    // DailyCandidate divides by the count, so an empty list has to leave here.
    if (candidates.empty()) return {};
    // The day picks an index, so the order must not depend on how the catalogue happens to list
    // its cars.
    std::ranges::sort(candidates, {}, [](const Ref<CarDatabase_SO>& car) { return car->id; });
    return candidates[DailyCandidate(candidates.Count(), day)];
}

Ref<CarDatabase_SO> DeliveryObjective::DailyRandomCar() const {
    if (!dailyRandomCar) return {};
    const int64_t day = OnlineTime::Instance().Now().Ticks() / TimeSpan::kDay;
    const bool isDriven = GlobalVariablesHolder_SO::Instance()->IsRaceScene;  // midnight takes it from nobody
    // A day that found no car leaves the cache empty, and the next call tries again.
    if (dailyCar && (day == dailyCarDay || isDriven)) return dailyCar;

    const Ref<CarDatabase_SO> picked = PickDailyCar(day);
    dailyCarDay = day;
    // The reset and the unlocking below are done to the clone, not to the catalogue's entry.
    dailyCar = picked ? picked->CloneForRace() : nullptr;
    if (dailyCar) {
        dailyCar->SetToDefaultValues();
        dailyCar->UnlockDirect();
    }
    return dailyCar;
}

List<Ref<CarDatabase_SO>> DeliveryObjective::PlayerCarOptions() const {
    // The daily car goes before the fixed list, which serves only when there is none.
    if (const Ref<CarDatabase_SO> daily = DailyRandomCar()) return {daily};
    List<Ref<CarDatabase_SO>> options = overrideCarDatabases;
    // Empty slots would otherwise count as options and restrict the choice to nothing.
    std::erase(options, nullptr);
    return options;
}

Ref<CarDatabase_SO> DeliveryObjective::PlayerCarOverride() const {
    const List<Ref<CarDatabase_SO>> options = PlayerCarOptions();
    // Only a single option is forced on the player; among several he chooses himself.
    return options.size() == 1 ? options.front() : nullptr;
}

// --- the condition ---

void DeliveryObjective::InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                                       const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) {
    ObjectiveBase::InitBeforeRace(series, race, car, track);
    ResetDamageState(GetCrashBudget(race, car));
}

float DeliveryObjective::ModelCrashBudget(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) const {
    ProgressionModel_SO& model = *ProgressionModel_SO::Instance();
    return model.CrashBudget(model.PlayerDifficulty(race, car)) * crashBudgetMultiplier;
}

float DeliveryObjective::ModelCrashBudget(const Ref<Race_SO_Base>& race) const {
    ProgressionModel_SO& model = *ProgressionModel_SO::Instance();
    return model.CrashBudget(model.GetRaceDifficulty(race)) * crashBudgetMultiplier;
}

void DeliveryObjective::ResetDamageState(float budget) {
    crashBudget = budget;
    // Has to follow the new budget and come before any damage, which is all priced with it.
    conditionPerHeavyCrash = ConditionPerCrash(startCondition, failThreshold, budget);
    Recover(startCondition);
    lowestCondition = startCondition;
    crashCount = continuesUsed = 0;
    crashDamage = scrapeSeconds = 0;
}

// Shared by the reset and the continue. It leaves lowestCondition and the crash totals alone, so
// after a continue PeakBpm still shows the worst moment.
void DeliveryObjective::Recover(float condition) {
    currentCondition = condition;
    isConditionDepleted = mergedCrashCounted = false;
    depletedBy = DeliveryDamageCause::None;
    timeSinceDrain = mergedCrashSeverity = 0;
}

float DeliveryObjective::ConditionPerCrash(float start, float failThreshold, float budget) {
    // From 1 down to 0.1 with a budget of 3, each heavy crash costs 0.3. The lower bound keeps a
    // budget of 0 from dividing by zero.
    return (start - failThreshold) / std::max(budget, 0.01f);
}

float DeliveryObjective::SourceFactor(CrashSource source, const CrashSettings& settings) {
    // Only props have a factor of their own; other sources count in full.
    return source == CrashSource::Prop ? settings.propDamageFactor : 1;
}

float DeliveryObjective::CrashSeverity(const CrashInfo& crash, const CrashSettings& settings) {
    return settings.Severity(crash.ImpactDeltaVKmh) * settings.MassFactor(crash.MassKg) * SourceFactor(crash.Source, settings);
}

float DeliveryObjective::ScrapeSeverity(float seconds, const CrashInfo& window, const CrashSettings& settings) {
    // At 0.2 of a crash per second, 2 s of scraping with both factors at 1 weigh as much as 0.4 of
    // a heavy crash.
    return settings.scrapeCrashFractionPerSecond * seconds * settings.MassFactor(window.MassKg) *
           SourceFactor(window.Source, settings);
}

// One crash may be reported several times as it goes on. It costs as much as its worst report.
bool DeliveryObjective::ApplyCrash(const CrashInfo& crash, const CrashSettings& settings) {
    if (!CanTakeDamage()) return false;
    if (!crash.IsMergedFollowUp) {
        mergedCrashSeverity = 0;
        mergedCrashCounted = false;
    }
    const float severity = CrashSeverity(crash, settings);
    // Reports of 0.4, 0.7 and 0.6 for one crash cost 0.4, then 0.3, then nothing.
    const float worse = severity - mergedCrashSeverity;
    if (worse <= 0) return false;
    mergedCrashSeverity = severity;
    crashDamage += worse;
    // The crash is counted at its first report that costs something, and later ones add only
    // damage.
    if (!std::exchange(mergedCrashCounted, true)) ++crashCount;

    const bool depleted = DrainCondition(worse * conditionPerHeavyCrash, DeliveryDamageCause::Crash);
    if (CrashClassifier::LogToConsole)
        LogInfo(
            Format("[Hasar] teslimat: {0} → +{1:0.00} kaza (şiddet {2:0.00}), kondisyon %{3:0.0}, kalan hak {4:0.00}/{5:0.00}",
                   crash, worse, severity, currentCondition * 100, RemainingCrashes(), crashBudget));
    return depleted;
}

bool DeliveryObjective::ApplyScrape(float seconds, const CrashInfo& window, const CrashSettings& settings) {
    if (!CanTakeDamage() || seconds <= 0) return false;
    // Scraping has its own total and does not enter crashCount or crashDamage.
    scrapeSeconds += seconds;
    return DrainCondition(ScrapeSeverity(seconds, window, settings) * conditionPerHeavyCrash, DeliveryDamageCause::Scrape);
}

bool DeliveryObjective::DrainCondition(float amount, DeliveryDamageCause cause) {
    // A loss of 0 ends here, before the timer is reset, so it does not interrupt a patient's
    // recovery.
    if (amount <= 0 || !CanTakeDamage()) return false;
    currentCondition = Clamp01(currentCondition - amount);
    lowestCondition = std::min(lowestCondition, currentCondition);
    timeSinceDrain = 0;
    // Exactly at the threshold the delivery still holds. Once below it, CanTakeDamage blocks
    // further calls, so the cause stays that of the decisive loss.
    if (currentCondition >= failThreshold) return false;
    depletedBy = cause;
    return isConditionDepleted = true;
}

void DeliveryObjective::TickRecovery(float deltaTime) {
    // Only a patient recovers; cargo keeps its damage.
    if (subType != DeliverySubType::Ambulance || bpmRecoveryPerSec <= 0) return;
    if (IsTerminallyFailed || currentCondition >= startCondition) return;
    timeSinceDrain += deltaTime;
    if (timeSinceDrain < bpmRecoveryDelay) return;
    // Converts heart rate to condition: with the defaults 0.9 over 100 bpm is 0.009 per bpm, so 3
    // bpm per second give back 0.027 per second. The lower bound of 1 keeps equal rates from
    // dividing by zero.
    const float conditionPerBpm = (1 - failThreshold) / std::max(maxHeartRateBpm - bpmBaseline, 1.f);
    currentCondition = std::min(startCondition, currentCondition + bpmRecoveryPerSec * conditionPerBpm * deltaTime);
}

float DeliveryObjective::RestoredCondition(float restoreCrashes) const {
    // At 0.3 per crash and a threshold of 0.1, one restored crash gives 0.4. More than the start
    // is never given.
    return std::min(startCondition, failThreshold + conditionPerHeavyCrash * restoreCrashes);
}

void DeliveryObjective::RestoreAfterContinue(float restoreCrashes) {
    // A final failure cannot be undone by a continue, and none is counted for it.
    if (IsTerminallyFailed) return;
    Recover(RestoredCondition(restoreCrashes));
    ++continuesUsed;
}

float DeliveryObjective::RemainingCrashes() const {
    // A condition of 0.7 with 0.3 per crash leaves 2. Below the threshold the result is negative,
    // and the lower bound covers a start equal to the threshold, where a crash costs 0.
    return (currentCondition - failThreshold) / std::max(conditionPerHeavyCrash, 0.0001f);
}
