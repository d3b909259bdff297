/*
 * Describes the IsMultiPlayer flag as a named field and finds the one shared asset by its name.
 */
#include "race/active_race_variables_holder.h"

#include "foundation/save/saveable.h"

DESCRIBE(ActiveRaceVariablesHolder_SO) { Field("IsMultiPlayer", &ActiveRaceVariablesHolder_SO::IsMultiPlayer); }

const Ref<ActiveRaceVariablesHolder_SO>& ActiveRaceVariablesHolder_SO::Instance() {
    return OnlyAsset<ActiveRaceVariablesHolder_SO>("_Active Race Variables Holder");
}
