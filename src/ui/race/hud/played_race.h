// What the screens of a race ask again and again.
#pragma once

#include "career/active_race/active_race_variables_holder.h"  // what is played
#include "career/catalogue/race.h"  // its objectives

class Objective;

inline ActiveRaceVariablesHolder_SO& ActiveRace() { return *ActiveRaceVariablesHolder_SO::Instance(); }
inline const Ref<Race_SO_Base>& PlayedRace() { return ActiveRace().PlayedRace; }

template <class Objective>
Ref<Objective> PlayedObjective() {
    return PlayedRace()->GetObjectiveByType<Objective>();
}
