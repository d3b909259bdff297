// The upgrade screen: levels, waits and parts.
#include "career/active_race/active_race_variables_holder.h"
#include "cars/performance/car_stat_table.h"
#include "cars/upgrades/performance_parts.h"
#include "engine/physics/rigid_body.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/sprite.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/time/unbiased_timer.h"
#include "store_test.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/garage_store/upgrade/car_spec_stats.h"
#include "ui/garage_store/upgrade/performance_part_slot_ui.h"
#include "ui/garage_store/upgrade/skip_cooldown.h"
#include "ui/garage_store/upgrade/upgrade_buttons.h"
#include "ui/garage_store/upgrade/upgrade_part_image_swapper.h"

namespace {

struct UpgradeTest : StoreTest {
    // The fourth upgrade of a car of class A takes 90 s.
    static void BeginWait() {
        Give("car Skarn");
        AllCarsDatabase_SO::Instance()->SetActiveCar(Car("skarn"));
        Line("skarn").level = 3;
        SetBalance(kCash, 100000);
        Click("Main Menu/Upgrade");
        Click("Upgrade/Upgrade");
        ASSERT_TRUE(Eyes::SeesText("Fitting level 5"));
        ASSERT_FALSE(CanPress("Upgrade/Upgrade"));
        Click("Skip");
    }
};

TEST(SpecText, RoundsHalvesToEven) {
    const std::pair<std::string, std::string> cases[] = {
        {SpecText::Whole("{0} KM/H", 312.5f), "312 KM/H"}, {SpecText::Whole("{0} KM/H", 313.5f), "314 KM/H"},
        {SpecText::Whole("{0} NM", 12.5f), "12 NM"},       {SpecText::Tenths("M", 35.25f), "35.2 M"},
        {SpecText::TenthsChange(35.25f, 34.9f), "-0.3"},   {SpecText::TenthsChange(7.0f, 7.04f), ""},
        {SpecText::WholeChange(100.4f, 102.6f), "+3"},     {SpecText::WholeChange(100.2f, 100.4f), ""}};
    for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

TEST_F(UpgradeTest, AnUpgradeIsPaidBringsWhatWasPromisedAndIsSaved) {
    const double price = Line("wick", CarUpgradeType::Brakes).UpgradePrice;
    SetBalance(kCash, price + 7);
    Click("Main Menu/Upgrade");
    Click("Upgrade/Line 3");
    const auto points = [] { return ToInt(Car("wick")->carUpgradeVariablesHolder->GetVehiclePoint()); };
    const int before = points();
    Line("wick", CarUpgradeType::Brakes).level = 1;
    const int gain = points() - before;
    Line("wick", CarUpgradeType::Brakes).level = 0;
    EXPECT_TRUE(Eyes::SeesText(Format("+{0}", gain)));

    Click("Upgrade/Upgrade");
    EXPECT_EQ(points(), before + gain);
    EXPECT_TRUE(Eyes::SeesText("Level 3"));
    Restart();
    EXPECT_EQ(Line("wick", CarUpgradeType::Brakes).level, 1);
    EXPECT_EQ(Balance(kCash), 7);
}

TEST_F(UpgradeTest, AnUpgradeIsFeltInTheNextRace) {
    const auto kmhAfterASprint = [this] {
        Leave();
        Start("StandardStreetRace", {.car = "wick", .traffic = false});
        RunSeconds(5);
        return Player()->Get<RigidBody>()->Velocity().Length() * 3.6f;
    };
    SetBalance(kCash, 10000);
    for (const char* control : {"Main Menu/Upgrade", "Upgrade/Upgrade"}) Click(control);
    const float upgraded = kmhAfterASprint();
    Line("wick").level = 0;
    EXPECT_GT(upgraded, kmhAfterASprint() + 1);
}

TEST_F(UpgradeTest, TheArrowPointsAtTheCheapestLineThatCanBePaid) {
    double cheapest = INFINITY;
    for (const CarUpgradeType type : kCarUpgradeTypes) cheapest = std::min(cheapest, Line("wick", type).UpgradePrice);
    SetBalance(kCash, cheapest - 1);
    EXPECT_FALSE(UpgradeTypeButton::CheapestAffordableLine(*Car("wick")));
    SetBalance(kCash, 100000);
    Click("Main Menu/Upgrade");
    for (const auto& line : Scenes::FindAll<UpgradeTypeButton>())
        if (line->availableArrow->IsObjectActive())
            EXPECT_EQ(Line("wick", line->upgradeType).UpgradePrice, std::exchange(cheapest, 0));
    EXPECT_EQ(cheapest, 0) << "one line has the arrow";
}

TEST_F(UpgradeTest, ASwapOfPicturesThatIsInterruptedLeavesOnlyTheLast) {
    Click("Main Menu/Upgrade");
    UpgradePartImageSwapper& swapper = *Scenes::FindFirst<UpgradePartImageSwapper>();
    swapper.Show("StylePackPicture", true);
    RunSeconds(0.25);
    EXPECT_TRUE(swapper.imageA->Image()->IsEnabled() && swapper.imageB->Image()->IsEnabled());
    swapper.Show("GrandPackPicture", true);
    RunSeconds(1);
    EXPECT_FALSE(swapper.imageB->Image()->IsEnabled());
    EXPECT_EQ(swapper.imageA->Image()->GetSprite(), Assets::Load<Sprite>("GrandPackPicture"));
    EXPECT_EQ(swapper.imageA->transform->LocalScale(), Vector3::One());
}

TEST_F(UpgradeTest, TheFiguresAreInThePlayersUnits) {
    const auto figures = [](bool isMetric) {
        GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->isKMH->Value = isMetric;
        Click("Main Menu/Upgrade");
        EXPECT_TRUE(Eyes::SeesText(isMetric ? "0-100 km/h" : "0-62 mph"));
        const CarSpecStatsUI& sheet = *Scenes::FindFirst<CarSpecStatsUI>();
        const std::pair texts{sheet.topSpeedRow->valueText->Text(), sheet.brakeRow->valueText->Text()};
        Back();
        return texts;
    };
    const auto [mph, feet] = figures(false);
    const auto [kmh, metres] = figures(true);
    EXPECT_TRUE(kmh.ends_with(" KM/H") && metres.ends_with(" M") && mph.ends_with(" MPH") && feet.ends_with(" FT"));
    EXPECT_NEAR(std::stof(mph), std::stof(kmh) / 1.609f, 1);
    EXPECT_NEAR(std::stof(feet), std::stof(metres) / 0.3048f, 0.3);
}

TEST_F(UpgradeTest, TooLittleCashBuysNothing) {
    SetBalance(kCash, 1);
    Click("Main Menu/Upgrade");
    EXPECT_FALSE(UpgradeTypeButton::CheapestAffordableLine(*Car("wick")));
    Click("Upgrade/Upgrade");
    EXPECT_TRUE(IsToldOfShortfall());
    EXPECT_EQ(Line("wick").level, 0);
    EXPECT_EQ(Balance(kCash), 1);
}

TEST_F(UpgradeTest, AFullLineHasNoButtonAndTheScreenOpensOnTheFirstLine) {
    Line("wick", CarUpgradeType::Handling).level = 5;
    Click("Main Menu/Upgrade");
    Click("Upgrade/Line 2");
    EXPECT_TRUE(Eyes::SeesText("Fully upgraded"));
    EXPECT_FALSE(CanPress("Upgrade/Upgrade"));
    Back();
    Click("Main Menu/Upgrade");
    EXPECT_EQ(Node(), "Upgrade 0");
    EXPECT_TRUE(CanPress("Upgrade/Upgrade"));
}

TEST_F(UpgradeTest, GoldEndsAWaitOnlyForHimWhoHasIt) {
    BeginWait();
    Click("Pay");
    EXPECT_TRUE(Line("skarn").UpgradeTimer);
    EXPECT_TRUE(IsToldOfShortfall()) << Eyes::Describe();
    Back();

    SetBalance(kGold, 25);
    Scenes::FindFirst<CurrencySkipCooldown>()->OnClick();
    RunFrames(3);
    const AllCarsDatabase_SO& cars = *AllCarsDatabase_SO::Instance();
    EXPECT_EQ(cars.GetSaveValue(), cars.SaveDataString()) << "whoever ends the program now has paid";
    RunSeconds(1);
    EXPECT_EQ(Balance(kGold), 15);
    EXPECT_EQ(Line("skarn").level, 4);
    EXPECT_TRUE(CanPress("Upgrade/Upgrade"));
}

TEST_F(UpgradeTest, AWaitThatEndsUnderTheWindowCostsNothing) {
    BeginWait();
    SetBalance(kGold, 25);
    Line("skarn").UpgradeTimer->SetEndDateTime(DateTime());
    Scenes::FindFirst<CurrencySkipCooldown>()->OnClick();
    RunSeconds(2);
    EXPECT_EQ(Balance(kGold), 25);
    EXPECT_FALSE(Eyes::SeesAnyOf("SkipCooldownPopup"));
    EXPECT_EQ(Line("skarn").level, 4);
}

TEST_F(UpgradeTest, AVideoEndsAShortWait) {
    BeginWait();
    const auto video = Scenes::FindFirst<PercentageRewardedVideoSkipCooldown>();
    EXPECT_EQ(video->CalculateRewardedVideoTimeToSkip(240), 240);
    EXPECT_EQ(video->CalculateRewardedVideoTimeToSkip(1000), 500);
    EXPECT_EQ(video->CalculateRewardedVideoTimeToSkip(20000), 7200);
    Click("Watch");
    EXPECT_TRUE(RunUntil([] { return Line("skarn").level == 4; }, 10)) << Eyes::Describe();
}

TEST_F(UpgradeTest, InstantUpgradesEndTheWaitAndCloseTheWindow) {
    BeginWait();
    SetBalance(kGold, 60);
    Click("For good/Buy/StoreItemBuyButton");
    TakeRewards();
    EXPECT_FALSE(Eyes::SeesAnyOf("SkipCooldownPopup"));
    EXPECT_EQ(Line("skarn").level, 4);
    EXPECT_EQ(Balance(kGold), 0);
}

TEST_F(UpgradeTest, APartIsFittedSavedAndTakenOutOnlyAfterAYes) {
    const auto fitted = [] { return Line("wick").performancePartsHolder->GetFullSlotCount(); };
    Give("part Part_D_TopSpeed_Rare");
    Click("Main Menu/Upgrade");
    Click("Slots/Slot");
    Click("Part");
    EXPECT_EQ(fitted(), 1);
    Click("Slots/Slot");
    Back();
    EXPECT_EQ(fitted(), 1);
    Click("Slots/Slot");
    Click("Yes");
    EXPECT_EQ(fitted(), 0);
    Click("Slots/Slot");
    Click("Part");
    Restart();
    EXPECT_EQ(fitted(), 1);
}

TEST_F(UpgradeTest, APartTellsItsGainAndIsNotOfferedToALineAtItsBest) {
    Give("part Part_D_TopSpeed_Rare");
    Click("Main Menu/Upgrade");
    Click("Slots/Slot");
    const float gain = CarStatTable_SO::Instance()->GetClassVehiclePointPerStep(CarClass::D) * 0.4f;
    EXPECT_EQ(Scenes::FindFirst<PerformancePartSlotUI>()->vpDiffText->Text(), Format("+ {0:F1} VP", gain));
    Back();
    Line("wick").level = 5;
    Click("Slots/Slot");
    EXPECT_EQ(Scenes::FindFirst<PerformancePartSlotUI>(), nullptr);
    EXPECT_TRUE(Eyes::SeesText("No part can add to it"));
}

TEST_F(UpgradeTest, BeforeARaceItIsTheChosenCarThatIsUpgraded) {
    Give("car Zibi");
    Click("Main Menu/Career");
    Click("Race Selection/Go");
    Click("Change car");
    Click("zibi");
    Click("Done");
    Click("Before Race/Upgrade");
    EXPECT_EQ(AllCarsDatabase_SO::Instance()->ActiveCarDatabase(), Car("zibi"));
    Back();
    EXPECT_EQ(Node(), "Before Race");
    EXPECT_EQ(Variables().SelectedCarDatabase(), Car("zibi"));
}

}  // namespace
