#pragma once

#include "career/catalogue/race_types.h"
#include "engine/core/list.h"
#include "engine/core/object.h"
#include "engine/core/ordered_map.h"

class ActiveCarDravikVariablesHolder_SO;
class EventRewards_SO_Base;
class GameModeTrackHolder_SO;
class ObjectiveBase;
class PotentialReward;
class RaceCategoryListHolder_SO;
class Race_SO_Base;
class Track_SO;

// Makes the races of an event's series. It draws from the generator of chance, which the caller has seeded.
struct RaceSOListCreator {
    using Objectives = List<Ref<ObjectiveBase>>;

    Ref<EventRewards_SO_Base> eventRewardsSo;  // may be empty
    Ref<ActiveCarDravikVariablesHolder_SO> playerActiveCarDravikValuesHolder;
    Ref<GameModeTrackHolder_SO> gameModeTrackHolderSo;
    double entryFuelPrice = 1;
    OrderedMap<GameMode, Objectives> authoredObjectives;

    // A race for which there are no objectives or no track is left out. Races that the series has keep their progress.
    List<Ref<Race_SO_Base>> GetList(int raceCount, const Ref<RaceCategoryListHolder_SO>& category,
                                    const std::function<GameMode(int)>& gameModeAt) const;

    Objectives ObjectivesFor(GameMode gameMode) const;  // none: it cannot be made
    Ref<Track_SO> PickTrack(GameMode gameMode, CarClass carClass, List<Ref<Track_SO>>& used) const;
    List<Ref<PotentialReward>> GetPotentialRewards(const RaceCategoryListHolder_SO& category, int raceIndex, int raceCount) const;
};
