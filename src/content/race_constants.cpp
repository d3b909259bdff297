#include "content/race_constants.h"

#include "content/race_series.h"

DESCRIBE(ClassDifficulty) {
    Field("DifficultyTable", &ClassDifficulty::DifficultyTable);
    Field("DifficultyTableMinMax", &ClassDifficulty::DifficultyTableMinMax);
}
DESCRIBE(RaceConstants_SO::GameModeDifficultyData) {
    Field("GameModeDifficulties", &RaceConstants_SO::GameModeDifficultyData::GameModeDifficulties).Saved("d");
}
DESCRIBE(RaceConstants_SO) {
    Field("tutorialFirstRace", &RaceConstants_SO::tutorialFirstRace).MayBeEmpty();
    Field("GameModeDifficultiesData", &RaceConstants_SO::GameModeDifficultiesData).MayBeEmpty();
}
DESCRIBE(RemoteConfig_GameModeDifficultyData_SO) { Base<RemoteConfig_Class_SO<RaceConstants_SO::GameModeDifficultyData>>(); }
