// The store's pages, its offers, and the season pass.
#include "economy/offers/running_offer.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/stock.h"
#include "economy/store/store_variables.h"
#include "engine/scripted_player/hands.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/store_events.h"
#include "foundation/save/variables.h"
#include "foundation/time/online_time.h"
#include "store_test.h"
#include "ui/garage_store/promotions/banner_carousel.h"
#include "ui/garage_store/promotions/slider_pages.h"
#include "ui/garage_store/season_pass/season_pass_screen.h"
#include "ui/garage_store/store/store_item_lister.h"
#include "ui/garage_store/store/store_item_ui.h"
#include "ui/garage_store/upgrade/car_info.h"

namespace {

struct PurchasesTest : StoreTest {
    static std::string BuyButtonOf(std::string_view item) { return Format("{0}/Buy/StoreItemBuyButton", item); }
    static SeasonPassLevelData& Season() { return *StoreVariables_SO::Instance()->SeasonPassLevelData; }
    static void OpenPage(std::string_view page) {
        Click("Main Menu/Store");
        if (page != "Store/Pack Store") Click(page);
        RunSeconds(1);
    }
    static std::string NamesOf(const List<Ref<IStoreItem>>& items) {
        std::string names;
        for (const auto& item : items) names += item->Name() + " ";
        return names;
    }
};

TEST_F(PurchasesTest, EachKindOfItemIsRefusedToThePoorAndPaidByTheRich) {
    struct Case {
        std::string page, button;
        LocalCurrencyType paidIn;
        double price;
        std::optional<std::pair<LocalCurrencyType, double>> gives;  // that balance afterwards
    };
    const Case cases[] = {{"Store/Pack Store", BuyButtonOf("parts_pack_d"), kCash, 1500},
                          {"Store/Cash And Gold", BuyButtonOf("cash_500"), kGold, 10, {{kCash, 500}}},
                          {"Store/Pack Store", "style_pack/Buy/StoreItemMultipleBuyButton", kGold, 80},
                          {"Store/Cash And Gold", BuyButtonOf("gold_10"), kCash, 1500, {{kGold, 10}}},
                          {"Store/Misc", BuyButtonOf("larger_tank"), kGold, 20},
                          {"Store/Misc", BuyButtonOf("fuel_2"), kCash, 200, {{kFuel, 5}}},
                          {"Store/Season Packs", BuyButtonOf("season_pass"), kGold, 200}};
    for (const Case& item : cases) {
        SCOPED_TRACE(item.button);
        SetBalance(kFuel, 3);
        SetBalance(item.paidIn, item.price - 1);
        OpenPage(item.page);
        Click(item.button);
        EXPECT_TRUE(IsToldOfShortfall());
        EXPECT_EQ(Balance(item.paidIn), item.price - 1);
        Back();
        SetBalance(item.paidIn, item.price);
        Click(item.button);
        TakeRewards();
        EXPECT_EQ(Balance(item.paidIn), 0);
        if (item.gives) EXPECT_EQ(Balance(item.gives->first), item.gives->second);
        Back();
        ASSERT_EQ(Node(), "Start") << Eyes::Describe();
    }
    Restart();
    EXPECT_EQ(LocalCurrencyManager_SO::Instance()->ExtraFuelCapacityCount, 1);
    EXPECT_TRUE(Season().IsPremiumState());
}

TEST_F(PurchasesTest, WhatIsOwnedOrOutOfStockIsNotSoldAgain) {
    SetBalance(kGold, 2000);
    OpenPage("Store/Free Rewards");
    const std::pair<const char*, const char*> items[] = {
        {"welcome_pack", "Store/Misc"}, {"no_waits", "Store/Season Packs"}, {"season_pass", ""}};
    for (const auto& [item, nextPage] : items) {
        Click(BuyButtonOf(item));
        TakeRewards();
        EXPECT_FALSE(CanPress(BuyButtonOf(item))) << item;
        if (*nextPage) Click(nextPage);
    }
    EXPECT_FALSE(CanPress(BuyButtonOf("season_pass_plus")));
    EXPECT_TRUE(Eyes::SeesText("450")) << "it is not called owned";
    Restart();
    EXPECT_EQ(Balance(kGold), 1740);
    EXPECT_FALSE(StoreVariables_SO::Instance()->ItemNamed("welcome_pack")->StockSO()->HasStock());
}

TEST_F(PurchasesTest, WithoutASeasonAPassCanBeNeitherBoughtNorOwned) {
    List<Ref<SeasonPassData>>& seasons = Season().seasonPassHolder->seasonPassDataList;
    const List<Ref<SeasonPassData>> all = std::exchange(seasons, {});
    OpenPage("Store/Season Packs");
    EXPECT_FALSE(CanPress(BuyButtonOf("season_pass")) || CanPress(BuyButtonOf("season_pass_plus")));
    EXPECT_FALSE(Eyes::SeesText("Owned"));
    seasons = all;
}

TEST_F(PurchasesTest, AFullTankIsSoldNoFuel) {
    SetBalance(kCash, 200);
    OpenPage("Store/Misc");
    Click(BuyButtonOf("fuel_2"));
    EXPECT_TRUE(Eyes::SeesText("full already"));
    EXPECT_EQ(Balance(kCash), 200);
}

TEST_F(PurchasesTest, FuelThatTheTankWouldSpillIsBoughtOnlyAfterAYes) {
    SetBalance(kCash, 1000);
    SetBalance(kFuel, 7);
    OpenPage("Store/Misc");
    for (const auto& [answer, cash] : {std::pair("No", 1000), {"Yes", 550}}) {
        Click(BuyButtonOf("fuel_5"));
        EXPECT_TRUE(Eyes::SeesText("room for only 3"));
        Click(answer);
        EXPECT_EQ(Balance(kCash), cash);
    }
    TakeRewards();
    EXPECT_EQ(Balance(kFuel), 10);
    Click("Store/Free Rewards");
    Click(BuyButtonOf("video_fuel"));
    EXPECT_TRUE(Eyes::SeesText("full already")) << "no video is watched for nothing";
    Back();
    LocalCurrencyManager_SO::Instance()->SetIsUnlimitedFuelBought(true);
    Click("Store/Misc");
    EXPECT_FALSE(CanPress(BuyButtonOf("fuel_5"))) << "who has all the fuel needs none";
}

TEST_F(PurchasesTest, LevelsThatTheSeasonDoesNotHaveAreBoughtOnlyAfterAYes) {
    SetBalance(kGold, 1000);
    Season().currentLevel->Value = Season().MaxLevel() - 2;
    OpenPage("Store/Season Packs");
    for (const auto& [answer, gold] : {std::pair("No", 1000), {"Yes", 550}}) {
        Click(BuyButtonOf("season_pass_plus"));
        EXPECT_TRUE(Eyes::SeesText("season: 2"));
        Click(answer);
        EXPECT_EQ(Balance(kGold), gold);
    }
}

TEST_F(PurchasesTest, KeysGoOnFromTheTabThatWasChosen) {
    Click("Main Menu/Store");
    Hands::way = Hands::Way::Keys;
    Click("Store/Season Packs");
    Hands::way = Hands::Way::Mouse;
    for (const char* key : {"<Keyboard>/downArrow", "<Keyboard>/enter"}) {
        StartRoutine(Hands::Tap(key));
        Settle();
    }
    EXPECT_TRUE(CanPress(BuyButtonOf("fuel_2"))) << Eyes::Describe();
}

TEST_F(PurchasesTest, TheGoldTabGlidesToTheGoldAndThenRests) {
    OpenPage("Store/Cash And Gold");
    EXPECT_FALSE(CanPress("CashButton"));
    Click("GoldButton");
    EXPECT_TRUE(CanPress("CashButton"));
    EXPECT_FALSE(CanPress("GoldButton"));
    EXPECT_TRUE(Eyes::Controls("Store/Blueprint Store").empty()) << "an empty page has no tab";
}

TEST_F(PurchasesTest, ListersChooseAndOrder) {
    const auto place = RectTransform::Make("Cards", nullptr), second = RectTransform::Make("Last cards", nullptr);
    const auto covering = place->object->Add<BetterLocalCurrencyStoreItemLister>();
    covering->Init(kGold, 100, 3);
    EXPECT_EQ(NamesOf(covering->GetStoreItems()), "gold_100 gold_250 gold_600 ");

    const auto ordered = place->object->Add<StoreSceneStoreItemLister>();
    ordered->spawnTransform = place;
    ordered->storeCategory = StoreCategory::FUEL;
    ordered->displayOrder = {2, 0, 1};
    ordered->OnEnableInit();
    EXPECT_EQ(place->Children()[0]->object->name, "fuel_10");

    const auto split = place->object->Add<SplittedStoreItemLister>();
    split->spawnTransform = place;
    split->_storeItemContainer = second;
    split->hiddenItems = {"cash_25000"};
    split->OnEnableInit();
    ASSERT_EQ(second->Children().size(), 2u);
    EXPECT_EQ(second->Children()[1]->object->name, "cash_12500");
}

TEST_F(PurchasesTest, AnOfferShowsItselfOnceAndItsWindowClosesWhenItIsBought) {
    SetBalance(kGold, 25);
    Quenbrel::StoreSystem::EventManager::RunOffer("regulars", std::nullopt);
    Click("Main Menu/Daily Goals");
    Back();
    ASSERT_TRUE(Eyes::SeesPopUp("regulars")) << Eyes::Describe();
    Click("OfferStoreItemUI/StoreItemBuyButton");
    TakeRewards();
    EXPECT_FALSE(Eyes::SeesAnyOf("regulars"));
    Restart();
    EXPECT_EQ(Balance(kGold), 0);
    EXPECT_EQ(Balance(kCash), 3250);  // 250 are in the pack
    EXPECT_EQ(StoreVariables_SO::Instance()->OfferSaveVariables.At("regulars")->BuyCountTotal, 1);
}

TEST_F(PurchasesTest, AnOfferThatEndsUnderItsWindowSaysSoAndSellsNothing) {
    SetBalance(kGold, 25);
    Quenbrel::StoreSystem::EventManager::RunOffer("regulars", OnlineTime::Instance().Now() + TimeSpan::FromSeconds(10));
    Click("Main Menu/Daily Goals");
    Back();
    ASSERT_TRUE(CanPress("OfferStoreItemUI/StoreItemBuyButton"));
    EXPECT_FALSE(Eyes::SeesText("has ended"));
    RunSeconds(11);
    EXPECT_TRUE(Eyes::SeesText("has ended"));
    EXPECT_FALSE(CanPress("OfferStoreItemUI/StoreItemBuyButton"));
    EXPECT_EQ(Balance(kGold), 25);
}

TEST_F(PurchasesTest, TheSliderHasAPageOnlyForOffersThatThePlayerCanPay) {
    Quenbrel::StoreSystem::EventManager::RunOffer("season_finale", OnlineTime::Instance().Now() + TimeSpan::FromDays(1));
    const auto carPageAt = [](double gold) {
        SetBalance(kGold, gold);
        const Ref<SceneObject> slider = Clone(Assets::Load<SceneObject>("PromotionSlider"), nullptr);
        slider->Get<PageSliderManager>()->OnEnableInit();
        return slider->GetInChildren<SliderPageCarBundle>(true);
    };
    EXPECT_FALSE(carPageAt(199));
    EXPECT_EQ(carPageAt(200)->carInfoUI->activeCar, Car("yoake"));
}

TEST_F(PurchasesTest, AnOfferIsAdvertisedUntilItEnds) {
    SetBalance(kGold, 200);
    Quenbrel::StoreSystem::EventManager::RunOffer("season_finale", OnlineTime::Instance().Now() + TimeSpan::FromSeconds(10));
    const Ref<SceneObject> slider = Clone(Assets::Load<SceneObject>("PromotionSlider"), nullptr);
    for (const bool runs : {true, false}) {
        slider->Get<PageSliderManager>()->OnEnableInit();
        EXPECT_EQ(!!slider->GetInChildren<SliderPageCarBundle>(), runs);
        slider->Get<PageSliderManager>()->OnDisableInit();
        RunSeconds(12);
    }
}

TEST_F(PurchasesTest, NothingIsAdvertisedThatThePlayerHas) {
    const Ref<SceneObject> slider = Clone(Assets::Load<SceneObject>("PromotionSlider"), nullptr);
    const auto pages = [&] {
        slider->Get<PageSliderManager>()->OnEnableInit();
        const int count = slider->GetAllInChildren<SliderPageBasic>().Count();
        slider->Get<PageSliderManager>()->OnDisableInit();
        return count;
    };
    EXPECT_EQ(pages(), 2);
    Season().SetPremiumState(SeasonPassPremiumState::ElitePass);
    EXPECT_EQ(pages(), 1);
    LocalCurrencyManager_SO::Instance()->SetIsUnlimitedFuelBought(true);
    EXPECT_EQ(pages(), 1) << "the free pack";
    StoreVariables_SO::Instance()->ItemNamed("welcome_pack")->StockSO()->DecreaseStock();
    EXPECT_EQ(pages(), 0);
}

TEST_F(PurchasesTest, TheStepsOfAnOfferAreBoughtInTheirOrderAndOnce) {
    const char* const step = "Step/StoreItemBuyButton";
    OpenPage("Store/Featured");
    Click(step);
    EXPECT_TRUE(Eyes::SeesText("tank is full")) << "free fuel is not spilled without a word";
    Click("No");
    SetBalance(kFuel, 1);
    Click(step);
    TakeRewards();
    EXPECT_EQ(Balance(kFuel), 6);
    Click(step);
    EXPECT_TRUE(IsToldOfShortfall());
    Back();
    SetBalance(kGold, 65);
    for (double left : {50, 0}) {
        Click(step);
        TakeRewards();
        EXPECT_EQ(Balance(kGold), left);
    }
    EXPECT_FALSE(CanPress(step));
}

TEST_F(PurchasesTest, SeasonLevelsAreBoughtAndEachTrackIsClaimedOnce) {
    Click("Main Menu/Season Pass");
    EXPECT_FALSE(CanPress("ClaimButton"));
    Click("UnlockLevelButton");
    EXPECT_TRUE(IsToldOfShortfall());
    Back();
    SetBalance(kGold, 500);
    Click("UnlockLevelButton");
    const double left = Balance(kGold);
    EXPECT_LT(left, 500);
    Click("ClaimButton");
    TakeRewards();
    EXPECT_EQ(Balance(kCash), 1000);
    EXPECT_FALSE(CanPress("ClaimButton"));

    Click("PremiumButton");
    Click(BuyButtonOf("season_pass"));
    TakeRewards();
    EXPECT_FALSE(CanPress("PremiumButton"));
    Click("ClaimButton");
    TakeRewards();
    Restart();
    EXPECT_EQ(Balance(kGold), left - 200 + 10);
    EXPECT_EQ(Balance(kCash), 1000);
    EXPECT_EQ(Season().currentLevel->Value, 1);
    EXPECT_TRUE(Season().normalClaimed[0] && Season().extraClaimed[0]);
}

TEST_F(PurchasesTest, TheSeasonsFuelWaitsForRoomInTheTank) {
    Season().AddXP(200);  // cash, then 5 fuel
    SetBalance(kFuel, 8);
    Click("Main Menu/Season Pass");
    Click("ClaimButton");
    TakeRewards();
    EXPECT_EQ(Balance(kCash), 1000);
    EXPECT_EQ(Balance(kFuel), 8);
    Click("ClaimButton");
    EXPECT_TRUE(Eyes::SeesText("waits here"));
    Back();
    SetBalance(kFuel, 4);
    Click("ClaimButton");
    TakeRewards();
    EXPECT_EQ(Balance(kFuel), 9);
    EXPECT_FALSE(CanPress("ClaimButton"));
}

TEST_F(PurchasesTest, MidnightBringsNewChallengesToTheOpenSeasonScreen) {
    const auto shown = [] {
        std::set<std::string> ids;
        for (const auto& row : Scenes::FindAll<SeasonChallengeRow>()) ids.insert(row->challenge.InstanceId);
        return ids;
    };
    Click("Main Menu/Season Pass");
    const std::set<std::string> today = shown();
    OnlineTime::Instance().difference = OnlineTime::Instance().difference + TimeSpan::FromDays(1);
    RunSeconds(1);
    EXPECT_EQ(shown().size(), today.size());
    EXPECT_NE(shown(), today);
}

TEST_F(PurchasesTest, ACarouselMovesOnByItselfAndByALongEnoughDrag) {
    const Ref<RectTransform> place = RectTransform::Make("Banners", nullptr, false);
    const Ref<BannerCarousel> banners = place->object->Add<BannerCarousel>();
    banners->content = RectTransform::Make("Content", place.Get());
    for (bool active : {true, false, true, true})
        banners->pages.push_back(RectTransform::Make("Page", banners->content.Get(), active));
    place->object->SetActive(true);
    for (int page : {1, 2, 0}) {
        RunSeconds(5.35);
        EXPECT_EQ(banners->CurrentPage(), page);
    }
    for (const auto& [units, page] : {std::pair(10.f, 0), {20.f, 1}, {60.f, 2}, {-20.f, 1}}) {
        RunSeconds(0.5);
        PointerEvent finger;
        banners->OnBeginDrag(finger);
        finger.position.x = -units;
        banners->OnDrag(finger);
        banners->OnEndDrag(finger);
        EXPECT_EQ(banners->CurrentPage(), page) << units;
    }
}

}  // namespace
