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

}  // namespace
