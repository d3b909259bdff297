/*
 * Sends a summary of the player's state to analytics with each session and keeps a few user
 * properties current. The first OnSession hooks into the car and category events, and every one
 * refreshes the properties and logs a snapshot. Between sessions those hooks renew the garage
 * properties and report opened categories. The reports run inside Guarded, which turns an
 * exception into a log line instead of letting it reach the game.
 */
#include "economy/store/analytics_game_state.h"

#include "career/catalogue/all_race_list_holders.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "economy/store/store_variables.h"
#include "engine/text/utf8.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/car_system.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_manager.h"

namespace {

// Without a manager the report is not run at all. Whatever may throw has to be worked out inside
// the lambda, as OnSession does with BuildSnapshot; done outside, it would escape the catch.
void Guarded(const std::function<void(AnalyticsManager&)>& report) {
    const auto analytics = AnalyticsManager::Instance();
    try {
        if (analytics) report(*analytics);
    } catch (const std::exception& error) {
        LogError(std::string("The state of the game cannot be reported: ") + error.what());
    }
}

float PointsOf(const Ref<CarDatabase_SO>& car) { return car->carUpgradeVariablesHolder->GetVehiclePoint(); }
// NaN tells the lack of a car from a car whose points are 0.
double WholePointsOf(const Ref<CarDatabase_SO>& car) { return car ? RoundHalfEven(PointsOf(car)) : std::nan(""); }

List<Ref<CarDatabase_SO>> OwnedCarsBestFirst() {
    auto cars = AllCarsDatabase_SO::Instance()->GetUnlockedCars();
    // The callers take the first entry as the best car. Being stable, the sort leaves cars with
    // equal points in the order they came in.
    std::ranges::stable_sort(cars, std::greater(), PointsOf);
    return cars;
}

// One that has no room is left out whole: the schema would refuse all of the snapshot.
void AddField(std::string& fields, const std::string& field) {
    // Fields are joined as in "FB:3|C:5". One that is too long leaves the text untouched, so a
    // shorter one after it may still fit. The limit is counted in UTF-16 units, not in bytes.
    std::string longer = fields + (fields.empty() ? "" : "|") + field;
    if (Utf16Length(longer) <= AnalyticsSchema::MaxTextLength) fields = std::move(longer);
}

void Install() {
    namespace Cars = Quenbrel::CarSystem::EventManager;
    Cars::OnUnlockCar += [](Ref<CarDatabase_SO>) { AnalyticsGameState::RefreshGarageUserProperties(); };
    Cars::OnCarUpgraded += [](Ref<CarDatabase_SO>, CarUpgradeType) { AnalyticsGameState::RefreshGarageUserProperties(); };
    Cars::OnRaceCategoriesUnlocked += [](List<Ref<RaceCategoryListHolder_SO>> opened) {
        Guarded([&](AnalyticsManager& analytics) {
            for (const auto& series : opened) analytics.LogProgress("category_unlocked", series->id, ChapterNumberOf(series));
        });
    };
}

}  // namespace

void AnalyticsGameState::OnSession() {
    static bool installed = false;
    // The flag is set before Install runs, which thus runs once per process. A second run would
    // add the handlers again and log each opened category twice.
    if (!std::exchange(installed, true)) Install();
    RefreshGarageUserProperties();
    RefreshNoAds();
    Guarded([](AnalyticsManager& analytics) { analytics.Log(BuildSnapshot()); });
}

AnalyticsEvent AnalyticsGameState::BuildSnapshot() {
    const auto& money = LocalCurrencyManager_SO::Instance();
    const auto& player = GlobalVariablesHolder_SO::Instance();
    const auto active = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    const auto cars = OwnedCarsBestFirst();
    const auto chapter = AllRaceListHolders_SO::Instance()->allChaptersHolder->GetShownChapterHolder();

    std::string categories, garage;
    for (const auto& series : chapter->GetAllRaceCategoryListHolders())
        AddField(categories, Format("{0}:{1}", CategoryCode(series->raceCategory), series->GetProgressCursorIndex()));
    // The cars come best first, so the cap of GarageSize cuts off the weakest.
    for (int i = 0; i < std::min(cars.Count(), GarageSize); ++i)
        AddField(garage, Format("{0}:{1:0}", cars[i]->id, PointsOf(cars[i])));

    // Without an active car its id is sent as empty text. The story position counts from 1:
    // chapter index 0 with the cursor at 4 becomes "1-5".
    return AnalyticsEvent(AnalyticsSchema::StateSnapshot)
        .Set("cash", money->GetCurrencyValue(LocalCurrencyType::CASH))
        .Set("gold", money->GetCurrencyValue(LocalCurrencyType::GOLD))
        .Set("fuel", ToInt(money->GetCurrencyValue(LocalCurrencyType::FUEL)))
        .Set("car_count", cars.Count())
        .Set("active_car", active ? active->id : "")
        .Set("active_vp", WholePointsOf(active))
        .Set("best_vp", WholePointsOf(cars.empty() ? nullptr : cars[0]))
        .Set("total_stars", player->TotalStars)
        .Set("story_pos",
             Format("{0}-{1}", chapter->chapterIndex + 1, chapter->chapterRaceCategoryList->GetProgressCursorIndex() + 1))
        .Set("categories", categories)
        .Set("garage", garage)
        .Set("total_races", player->PlayedRaceCount)
        .Set("sessions", player->SessionCount);
}

std::string AnalyticsGameState::CategoryCode(RaceCategory category) {
    switch (category) {
        case RaceCategory::FastBuck: return "FB";
        case RaceCategory::Career: return "C";
        case RaceCategory::ClickBait: return "CB";
        case RaceCategory::SkillMoves: return "SM";
        // A category without a short code is still reported, under its full name.
        default: return EnumName(category);
    }
}

void AnalyticsGameState::RefreshGarageUserProperties() {
    Guarded([](AnalyticsManager& analytics) {
        const auto cars = OwnedCarsBestFirst();
        analytics.SetUserProperty("car_count", cars.Count());
        // With no car nothing is sent, so a value set earlier stays.
        if (!cars.empty()) analytics.SetUserProperty("best_vp", RoundToInt(PointsOf(cars[0])));
    });
}

void AnalyticsGameState::RefreshNoAds() {
    Guarded([](AnalyticsManager& analytics) {
        analytics.SetUserProperty("no_ads", StoreVariables_SO::Instance()->isUltimateNoAdsBought->Value ? "1" : "0");
    });
}
