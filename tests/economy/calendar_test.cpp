// What goes by the clock: seasons, offers and timed events.
#include "app/boot/reference_manager_global.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/track.h"
#include "cars/catalogue/car_database.h"
#include "challenges/game/season_challenge_service.h"
#include "economy/events/race_events_manager.h"
#include "economy/offers/cron_schedule.h"
#include "economy/offers/offer_runner.h"
#include "economy/offers/offer_triggers.h"
#include "economy/offers/running_offer.h"
#include "economy/rewards/one_time_rewards.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/seasons/season_pass_manager.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/events/in_game.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/unbiased_timer.h"
#include "support/progress_test.h"

namespace {

// Moves the game through dates and checks how the season pass, the running offers, the dares and
// their tickets react. GoTo passes time while the game runs and Restart passes it while the game
// is closed, and several tests demand the same outcome on both paths. Progress, remote settings
// and flags live in shared singletons, so what one step changes the next one sees. Runs and dares
// may be replaced when a date passes, which is why small lambdas and Offer look them up again
// after a jump. Cron texts are parsed on their own, without the fixture.
struct CalendarTest : ProgressTest {
    static ReferenceManager_Global& Managers() { return *ReferenceManager_Global::Instance(); }
    static SeasonPassManager& Seasons() { return *Managers().seasonPassManager; }
    static SeasonPassLevelData& Pass() { return *StoreVariables_SO::Instance()->SeasonPassLevelData; }
    // Searches only the offers that are running now. An empty Ref means that no run has this name,
    // and tests use that as their proof that an offer has not started or has gone. Check it before
    // using the arrow on a name that may be absent.
    static Ref<RunningOfferBase> Offer(std::string_view name) {
        for (const auto& run : StoreVariables_SO::Instance()->RunningOffers)
            if (run->OfferName == name) return run;
        return {};
    }
    // The new text is put in between switching the runner off and on, so that the runner starts
    // again with these triggers rather than carrying on with those it had.
    static void UseTriggers(const std::string& json) {
        Managers().offerRunner->OnDisableInit();
        GlobalVariablesHolder_SO::Instance()->remoteConfigHolderSo->TryGetByKey(OfferRunner::RemoteTriggersKey)->SetValue(json);
        Managers().offerRunner->OnEnableInit();
    }
    void TearDown() override {
        // The remote settings sit in a singleton that outlives the test. Without this reset,
        // triggers written by UseTriggers would still be in force for the next test.
        GlobalVariablesHolder_SO::Instance()->remoteConfigHolderSo->Init();
        ProgressTest::TearDown();
    }
};

TEST_F(CalendarTest, PointsCarryOverAndCountOnce) {
    // The id "a" marks the source of the points. After the save and the restart the same id is
    // refused, so the 250 points count once: 200 of them pay for two levels and 50 remain.
    EXPECT_TRUE(Pass().TryAddChallengeXP("a", 250));
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    Restart(kToday);
    EXPECT_FALSE(Pass().TryAddChallengeXP("a", 250));
    EXPECT_EQ(Pass().currentLevel->Value, 2);
    EXPECT_EQ(Pass().currentXP->Value, 50);
    EXPECT_THROW(Pass().TryAddChallengeXP(" ", 5), std::invalid_argument);
    // NAN needs a check of its own kind, because every ordered comparison with it is false and a
    // plain test for a negative number would let it through.
    EXPECT_THROW(Pass().TryAddChallengeXP("b", NAN), std::out_of_range);

    EXPECT_EQ(Seasons().GetLevelUnlockPrice(), 10);
    EXPECT_EQ(Pass().GetLevelUnlockPriceForLevel(29, 1), 1);
    Seasons().UnlockLevel();
    // One sum checks two values. The bought level makes 3 and the 50 points already gathered are
    // not carried into it, so 3 + 0 is expected. The same trick below gives 30 + 0: points beyond
    // the last level are not kept.
    EXPECT_EQ(Pass().currentLevel->Value + Pass().currentXP->Value, 3);
    Pass().AddXP(1e6f);
    EXPECT_EQ(Pass().currentLevel->Value + Pass().currentXP->Value, 30);
}

TEST_F(CalendarTest, EachRewardOfASeasonIsClaimedOnceAndTheNextSeasonBeginsAnew) {
    // Fuel rewards are held back while the tank lacks room. With unlimited fuel the second level's
    // fuel can be claimed at once, which makes the count 2 whatever the tank holds.
    LocalCurrencyManager_SO::Instance()->SetIsUnlimitedFuelBought(true);
    Pass().AddXP(200);
    EXPECT_TRUE(Seasons().HasRewardsToClaim());
    EXPECT_EQ(Seasons().TryClaim().Count(), 2);
    const auto plus = New<SeasonPassPremiumReward>();
    plus->isPlus = true;
    plus->GiveReward({});
    EXPECT_EQ(Seasons().TryClaim().Count(), 15 + 17 + 2);
    Restart(kToday.AddDays(20));
    EXPECT_TRUE(Seasons().TryClaim().empty());

    // The season's data is cloned before its reward list is lengthened, so the data in use stays
    // as it was. The clone still describes the same season, so SetSeasonPass reports no change,
    // and the longer list must not make claimed rewards claimable again.
    const auto longer = Clone(Seasons().currentSeasonPassData);
    longer->standartRewards.resize(32);
    EXPECT_FALSE(Pass().SetSeasonPass(longer));
    EXPECT_FALSE(Seasons().HasRewardsToClaim());

    // Twenty days on, the season was still the same; 28 days on, it is the next one. Level and
    // premium state belong to a single season and start again from nothing.
    Restart(kToday.AddDays(28));
    EXPECT_EQ(Pass().lastSeasonPassID, "season_4");
    EXPECT_FALSE(Pass().IsPremiumState() || Pass().currentLevel->Value > 0);
    EXPECT_EQ(Pass().DayOnLaunch, 2);
}

TEST_F(CalendarTest, WhatWasReachedAndNotClaimedIsGivenWhenTheSeasonEnds) {
    Pass().AddXP(1e6f);
    // Both ways of reaching the end of a season run in turn, each starting from the season that
    // the previous pass moved into. The gold is read anew in each pass, so only this season's
    // payout counts.
    for (const bool runsOn : {true, false}) {
        SCOPED_TRACE(runsOn ? "while the game runs" : "while it is closed");
        const std::string season = Seasons().currentSeasonPassData->id;
        const double gold = Balance(LocalCurrencyType::GOLD);
        const DateTime end = Seasons().currentSeasonPassData->EndTime();
        if (runsOn) {
            // The flag holds the season change back: even at the end time the old season stays.
            // Once it is cleared, the manager gets 11 seconds of running time to notice, as the
            // change need not come in the same frame.
            GlobalVariablesHolder_SO::Instance()->IsRaceScene = true;
            GoTo(end);
            EXPECT_EQ(Seasons().currentSeasonPassData->id, season) << "a race is not disturbed";
            GlobalVariablesHolder_SO::Instance()->IsRaceScene = false;
            RunSeconds(11);
        } else {
            // A restart alone pays nothing out. The rewards wait for SceneReadyToPlay, when there
            // is a scene in which the player can see them.
            Restart(end);
            EXPECT_EQ(Balance(LocalCurrencyType::GOLD), gold) << "nobody would see it";
            Quenbrel::Common::EventManager::SceneReadyToPlay();
        }
        EXPECT_NE(Seasons().currentSeasonPassData->id, season);
        EXPECT_EQ(Pass().lastSeasonPassID, Seasons().currentSeasonPassData->id);
        EXPECT_EQ(Pass().currentLevel->Value, 0);
        EXPECT_GT(Balance(LocalCurrencyType::GOLD), gold);
        // The daily challenges must move to the new season together with the pass. The day in this
        // id counts from 1, so the first day of a season is day:1.
        EXPECT_EQ(SeasonChallengeService::Daily()->Period->Id, "season:" + Pass().lastSeasonPassID + ":day:1");
        // Prepares the next pass of the loop: the new season needs levels that are reached but not
        // claimed, and they must be saved, or the restart would find nothing to pay out.
        Pass().AddXP(1e6f);
        StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    }
}

TEST_F(CalendarTest, TheSeasonsFuelWaitsUntilTheTankHasRoomForIt) {
    const auto names = [](const List<Ref<Reward_Base>>& rewards) {
        std::vector<std::string> names;
        for (const auto& reward : rewards) names.push_back(reward->ToText());
        return names;
    };
    using testing::ElementsAre, testing::HasSubstr;
    Pass().AddXP(200);  // cash, then 5 fuel
    // The limit is met from both sides: 6 + 5 = 11 does not fit the tank, while 5 + 5 = 10 does. A
    // reward that has to wait is skipped by TryClaim without being marked as claimed, and
    // HasRewardsToClaim leaves it out as well, so the player is not called to something that
    // cannot be taken.
    SetBalance(LocalCurrencyType::FUEL, 6);
    EXPECT_THAT(names(Seasons().TryClaim()), ElementsAre(HasSubstr("CASH")));
    EXPECT_FALSE(Seasons().HasRewardsToClaim());
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    Restart(kToday);
    SetBalance(LocalCurrencyType::FUEL, 5);
    EXPECT_THAT(names(Seasons().TryClaim()), ElementsAre(HasSubstr("FUEL")));
    EXPECT_TRUE(Seasons().TryClaim().empty());
}

TEST_F(CalendarTest, ASeasonThatWasLeftByAWrongDateComesBackWithItsPass) {
    const auto pass = New<SeasonPassPremiumReward>();
    pass->GiveReward({});
    Pass().AddXP(250);
    Seasons().TryClaim();
    Pass().AddXP(150);  // one more level, which is not claimed
    // Gold and cash are added together, since the rewards may be paid in either. This is the worth
    // before the third level's reward is handed out.
    const double worth = Balance(LocalCurrencyType::GOLD) + Balance(LocalCurrencyType::CASH);
    const auto returnOn = [this](DateTime day) {
        Restart(day);
        // Leaving a season pays what was left unclaimed only when the scene is ready, so each jump
        // needs this event as well as the restart.
        Quenbrel::Common::EventManager::SceneReadyToPlay();
    };
    returnOn(kToday.AddDays(60));
    const double then = Balance(LocalCurrencyType::GOLD) + Balance(LocalCurrencyType::CASH);
    EXPECT_FALSE(Pass().IsPremiumState());
    // Going back and forth twice shows that the payout is remembered with the season. If only the
    // level and the premium state came back, each return would offer the third level's reward
    // again and the balance would grow.
    for (int i = 0; i < 2; ++i) {
        returnOn(kToday);
        EXPECT_EQ(Pass().lastSeasonPassID, "season_3");
        EXPECT_TRUE(Pass().IsPremiumState());
        EXPECT_EQ(Pass().currentLevel->Value, 3);
        EXPECT_FALSE(Seasons().HasRewardsToClaim()) << "it was given when the season was left";
        EXPECT_EQ(Balance(LocalCurrencyType::GOLD) + Balance(LocalCurrencyType::CASH), then);
        returnOn(kToday.AddDays(60));
    }
    EXPECT_GE(then, worth);
}

TEST_F(CalendarTest, AClockThatWasAheadLeavesNothingWaitingForItsDate) {
    // Bound by reference to the manager's field, so a timer that is put in place of the old one
    // later on is seen here too.
    const auto& fuel = LocalCurrencyManager_SO::Instance()->FuelUnbiasedTimerObject;
    for (const bool isToldByServer : {false, true}) {
        SCOPED_TRACE(isToldByServer ? "put right by a time server" : "put right by the next start");
        Restart(kToday.AddDays(400));
        // Spending fuel starts a refill whose due time is reckoned from the wrong date. Kept as it
        // is, it would lie some 400 days ahead once the clock is right; it must be at most 600
        // seconds away.
        LocalCurrencyManager_SO::Instance()->Spend(LocalCurrencyType::FUEL, 3, {});
        RunSeconds(1);
        if (isToldByServer) {
            // The server's answer is imitated by setting the offset by hand and raising the event.
            // The game keeps running here, so everything that was dated ahead has to be put right
            // without a restart.
            OnlineTime::Instance().difference = TimeSpan::FromDays(-400);
            Quenbrel::Common::EventManager::OnlineTimeFetch();
        } else {
            Restart(kToday);
        }
        RunSeconds(1);
        ASSERT_TRUE(fuel);
        EXPECT_LE(fuel->RemainingTimeFloat(), 600);
        EXPECT_EQ(Pass().lastSeasonPassID, "season_3");
        ASSERT_TRUE(Offer("weekly_steps"));
        EXPECT_EQ(Offer("weekly_steps")->EndTime->EndDateTime(), DateTime(2026, 3, 9));
        const auto& dares = AllRaceListHolders_SO::Instance()->EventRaceCategoryLists;
        ASSERT_EQ(dares.Count(), 1);
        EXPECT_TRUE(dares[0]->IsStarted());
        EXPECT_EQ(dares[0]->EndTime->EndDateTime(), DateTime(2026, 3, 5));
    }
}

TEST_F(CalendarTest, TheFirstSeasonIsAwaited) {
    Restart(DateTime(2026, 1, 4));
    // Before the first season there is no season data at all, and TryClaim must cope with that by
    // returning an empty list.
    EXPECT_FALSE(Seasons().currentSeasonPassData);
    EXPECT_TRUE(Seasons().TryClaim().empty());
    GoTo(DateTime(2026, 1, 5));
    EXPECT_EQ(Seasons().currentSeasonPassData->seasonNumber, 1);
}

TEST(Cron, FindsTheNextMoment) {
    const DateTime wednesday(2026, 3, 4, 12, 0, 0);
    // The search is strictly after the given moment, so noon daily asked at noon gives tomorrow.
    // 8-20/6 means the hours 8, 14 and 20, hence 14:05. With both day fields set, either may
    // match: Sunday the 8th, written as 7, comes before the 20th. 29 February waits for the leap
    // year 2028, and 31 February must end in no result rather than an endless search.
    const std::pair<const char*, std::optional<DateTime>> cases[]{{"0 0 * * MON", DateTime(2026, 3, 9)},
                                                                  {"0 12 * * *", DateTime(2026, 3, 5, 12)},
                                                                  {"*/25 * * * *", DateTime(2026, 3, 4, 12, 25)},
                                                                  {"5,7 8-20/6 * * *", DateTime(2026, 3, 4, 14, 5)},
                                                                  {"0 0 20 * 7", DateTime(2026, 3, 8)},
                                                                  {"0 0 29 feb *", DateTime(2028, 2, 29)},
                                                                  {"0 0 31 2 *", std::nullopt}};
    for (const auto& [text, next] : cases) EXPECT_EQ(CronSchedule::Parse(text).value().NextAfter(wednesday), next) << text;
    // In order: no fields, too few, too many, a minute out of range, a step of zero, a range that
    // runs backwards, an unknown day name and an empty list entry.
    for (const char* text :
         {"", "* * * *", "* * * * * *", "60 * * * *", "*/0 * * * *", "5-2 * * * *", "* * * * ONT", "1,,2 * * * *"})
        EXPECT_FALSE(CronSchedule::Parse(text)) << text;
}

TEST_F(CalendarTest, TheWeeksLadderIsClimbedOnceAndComesBackOnMonday) {
    const auto ladder = [] { return Offer("weekly_steps").As<MultiContentRunningOffer>(); };
    ladder()->RunningOfferStepOffers[0]->OnBuy("store");
    Restart(kToday.AddDays(1));
    // The saved run must be picked up again. A second run of the same offer would let the first
    // step be bought twice.
    EXPECT_EQ(StoreVariables_SO::Instance()->RunningOffers.Count(), 1);
    const auto steps = ladder()->RunningOfferStepOffers;
    EXPECT_TRUE(steps[0]->IsCompleted() && steps[1]->IsAvailableToBuy() && !steps[2]->IsAvailableToBuy());
    steps[1]->OnBuy("store");
    steps[2]->OnBuy("store");
    EXPECT_FALSE(ladder()->IsOfferShowable());

    GoTo(DateTime(2026, 3, 9));
    EXPECT_TRUE(ladder()->IsOfferShowable());
    EXPECT_EQ(ladder()->EndTime->EndDateTime(), DateTime(2026, 3, 16));
    // The three steps bought last week count as one purchase of the offer, and the total outlives
    // the run it was made in.
    EXPECT_EQ(ladder()->OfferSaveVariables()->BuyCountTotal, 1);
    // This jump passes Monday the 16th and lands on Tuesday. The new run still ends on Monday the
    // 23rd, so its length is reckoned from the schedule and not from the moment the player turns
    // up.
    GoTo(DateTime(2026, 3, 17));
    EXPECT_EQ(ladder()->EndTime->EndDateTime(), DateTime(2026, 3, 23));
}

TEST_F(CalendarTest, OffersComeWithTheirTriggersAndGoWithTheirTime) {
    Quenbrel::Common::EventManager::EnterSegment("regular");
    Restart(kToday.AddHours(43));
    const auto regulars = Offer("regulars");
    SetBalance(LocalCurrencyType::GOLD, 24);
    EXPECT_FALSE(regulars->IsPopupShowable());
    SetBalance(LocalCurrencyType::GOLD, 25);
    EXPECT_TRUE(regulars->IsPopupShowable());
    EXPECT_EQ(regulars->Score(), 20 + 100000 + 10000 + 5000 + 2500 + 1000);
    EXPECT_EQ(RunningOfferBase::GetOrdered(StoreVariables_SO::Instance()->RunningOffers)[0], regulars);
    regulars->OnPopupShow("menu");
    // The gold still suffices, so it is the showing itself that silences the popup. The offer
    // stays on sale, as the purchase that follows shows.
    EXPECT_FALSE(regulars->IsPopupShowable());
    regulars->OnBuy("store");
    GoTo(kToday.AddHours(49));
    Quenbrel::Common::EventManager::EnterSegment("regular");
    EXPECT_FALSE(Offer("regulars")) << "it is sold out for good";

    EXPECT_FALSE(Offer("season_finale"));
    GoTo(DateTime(2026, 3, 23));
    EXPECT_EQ(Offer("season_finale")->EndTime->EndDateTime(), DateTime(2026, 3, 30));
    Restart(DateTime(2026, 4, 1));
    EXPECT_FALSE(Offer("season_finale"));
    // The car is unlocked before the later date is tried, so that the offer is asked for again
    // with its car already in the garage.
    Car("yoake")->UnlockDirect();
    GoTo(DateTime(2026, 4, 25));
    EXPECT_FALSE(Offer("season_finale"));
}

TEST_F(CalendarTest, ACarThatWasGotElsewhereIsOfferedNoMore) {
    GoTo(DateTime(2026, 3, 23));
    EXPECT_TRUE(Offer("season_finale")->IsOfferShowable());
    Car("yoake")->UnlockDirect();
    // The run itself still exists, as the lookup succeeds. Owning the car brings what is left to
    // buy down to 0, and that hides the offer.
    EXPECT_EQ(Offer("season_finale")->BuyLeft(), 0);
    EXPECT_FALSE(Offer("season_finale")->IsOfferShowable());
}

TEST_F(CalendarTest, RemoteTriggersReplaceTheAuthoredOnes) {
    const auto& player = GlobalVariablesHolder_SO::Instance();
    // The segment was entered two sessions ago. The trigger's "da" is measured against that: 3 is
    // not reached yet, 2 is.
    player->ActiveSegments["old"] = {kToday, player->SessionCount - 2};
    UseTriggers(R"({"l":[{"l":3,"o":{"n":"regulars"},"sn":"old","da":3}]})");
    EXPECT_FALSE(Offer("regulars"));
    UseTriggers(R"({"l":[{"l":3,"o":{"n":"regulars"},"sn":"old","da":2}]})");
    EXPECT_TRUE(Offer("regulars"));

    // The cooldown of 86400 seconds is 24 hours, yet the offer is missing at hour 71 and back at
    // hour 73. The wait therefore does not count from the earlier run's start. The unknown name in
    // the list must not keep the known one from starting.
    UseTriggers(R"({"l":[{"l":2,"ol":[{"n":"regulars"},{"n":"unknown"}],"sn":"old","cd":86400}]})");
    GoTo(kToday.AddHours(71));
    EXPECT_FALSE(Offer("regulars"));
    GoTo(kToday.AddHours(73));
    EXPECT_TRUE(Offer("regulars"));
    GoTo(kToday.AddDays(10));
    EXPECT_FALSE(Offer("weekly_steps")) << "a trigger that is disabled is silent";
}

TEST_F(CalendarTest, SavedRunsOfOffersThatAreGoneAreDropped) {
    // Four entries are tried: an offer that no longer exists, one whose saved form does not fit
    // its present kind, a null, and a sound one. The bad entries must not stop the sound one from
    // loading, and weekly_steps must come back as a MultiContentRunningOffer.
    StoreVariables_SO::Instance()->SaveInstant(
        R"({"ro":[{"l":0,"on":"gone"},{"l":0,"on":"weekly_steps","et":{"edt":"2030-01-01"}},null,
                                                         {"l":0,"on":"regulars","et":{"id":"OET_regulars","edt":"2030-01-01"}}]})");
    StoreVariables_SO::Instance()->Load();
    Restart(kToday);
    EXPECT_EQ(Offer("regulars")->BuyLeft(), 1);
    EXPECT_TRUE(Offer("weekly_steps").As<MultiContentRunningOffer>());
    EXPECT_FALSE(Offer("gone"));
}

TEST_F(CalendarTest, DaresLastADayAndKeepTheirRacesOverARestart) {
    const auto dares = [] { return Series("ch01_event_DareYou_Event"); };
    // Name, mode and track of each race are put into one text, so a single comparison tells
    // whether the same dares are still there.
    const auto describe = [&] {
        std::string text;
        for (const auto& race : dares()->raceSOList)
            text += Format("{0} {1} {2}\n", race->name, race->GameMode(), race->Track()->name);
        return text;
    };
    RunSeconds(1);
    const std::string today = describe();
    EXPECT_TRUE(dares()->raceSOList[0]->IsAvailable() && dares()->IsUnlocked);
    dares()->raceSOList[1]->RacePlayCount = 4;
    dares()->SetRaceIndex(2);
    AllRaceListHolders_SO::Instance()->SaveAtEndOfTheFrame();
    Restart(kToday.AddHours(5));
    EXPECT_EQ(describe(), today);
    EXPECT_EQ(dares()->ProgressCursorRace()->raceIndex, 2);
    EXPECT_EQ(dares()->raceSOList[1]->RacePlayCount, 4);

    // The order matters: the cursor is at 2 before the clock goes back, so an unchanged 2 shows
    // that the dares were kept. Twelve hours after kToday their day ends, and the new set replaces
    // the old one instead of joining it.
    GoTo(kToday.AddDays(-3));  // a clock that is set back brings no new ones
    EXPECT_EQ(dares()->activeRaceIndex, 2);
    GoTo(kToday.AddHours(12));
    EXPECT_NE(describe(), today);
    EXPECT_TRUE(dares()->IsProgressCursorAtFirst() && dares()->raceSOList[0]->IsAvailable());
    EXPECT_EQ(AllRaceListHolders_SO::Instance()->EventRaceCategoryLists.Count(), 1);
}

TEST_F(CalendarTest, TicketsRefillOneByOneAndAllAtOnceAfterAPause) {
    RunSeconds(1);
    const auto dare = [] { return AllRaceListHolders_SO::Instance()->EventRaceCategoryLists[0]; };
    const double refill = Managers().raceEventsManager->ticketRefillSeconds;
    dare()->SetTicketAmount(990);
    // The 10 and 20 seconds of slack cover a timer that starts a little late each time. Two
    // refills passed while running give 992; at 6.5 refills only the six whole ones count, so the
    // restart adds the other four at once and 990 + 6 = 996.
    GoTo(kToday.AddSeconds(refill + 10));
    GoTo(kToday.AddSeconds(2 * refill + 20));
    EXPECT_EQ(dare()->TicketAmount(), 992);
    Restart(kToday.AddSeconds(6.5 * refill));
    EXPECT_EQ(dare()->TicketAmount(), 996);
    // The amount is capped at 999, and a full stock needs no refill timer.
    dare()->SetTicketAmount(5000);
    EXPECT_EQ(dare()->TicketAmount(), 999);
    EXPECT_TRUE(dare()->TicketUnbiasedTimer->IsTimerZero());
}

TEST_F(CalendarTest, ASeriesLooksAtTheGarageAfterEveryFourthWin) {
    const auto story = Series("ch1_career");
    story->SavedDifficultiesData.Capture(0);
    // Raises the event that follows a race instead of driving one, then returns the race index at
    // which the garage was last recorded. Capture(0) above sets the starting point.
    const auto finish = [&](int cursor, bool won) {
        story->SetRaceIndex(cursor);
        Quenbrel::InGameSystem::EventManager::RaceCategoryUpdatedAfterRace(story, RaceType::STREET, story->raceCategory,
                                                                           story->carClass, won);
        return story->SavedDifficultiesData.lastSaveRaceIndex;
    };
    EXPECT_EQ(finish(3, true), 0);
    EXPECT_EQ(finish(4, false), 0);
    EXPECT_EQ(finish(4, true), 4);
    // The index stays at 4 although four more races have passed. The snapshot test in
    // store_test.cpp advances such a chapter eight times to finish it, so a cursor of 8 stands
    // behind the last race.
    EXPECT_EQ(finish(8, true), 4);
}

}  // namespace
