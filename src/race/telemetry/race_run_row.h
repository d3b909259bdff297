// The played race as a row, as it stands at this moment.
#pragma once

#include "race/telemetry/playtest_rows.h"

class AICarHolder;
class ActiveCarDravikVariablesHolder_SO;
class RaceContinueManager;
class RaceTimeManager;

// What a row needs of the race scene. All but the clock outlive it: an abandoned run is closed when the scene has gone.
struct RaceRunSources {
    static RaceRunSources OfScene();

    Ref<ActiveCarDravikVariablesHolder_SO> player;
    List<Ref<ActiveCarDravikVariablesHolder_SO>> opponents;
    Ref<RaceContinueManager> continues;
    Ref<RaceTimeManager> clock;
};

Ref<AICarHolder> MainOpponent();  // whom the race is about; empty when it has none
PlaytestRaceRow BuildRow(std::string_view event, const RaceRunSources& sources);  // without what only the run has counted
