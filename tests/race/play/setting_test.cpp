// What a race is given before it is driven: its words, its track, its details.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/track.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/settings_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/track/track_lists.h"
#include "support/race_test.h"

namespace {

using SettingTest = RaceTest;

TEST_F(SettingTest, EachObjectiveSaysWhatItAsks) {
    // MatchesRegex must match the whole text, so wording and markup are pinned and only the
    // bracketed parts may vary. The F00 passed below has to come back inside the color tag.
    const std::pair<const char*, const char*> asks[] = {
        {"StandardStreetRace", "Finish first"},
        {"TimeTrial", "Finish within <color=#F00>[0-9.]+</color> <color=#F00>s</color>"},
        {"EscapeFromPolice", "Escape the police"},
        {"RiskScore", "Score <color=#F00>[0-9,]+</color> risk points"},
        {"SpeedTrap", "Average <color=#F00>[0-9]+ .+</color> through the traps"},
        {"Delivery", "Keep the .+ above <color=#F00>10</color>%"}};
    for (const auto& [mode, pattern] : asks) {
        const Ref<Race_SO_Base> race = Choose(mode);
        EXPECT_THAT(race->Objectives()[0]->GetLocalizedUIText(race, "F00"), testing::MatchesRegex(pattern));
    }
}

TEST_F(SettingTest, ADuelNamesTheRivalWhoThenDrivesIt) {
    for (const char* name : {"ch1_career/1", "ch1_career/8", "ch1_trials/4"}) {
        const Ref<Race_SO_Base> race = Choose(name);
        // The expected name is read only after Choose, from the first opponent of the race just
        // chosen, so the text and the opponent list must agree.
        EXPECT_EQ(race->Objectives()[0]->GetLocalizedUIText(race, {}),
                  "Beat " + Variables().OpponentCars[0]->driver->DriverName());
    }
}

TEST_F(SettingTest, TheRoadsTriflesGoWithTheLowQualities) {
    Start("TimeTrial", {.traffic = false});
    SettingsVariablesHolder_SO& settings = *Registry().settingsVariablesHolderSO;
    const QualitySettings chosen = settings.qualitySettings;
    const Ref<SceneObject> trifle = Registry().hideOnLowComponents.front();
    // The chosen quality comes last, so the shared settings end as they began. MEDIUM before
    // VERY_LOW makes the trifle come back and then vanish again.
    for (const QualitySettings quality : {QualitySettings::LOW, QualitySettings::MEDIUM, QualitySettings::VERY_LOW, chosen}) {
        settings.qualitySettings = quality;
        CommonHub::SettingsChanged(static_cast<int>(quality));
        // The chosen quality may be any of them, so the expectation is computed, which leans on
        // the order of the enum's values.
        EXPECT_EQ(trifle->IsActiveSelf(), quality >= QualitySettings::MEDIUM);
    }
}

TEST_F(SettingTest, TracksAreFoundByNameAndNoneBeyondTheList) {
    const AllTracks_SO& tracks = *AllTracks_SO::Instance();
    // Goes from index 3 to a name, to the track and back to 3, so the list needs at least four
    // tracks.
    EXPECT_EQ(tracks.GetIndex(tracks.GetTrackSoByName(tracks.trackSos[3]->name)), 3);
    EXPECT_FALSE(tracks.GetTrackSoByName("Nowhere"));
    // Count() is the first index past the end and must yield an empty reference.
    EXPECT_FALSE(tracks.GetAtIndex(tracks.trackSos.Count()));
}

}  // namespace
