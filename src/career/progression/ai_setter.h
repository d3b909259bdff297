#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class AICarHolder;
class CarDatabase_SO;
class DynamicDifficulty;
class RaceCategoryListHolder_SO;
class Race_SO_Base;

// Prepares the rivals of a race: cars, levels, looks and names, as far as the series leaves them open. Every car is a copy for
// this one race.
class AISetterManager : public Object {
public:
    AISetterManager(Ref<RaceCategoryListHolder_SO> series, Ref<DynamicDifficulty> difficulty);

    List<Ref<AICarHolder>> PreparedOpponents;

    void SetSelectedCar(Ref<CarDatabase_SO> car) { selectedCar = std::move(car); }  // the player's
    void SetAIs(const Ref<Race_SO_Base>& race);

private:
    using Opponents = List<Ref<AICarHolder>>;
    Opponents CreateMatchedCopies(const Ref<Race_SO_Base>& race) const;
    Opponents CreateRaceCopies(const Ref<Race_SO_Base>& race) const;
    void FillAICarDatabaseList(const Ref<Race_SO_Base>& race, const Opponents& opponents) const;
    void FillAIsUpgrades(const Ref<Race_SO_Base>& race, const Opponents& opponents) const;
    void FillAIsCustomizations(const Ref<Race_SO_Base>& race, const Opponents& opponents) const;
    void FillAIsDriver(const Ref<Race_SO_Base>& race, const Opponents& opponents) const;
    void InitRandomState(const Ref<Race_SO_Base>& race) const;

    Ref<RaceCategoryListHolder_SO> raceCategoryList;
    Ref<DynamicDifficulty> dynamicDifficulty;
    Ref<CarDatabase_SO> selectedCar;
};
