/*
 * Follows a purchase from the price to the goods: currencies are checked and taken, a rewarded
 * video may come in between, rewards are granted, and the result has to outlive a restart. Prices
 * and rewards are mostly built from short texts by FromWords, which keeps the cases readable.
 * Where a screen would normally answer an event, Unheard silences it so that a test can answer
 * instead or leave the event without an answer. Further tests check the odds and the worth of card
 * packs, the list of places where a card can be found, and what is reported to analytics.
 */
#include "app/boot/reference_manager_global.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "cars/catalogue/car_database.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/upgrades/performance_parts.h"
#include "economy/cards/card_pack.h"
#include "economy/rewards/actual_price_calculator.h"
#include "economy/rewards/card_resource_manager.h"
#include "economy/rewards/card_rewards.h"
#include "economy/rewards/one_time_rewards.h"
#include "economy/spending/currency_transaction_manager.h"
#include "economy/store/analytics_game_state.h"
#include "economy/store/stock.h"
#include "economy/store/store_item.h"
#include "economy/store/store_variables.h"
#include "engine/math/random.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/store_events.h"
#include "services/ads/ad_events.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_manager.h"
#include "support/progress_test.h"
#include "ui/account/player_avatar_selection_popup.h"

namespace {

namespace StoreHub = Quenbrel::StoreSystem::EventManager;
using enum LocalCurrencyType;

// Takes the screens' listeners off an event for as long as it exists.
template <class... Arguments>
class Unheard {
public:
    // The listeners are copied before the event is cleared; the other way round there would be
    // nothing to put back. Only a reference to the event is kept, so the event has to outlive this
    // object.
    explicit Unheard(Event<Arguments...>& event) : event(event), listeners(event.Listeners()) { event.Clear(); }
    // Clearing first removes the handlers that the test itself added. They hold references to the
    // test's local variables and must not stay on the event after the test ends. The former
    // listeners then return in their old order.
    ~Unheard() {
        event.Clear();
        for (const auto& listener : listeners) event += listener;
    }

private:
    Event<Arguments...>& event;
    std::vector<Handler<Arguments...>> listeners;
};

struct StoreTest : ProgressTest {
    static StoreVariables_SO& Store() { return *StoreVariables_SO::Instance(); }
    // Returns whether the price was accepted, which is not yet a purchase: with a video in the
    // price it returns true at once, and purchases grows only after the video has been watched.
    bool Pay(std::initializer_list<const char*> words) {
        List<Ref<Currency>> price;
        for (const char* entry : words) price.push_back(Currency::FromWords(entry));
        return CurrencyTransactionManager::Spend({}, price, [this] { ++purchases; });
    }
    // Works only for words that name a card reward. For other rewards the cast gives an empty Ref,
    // which is then used without a check.
    static Ref<Card> CardOf(std::string_view words) { return Reward_Base::FromWords(words).As<CardReward>()->card; }

    int purchases = 0;
    const AnalyticItemSource source;
};

TEST_F(StoreTest, APriceIsPaidWholeOrNotAtAll) {
    SetBalance(GOLD, 79);
    SetBalance(CASH, 100);
    // Either gold part alone could be paid from 79, but together they make 80. Parts in the same
    // currency must be summed before the check, and the cash, which would suffice, must stay
    // untouched.
    EXPECT_FALSE(Pay({"100 cash", "50 gold", "30 gold"}));
    EXPECT_FALSE(Pay({"video", "video"}));
    // One sum guards three values: 100 cash, 79 gold and no purchases. It holds for both refusals,
    // the second being a price with two videos.
    EXPECT_EQ(Balance(CASH) + Balance(GOLD) + purchases, 179);
    EXPECT_TRUE(Pay({"100 cash", "50 gold", "29 gold", "free"}));
    EXPECT_EQ(Balance(CASH) + Balance(GOLD), 0);
    // An empty price is a valid one: it costs nothing and still counts as a purchase.
    EXPECT_TRUE(Pay({}));
    EXPECT_EQ(purchases, 2);
}

TEST_F(StoreTest, MoneyIsTakenAfterTheVideoIfItIsStillThere) {
    const Unheard screens(StoreHub::OnTryShowRewardedVideo);
    Handler<> watched;
    // Keeps the success handler instead of calling it, so the test decides when the video ends and
    // can change the balance in the meantime.
    StoreHub::OnTryShowRewardedVideo += [&](const AnalyticItemRecord&, Handler<> onSuccess) { watched = onSuccess; };
    SetBalance(CASH, 150);
    EXPECT_TRUE(Pay({"100 cash", "video"}));
    EXPECT_EQ(Balance(CASH), 150);
    watched();
    EXPECT_EQ(Balance(CASH), 50);
    EXPECT_EQ(purchases, 1);

    EXPECT_TRUE(Pay({"50 cash", "video"}));
    // The price was affordable when the video began, but 49 is less than 50 when it ends. The
    // balance is checked again at that point, so nothing is taken and nothing is delivered.
    SetBalance(CASH, 49);
    LogCapture log;
    watched();
    EXPECT_TRUE(log.Has("called off") && Balance(CASH) == 49 && purchases == 1);

    // With this purchase the video part of a price counts as paid: the goods come at once, without
    // the watched handler being called.
    Store().isUltimateNoAdsBought->Value = true;
    EXPECT_TRUE(Pay({"video"}) && purchases == 2);
}

TEST_F(StoreTest, NothingIsTakenAfterAVideoWhenNobodyIsLeftToDeliver) {
    const Unheard screens(StoreHub::OnTryShowRewardedVideo);
    Handler<> watched;
    StoreHub::OnTryShowRewardedVideo += [&](const AnalyticItemRecord&, Handler<> onSuccess) { watched = onSuccess; };
    SetBalance(CASH, 100);
    const Ref<SceneObject> button = SceneObject::Make("Button");
    const List<Ref<Currency>> price{Currency::FromWords("100 cash"), Currency::FromWords("video")};
    // The handler is tied to the button. Once the button is destroyed there is nobody to deliver
    // to, and this has to be noticed before the cash is taken, or the player would pay for
    // nothing.
    CurrencyTransactionManager::Spend({}, price, {button, [this] { ++purchases; }});
    DestroyNow(button);
    LogCapture log;
    watched();
    EXPECT_EQ(Balance(CASH), 100);
}

TEST_F(StoreTest, APurchaseIsGrantedThoughAScreenFailsOnHearingOfIt) {
    const Unheard screens(StoreHub::OnShowAndGiveRewards);
    const Ref<StoreItem> item = Store().ItemNamed("cash_500");
    // Stands for a screen that breaks while the purchase is being announced. The error is logged,
    // and both packs of 500 are still granted.
    listening.Add(item->OnBuyEvent, [] { throw std::runtime_error("out of order"); });
    SetBalance(CASH, 0);
    LogCapture log;
    item->OnBuy("test", 2);
    EXPECT_EQ(Balance(CASH), 1000);
    EXPECT_TRUE(log.Has("out of order"));
}

TEST_F(StoreTest, AVideoIsReportedStepByStep) {
    const Unheard screens(StoreHub::OnTryShowRewardedVideo);
    const Unheard service(StoreHub::OnShowRewardedVideo);
    // Links the request straight to the showing of the video, and the next handler reports it as
    // watched at once. The whole chain thus runs inside the Pay call.
    StoreHub::OnTryShowRewardedVideo += StoreHub::ShowRewardedVideo;
    StoreHub::OnShowRewardedVideo += [](const AnalyticItemRecord&, Handler<> watched) { watched(); };
    std::vector<std::string> reports;
    listening.Add(AnalyticsManager::SchemaEventLogged, [&](const AnalyticsEvent& sent) { reports.push_back(sent.ToLogLine()); });
    Pay({"video"});
    Store().isUltimateNoAdsBought->Value = true;
    Pay({"video"});
    EXPECT_EQ(purchases, 2);
    using testing::HasSubstr;
    // The first payment gives three reports and the second only the last one, since without ads no
    // video is started. Pay hands over an empty source, which is why each report says "unknown".
    EXPECT_THAT(reports, testing::ElementsAre(HasSubstr("click"), HasSubstr("start"), HasSubstr("complete"), HasSubstr("no_ads")));
    EXPECT_THAT(reports, testing::Each(HasSubstr("unknown")));
}

TEST_F(StoreTest, TheSameSeedOpensTheSamePackAndDisturbsNobody) {
    const auto pack = Assets::Load<CardPack>("GrandPack");
    const Random::State before = Random::GetState();
    Store().PackOpenSeed = 11;
    const auto cards = pack->OpenPack();
    // Reads the seed that the first opening left behind and sets 11 again in one step. The second
    // opening must then give the same cards and leave the same next seed, while the third goes on
    // from there and differs.
    const int next = std::exchange(Store().PackOpenSeed, 11);
    EXPECT_EQ(pack->OpenPack(), cards);
    EXPECT_EQ(Store().PackOpenSeed, next);
    EXPECT_NE(pack->OpenPack(), cards);
    // Opening a pack must leave the shared random generator as it was, or it would change the
    // course of whatever else draws from it.
    EXPECT_EQ(Random::GetState(), before);
    EXPECT_EQ(cards.Count(), 5);
    EXPECT_EQ(cards[0]->CardType(), CardType::LOCAL_CURRENCY);
}

TEST_F(StoreTest, NoPackHoldsAFaceThatEverybodyMayChoose) {
    const auto choice = Assets::Load<SceneObject>("AvatarSelectionPopup")->Get<PlayerAvatarSelectionPopup>();
    ASSERT_FALSE(choice->freeAvatarIds.empty());
    int faces = 0;
    for (const auto& slot : Assets::Load<CardPack>("StylePack")->packContents)
        for (const auto& [card, share] : slot->Chances())
            if (const auto face = card.As<AvatarCard>(); face && ++faces)
                EXPECT_FALSE(choice->freeAvatarIds.Contains(face->CardObject()->id)) << face->Name();
    EXPECT_GT(faces, 0);
}

TEST_F(StoreTest, TheNextPackIsAnotherOneAfterARestartToo) {
    // Saves the seed as it is before the opening. Nothing in the test saves it afterwards, so the
    // opening has to see to that; otherwise a restart would bring the same pack again.
    StoreVariables_SO::Instance()->SaveInstant();
    Assets::Load<CardPack>("GrandPack")->OpenPack();
    const int next = Store().PackOpenSeed;
    Restart(kToday);
    EXPECT_EQ(Store().PackOpenSeed, next);
}

TEST_F(StoreTest, CardsComeAsOftenAsTheirChanceSaysAndPacksAreWorthTheirAverage) {
    const auto slot = New<RandomPackContent>();
    slot->probabilityArray = {50, 0, 0, 50};
    // Both are references into the slot's own pools, so the changes below take effect in the slot.
    CardPool &cars = *slot->poolDict.At(CardType::CAR), &money = *slot->poolDict.At(CardType::LOCAL_CURRENCY);
    cars.cards = {CardOf("car Grudge"), CardOf("car Nimbar"), CardOf("car Zibi")};
    // Only the third rarity has a chance, and Zibi is not of it. Grudge and Nimbar share the cars'
    // half at 1 to 3, which makes 0.5 / 4 = 0.125 and 0.5 * 3 / 4 = 0.375.
    cars.cards[1]->probabilityFactor = 3;
    cars.probabilityArray = {0, 0, 100};
    money.cards = {CardOf("40 gold")};
    money.probabilityArray = {0, 90};  // the last with a chance takes the rest

    std::map<Ref<Card>, double> drawn;
    for (int i = 0; i < 4000; ++i) drawn[slot->GetCard()] += 1 / 4000.0;
    EXPECT_EQ(drawn.size(), 3u);
    // Over 4000 draws the standard deviation of these shares is below 0.008, so a tolerance of
    // 0.03 leaves room for chance and still tells 0.125 from 0.375.
    EXPECT_NEAR(drawn[cars.cards[0]], 0.125, 0.03);
    EXPECT_NEAR(drawn[cars.cards[1]], 0.375, 0.03);
    EXPECT_THAT(slot->ToText(), testing::HasSubstr("[CardProbability:37.50]:[CarCard]:[Count:1]:[Id:nimbar]"));
    money.probabilityArray = {0, 100};
    // The worth is the average over the chances: 62.5 + 93.75 + 20 = 176.25. The money pool is set
    // to a full 100 beforehand, so that its share enters the sum whole.
    EXPECT_NEAR(ActualPriceCalculator::CalculatePackContentPrice(slot), 0.125 * 25000 / 50 + 0.375 * 250 + 0.5 * 40, 0.01);
    EXPECT_NEAR(ActualPriceCalculator::CalculateCardRewardPrice(CardOf("part Part_A_Brakes_Legendary")), 377.76, 0.001);

    // All the chance now lies on a rarity for which the pool has no card. That is an error in the
    // pack's data, and it must be thrown rather than answered with an empty card.
    money.probabilityArray = {100};
    EXPECT_THROW(money.GetCard(), std::logic_error);
}

TEST_F(StoreTest, WhatIsEarnedIsStillThereAfterARestart) {
    const double cash = Balance(CASH);
    const char* gifts[]{"car Zibi",
                        "car Zibi",
                        "250 cash",
                        "part Part_D_Brakes_Rare",
                        "part Part_D_Brakes_Rare",
                        "Rim twin on Wick",
                        "avatar minnow",
                        "frame 3",
                        "decal wing",
                        "NoAdsReward",
                        "FuelCapacityReward",
                        "UnlimitedFuelReward",
                        "UpgradeCooldownRemoveReward"};
    for (const char* words : gifts) Reward_Base::FromWords(words)->GiveReward(source);
    Restart(kToday);
    EXPECT_TRUE(Car("zibi")->IsUnlocked());
    // The exact sum also covers the second car: a car that is already owned must not quietly turn
    // into cash. The part given twice, on the other hand, is counted twice.
    EXPECT_EQ(Balance(CASH), cash + 250);
    EXPECT_EQ(AllPerformanceParts_SO::Instance()->FindItemById("Part_D_Brakes_Rare")->totalCount, 2);
    for (const char* words : {"Rim twin on Wick", "avatar minnow", "frame 3", "decal wing"})
        EXPECT_FALSE(std::get<Ref<Object>>(CardOf(words)->CardObjectRaw()).As<IDefaultValueCheckForSave>()->IsDefault()) << words;
    for (const char* words : {"NoAdsReward", "UnlimitedFuelReward", "UpgradeCooldownRemoveReward"})
        EXPECT_TRUE(Reward_Base::FromWords(words).As<OneTimeReward>()->IsClaimedBefore()) << words;
    EXPECT_EQ(LocalCurrencyManager_SO::Instance()->MaxFuelAmountWithExtraCapacityVariable(), 20);
    // Words that cannot be read completely must throw. A reward that is dropped in silence would
    // go unnoticed until a player missed it.
    for (const char* words : {"", "car Nothing", "12", "5 apples", "pack Wick", "Rim twin on", "Camera"})
        EXPECT_THROW(Reward_Base::FromWords(words), std::invalid_argument) << words;
}

TEST_F(StoreTest, APurchaseIsGrantedWithoutAScreenAndDespiteABrokenReward) {
    const Unheard screens(StoreHub::OnShowAndGiveRewards);
    const auto item = New<StoreItem>();
    item->name = "box";
    // The reward without a pack comes first on purpose: the gold behind it arrives only if the
    // failure is caught for each reward separately. Buying three gives 3 * 7 = 21 gold, leaves 5 -
    // 3 = 2 in stock and raises the buy event once per piece.
    item->rewards = {New<CardPackReward>(), Reward_Base::FromWords("7 gold")};
    item->hasStock = true;
    item->stockSO = New<Stock_SO>();
    item->stockSO->stockCountVariable = 5;
    item->OnBuyEvent += [this] { ++purchases; };
    SetBalance(GOLD, 0);
    LogCapture log;
    item->OnBuy("store", 3);
    EXPECT_TRUE(log.Has("A reward of box_MultiBuy_3 cannot be given"));
    EXPECT_EQ(Balance(GOLD), 21);
    EXPECT_EQ(item->stockSO->stockCountVariable, 2);
    EXPECT_EQ(purchases, 3);
}

TEST_F(StoreTest, EverythingInTheStoreHasANameAndCanBeGiven) {
    for (const auto& item : Assets::Load<AllStoreItems_SO>("AllStoreItems_SO")->list) {
        EXPECT_NE(item->Header(), "") << item->name;
        for (const auto& reward : item->rewards)
            for (int i = 0; i < (reward.As<CardPackReward>() ? 50 : 1); ++i)
                for (const auto& card : reward->GiveReward(source)) EXPECT_NE(card.As<Card>()->Name(), "") << item->name;
    }
    const auto& gold = Store().storeCategories.At(StoreCategory::GOLD)[0];
    // The price is converted into its worth in gold and must be higher than the gold received. If
    // it were lower, buying gold and spending it again would yield a profit without end.
    EXPECT_GT(ActualPriceCalculator::CalculateCurrencyPrice(gold->price), gold->FirstAmount())
        << "changing money must not make any";
}

TEST_F(StoreTest, CardsKnowWhereTheyComeFrom) {
    const auto& index = *ReferenceManager_Global::Instance()->cardResourceManager;
    const auto namesOf = [](const List<CardResourceManager::Source>& sources) {
        List<std::string> names;
        for (const auto& [resource, count] : sources) names.push_back(Format("{0} x{1}", resource->GetResourceName(), count));
        return names;
    };
    using testing::ElementsAre;
    // The lookup is made with a clone, as used in a race, and must find the same sources as the
    // car it was made from.
    EXPECT_THAT(namesOf(index.GetCarResources(Car("fennet")->CloneForRace())), ElementsAre("Chapter 1, Story, race 8 x1"));
    EXPECT_THAT(namesOf(index.GetCarResources(Car("skarn"))), ElementsAre("Store x1", "Season 3 - Crosswind x1"));
    EXPECT_THAT(namesOf(index.GetCarResources(Car("wick"))), ElementsAre());
    // The count may be 0: the source is still listed and must not be filtered out.
    EXPECT_THAT(namesOf(index.GetCarCardResources(CardOf("part Part_S_Brakes_Rare"))), testing::Contains("Class S parts x0"));
    const auto freePack = Store().ItemNamed("welcome_pack");
    EXPECT_TRUE(freePack->IsAvailable());
    freePack->StockSO()->DecreaseStock();
    EXPECT_FALSE(freePack->IsAvailable()) << "it was taken";

    const auto lastDare = [] { return Ref<ICardResource>(Series("ch01_event_DareYou_Event")->raceSOList.back()); };
    // Holds on to today's race so that it can still be compared after the dares have changed. The
    // index must drop it and list its successor exactly once, without the test asking for a
    // rebuild.
    const auto yesterdays = lastDare();
    GoTo(kToday.AddDays(1));
    const auto sources = index.GetCarCardResources(CardOf("15 gold"));
    EXPECT_EQ(std::ranges::count(sources, yesterdays, &CardResourceManager::Source::resource), 0);
    EXPECT_EQ(std::ranges::count(sources, lastDare(), &CardResourceManager::Source::resource), 1);
}

TEST_F(StoreTest, TheSnapshotTellsWhereThePlayerIsAlsoAtTheEnd) {
    EXPECT_EQ(AnalyticsGameState::BuildSnapshot().TextOf("story_pos"), "1-1");
    // Races 0 to 7 go to chapter 1 and 32 to 39 to chapter 5, eight for each. After the last one
    // there is no further chapter to move to, so the position is one past the end: 5-9.
    for (int race = 0; race < 40; ++race) Series(Format("ch{0}_career", race / 8 + 1))->SetNextRace();
    Car("umbrel")->UnlockDirect();
    const AnalyticsEvent snapshot = AnalyticsGameState::BuildSnapshot();
    EXPECT_EQ(snapshot.TextOf("story_pos"), "5-9");
    EXPECT_THAT(std::string(snapshot.TextOf("categories")), testing::StartsWith("C:8|CB:0|SM:0|FB:0|Sponsored_Race:0"));
    EXPECT_THAT(std::string(snapshot.TextOf("garage")), testing::MatchesRegex("umbrel:[0-9]+.wick:1000"));

    const auto wick = Car("wick");
    // With an id this long the entry no longer fits. It must be left out whole, since a cut id
    // would name a car that does not exist; the pattern has to match the entire text and so rules
    // out a remnant.
    wick->id = std::string(95, 'w');
    EXPECT_THAT(std::string(AnalyticsGameState::BuildSnapshot().TextOf("garage")), testing::MatchesRegex("umbrel:[0-9]+"));
    // The car is shared beyond this test, so its id has to be put back.
    wick->id = "wick";
}

}  // namespace
