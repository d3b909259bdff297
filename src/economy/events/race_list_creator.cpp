/*
 * Builds the races of one series slot by slot: the callback names a game mode, the mode gives
 * objectives, then a track is drawn, and all of it goes into a new race or one the series already
 * has. Slots that lack objectives or a track leave no gap in the numbering. Each track picked
 * takes one draw from Random, so changing the order or number of picks changes the list that a
 * given seed yields.
 */
#include "economy/events/race_list_creator.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/game_mode_info.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/progression/progression_model.h"
#include "economy/events/event_rewards.h"
#include "engine/math/random.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/reward.h"
#include "race/objectives/objectives.h"
#include "race/track/track_lists.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

// The list is made at full length with empty references, and the loop then gives each slot a
// holder of its own. The mode's AICount decides the length.
List<Ref<AICarHolder>> CreateAiCarHolders(GameMode gameMode) {
    List<Ref<AICarHolder>> holders(static_cast<size_t>(GameModeInfo::GetInfo(gameMode).AICount));
    for (auto& holder : holders) holder = New<AICarHolder>();
    return holders;
}

// An existing race is found by its index within the series and changed in place, so whoever holds
// that object sees the new values. Entries that are not a Race_SO fail the cast and are passed
// over.
Ref<Race_SO> UpdateOrCreate(const Race_SO::Variables& variables) {
    for (const auto& known : variables.series->raceSOList)
        if (const auto race = known.As<Race_SO>(); race && race->raceIndex == variables.raceIndex) {
            race->SetInstanceVariables(variables);
            return race;
        }
    return Race_SO::CreateInstance(variables);
}

}  // namespace

List<Ref<Race_SO_Base>> RaceSOListCreator::GetList(int raceCount, const Ref<RaceCategoryListHolder_SO>& category,
                                                   const std::function<GameMode(int)>& gameModeAt) const {
    List<Ref<Race_SO_Base>> races;
    List<Ref<Track_SO>> usedTracks;
    for (int i = 0; i < raceCount; ++i) {
        // The mode is asked for by slot, while the race is numbered by how many were made. With
        // slots 0, 1 and 2 and slot 1 left out, slot 2 becomes race 1.
        const GameMode gameMode = gameModeAt(i);
        const Objectives objectives = ObjectivesFor(gameMode);
        // Without objectives no track is picked, so the slot neither takes a draw nor marks a
        // track as used.
        const auto track = objectives.empty() ? nullptr : PickTrack(gameMode, category->carClass, usedTracks);
        if (!track) continue;
        // Both calls of races.Count() are evaluated before push_back lengthens the list, so the
        // index and the rewards belong to the same race.
        races.push_back(UpdateOrCreate({.series = category,
                                        .raceIndex = races.Count(),
                                        .gameModeHolder = {gameMode, objectives},
                                        .entryPrice = New<FuelCurrency>(entryFuelPrice),
                                        .requirements = {{CarClassRequirement::CreateInstance(category->carClass)}},
                                        .track = track,
                                        .aICarHolders = CreateAiCarHolders(gameMode),
                                        .rewards = GetPotentialRewards(*category, races.Count(), raceCount)}));
    }
    return races;
}

RaceSOListCreator::Objectives RaceSOListCreator::ObjectivesFor(GameMode gameMode) const {
    const Objectives* authored = authoredObjectives.Find(gameMode);
    // One empty entry rejects the whole authored list, and the mode falls back to the objectives
    // below.
    if (authored && !authored->empty() && !authored->Contains(nullptr)) return *authored;
    const auto& player = playerActiveCarDravikValuesHolder;
    switch (gameMode) {
        case GameMode::HeadToHead: return {BeatOpponentObjective::CreateInstance(0, player->position)};
        case GameMode::TimeTrial: return {TimeTrialObjective::CreateInstance(player->raceFinishTime)};
        case GameMode::StandardStreetRace: return {FinishFirstObjective::CreateInstance(player->position)};
        // Other modes can only be raced with authored objectives.
        default: return {};
    }
}

// No track comes again before all have come.
Ref<Track_SO> RaceSOListCreator::PickTrack(GameMode gameMode, CarClass carClass, List<Ref<Track_SO>>& used) const {
    const auto* listed = gameModeTrackHolderSo ? gameModeTrackHolderSo->GameModeTrackSoDict().Find(gameMode) : nullptr;
    if (!listed) return {};
    // Candidates are all tracks the class can play in this mode; fresh are those among them not
    // yet used in this list.
    List<Ref<Track_SO>> candidates, fresh;
    for (const auto& entry : listed->tracks) {
        if (!entry.track || !entry.IsClassPlayable(carClass)) continue;
        candidates.push_back(entry.track);
        if (!used.Contains(entry.track)) fresh.push_back(entry.track);
    }
    if (candidates.empty()) return {};
    // With tracks A and B both used, a new round begins and either may be drawn. The used list is
    // shared by all modes of one GetList call, so clearing it forgets the tracks of the other
    // modes too.
    if (fresh.empty()) {
        used.clear();
        fresh = candidates;
    }
    // emplace_back returns the entry it added, so the track is marked as used and returned in one
    // step.
    return used.emplace_back(fresh[Random::Range(0, fresh.Count())]);
}

List<Ref<PotentialReward>> RaceSOListCreator::GetPotentialRewards(const RaceCategoryListHolder_SO& category, int raceIndex,
                                                                  int raceCount) const {
    // A missing rewards asset, like a missing reward below, gives an empty list; the race is still
    // made.
    if (!eventRewardsSo) return {};
    const float progress = ProgressionModel_SO::Progress(raceIndex, raceCount);
    const auto reward = eventRewardsSo->GetReward(category.carClass, category.raceCategory, raceIndex, progress);
    if (!reward) return {};
    return {New<PotentialReward>(reward, 100.f, false)};
}
