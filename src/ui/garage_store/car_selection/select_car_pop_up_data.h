// What the windows are told in which the player chooses a car.
#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class CarDatabase_SO;
class Race_SO_Base;
class RaceCategoryListHolder_SO;

class SelectCarPopUpData : public Object {
public:
    List<Ref<CarDatabase_SO>> carList;
    Ref<RaceCategoryListHolder_SO> raceCategoryListHolder;  // empty when all cars are listed
    int targetVp = -1;                                      // that the race demands; -1: none
    bool listAllAvailableCars = false;
    bool hideLockedCars = false;
    std::function<void()> onClickRace;  // in place of the usual start
    Ref<Race_SO_Base> race;
};
