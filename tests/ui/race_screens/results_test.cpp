#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_database.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/looks/customization_group.h"
#include "economy/cards/card_pack.h"
#include "economy/rewards/card_rewards.h"
#include "engine/assets/asset.h"
#include "engine/ui/canvas_group.h"
#include "foundation/currency/game_over_rewarded.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/string_helper.h"
#include "race_screens.h"
#include "services/ads/ad_events.h"
#include "ui/race/results/rewarded_spin_wheel_controller.h"
#include "ui/race/rewards/reward_animation_controller.h"
#include "ui/race/rewards/reward_base_ui.h"
#include "ui/race/rewards/show_pack_rewards_popup.h"
#include "ui/race/rewards/ui_reward_handler_helper.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

class ResultsTest : public RaceScreensTest {
protected:
    static double Balance(LocalCurrencyType type) { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type); }
    static Ref<Reward_Base> Gold(double amount) {
        return New<CardReward>(New<LocalCurrencyCard>(amount, LocalCurrencyType::GOLD));
    }
    static bool CloseRewards() {
        if (!RunUntil([] { return ShowsPopUp("ShowPackRewardsPopup"); })) return false;
        RunUntil([] { return !Control("Hurry"); });
        RunFrames(30);
        Control("Continue")->Click();
        return RunUntil([] { return !ShowsPopUp("ShowPackRewardsPopup"); }, 2);
    }
    static bool WinUntilTheOffer() {
        CarryToFinish();
        return CloseRewards() && RunUntil([] { return Shows("Results"); }) && (RunFrames(180), Control("RewardedButton"));
    }
};

TEST_F(ResultsTest, WhatARaceGivesIsShownBeforeTheResultsAndGrantedOnce) {
    const Ref<Race_SO_Base> race = Start("TimeTrial", kEmptyRoad);
    CarryToFinish();
    ASSERT_TRUE(RunUntil([] { return ShowsPopUp("ShowPackRewardsPopup"); }));
    EXPECT_FALSE(Shows("Results"));
    RaceHub::GameOverSequenceFinished();
    ASSERT_TRUE(CloseRewards());
    RunFrames(60);
    EXPECT_TRUE(Shows("Results"));
    EXPECT_FALSE(ShowsPopUp("ShowPackRewardsPopup"));
    EXPECT_TRUE(ShowsText("Victory"));
    EXPECT_TRUE(ShowsText(Format("Your time: {0}", StringHelper::Score(PlayerVariables().raceFinishTime->Value))));
}

TEST_F(ResultsTest, TheWheelPaysWhatItsNeedleRestsOnAndOnlyOnce) {
    List<Handler<>> videos;
    listening.Add(Quenbrel::StoreSystem::EventManager::OnTryShowRewardedVideo,
                  [&](const AnalyticItemRecord&, Handler<> onSuccess) { videos.push_back(onSuccess); });
    Start("TimeTrial", kEmptyRoad);
    ASSERT_TRUE(WinUntilTheOffer());
    const auto wheel = Scenes::FindFirst<RewardedSpinWheelController>();
    ASSERT_TRUE(RunUntil([&] { return wheel->Multiplier() == 3; }, 3));
    RunFrames(3);
    const double before = Balance(LocalCurrencyType::CASH);
    const Ref<Button> watch = Control("RewardedButton");
    watch->Click();
    watch->Click();
    RunFrames(200);
    ASSERT_EQ(videos.Count(), 1);
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), before);
    videos[0]();
    videos[0]();
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), before + 2 * ToInt(Variables().RewardBreakdown.TotalCash));
}

TEST_F(ResultsTest, TheWheelTakesAsManySegmentsAsItHasRoomFor) {
    Start("TimeTrial", kEmptyRoad);
    ASSERT_TRUE(WinUntilTheOffer());
    const auto wheel = Scenes::FindFirst<RewardedSpinWheelController>();
    const int room = wheel->needleClasses.Count();
    const auto data = New<GameOverRewardedRemoteData>();
    data->SpinData.resize(room + 3);
    for (int i = 0; i < room + 3; ++i) data->SpinData[i].angle = 150 - 20 * i;
    wheel->Init(1000, data);
    EXPECT_EQ(wheel->needleClasses.Count(), room);
    for (const auto& [angle, segment] : {std::pair{180.f, 0}, {150.5f, 0}, {150.f, 1}, {0.f, room - 1}})
        EXPECT_EQ(wheel->SegmentAt(angle), segment) << angle;
}

TEST_F(ResultsTest, NoThanksPaysNothing) {
    Start("TimeTrial", kEmptyRoad);
    ASSERT_TRUE(WinUntilTheOffer());
    const double before = Balance(LocalCurrencyType::CASH);
    Control("MissOutButton")->Click();
    RunFrames(60);
    EXPECT_FALSE(Control("RewardedButton"));
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), before);
    EXPECT_TRUE(ShowsText("Victory"));
}

TEST_F(ResultsTest, AGrantThatFailsKeepsNoOtherFromThePlayer) {
    struct Broken : CardReward {
        List<Ref<Object>> GiveReward(const AnalyticItemSource&) override { throw std::runtime_error("broken reward"); }
    };
    Start("FreeRide", kEmptyRoad);
    const double before = Balance(LocalCurrencyType::GOLD);
    const LogCapture log;
    Ref<PopUpReference> popUp;
    EXPECT_FALSE(UIRewardHandlerHelper::GiveAndShowReward({}, {}, popUp, {}));
    EXPECT_TRUE(UIRewardHandlerHelper::GiveAndShowReward({Gold(3), New<Broken>(), Gold(4)}, {}, popUp, {}));
    EXPECT_TRUE(log.Has("broken reward"));
    EXPECT_EQ(Balance(LocalCurrencyType::GOLD), before + 7);
    EXPECT_TRUE(CloseRewards());
}

TEST_F(ResultsTest, CardsOfEveryKindAreRevealedFromTheLastToTheFirst) {
    Start("FreeRide", kEmptyRoad);
    List<Ref<Card>> cards{New<CarCard>(AllCarsDatabase_SO::Instance()->GetCarSOByID("orrery")),
                          New<LocalCurrencyCard>(5000, LocalCurrencyType::CASH),
                          New<AvatarCard>(AllUserProfileAvatars_SO::Instance()->items[2]),
                          New<AvatarFrameCard>(AllUserProfileAvatarFrames_SO::Instance()->items[2])};
    const Ref<CarDatabase_SO> car = AllCarsDatabase_SO::Instance()->GetCarSOByID("tessen");
    for (const auto& [type, group] : car->customizationGroupDict)
        cards.push_back(New<CustomizationItemCard>(car, group->itemList.back()));
    for (const char* pack : {"PartsPackC", "StylePack", "GrandPack"})
        for (const Ref<Card>& card : Assets::Load<CardPack>(pack)->OpenPack()) cards.push_back(card);
    UIRewardHandlerHelper::OneRewardShow({}, cards);
    ASSERT_TRUE(RunUntil([] { return ShowsPopUp("ShowPackRewardsPopup"); }));
    const List<Ref<RewardBaseUI>> shown = PopUps::Visible().back()->Get<ShowPackRewardsPopup>()->RewardBaseUis();
    ASSERT_EQ(shown.Count(), cards.Count());
    const auto isSeen = [](const Ref<RewardBaseUI>& card) { return card->Get<CanvasGroup>()->Alpha() == 1; };
    ASSERT_TRUE(RunUntil([&] { return isSeen(shown.back()); }, 2));
    EXPECT_FALSE(isSeen(shown.front()));
    Control("Hurry")->Click();
    EXPECT_TRUE(RunUntil([&] { return std::ranges::all_of(shown, isSeen); }, 1 + 0.2 * cards.Count()));
}

TEST_F(ResultsTest, APackWaitsForItsClickAndBurstsBeforeItsCardsAreSeen) {
    Start("FreeRide", kEmptyRoad);
    UIRewardHandlerHelper::OneRewardShow({}, List<Ref<Card>>{New<LocalCurrencyCard>(5000, LocalCurrencyType::CASH)});
    ASSERT_TRUE(RunUntil([] { return ShowsPopUp("ShowPackRewardsPopup"); }));
    const Ref<ShowPackRewardsPopup> popUp = PopUps::Visible().back()->Get<ShowPackRewardsPopup>();
    RewardAnimationController& reveal = *popUp->rewardAnimationController;
    popUp->StopAllRoutines();  // it has begun without a pack, as it always does
    reveal.OnDisableInit();
    reveal.Init(popUp, true, {});
    reveal.OnEnableInit();
    const Ref<CanvasGroup> card = popUp->RewardBaseUis()[0]->Get<CanvasGroup>();
    const Vector3 rest = reveal.pack->transform->LocalPosition();
    const auto shaken = [&] { return Distance(reveal.pack->transform->LocalPosition(), rest); };

    EXPECT_FALSE(RunUntil([&] { return card->Alpha() > 0 || shaken() > 0; }, 2));
    Control("Hurry")->Click();
    EXPECT_TRUE(RunUntil([&] { return shaken() > 1; }, 1.2));
    ASSERT_TRUE(RunUntil([&] { return !reveal.pack->IsActive(); }, 1.3));
    EXPECT_EQ(card->Alpha(), 0);
    EXPECT_TRUE(RunUntil([&] { return card->Alpha() == 1; }, 1));
    EXPECT_TRUE(RunUntil([&] { return !reveal.packHolder->IsActive(); }, 4));
    EXPECT_TRUE(CloseRewards());
}

}  // namespace
