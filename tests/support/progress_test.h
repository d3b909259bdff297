// A test of the player's progress: the game's managers are running, for a new player on a Wednesday noon.
#pragma once

#include "engine/text/date_time.h"
#include "foundation/types/economy.h"
#include "support/race_test.h"

class CarDatabase_SO;
class RaceCategoryListHolder_SO;

class ProgressTest : public RaceTest {
protected:
    static inline const DateTime kToday{2026, 3, 4, 12, 0, 0, DateTime::Kind::Utc};  // in the first week of the third season

    void SetUp() override;
    void Restart(DateTime when);       // of the program: only what was stored stays
    static void GoTo(DateTime when);  // and lets the timers notice

    static Ref<RaceCategoryListHolder_SO> Series(std::string_view id);
    static Ref<CarDatabase_SO> Car(std::string_view id, std::optional<float> level = {});
    static double Balance(LocalCurrencyType type);
    static void SetBalance(LocalCurrencyType type, double amount);
};
