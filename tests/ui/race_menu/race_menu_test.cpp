// Choosing a race, starting it, and the ways out of it.
#include "content/catalogue/all_race_list_holders.h"
#include "cars/catalogue/car_database.h"
#include "content/catalogue/race.h"
#include "economy/cards/card.h"
#include "economy/rewards/card_rewards.h"
#include "engine/ui/selectable.h"
#include "race/core/active_race_variables_holder.h"
#include "race/core/race_shortcut.h"
#include "support/menu_test.h"
#include "ui/race/menu/cards/race_card.h"
#include "ui/race/menu/chapters/bosses.h"
#include "ui/race/menu/panels/race_rewards.h"
#include "ui/race/menu/race_button.h"
#include "ui/race/menu/race_selection.h"

namespace {

struct RaceMenuTest : MenuTest {
    static Ref<Race_SO_Base> Race(std::string_view name) { return RaceShortcut::FindRace(name); }
    static Ref<RaceCategoryListHolder_SO> Story() { return Race("ch1_career/1")->raceCategoryListHolder; }
    static void GetReadyFor(std::string_view tile) {
        Click("Main Menu/Races");
        Click(tile);
        Click("Race Selection/Go");
    }
    static bool CanRace() { return Eyes::Controls("Before Race/Race")[0]->IsInteractable(); }
};

TEST_F(RaceMenuTest, CardsAndChaptersFollowTheCareer) {
    Story()->SetRaceIndex(2);
    Click("Main Menu/Races");
    EXPECT_TRUE(Eyes::SeesText("25%"));
    EXPECT_TRUE(Eyes::SeesText("2/8"));
    Click("Race Selection/Career");
    std::string states(8, '?');
    for (const auto& card : Scenes::FindAll<RaceCard>())
        states.at(card->indexOfThisCard) = card->IsLocked() ? 'L' : card->IsCompleted() ? 'C' : 'o';
    EXPECT_EQ(states, "CCoLLLLL");
    EXPECT_EQ(RaceSelection::Race(), Race("ch1_career/3"));

    Click("Race Selection/Card");
    EXPECT_EQ(Node(), "Before Race");
    EXPECT_EQ(RaceSelection::Race(), Race("ch1_career/3")) << "only the next race of the story can be chosen";
    EXPECT_TRUE(CanRace());
}

TEST_F(RaceMenuTest, OnlyWhatIsCertainIsPromisedAndTheMostValuableFirst) {
    const Ref<Race_SO_Base> race = Race("ch1_career/1");
    const auto promise = [](std::string_view words, float chance) {
        return New<PotentialReward>(Reward_Base::FromWords(words), chance, false);
    };
    const TotalCityRewardsUI::Totals before = TotalCityRewardsUI::Sum(*Story());
    race->rewards = {promise("1 cash", 100), promise("5000 gold", 99.9f), promise("900 gold", 100)};
    const TotalCityRewardsUI::Totals after = TotalCityRewardsUI::Sum(*Story());
    EXPECT_EQ(after.gold - before.gold, 900);
    EXPECT_EQ(after.cash - before.cash, 1);
    EXPECT_EQ(after.car->CardObject()->id, "fennet");

    GetReadyFor("Race Selection/Career");
    const auto panel = Scenes::FindFirst<ActiveRaceVariousRewards>();
    const List<Ref<PotentialReward>> shown = panel->RewardsToShow();
    ASSERT_EQ(shown.Count(), 3) << "with the prize money";
    EXPECT_EQ(shown.front(), race->rewards[2]);
    EXPECT_EQ(shown.back(), race->rewards[0]);
    panel->maximumRewardCardsToShow = 1;
    EXPECT_EQ(panel->RewardsToShow(), List<Ref<PotentialReward>>{race->rewards[2]});
}

TEST_F(RaceMenuTest, ACarThatIsTooWeakIsToldWhy) {
    Story()->SetRaceIndex(7);
    GetReadyFor("Race Selection/Career");
    EXPECT_FALSE(CanRace());
    EXPECT_TRUE(Eyes::SeesText("does not qualify"));
    EXPECT_TRUE(Eyes::SeesText("Beat me")) << "the leader speaks";
}

TEST_F(RaceMenuTest, TheEntryIsPaidOnceAndNotAtAllWithAnEmptyTank) {
    GetReadyFor("Odd Jobs");
    const Ref<Race_SO_Base> race = RaceSelection::Race();
    SetBalance(LocalCurrencyType::FUEL, 0);
    Click("Before Race/Race");
    EXPECT_TRUE(Eyes::SeesText("out of fuel"));
    Back();
    EXPECT_EQ(Node(), "Before Race");

    SetBalance(LocalCurrencyType::FUEL, 5);
    const Ref<RaceButton> button = Scenes::FindFirst<RaceButton>();
    button->OnClick();
    button->OnClick();
    Settle();
    EXPECT_EQ(Scenes::Active()->name, "Racing");
    EXPECT_EQ(Variables().PlayedRace, race);
    EXPECT_EQ(Balance(LocalCurrencyType::FUEL), 4);
    EXPECT_EQ(race->raceCategoryListHolder->racePlayCount, 1);

    RunIntro();
    Back();
    Click("Race/Restart");
    EXPECT_EQ(Variables().PlayedRace, race);
    EXPECT_FALSE(Variables().isRaceStarted->Value);
    EXPECT_EQ(Balance(LocalCurrencyType::FUEL), 3);

    RunIntro();
    Back();
    Click("Race/Quit");
    EXPECT_EQ(Scenes::Active()->name, "MainMenu");
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(RaceMenuTest, AWinLeadsOnToTheNextRace) {
    Story()->SetRaceIndex(1);
    GetReadyFor("Race Selection/Career");
    Click("Before Race/Race");
    RunIntro();
    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    ASSERT_TRUE(RunUntil([] { return Eyes::SeesView("Race/Results") || !Eyes::Controls("Rewards/Continue").empty(); }));
    RunSeconds(3);
    if (!Eyes::SeesView("Race/Results")) Click("Rewards/Continue");
    RunSeconds(3);
    Click("Race/Next");
    EXPECT_EQ(Variables().PlayedRace, Race("ch1_career/3"));
    EXPECT_EQ(Variables().OpponentCars.Count(), 4);
}

}  // namespace
