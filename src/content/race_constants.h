#pragma once

#include "foundation/holders/remote_config.h"
#include "foundation/types/races.h"

class Race_SO_Base;

// From which strength of the rivals on a race counts as harder: a line for each car class, from D to S. The numbers are
// differences to the player's car, in upgrade levels.
struct ClassDifficulty {
    std::array<std::array<float, 3>, 5> DifficultyTable{};        // where NORMAL, HARD and EXTREME begin
    std::array<std::array<float, 2>, 5> DifficultyTableMinMax{};  // what counts as 0 and as 4 on the scale of difficulties
};

// The tuning of races.
class RaceConstants_SO : public DataAsset {
public:
    class GameModeDifficultyData : public Object {
    public:
        OrderedMap<GameMode, ClassDifficulty> GameModeDifficulties;
    };

    Ref<Race_SO_Base> tutorialFirstRace;                   // a new player's first; may be empty
    Ref<GameModeDifficultyData> GameModeDifficultiesData;  // the start of the game replaces it by what came from afar

    bool IsTutorialFirstRace(const Ref<Race_SO_Base>& race) const { return tutorialFirstRace && tutorialFirstRace == race; }
};
class RemoteConfig_GameModeDifficultyData_SO : public RemoteConfig_Class_SO<RaceConstants_SO::GameModeDifficultyData> {};
