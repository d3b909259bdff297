#include "app/save/local_progress.h"
#include "engine/ui/focus.h"
#include "tutorial_test.h"
#include "ui/tutorial/tutorial_save_database.h"

namespace {

// A player who has run his first race.
class FirstUpgradeTest : public TutorialTest {
protected:
    void SetUp() override {
        TutorialTest::SetUp();
        SetBalance(LocalCurrencyType::CASH, 0);
        GlobalVariablesHolder_SO::Instance()->TutorialFirstRaceDone = true;
        GlobalVariablesHolder_SO::Instance()->SaveInstant();
        BeginAnew();
    }
    static void BeginAnew() {
        Manager().tutorialSaveDatabase_SO->FindItemById("FirstUpgrade")->IsCompleted = false;
        Manager().tutorialSaveDatabase_SO->SaveInstant();
        Restart();
    }
    static void Restart() {
        SaveableDatabaseRootOnly_Base::FinishPendingSaves();
        ReferenceManager_Global::Instance()->ReloadGame();
        RunSeconds(1);
        ASSERT_TRUE(RunUntil([] { return Eyes::SeesView("Main Menu/Home"); })) << Eyes::Describe();
        Settle();
        RunSeconds(1);
    }
};

TEST_F(FirstUpgradeTest, BrokenOffBeforeThePurchaseItBeginsAgainAndAfterItNever) {
    Click("Main Menu/Upgrade");
    EXPECT_TRUE(Eyes::SeesText("Buy your first upgrade"));
    Restart();
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), 500) << "the money is not given twice";

    Click("Main Menu/Upgrade");
    Click("Upgrade/Upgrade");
    Restart();
    EXPECT_EQ(Holder(), "");
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), 0);
    EXPECT_FALSE(GlobalVariablesHolder_SO::Instance()->IsMainTutorialGroupActive);
}

TEST_F(FirstUpgradeTest, BackAtAnyStepLeavesAGameThatCanBePlayedOn) {
    const char* const way[] = {"Main Menu/Upgrade", "Upgrade/Upgrade", "Shared/Back"};
    for (size_t steps = 0; steps <= std::size(way); ++steps) {
        SetBalance(LocalCurrencyType::CASH, 5000);
        for (const char* control : std::span(way, steps)) {
            Click(control);
            RunSeconds(2);
        }
        ASSERT_EQ(Holder(), "FirstUpgrade");
        Back();
        EXPECT_EQ(Holder(), "") << "after " << steps;
        EXPECT_TRUE(Focus::IsUncovered(*Eyes::Controls("Balances/Settings")[0])) << Eyes::Describe();
        BeginAnew();
    }
}

TEST_F(FirstUpgradeTest, WhoHasFoundTheWorkshopByHimselfIsOnlyLedToItIfHeCouldNotPayThere) {
    const auto groups = Manager().tutorialGroupGraph->Nodes();
    const auto lesson = *std::ranges::find(groups, "FirstUpgrade", &TutorialGroupNode::id);
    for (const double cash : {100, 500}) {
        Back();  // ends the lesson
        Click("Main Menu/Upgrade");
        SetBalance(LocalCurrencyType::CASH, cash);
        lesson->stepGraph->IsCompleted = false;
        Begin(lesson);  // as when he comes from the results
        EXPECT_EQ(Holder(), "");
        EXPECT_EQ(lesson->stepGraph->IsCompleted, cash == 500);
        if (cash == 500) Click("Upgrade/Upgrade");
        Back();
        RunSeconds(1);
        EXPECT_EQ(Eyes::SeesText("Let's work on your car"), cash == 100) << Eyes::Describe();
        EXPECT_EQ(Balance(LocalCurrencyType::CASH), cash == 100 ? 500 : 0);
    }
}

TEST_F(FirstUpgradeTest, WhoStartsOverIsTaughtAgain) {
    Back();
    ReferenceManager_Global::Instance()->ReloadGame(Quenbrel::Managers::LocalProgress::Delete);
    RunSeconds(1);
    EXPECT_TRUE(RunUntil([] { return Eyes::SeesText("Welcome to Skarvolt"); })) << Eyes::Describe();
    EXPECT_FALSE(Manager().tutorialSaveDatabase_SO->FindItemById("FirstUpgrade")->IsCompleted);
    Manager().SkipAll();
}

}  // namespace
