// What the next start finds when the player wins a race and closes the window.
#include <unistd.h>

#include "app/save/save_manager.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race_series.h"
#include "cars/catalogue/car_database.h"
#include "engine/app/loop.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "foundation/events/hubs.h"
#include "support/progress_test.h"

namespace {

enum Moment { kAtTheFinishWhileMinimised, kBeforeAStall, kBetweenMoneyAndCar, kAtTheResults, kMoments };

struct ClosedWindow : ProgressTest, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Moments, ClosedWindow, testing::Range<int>(0, kMoments));

// The end of the program is final, so each has a process of its own.
TEST_P(ClosedWindow, DISABLED_AfterTheLeadersRace) {
    const Ref<RaceCategoryListHolder_SO> story = Series("ch1_career");
    while (story->ProgressCursorRace() != story->raceSOList.back()) story->SetNextRace();
    Start("ch1_career/8", {.traffic = false, .screens = true});
    const double cash = Balance(LocalCurrencyType::CASH);
    ASSERT_FALSE(Car("fennet")->IsUnlocked());

    const auto close = [](auto...) { Loop::Quit(); };
    if (GetParam() == kAtTheFinishWhileMinimised)
        listening.Add(RaceHub::OnRaceIsOverForCar, [](auto...) { Loop::OnPause(true), Loop::Quit(); });
    if (GetParam() == kBetweenMoneyAndCar) listening.Add(InGameHub::OnRaceCategoryUpdatedAfterRace, close);
    if (GetParam() == kAtTheResults) listening.Add(RaceHub::OnGameOverSequenceFinished, close);
    CarryToFinish();
    if (GetParam() == kBeforeAStall) Loop::Quit(), Clocks::DriveByHand(6);
    const double end = Time::UnscaledNow() + 60;
    Loop::Run(60);
    ASSERT_LT(Time::UnscaledNow(), end) << "The game did not end";
    Clocks::DriveByHand(1.0 / 60);
    Loop::End();

    const double paid = Variables().RaceTotalReward;
    EXPECT_GT(paid, 0);
    Preferences::Reopen();
    SaveManager::Instance()->LoadDefaultsAll();
    StartGame();
    EXPECT_EQ(story->RaceWinCount(), 8);
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), cash + paid);
    EXPECT_TRUE(Car("fennet")->IsUnlocked());
}

TEST(AWonRace, IsWonAndPaidOnceWheneverTheWindowIsClosed) {
    const std::string self = "exec /proc/" + std::to_string(getpid()) + "/exe --gtest_also_run_disabled_tests --gtest_filter=";
    std::vector<std::unique_ptr<FILE, int (*)(FILE*)>> runs;
    for (int moment = 0; moment < kMoments; ++moment)
        runs.emplace_back(popen((self + "'Moments/ClosedWindow.*/" + std::to_string(moment) + "' 2>&1").c_str(), "r"), pclose);
    for (const auto& run : runs) {
        std::string output;
        for (char line[256]; fgets(line, sizeof line, run.get());) output += line;
        EXPECT_THAT(output, testing::HasSubstr("[  PASSED  ] 1 test"));
    }
}

}  // namespace
