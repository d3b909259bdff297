// What the player has chosen to drive, and how that becomes a race.
#pragma once

#include "foundation/currency/analytic_item.h"
#include "foundation/save/variables.h"
#include "foundation/types/races.h"

class AISetterManager;
class CarDatabase_SO;
class ChapterHolder_SO;
class Race_SO_Base;
class RaceCategoryListHolder_SO;

class RaceSelection {
public:
    static Ref<RaceCategoryListHolder_SO> Series();
    static Ref<Race_SO_Base> Race();                                   // of that series; empty when it has none to offer
    static Ref<CarDatabase_SO> CarFor(const Ref<Race_SO_Base>& race);  // the chosen one, unless the race has its own
    static ObservableValue<Ref<ChapterHolder_SO>>& Chapter();          // that the main menu shows

    static void Select(const Ref<RaceCategoryListHolder_SO>& series);  // with the race that it offers
    static bool Allows(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car);
    static bool IsEventOver();  // the series belongs to one that has ended
    static Difficulty DifficultyOf(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car);
};

// The steps that all buttons share which start a race. `source` names the button to the analytics.
class RaceLauncher {
public:
    static constexpr const char* kScene = "Racing";

    static AnalyticItemRecord EntryRecord(std::string source);
    static Ref<AISetterManager> NewRivalSetter();
    // Prepares the rivals, and writes race, track, car and difficulty to where the race scene reads them.
    static void SetRaceData(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car, AISetterManager& rivals,
                            const std::string& source);
    static void LogStart(const Race_SO_Base& race, const std::string& source);
    static void LoadScene();
};
