// Tells the cars' physics whether the other cars of the coming race are rivals or police.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "engine/app/loop.h"
#include "vehicle_bridge/physics/physics_game_hook.h"

namespace {

class RivalCarPhysicsRegistration {
public:
    static void Register() {
        CarPhysicsGameHook::IsRivalRace = [] { return IsPlayedMode(false); };
        CarPhysicsGameHook::IsPoliceRace = [] { return IsPlayedMode(true); };
    }

private:
    static bool IsPlayedMode(bool police) {
        const auto& variables = ActiveRaceVariablesHolder_SO::Instance();
        return variables && variables->PlayedRace && (variables->PlayedRace->GameMode() == GameMode::EscapeFromPolice) == police;
    }
};

const AtStart rivalCarPhysicsRegistration(StartMoment::BeforeFirstScene, &RivalCarPhysicsRegistration::Register);

}  // namespace
