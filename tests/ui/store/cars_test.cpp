// Choosing cars and buying them.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "engine/scripted_player/hands.h"
#include "engine/ui/focus.h"
#include "foundation/currency/currency.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/core/race_shortcut.h"
#include "store_test.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/where_to_get/where_to_get_pop_up.h"
#include "ui/garage_store/car_selection/select_car_pop_up.h"
#include "ui/garage_store/car_selection/showroom.h"

namespace {

struct CarsTest : StoreTest {
    static void OpenChoice() {
        Click("Main Menu/Career");
        Click("Race Selection/Go");
        Click("Change car");
    }
    static std::string Listed() {
        std::string ids;
        for (const auto& button : Scenes::FindFirst<SelectCarPopUp>()->selectCarButtons)
            if (button->IsObjectActive()) ids += button->carDatabase->id + " ";
        return ids;
    }
};

TEST_F(CarsTest, ACarIsBoughtInTheGarageOnlyWithEnoughCashAndIsSaved) {
    SetBalance(kCash, 2999);
    Click("Main Menu/Garage");
    EXPECT_FALSE(CanPress("CarBuyButton"));
    Click("plodder");
    EXPECT_EQ(AllCarsDatabase_SO::Instance()->activeCarID, "wick") << "it is only looked at";
    Click("CarBuyButton");
    EXPECT_TRUE(IsToldOfShortfall());
    EXPECT_FALSE(Car("plodder")->IsUnlocked());
    Back();

    SetBalance(kCash, 3001);
    Click("CarBuyButton");
    EXPECT_FALSE(CanPress("CarBuyButton"));
    Restart();
    EXPECT_TRUE(Car("plodder")->IsUnlocked());
    EXPECT_EQ(AllCarsDatabase_SO::Instance()->activeCarID, "plodder");
    EXPECT_EQ(Balance(kCash), 1);
}

TEST_F(CarsTest, TheGaragesFiltersChooseACarThatTheyShow) {
    Click("Main Menu/Garage");
    Click("Filters/S");
    EXPECT_TRUE(Eyes::Controls("wick").empty());
    Click("umbrel");
    EXPECT_FALSE(CanPress("CarBuyButton")) << "a prize has no price";
    Click("CarWhereToGetButton");
    EXPECT_TRUE(Eyes::SeesPopUp("WhereToGetPopUp"));
    Back();
    WhereToGetPopUp::QueueFor(Car("wick"));
    Settle();
    EXPECT_TRUE(Eyes::SeesText("yours already"));
    Back();
    Click("Filters/Owned");
    EXPECT_TRUE(Eyes::Controls("umbrel").empty());
    EXPECT_FALSE(CanPress("CarWhereToGetButton"));
    for (const auto& car : AllCarsDatabase_SO::Instance()->InGameItems()) car->UnlockDirect();
    EXPECT_FALSE(Eyes::SeesText("No car matches"));
    Click("Filters/Locked");
    EXPECT_TRUE(Eyes::SeesText("No car matches"));
}

TEST_F(CarsTest, ADoubleClickOnTheWayIntoTheShowroomBuysNoCar) {
    SetBalance(kCash, 3000);
    AllCarsStoreViewManager::CarIdToShow = "plodder";
    Click("Main Menu/Garage");
    const Vector2 place = Focus::MiddleOf(Eyes::Controls("Store/Showroom")[0]->Place());
    for (const double pause : {0.1, 0.1, 0.15, 0.2}) {  // the first visit also loads the room
        StartRoutine(Hands::ClickAt(place));
        RunSeconds(pause);
        StartRoutine(Hands::ClickAt(place));
        RunSeconds(2);
        ASSERT_TRUE(Eyes::SeesView("Store/Showroom"));
        ASSERT_EQ(Balance(kCash), 3000) << pause;
        Back();
    }
    AllCarsStoreViewManager::CarIdToShow.clear();
}

TEST_F(CarsTest, TheShowroomGoesRoundSellsAndRemembers) {
    AllCarsStoreViewManager::CarIdToShow.clear();
    SetBalance(kCash, 3000);
    Click("Main Menu/Garage");
    Click("Store/Showroom");
    RunSeconds(1);
    const auto showroom = Scenes::FindFirst<AllCarsStoreViewManager>();
    const auto stage = Scenes::FindFirst<ShowroomStage>();
    Click("LeftButton");
    EXPECT_EQ(showroom->ActiveCar()->CarClass(), CarClass::S);
    EXPECT_EQ(stage->turntable->Children().size(), 1u);
    const auto buy = [](const char* car, std::initializer_list<const char*> buttons) {
        Click(car);
        const Ref<Graphic> lock = Eyes::Controls(car)[0]->Get<AllCarStoreCarButton>()->lockedImage;
        EXPECT_TRUE(lock->IsEnabled());
        for (const char* button : buttons) Click(button);
        EXPECT_TRUE(Car(car)->IsUnlocked());
        EXPECT_FALSE(CanPress("BuyButton"));
        EXPECT_FALSE(lock->IsEnabled());
    };
    buy("plodder", {"BuyButton"});
    SetBalance(kGold, Car("zibi")->Price()->Price());
    buy("zibi", {"GetBlueprintButton", "BuyButton"});

    Back();
    EXPECT_EQ(Node(), "Garage");
    EXPECT_FALSE(stage->room->IsActive());
    EXPECT_TRUE(stage->turntable->Children().empty());
    Click("Store/Showroom");
    EXPECT_EQ(showroom->ActiveCar(), Car("zibi"));
}

TEST_F(CarsTest, OwnCarsComeFirstAndOnlyTheyCanBeChosen) {
    Give("car Plodder");
    OpenChoice();
    EXPECT_THAT(Listed(), testing::StartsWith("wick plodder "));
    Click("zibi");
    EXPECT_TRUE(Eyes::SeesPopUp("WhereToGetPopUp")) << Eyes::Describe();
    Back();
    EXPECT_EQ(Variables().SelectedCarDatabase(), Car("wick"));
    Click("plodder");
    Click("Select Car/Race");
    EXPECT_TRUE(GlobalVariablesHolder_SO::Instance()->IsRaceScene);
    EXPECT_EQ(Variables().SelectedCarDatabase(), Car("plodder"));
}

TEST_F(CarsTest, WhereNoCarIsStrongEnoughTheChoiceLeadsToTheUpgradesOfTheStrongest) {
    Give("car Zibi");
    RaceShortcut::FindRace("ch1_career/1")->raceCategoryListHolder->SetRaceIndex(7);
    OpenChoice();
    EXPECT_FALSE(CanPress("Select Car/Race"));
    Click("NeedUpgradeButton");
    EXPECT_EQ(Node(), "Race Upgrade 0");
    EXPECT_FALSE(Eyes::SeesAnyOf("SelectCarPopUp"));
    EXPECT_EQ(AllCarsDatabase_SO::Instance()->activeCarID, "zibi");
}

TEST_F(CarsTest, AFilterIsAppliedOnlyWhenConfirmedAndIsRemembered) {
    OpenChoice();
    Click("Filter");
    Click("Kumaro");
    Back();
    EXPECT_THAT(Listed(), testing::HasSubstr("plodder"));
    Click("Filter");
    Click("Kumaro");
    Click("Apply");
    EXPECT_EQ(Listed(), "zibi ");
    EXPECT_FALSE(CanPress("Select Car/Race"));
    Click("Filter");
    Click("OwnedToggle");
    Click("Apply");
    EXPECT_TRUE(Eyes::SeesText("No car matches"));
    Click("Filter");
    Click("Reset");
    Click("Apply");
    EXPECT_TRUE(CanPress("Select Car/Race"));
}

TEST_F(CarsTest, AFilterThatFitsNoOwnCarLeavesTheRaceItsCar) {
    Give("car Plodder");
    OpenChoice();
    Click("Filter");
    Click("Kumaro");
    Click("Apply");
    EXPECT_FALSE(CanPress("Select Car/Race"));
    EXPECT_EQ(Variables().SelectedCarDatabase(), Car("wick"));
}

TEST_F(CarsTest, AListWithoutCarsSaysSoAndRepeatsCountOnce) {
    const auto open = [](List<Ref<CarDatabase_SO>> cars) {
        const auto data = New<SelectCarPopUpData>();
        data->carList = std::move(cars);
        data->listAllAvailableCars = true;
        Quenbrel::UI::EventManager::AddPopUpToQueue("SelectCarPopUpAllCars", data);
        Settle();
    };
    open({Car("skarn"), nullptr, Car("wick"), Car("skarn")});
    EXPECT_EQ(Listed(), "wick skarn ");
    Back();
    open({});
    EXPECT_TRUE(Eyes::SeesText("No car qualifies"));
}

TEST_F(CarsTest, AVoteNeedsTwoCarsAndKeepsTheirOrder) {
    Click("Main Menu/Garage");
    Click("Vote");
    for (const char* car : {"CardParent/grudge", "CardParent/umbrel", "CardParent/nimbar", "CardParent/grudge"}) Click(car);
    EXPECT_FALSE(CanPress("VoteButton"));
    Click("CardParent/stellara");
    bool logged = false;
    const LogListener listener(
        [&](LogLevel, std::string_view line) { return logged |= line == "[CarVote] 1: umbrel, 2: stellara"; });
    Click("VoteButton");
    EXPECT_TRUE(logged);
    EXPECT_FALSE(Eyes::SeesAnyOf("CarVotePopUp"));
}

}  // namespace
