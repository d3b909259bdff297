#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class CarDatabase_SO;
class Race_SO_Base;

// Which car the player drives in a race: the one from his garage, unless an objective has something to say.
class RacePlayerCarResolver {
public:
    static Ref<CarDatabase_SO> Resolve(const Ref<const Race_SO_Base>& race, const Ref<CarDatabase_SO>& garageCar);
    static Ref<CarDatabase_SO> GetRegularPlayerCar(const Ref<CarDatabase_SO>& candidate);  // it, or else the active car
    static bool IsRegularPlayerCar(const Ref<CarDatabase_SO>& car);                        // one that can be owned
    static bool IsLent(const Ref<CarDatabase_SO>& car);                                    // for a race: he does not own it
    static bool ForcesCar(const Ref<Race_SO_Base>& race);
    static bool IsObjectivePlayerCar(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car);
    static bool IsAllowedByObjectiveOptions(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car);
};

class RaceRewardCars {
public:
    static List<Ref<CarDatabase_SO>> Collect();  // that races of the regular series give as a card, each once
};
