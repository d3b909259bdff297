#include "career/catalogue/all_race_list_holders.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/all_cars_database.h"
#include "measure.h"

// What the start of the game spends on the career, with its tracks and the model's table. It happens once, so measure it alone.
MEASURE("catalogue") {
    AllCarsDatabase_SO::Instance();
    const auto began = std::chrono::steady_clock::now();
    AllRaceListHolders_SO::Instance();
    ProgressionModel_SO::Instance()->GetChapterSummaries();
    return {std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - began).count(), "ms"};
}
