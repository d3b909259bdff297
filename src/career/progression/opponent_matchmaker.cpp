/*
 * Picks a car and an even upgrade level for each rival slot of a race, so that the rival's vehicle
 * points come close to a target derived from the player's car and the series' difficulty. PlanRace
 * turns the race into slot requests, and Plan passes them in order to one Matchmaking, which
 * chooses the car before PlanWithCar solves its level. Slot order matters, because each choice is
 * remembered and steers the later ones. Chance comes only from hashes of the race's and the
 * player's model names, so equal inputs lead to the same plan.
 */
#include "career/progression/opponent_matchmaker.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/chapter.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/progression/dynamic_difficulty.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/performance/car_stat_table.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/helpers/stable_hash.h"

DESCRIBE_ENUM(OpponentMatchStatus, Ok, ClampedWithinTolerance, Substituted, ClampedLocked, ClampedSubstitutionDisabled,
              ClampedNoCandidate);

namespace {

// Throws rather than returning null. The searches below ask for the profile of every car in the
// pool, so a single model without one stops the planning of any slot that gets as far as a search.
const Ref<CarPerformanceProfile_SO>& GetProfile(const Ref<CarDatabase_SO>& car) {
    const auto& model = car->carModelSO;
    if (!model->performanceProfile)
        throw std::logic_error(
            Format("[OpponentMatchmaker] {0} ({1}) modelinin performans profili yok.", car->name, model->name));
    return model->performanceProfile;
}

// The tolerance is a share of each bound, not a number of points: with 0.02, a range of 300 to 400
// accepts targets from 294 to 408.
bool Covers(CarStatTable_SO::Range range, float target, float tolerance) {
    return target >= range.min * (1 - tolerance) && target <= range.max * (1 + tolerance);
}

// Of cars with equal keys, the earlier one.
template <class KeyOf>
Ref<CarDatabase_SO> WithSmallestKey(const List<Ref<CarDatabase_SO>>& cars, KeyOf keyOf) {
    // An empty list gives null, which Choose takes as the sign to fall back on the nearest car.
    return cars.empty() ? nullptr : *std::ranges::min_element(cars, {}, keyOf);
}

// The choice for one race, slot after slot. Later slots avoid the models of earlier ones.
struct Matchmaking {
    using Car = Ref<CarDatabase_SO>;

    // The references point at the arguments of Plan, so a Matchmaking must not outlive that call.
    const OpponentMatchPlayer& player;
    const List<Car>& pool;
    int seed;
    const OpponentDifficultySettings_SO& settings;
    const CarStatTable_SO& statTable;
    List<Ref<CarModel_SO>> usedModels;

    CarStatTable_SO::Range RangeOf(const Car& car) const { return statTable.GetVehiclePointRange(GetProfile(car)); }

    // Null if no car in the pool reaches the target within the tolerance.
    Car FindCoveringCandidate(float target) const {
        List<Car> covering = pool;
        std::erase_if(covering, [&](const Car& car) { return !Covers(RangeOf(car), target, settings.reachTolerance); });
        return WithSmallestKey(covering, [&](const Car& car) {
            const auto& model = car->carModelSO;
            const float levelGap = std::abs(statTable.SolveUniformLevel(GetProfile(car), target) - player.AverageLevel);
            // Compared from left to right, with false before true: a model other than the
            // player's, then one not yet used, then the player's class, then the level closest to
            // the player's average. An unused car of another class therefore beats a used one of
            // the player's class, however well the latter's level fits. The hash decides only
            // between cars equal in all of that.
            return std::tuple(model == player.Model, usedModels.Contains(model), car->CarClass() != player.CarClass, levelGap,
                              OpponentMatchmaker::TieBreak(seed, *model));
        });
    }

    Car FindNearest(float target, const Car& authored) const {
        List<Car> all = pool;
        // The authored car competes even if the pool lacks it. Being first, it also wins against
        // another car of its own model with an equal key.
        if (authored) all.insert(all.begin(), authored);
        return WithSmallestKey(all, [&](const Car& car) {
            const auto& model = car->carModelSO;
            const auto range = RangeOf(car);
            // Points missing to the nearer end of the range, or 0 inside it: for 300 to 400, a
            // target of 450 gives 50.
            const float distance = std::max({range.min - target, target - range.max, 0.f});
            // Distance comes first here, so even the player's own model wins if it is strictly
            // nearer. Without an authored car the third entry is true for all and decides nothing.
            return std::tuple(distance, model == player.Model, !authored || model != authored->carModelSO,
                              usedModels.Contains(model), OpponentMatchmaker::TieBreak(seed, *model));
        });
    }

    // The order of the tests is the policy. An authored car that reaches the target stays, even if
    // its model is the player's or already used; a locked one stays however far off it is. An
    // empty slot skips these tests, so it is filled even where substitution is disabled, and also
    // reports Substituted when a covering car is found.
    std::pair<Car, OpponentMatchStatus> Choose(const OpponentSlotRequest& request) const {
        using enum OpponentMatchStatus;
        const Car& authored = request.AuthoredCar;
        const float target = request.TargetVehiclePoint;
        if (authored) {
            if (Covers(RangeOf(authored), target, 0)) return {authored, Ok};
            if (Covers(RangeOf(authored), target, settings.reachTolerance)) return {authored, ClampedWithinTolerance};
            if (request.Locked) return {authored, ClampedLocked};
            if (!settings.allowSubstitution) return {authored, ClampedSubstitutionDisabled};
        } else if (request.Locked) {
            throw std::logic_error("[OpponentMatchmaker] kilitli (boss) slotta araç yok.");
        }
        if (Car covering = FindCoveringCandidate(target)) return {covering, Substituted};
        // This may return the authored car itself, if nothing in the pool comes nearer.
        return {FindNearest(target, authored), ClampedNoCandidate};
    }

    OpponentSlotPlan PlanSlot(const OpponentSlotRequest& request) {
        const auto [car, status] = Choose(request);
        // Recorded for authored and locked cars too, not just for substitutes. The memory only
        // looks back: slot 0 may take a model that slot 1 has as its authored car.
        usedModels.push_back(car->carModelSO);
        return OpponentMatchmaker::PlanWithCar(player, request, car, status, settings, statTable);
    }
};

}  // namespace

// Uses the car's real vehicle points, while the four levels are reduced to their mean: 2, 3, 1 and
// 2 count as level 2. That mean only serves to compare level gaps between candidates.
OpponentMatchPlayer OpponentMatchPlayer::FromCar(const Ref<CarDatabase_SO>& car) {
    const auto& upgrades = car->carUpgradeVariablesHolder;
    const CarUpgradeLevels levels = upgrades->FinalUpgradeLevels();
    const float average = (levels.TopSpeed + levels.Acceleration + levels.Handling + levels.Brakes) / 4;
    return {car->carModelSO, car->CarClass(), upgrades->GetVehiclePoint(), average};
}

// Describes a player at a hypothetical level: the points come from the stat table, and the
// upgrades the car actually has are ignored.
OpponentMatchPlayer OpponentMatchPlayer::AtUniformLevel(const Ref<CarDatabase_SO>& car, float level,
                                                        const CarStatTable_SO& statTable) {
    return {car->carModelSO, car->CarClass(), statTable.GetVehiclePoint(GetProfile(car), CarUpgradeLevels::Uniform(level)),
            level};
}

bool OpponentMatchmaker::AppliesTo(const Ref<Race_SO_Base>& race) {
    return !race->aICarHolderList.empty() && race->GameMode() != GameMode::EscapeFromPolice &&
           race->raceCategoryListHolder->MakesUp(AIDynamicCreatedProperties::Upgrade);
}

// Without an opponent objective, slot 0 counts as the main rival.
int OpponentMatchmaker::GetOpponentIndex(const Ref<Race_SO_Base>& race) {
    const auto objective = race->GetObjectiveByType<IOpponentObjective>();
    return objective ? objective->OpponentIndex() : 0;
}

// Only the main rival of a chapter boss series is locked; the others in his race may be
// substituted.
bool OpponentMatchmaker::IsLockedSlot(const Ref<Race_SO_Base>& race, int slot, int opponentIndex) {
    return slot == opponentIndex && race->raceCategoryListHolder.As<ChapterBossRaceCategoryListHolder_SO>();
}

List<OpponentSlotPlan> OpponentMatchmaker::PlanRace(const Ref<CarDatabase_SO>& playerCar, const Ref<Race_SO_Base>& race) {
    return PlanRace(OpponentMatchPlayer::FromCar(playerCar), race);
}

List<OpponentSlotPlan> OpponentMatchmaker::PlanRace(const OpponentMatchPlayer& player, const Ref<Race_SO_Base>& race) {
    const auto difficulty = RaceConstants_SO::Instance()->GetCategoryDifficulty(race->raceCategoryListHolder);
    return PlanRace(player, race, *difficulty, GetOpponentIndex(race));
}

List<OpponentSlotPlan> OpponentMatchmaker::PlanRace(const OpponentMatchPlayer& player, const Ref<Race_SO_Base>& race,
                                                    const DynamicDifficulty& difficulty, int opponentIndex) {
    const auto& series = race->raceCategoryListHolder;
    // Replaying a race with the same car model gives the same seed, even after upgrades, so the
    // chance part of the difficulty stays put. All slots share the one Random01 drawn from it.
    const int seed = StableSeed(race->name, player.Model->name);
    const OpponentTargetContext context{.RaceProgress = DynamicDifficulty::RatioOf(race->raceIndex, series),
                                        .CategoryClass = series->carClass,
                                        .PlayerVehiclePoint = player.VehiclePoint,
                                        .Random01 = Random01(seed),
                                        .Settings = OpponentDifficultySettings_SO::Instance(),
                                        .Category = series,
                                        .GameMode = race->GameMode(),
                                        .PlayerClass = player.CarClass};
    List<OpponentSlotRequest> slots;
    for (int i = 0; i < race->aICarHolderList.Count(); ++i)
        slots.push_back({race->aICarHolderList[i]->carDatabase,
                         difficulty.GetOpponentTargetVehiclePoint(context, i - opponentIndex),
                         IsLockedSlot(race, i, opponentIndex)});
    return Plan(player, slots, AllCarsDatabase_SO::Instance()->InGameItems(), seed, *context.Settings,
                *CarStatTable_SO::Instance());
}

List<OpponentSlotPlan> OpponentMatchmaker::Plan(const OpponentMatchPlayer& player, const List<OpponentSlotRequest>& slots,
                                                const List<Ref<CarDatabase_SO>>& candidatePool, int seed,
                                                const OpponentDifficultySettings_SO& settings, const CarStatTable_SO& statTable) {
    // One instance serves all slots of the call, so used models carry over from slot to slot but
    // not from race to race. The plans come out in the order of the requests.
    Matchmaking matchmaking{player, candidatePool, seed, settings, statTable, {}};
    List<OpponentSlotPlan> plans;
    for (const OpponentSlotRequest& request : slots) plans.push_back(matchmaking.PlanSlot(request));
    return plans;
}

OpponentSlotPlan OpponentMatchmaker::PlanWithCar(const OpponentMatchPlayer& player, const OpponentSlotRequest& request,
                                                 const Ref<CarDatabase_SO>& car, OpponentMatchStatus status,
                                                 const OpponentDifficultySettings_SO& settings,
                                                 const CarStatTable_SO& statTable) {
    const float level = statTable.SolveUniformLevel(GetProfile(car), request.TargetVehiclePoint);
    // Computed back from the solved level instead of copying the target, so the plan shows what
    // the car really reaches. With the default ratios, a player at 400 points and a target of 440
    // give a TargetDifficulty of 3; a car that only gets to 412 has a Difficulty of 2.
    const float points = statTable.GetVehiclePoint(GetProfile(car), CarUpgradeLevels::Uniform(level));
    return {.AuthoredCar = request.AuthoredCar,
            .Car = car,
            .Level = level,
            .TargetVehiclePoint = request.TargetVehiclePoint,
            .VehiclePoint = points,
            .TargetDifficulty = settings.GetDifficulty(request.TargetVehiclePoint / player.VehiclePoint),
            .Difficulty = settings.GetDifficulty(points / player.VehiclePoint),
            .Status = status};
}

// The same test, tolerance included, by which Choose keeps an authored car.
bool OpponentMatchmaker::CanReach(const Ref<CarDatabase_SO>& car, float targetVehiclePoint,
                                  const OpponentDifficultySettings_SO& settings, const CarStatTable_SO& statTable) {
    return Covers(statTable.GetVehiclePointRange(GetProfile(car)), targetVehiclePoint, settings.reachTolerance);
}

int OpponentMatchmaker::StableSeed(std::string_view first, std::string_view second) {
    // The separator keeps different pairs apart: "ab" and "c" would otherwise hash like "a" and
    // "bc".
    return static_cast<int>(StableHash(std::string(first).append("|").append(second)));
}

float OpponentMatchmaker::Random01(int seed) {
    // The unsigned cast comes first, as a seed may be negative. Scaling by 2^-32 then maps the
    // hash to 0 to 1, with 0x80000000 giving 0.5; the very largest hashes round up to 1 as floats.
    return static_cast<float>(static_cast<uint32_t>(StableSeed(std::to_string(seed), "random"))) * 0x1p-32f;
}

// Mixing in the seed lets equal candidates rank differently from race to race. Cars of the same
// model get the same value, so between them the order of the list decides.
uint32_t OpponentMatchmaker::TieBreak(int seed, const CarModel_SO& model) {
    return static_cast<uint32_t>(StableSeed(std::to_string(seed), model.name));
}

std::string OpponentMatchmaker::Label(const Ref<CarDatabase_SO>& car) { return car->name + " [" + car->carModelSO->name + "]"; }

std::string OpponentMatchmaker::Describe(const OpponentSlotPlan& plan) {
    std::string authored = "boş slot";
    if (plan.AuthoredCar) {
        // The range is read from the shared stat table, even if the plan was made with another one
        // passed to Plan.
        const auto range = CarStatTable_SO::Instance()->GetVehiclePointRange(GetProfile(plan.AuthoredCar));
        authored = Format("{0} ({1:0}–{2:0} VP)", Label(plan.AuthoredCar), range.min, range.max);
    }
    // Left of the arrow stands what was asked for, right of it what was chosen; d is a difficulty
    // and L the solved level.
    return Format("{0}: {1}, hedef {2:0} VP (d {3:0.00}) → ", plan.Status, authored, plan.TargetVehiclePoint,
                  plan.TargetDifficulty) +
           Format("{0} L{1:0.00}, {2:0} VP (d {3:0.00})", Label(plan.Car), plan.Level, plan.VehiclePoint, plan.Difficulty);
}
