/*
 * Builds one complete race of the career from the plans of the career, its chapter and its series.
 * The constructor looks up what the other methods share: the kind of race, the chapter and the car
 * the player is expected to drive. Make then creates the race and fills it in, from track and
 * traffic through rules and rivals to requirements and rewards. The shared fields do not change
 * afterwards, so a track or a traffic density that is asked for again, as for a time limit, is the
 * one the race has. A missing track or boss avatar ends the making with a ContentError.
 */
#include "career/plan/race_maker.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/game_mode_info.h"
#include "career/catalogue/random_track_race.h"
#include "career/constants/race_constants.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/progression/opponent_matchmaker.h"
#include "career/progression/progression_model.h"
#include "career/progression/track_time_model.h"
#include "career/track.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/performance/car_stat_table.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/reward.h"
#include "race/objectives/delivery_objective.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

// The asset name is the three parts joined, so "Long" and 1 give the road's name followed by
// Long1. Callers never get an empty track.
Ref<Track_SO> StretchOf(const std::string& road, std::string_view length, int number) {
    const std::string name = Format("{0}{1}{2}", road, length, number);
    auto track = Assets::Load<Track_SO>(name);
    if (!track) throw ContentError("the career needs the track " + name);
    return track;
}

// Value is deduced from both arguments, which must agree: the literal 1 fits only an int field.
template <class Requirement, class Value>
Ref<Requirement_Base> Requiring(Value Requirement::*field, Value value) {
    auto requirement = New<Requirement>();
    *requirement.*field = value;
    return requirement;
}

}  // namespace

// chapterIndex must be declared before chapter and referenceCar in the class, because both are
// looked up with it. index counts from 0 and must lie within plan.races.
RaceMaker::RaceMaker(const CareerPlan& career, const SeriesPlan& plan, Ref<ChapterRaceCategoryListHolder_SO> series, int index)
    : career(career),
      plan(plan),
      series(series),
      index(index),
      kind(plan.races[index]),
      chapterIndex(series->chapterHolderSo->chapterIndex),
      chapter(*career.chapters[chapterIndex]),
      referenceCar(ProgressionModel_SO::Instance()->chapters[chapterIndex].ReferenceCar) {}

Ref<Race_SO_Base> RaceMaker::Make() const {
    const Ref<Race_SO_Base> race = NewRace();
    race->name = Format("{0}_R{1}", series->id, index + 1);
    race->isStatic = true;
    race->SetRaceCategory(series, index);
    race->overrideTrafficDensity = true;
    race->trafficDensity = Traffic();
    race->gameModeHolder = Rules();
    // The rules are set before this, because the number of rivals follows from the game mode.
    race->aICarHolderList = Rivals(race->GameMode());
    race->requirements = Requirements();
    race->entryPrices = {plan.entryPrice};
    race->isGoldSkipDisabled = true;
    race->rewards = Rewards();
    race->givesSubscribers = plan.givesSubscribers;
    if (plan.starMode == RaceStarMode::Mastery)
        race->masteryTiers = {{InTime(), LocalCurrencyType::CASH}, {InTime(), LocalCurrencyType::GOLD}};
    // Needs the finished rival list. In a plain duel Boss has returned nothing, so the cast finds
    // no boss and the boss car stays unset as well.
    if (const auto story = race.As<Race_SO_Career>(); story && race->GameMode() == GameMode::HeadToHead) {
        story->bossDriverSo = race->aICarHolderList[0]->driver.As<Boss_Driver_SO>();
        if (story->bossDriverSo) story->bossCarSo = race->aICarHolderList[0]->carDatabase;
    }
    return race;
}

float RaceMaker::Progress() const { return ProgressionModel_SO::Progress(index, plan.races.Count()); }
float RaceMaker::ExpectedPoints() const {
    return ProgressionModel_SO::Instance()->ExpectedVehiclePointAt(chapterIndex, Progress());
}

// --- where ---

Ref<Race_SO_Base> RaceMaker::NewRace() const {
    // A free ride gets a list with one long stretch of each road instead of a single track. The
    // number follows the chapter: 0 for chapters 0 and 2, 1 for chapter 1.
    if (kind == RaceKind::FreeRide) {
        auto race = New<RandomTrack_Race_SO>();
        for (const std::string& road : career.roads) race->trackList.push_back(StretchOf(road, "Long", chapterIndex % 2));
        return race;
    }
    const Ref<Race_SO> race = IsStory() ? New<Race_SO_Career>() : New<Race_SO>();
    race->track = Track();
    return race;
}

// Story races go round the chapter's own roads, the others round the career's roads, shifted by
// one for each chapter: with 5 roads, chapter 3 and index 4 give road (3 + 4) % 5 = 2. Neither
// list may be empty, as its count is the divisor.
Ref<Track_SO> RaceMaker::Track() const {
    const std::string& road = IsStory() ? chapter.storyRoads[index % chapter.storyRoads.Count()]
                                        : career.roads[(chapterIndex + index) % career.roads.Count()];
    const bool isSlow = kind == RaceKind::Cargo || kind == RaceKind::Ambulance || kind == RaceKind::Risk;
    return StretchOf(road, isSlow ? "Short" : kind == RaceKind::CarOfTheDay ? "Long" : chapter.stretch, index % 2);
}

TrafficDensity RaceMaker::Traffic() const {
    return kind == RaceKind::Risk ? chapter.riskTraffic : chapter.traffic;
}

// --- what it asks: times and scores that are not set here come from the progression model ---

GameModeHolder RaceMaker::Rules() const {
    const auto& place = career.playerVariables->position;
    // There is no default case: a free ride breaks out to the last return, and a new kind without
    // a case of its own would end there too, without objectives.
    switch (kind) {
        case RaceKind::Duel:
        case RaceKind::Lieutenant:
        case RaceKind::Leader: return {GameMode::HeadToHead, {BeatOpponentObjective::CreateInstance(0, place)}};
        case RaceKind::Street: return {GameMode::StandardStreetRace, {FinishFirstObjective::CreateInstance(place)}};
        case RaceKind::Rivalry:
            return {GameMode::StandardStreetRace,
                    {FinishFirstObjective::CreateInstance(place), BeatOpponentObjective::CreateInstance(0, place)}};
        case RaceKind::Time: return {GameMode::TimeTrial, {InTime()}};
        // Risk races and chases get their seconds now from TimeLimit, while timed races and
        // deliveries take InTime and leave the seconds open.
        case RaceKind::Risk: return {GameMode::RiskScore, {New<RiskScoreObjective>(), TimeLimit()}};
        case RaceKind::Traps: return {GameMode::SpeedTrap, {TrapTarget()}};
        case RaceKind::Pizza: return {GameMode::Delivery, {Delivery(DeliverySubType::Pizza), InTime()}};
        case RaceKind::Taxi: return {GameMode::Delivery, {Delivery(DeliverySubType::Taxi), InTime()}};
        case RaceKind::Cargo: return {GameMode::Delivery, {Delivery(DeliverySubType::Cargo, career.van), InTime()}};
        case RaceKind::CarOfTheDay: return {GameMode::Delivery, {Delivery(DeliverySubType::CarDelivery), InTime()}};
        case RaceKind::Ambulance:
            return {GameMode::Ambulance, {Delivery(DeliverySubType::Ambulance, career.ambulance), InTime()}};
        case RaceKind::Chase: {
            auto escape = New<EscapeFromPoliceObjective>();
            escape->policeBehaviorProfiles = career.policeProfiles;
            return {GameMode::EscapeFromPolice, {escape, TimeLimit()}};
        }
        case RaceKind::FreeRide: break;
    }
    return {GameMode::FreeRide, {}};
}

Ref<TimeTrialObjective> RaceMaker::InTime() const {
    return TimeTrialObjective::CreateInstance(career.playerVariables->raceFinishTime);
}

// Multiplies the seconds an AI needs on this track, with these points and this traffic, by the
// career's factor and rounds up to a whole second: 80.2 s and a factor of 1.25 make 100.25, so
// 101.
Ref<ObjectiveBase> RaceMaker::TimeLimit() const {
    const float seconds = ProgressionModel_SO::Instance()->TrackTime().AiSeconds(Track(), ExpectedPoints(), Traffic());
    auto limit = InTime();
    limit->targetFinishSeconds = std::ceil(seconds * career.timeLimitFactor);
    return limit;
}

// The same model as in TimeLimit, asked with the traps and their start margin, also yields an
// average speed at the traps. 180 km/h and a factor of 0.9 give 162 before rounding.
Ref<ObjectiveBase> RaceMaker::TrapTarget() const {
    const SpeedTrapSettings& traps = RaceConstants_SO::Instance()->speedTrap;
    const auto run = ProgressionModel_SO::Instance()->TrackTime().AiSeconds(Track(), ExpectedPoints(), Traffic(), traps.trapCount,
                                                                            traps.startMarginMeters);
    auto target = New<SpeedTrapObjective>();
    target->targetAverageSpeedKmh =
        ProgressionModel_SO::Round(run.trapAverageKmh * career.trapSpeedFactor, static_cast<float>(traps.trapTargetRoundingKmh));
    return target;
}

// A car is passed only for jobs with a vehicle of their own, the van and the ambulance. Without
// one the override list is left alone.
Ref<ObjectiveBase> RaceMaker::Delivery(DeliverySubType subType, const Ref<CarDatabase_SO>& car) const {
    auto delivery = New<DeliveryObjective>();
    delivery->subType = subType;
    delivery->dailyRandomCar = subType == DeliverySubType::CarDelivery;
    if (subType == DeliverySubType::Pizza) delivery->coolingPerSec = career.pizzaCoolingPerSec;
    if (car) delivery->overrideCarDatabases = {car};
    return delivery;
}

// --- against whom: what is left empty is filled before each start ---

List<Ref<AICarHolder>> RaceMaker::Rivals(GameMode mode) const {
    const bool isChase = kind == RaceKind::Chase;
    // A chase takes its number of cars from the chapter, any other race from its game mode. The
    // slots start as empty references, and the loop gives each a holder.
    List<Ref<AICarHolder>> rivals(isChase ? chapter.patrolCount : GameModeInfo::GetInfo(mode).AICount);
    for (auto& rival : rivals) {
        rival = New<AICarHolder>();
        rival->CarPlayerType = CarPlayerType::AI;
        if (!isChase) continue;
        rival->driver = career.patrolDriver;
        rival->carDatabase = chapter.patrolCar;
    }
    // Only slot 0 is filled here, and a mode without rivals has no such slot. The driver can still
    // be empty afterwards, since Boss answers only for leaders and lieutenants.
    if (IsStory() && !isChase && !rivals.empty()) {
        rivals[0]->driver = IsVeryFirst() ? FirstRival() : Ref<Driver_SO>(Boss());
        rivals[0]->carDatabase = StoryRivalCar();
    }
    return rivals;
}

// Changes the career's own driver object and returns that object, not a copy. The const on career
// does not reach through the Ref.
Ref<Driver_SO> RaceMaker::FirstRival() const {
    constexpr const char* kPlainFrame = "0";
    career.firstRival->userProfileAvatar = AllUserProfileAvatars_SO::Instance()->FindItemById(career.firstRivalAvatar);
    career.firstRival->userProfileAvatarFrame = AllUserProfileAvatarFrames_SO::Instance()->FindItemById(kPlainFrame);
    return career.firstRival;
}

// The id is both the driver's name and the key of his avatar, so each leader and lieutenant needs
// an avatar with the same id.
Ref<Boss_Driver_SO> RaceMaker::Boss() const {
    if (kind != RaceKind::Leader && kind != RaceKind::Lieutenant) return {};
    const std::string& id = kind == RaceKind::Leader ? chapter.leader : chapter.lieutenant;
    auto boss = New<Boss_Driver_SO>();
    boss->name = id;
    boss->userProfileAvatar = AllUserProfileAvatars_SO::Instance()->FindItemById(id);
    if (!boss->userProfileAvatar) throw ContentError(chapter.name + ": there is no avatar " + id);
    constexpr const char *kGoldFrame = "7", *kSilverFrame = "3";
    boss->userProfileAvatarFrame =
        AllUserProfileAvatarFrames_SO::Instance()->FindItemById(kind == RaceKind::Leader ? kGoldFrame : kSilverFrame);
    return boss;
}

// The main rival of a story race keeps his car whatever the player drives, so it is chosen here, for the player that is expected.
Ref<CarDatabase_SO> RaceMaker::StoryRivalCar() const {
    if (IsVeryFirst()) return career.firstRivalCar;
    // The leader drives the very car that Rewards gives out for beating him.
    if (kind == RaceKind::Leader) return chapter.prize;
    const auto& settings = *OpponentDifficultySettings_SO::Instance();
    const float difficulty = ProgressionModel_SO::Instance()->FindRules(plan.category)->Difficulty.At(Progress());
    // The rival's strength is a share of the player's expected points: 400 points and a ratio of
    // 0.95 ask for a car of 380.
    const OpponentSlotRequest request{.TargetVehiclePoint = ExpectedPoints() * settings.GetVehiclePointRatio(difficulty)};
    const OpponentMatchPlayer player{referenceCar->carModelSO, series->carClass, ExpectedPoints(),
                                     CarUpgradeLevels::MaxLevel * Progress()};
    // The pool is a separate list, so the removals leave the database alone. They keep the rival
    // out of the car the player is expected to drive and out of the leader's prize car.
    auto pool = AllCarsDatabase_SO::Instance()->InGameItems();
    pool.Remove(referenceCar);
    pool.Remove(chapter.prize);
    return OpponentMatchmaker::Plan(player, {request}, pool, index, settings, *CarStatTable_SO::Instance())[0].Car;
}

// --- for whom, and for what ---

RequirementAndLogicalOperator RaceMaker::Requirements() const {
    if (kind == RaceKind::FreeRide) return {};
    const SponsorDemand demand = plan.demands.empty() ? SponsorDemand::None : plan.demands[index];
    RequirementAndLogicalOperator all;
    auto& list = all.requirementList;
    if (demand == SponsorDemand::OtherModel) {
        // Any one of the listed models is enough. A class requirement in the same list would let
        // the reference car in again, hence the early return.
        all.orOperator = true;
        for (const auto& car :
             CarDatabaseListHelper::FilterByClass(AllCarsDatabase_SO::Instance()->InGameItems(), series->carClass))
            if (car != referenceCar) list.push_back(Requiring(&CarModelRequirement::model, car->CarModel()));
        return all;
    }

    list.push_back(CarClassRequirement::CreateInstance(series->carClass));
    if (demand == SponsorDemand::Customized) {
        list.push_back(Requiring(&CarCustomizationRequirement::minCustomizationCount, 1));
        if (chapterIndex == 0) list.push_back(Requiring(&CarGroupRequirement::carGroup, CarGroup::StarterCars));
    }
    if (demand == SponsorDemand::CashCarMaker)
        list.push_back(Requiring(&CarManufacturerRequirement::manufacturer, chapter.cashCar->Manufacturer()));
    if (kind == RaceKind::Leader) {
        auto strength = New<VPRequirement>();
        strength->carClass = series->carClass;
        strength->requiredCarUpgradeLevel = career.leaderLevel;
        // Rounded down to a full ten, so 347 becomes 340 and the demand never exceeds what the
        // reference car has at leaderLevel.
        strength->vP = FloorToInt(ProgressionModel_SO::UniformVehiclePoint(referenceCar, career.leaderLevel) / 10) * 10;
        list.push_back(strength);
    }
    return all;
}

List<Ref<PotentialReward>> RaceMaker::Rewards() const {
    List<Ref<PotentialReward>> rewards;
    const auto add = [&](const Ref<Reward_Base>& reward, float chance) {
        rewards.push_back(New<PotentialReward>(reward, chance, false));
    };
    if (kind == RaceKind::Leader) add(Reward_Base::FromWords("car " + chapter.prize->name), 100);
    // The list is keyed by the series key and the race number counted from 1, so index 0 looks for
    // the key followed by 1. A race without an entry adds nothing here.
    if (const auto* listed = chapter.rewards.Find(Format("{0} {1}", plan.key, index + 1)))
        for (const auto& reward : *listed) add(reward, 100);
    if (plan.commonPartChance > 0) {
        // Successive races go through the upgrade lines in turn and start again after the last
        // one.
        const CarUpgradeType line = kCarUpgradeTypes[static_cast<size_t>(index) % kCarUpgradeTypes.size()];
        add(Reward_Base::FromWords(Format("part Part_{0}_{1}_Common", series->carClass, line)), plan.commonPartChance);
    }
    return rewards;
}
