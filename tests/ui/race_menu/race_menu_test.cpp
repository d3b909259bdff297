// Choosing a race, starting it, and the ways out of it.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/chapter.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "economy/cards/card.h"
#include "economy/rewards/card_rewards.h"
#include "engine/assets/content.h"
#include "engine/render/texture.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/picture.h"
#include "engine/ui/selectable.h"
#include "engine/ui/sprite.h"
#include "foundation/currency/currency.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/online_time.h"
#include "race/core/race_shortcut.h"
#include "support/menu_test.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/widgets/page_scroller.h"
#include "ui/framework/widgets/page_slider.h"
#include "ui/race/menu/cards/race_card.h"
#include "ui/race/menu/chapters/bosses.h"
#include "ui/race/menu/panels/combatants.h"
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
    static void GoTo(int day) {
        Clocks::SetDate((DateTime(2040, 5, day) - OnlineTime::Instance().difference).Ticks());
        RunSeconds(1);
        Settle();
    }
    void WinToResults() {  // from "Get ready"
        Click("Before Race/Race");
        RunIntro();
        CarryToFinish();
        ASSERT_TRUE(RunUntilResults());
        ASSERT_TRUE(RunUntil([] { return Eyes::SeesView("Race/Results") || !Eyes::Controls("Rewards/Continue").empty(); }));
        RunSeconds(3);
        if (!Eyes::SeesView("Race/Results")) Click("Rewards/Continue");
        RunSeconds(3);
    }
    template <class Piece>
    static Ref<Piece> Make(std::string_view content) {  // a piece that no screen of the game has
        const Ref<SceneObject> original = MakeContent(Json::Parse(content), "Piece").As<SceneObject>();
        const Ref<SceneObject> piece = Clone(original);
        DestroyNow(original);
        return piece->Get<Piece>();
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

TEST_F(RaceMenuTest, ACardPromisesNoPrizeTwice) {
    const Ref<Race_SO_Base> trial = Race("ch1_trials/1");
    const auto promise = [&] {
        Click("Main Menu/Races");
        Click("Trials");
        for (const auto& card : Scenes::FindAll<RaceCard>())
            if (card->Race() == trial) return Back(), Back(), card->cashRewardText->Text();
        return std::string("no card");
    };
    const std::string prize = promise();
    trial->raceCategoryListHolder->SetRaceIndex(1);
    trial->EarnedStarsMask = MasteryStars::MainBit;
    const std::string secondStar = promise();
    EXPECT_NE(secondStar, prize);
    EXPECT_EQ(secondStar, CurrencyStringConverter::ToCurrencyWithIcon(trial->GetMasteryRewardAmount(0), LocalCurrencyType::CASH));
    trial->EarnedStarsMask |= MasteryStars::TierBit(0);
    EXPECT_EQ(promise(), CurrencyStringConverter::ToCurrencyWithIcon(trial->GetMasteryRewardAmount(1), LocalCurrencyType::GOLD));
}

TEST_F(RaceMenuTest, AfterTheLastLeaderHomeLeadsToTheOddJobs) {
    EXPECT_TRUE(Eyes::Controls("Main Menu/Odd Jobs").empty());
    AllChaptersHolder& chapters = *AllRaceListHolders_SO::Instance()->allChaptersHolder;
    for (const auto& chapter : chapters.chapterHolderSos) {
        chapter->chapterRaceCategoryList->SetRaceIndex(chapter->chapterRaceCategoryList->RaceCount());
        chapters.SetNextChapter();
    }
    Click("Main Menu/Races");
    Back();
    EXPECT_TRUE(Eyes::SeesText("You have beaten everybody"));
    Click("Main Menu/Odd Jobs");
    EXPECT_EQ(RaceSelection::Series(), Race("ch5_jobs/1")->raceCategoryListHolder);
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

    Click("Main Menu/Career");
    const auto& cards = Scenes::FindAll<RaceCard>();
    const auto card = std::ranges::find(cards, race, [](const auto& each) { return each->Race(); });
    const double prize = race->raceCategoryListHolder->GetCashRewardValue(0, CarClass::D, true);
    EXPECT_EQ((*card)->cashRewardText->Text(), CurrencyStringConverter::ToCurrencyWithIcon(prize + 1, LocalCurrencyType::CASH));

    Click("Race Selection/Go");
    const auto panel = Scenes::FindFirst<ActiveRaceVariousRewards>();
    const List<Ref<PotentialReward>> shown = panel->RewardsToShow();
    ASSERT_EQ(shown.Count(), 3) << "with the prize money";
    EXPECT_EQ(shown.front(), race->rewards[2]);
    EXPECT_EQ(shown.back(), race->rewards[0]);
    panel->maximumRewardCardsToShow = 1;
    EXPECT_EQ(panel->RewardsToShow(), List<Ref<PotentialReward>>{race->rewards[2]});
}

TEST_F(RaceMenuTest, ARivalsCardDoesNotWearThePlayersPaint) {
    GetReadyFor("Race Selection/Career");
    const auto sides = Scenes::FindFirst<BeforeRaceCombatantsUI>();
    for (const auto& car : AllCarsDatabase_SO::Instance()->items) car->CarThumbnail = New<Sprite>(New<Texture>(4, 4));
    sides->Init(Story(), RaceSelection::Race());
    Settle();
    const auto shown = [](const Ref<RaceCombatantInfoUI>& side) { return side->carInfo.carImage->Image()->GetSprite(); };
    EXPECT_EQ(shown(sides->playerSide), sides->PlayerCar->CarThumbnail);
    EXPECT_TRUE(shown(sides->opponentSide) && sides->OpponentCar->CarThumbnail);
    EXPECT_NE(shown(sides->opponentSide), sides->OpponentCar->CarThumbnail);
}

TEST_F(RaceMenuTest, ARivalIsShownAsStrongAsHeDrives) {
    const auto strength = [](const Ref<CarDatabase_SO>& car) { return car->carUpgradeVariablesHolder->GetVehiclePoint(); };
    Story()->SetRaceIndex(3);
    GetReadyFor("Race Selection/Career");
    const Ref<CarDatabase_SO> shown = Scenes::FindFirst<BeforeRaceCombatantsUI>()->OpponentCar;
    const float promised = strength(shown);
    EXPECT_GT(promised, strength(AllCarsDatabase_SO::Instance()->GetCarSOByID(shown->id))) << "the player's own stays as it is";
    Click("Before Race/Race");
    EXPECT_EQ(strength(Variables().OpponentCars.front()->carDatabase), promised);
}

TEST_F(RaceMenuTest, ACarThatIsTooWeakIsToldWhy) {
    Story()->SetRaceIndex(7);
    GetReadyFor("Race Selection/Career");
    EXPECT_FALSE(CanRace());
    EXPECT_TRUE(Eyes::SeesText("does not qualify"));
    EXPECT_TRUE(Eyes::SeesText("Beat me")) << "the leader speaks";
}

TEST_F(RaceMenuTest, ANewChapterIsEnteredWithTheCarThatTheLastOneGave) {
    const std::string old = AllCarsDatabase_SO::Instance()->activeCarID;
    Reward_Base::FromWords("car Fennet")->GiveReward({});
    EXPECT_EQ(AllCarsDatabase_SO::Instance()->activeCarID, old);
    Story()->SetRaceIndex(Story()->RaceCount());
    AllRaceListHolders_SO::Instance()->allChaptersHolder->SetNextChapter();
    Click("Main Menu/Races");
    Back();
    Click("Main Menu/Career");
    Click("Race Selection/Go");
    EXPECT_FALSE(CanRace());
    EXPECT_TRUE(Eyes::SeesText("does not qualify"));
    Click("Change car");
    Click("fennet");
    Click("Select Car/Race");
    EXPECT_TRUE(GlobalVariablesHolder_SO::Instance()->IsRaceScene);
    EXPECT_EQ(Variables().SelectedCarDatabase()->id, "fennet");
}

TEST_F(RaceMenuTest, ALentCarCanBeNeitherChangedNorUpgraded) {
    GetReadyFor("Odd Jobs");
    EXPECT_TRUE(Eyes::SeesText("Change car"));
    EXPECT_TRUE(Eyes::SeesText("Upgrade"));
    const Ref<RaceCategoryListHolder_SO> jobs = RaceSelection::Series();
    Back();
    const auto bringsCar = [](const auto& race) { return RacePlayerCarResolver::IsLent(RaceSelection::CarFor(race)); };
    Variables().SelectSinglePlayerRace(*std::ranges::find_if(jobs->raceSOList, bringsCar));
    Click("Race Selection/Go");
    EXPECT_TRUE(bringsCar(RaceSelection::Race()));
    EXPECT_FALSE(Eyes::SeesText("Change car"));
    EXPECT_FALSE(Eyes::SeesText("Upgrade"));
    EXPECT_TRUE(CanRace());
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
    WinToResults();
    Click("Race/Next");
    EXPECT_EQ(Variables().PlayedRace, Race("ch1_career/3"));
    EXPECT_EQ(Variables().OpponentCars.Count(), 4);
}

TEST_F(RaceMenuTest, DaresThatEndLeaveNoButtonThatDoesNothing) {
    GoTo(1);
    GetReadyFor("Dare");
    Click("Balances/Settings");
    GoTo(2);
    EXPECT_TRUE(Eyes::SeesPopUp("SettingsPopUp")) << "what lies above is not closed in its place";
    Back();
    Settle();
    EXPECT_EQ(Node(), "Race Selection - Chapter") << "neither the race nor the list of yesterday's is shown";
    Click("Balances/Settings");
    Click("Unit/Choices/Mph");
    EXPECT_TRUE(Eyes::SeesPopUp("SettingsPopUp")) << "nor are the settings closed";
    Back();

    Click("Dare");
    Click("Race Selection/Go");
    WinToResults();
    EXPECT_FALSE(Eyes::Controls("Race/Next").empty());
    GoTo(3);
    EXPECT_TRUE(Eyes::Controls("Race/Next").empty());
}

TEST_F(RaceMenuTest, MidnightBringsAnotherCarOfTheDayButTakesItFromNobodyWhoDrivesIt) {
    const auto shown = [] { return Variables().SelectedCarDatabase(); };
    GoTo(1);
    GetReadyFor("Car of the Day");
    const Ref<CarDatabase_SO> first = shown();
    GoTo(2);
    const Ref<CarDatabase_SO> second = shown();
    EXPECT_NE(second, first);
    EXPECT_EQ(RaceSelection::CarFor(RaceSelection::Race()), second);
    Click("Before Race/Race");
    GoTo(3);
    EXPECT_EQ(RaceSelection::CarFor(Variables().PlayedRace), second);
}

TEST_F(RaceMenuTest, ASmallCardMarksTheNextRaceAndShowsCashForThoseToCome) {
    Story()->SetRaceIndex(2);
    const struct {
        int index;
        bool marked, locked, showsCash;
    } cases[] = {{1, false, false, false}, {2, true, false, false}, {3, false, true, true}};
    for (const auto& [index, marked, locked, showsCash] : cases) {
        SCOPED_TRACE(index);
        const auto card = Make<RaceCard2>(R"({ "rect": {}, "components": [{ "kind": "RaceCard2" }], "children": [
            { "name": "ActiveRaceCardImage", "rect": {}, "components": [{ "kind": "Panel" }] },
            { "name": "LockImage", "rect": {} },
            { "template": "BodyText", "name": "RewardTextDummy" }, { "template": "LoadedPicture", "name": "CashImage" }] })");
        card->Init(Story(), index);
        card->OnEnableInit();
        RunFrames(5);
        EXPECT_EQ(card->activeRaceCardImage->IsEnabled(), marked);
        EXPECT_EQ(card->lockImage->IsActiveSelf(), locked);
        EXPECT_EQ(card->cashImage->Get<Picture>()->IsActiveAndEnabled(), showsCash);
        EXPECT_THAT(card->rewardTextDummy->Text(), testing::HasSubstr(CurrencyStringConverter::CashCurrency));
        card->SetLockFirstFrame();
        EXPECT_TRUE(card->lockImage->IsActiveSelf());
        card->OnDisableInit();
    }
}

TEST_F(RaceMenuTest, RewardsThatDoNotFitAreDealtOntoPages) {
    const auto panel = Make<ActiveRaceVariousRewardsWithPageSlider>(R"({ "rect": { "size": [400, 120] }, "components": [
        { "kind": "ScrollView", "id": "view", "content": "#pages", "horizontal": true, "vertical": false },
        { "kind": "PageScroller", "id": "scroller", "pageSlider": "#slider", "_scrollRect": "#view" },
        { "kind": "PageSlider", "id": "slider", "_scroller": "#scroller", "_dotsIndicator": "#dots" },
        { "kind": "ActiveRaceVariousRewardsWithPageSlider", "pageSlider": "#slider", "pageScroller": "#scroller",
          "hideRaceCashReward": true,
          "allRewardCardsController": { "kind": "AllRewardCardsController", "spawnTransform": "#pages" } }], "children": [
        { "id": "pages", "rect": { "at": "Left", "size": [1200, 120] } },
        { "id": "dots", "rect": {}, "components": [{ "kind": "PageDotsIndicator", "_template": "#dot" }] },
        { "id": "dot", "rect": {}, "components": [{ "kind": "PageDot" }] }] })");
    const Ref<Race_SO_Base> race = Race("ch1_career/1");
    const List<Ref<PotentialReward>> authored = race->rewards;
    const std::pair<size_t, List<int>> cases[] = {{7, {3, 3, 1}}, {3, {}}, {4, {3, 1}}};
    for (const auto& [rewards, pages] : cases) {
        SCOPED_TRACE(rewards);
        race->rewards.assign(rewards, New<PotentialReward>(Reward_Base::FromWords("5 gold"), 100, false));
        panel->Init(Story(), 0);
        panel->OnEnableInit();
        List<int> dealt;
        for (const Ref<PageContainer>& page : panel->pageSlider->Pages()) dealt.push_back(page->_page->transform->ChildCount());
        EXPECT_EQ(dealt, pages);
        EXPECT_EQ(panel->pageSlider->DotsIndicator()->IsVisible(), !pages.empty());
        for (int frame = 0; frame < 290; ++frame) panel->UpdateInit(1 / 60.f);
        EXPECT_EQ(panel->pageScroller->CurrentPage(), pages.empty() ? 0 : 1) << "they turn by themselves";
        panel->OnDisableInit();
        RunFrames();
        EXPECT_EQ(panel->pageScroller->Content()->ChildCount(), 0);
    }
    race->rewards = authored;
}

TEST_F(RaceMenuTest, OnlyTheLastChapterPromisesNoNextOne) {
    const List<Ref<ChapterHolder_SO>>& chapters = AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos;
    Click("Main Menu/Races");
    for (const Ref<ChapterHolder_SO>& chapter : chapters) {
        RaceSelection::Chapter().SetValue(chapter);
        EXPECT_EQ(Contains(Scenes::FindFirst<FinalBossAndRewardUI>()->prizeText->Get<Label>()->Text(), "next chapter"),
                  chapter != chapters.back());
    }
}

}  // namespace
