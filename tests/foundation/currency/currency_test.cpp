#include "economy/store/stock.h"
#include "engine/math/random.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/fuel_currency_controller.h"
#include "foundation/currency/item_price_data.h"
#include "foundation/currency/reward.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "support/engine_test.h"

namespace {

namespace EventManager = Quenbrel::Common::EventManager;
using enum LocalCurrencyType;

struct CurrencyTest : EngineTest {
    Ref<LocalCurrencyManager_SO> manager = LocalCurrencyManager_SO::Instance();
    const AnalyticItemSource source{AnalyticItemSourceCategory::race_end, "race"};
    const AnalyticItemRecord record{AnalyticItem{AnalyticItemType::car_buy, "car"}, source};

    void SetUp() override {
        EngineTest::SetUp();
        OnlineTime::Instance().difference = TimeSpan();
        Clocks::SetDate(DateTime(2025, 1, 1).Ticks());
        manager->SetToDefaultValues();
        manager->SetToDefaultValues();  // the tank is set by the capacity of before
    }
    static void Pass(int seconds) { Clocks::SetDate((DateTime::UtcNow() + TimeSpan(0, 0, seconds)).Ticks()); }
};

TEST_F(CurrencyTest, PricesSayHowTheyArePaid) {
    manager->SetCurrencyValue(CASH, 1500);
    EXPECT_EQ(CashCurrency(1500).PriceWithCurrencyCode(), "<sprite=0> 1,500");
    EXPECT_EQ(GoldCurrency(2500.5).PriceWithCurrencyCode(), "<sprite=4> 2,500.50");
    EXPECT_EQ(CurrencyStringConverter::ToCurrencyWithIcon(1500, CASH), "<sprite=0>1,500");
    EXPECT_TRUE(CashCurrency(1500).IsCurrencyAvailable());
    EXPECT_FALSE(CashCurrency(1501).IsCurrencyAvailable());
    EXPECT_EQ(FreeCurrency().PriceWithCurrencyCode(), "Free");
    EXPECT_EQ(RewardedVideoCurrency().PriceWithCurrencyCode(), "Watch ad");
    EXPECT_EQ(CashCurrency(7).ToText(), "[Currency]:[Category:LocalCurrency]:[Price:7]:[Code:<sprite=0>]");

    Ref<LocalCurrencyBase> price = New<GoldCurrency>(5), copy = price->Clone();
    copy->AddPrice(3);
    EXPECT_EQ(price->Price(), 5);
    EXPECT_EQ(copy->PriceWithCurrencyCode(), "<sprite=4> 8");
}

TEST_F(CurrencyTest, WhatIsUnlimitedCostsNothing) {
    FuelCurrency fuel(50);
    EXPECT_EQ(fuel.PriceWithCurrencyCode(), "x50<sprite=8 tint=1>");
    EXPECT_FALSE(fuel.IsCurrencyAvailable());
    manager->TimeLimitedUnlimitedFuelTimer = UnbiasedTimerObject::CreateTimerObject("tluf", 60.f);
    EXPECT_EQ(fuel.PriceWithCurrencyCode(), " ");
    EXPECT_EQ(fuel.Price(), 0);
    EXPECT_TRUE(fuel.IsCurrencyAvailable());
    Pass(60);
    EXPECT_EQ(fuel.Price(), 50);
    manager->TimeLimitedUnlimitedFuelTimer = nullptr;

    TicketCurrency tickets(50);
    EXPECT_FALSE(tickets.IsCurrencyAvailable());
    manager->isUnlimitedTicketBought->SetValue(true);
    EXPECT_TRUE(tickets.IsCurrencyAvailable());
}

TEST_F(CurrencyTest, PricesAreReadByTheirKind) {
    const std::pair<const char*, const char*> texts[] = {{R"({"l":0,"l2":0,"pr":100.0})", "<sprite=0> 100"},
                                                         {R"({"l":0,"l2":3,"pr":2.0})", "x2<sprite=8 tint=1>"},
                                                         {R"({"l":0,"l2":4,"pr":2.0})", "<sprite=2> 2"},
                                                         {R"({"l":1})", "Watch ad"}};
    for (const auto& [text, shown] : texts) {
        Ref<Currency> price;
        Reading by{Dialect::Save};
        TypeOf<Ref<Currency>>().Read(&price, Json::Parse(text), by);
        EXPECT_EQ(price->PriceWithCurrencyCode(), shown);
        EXPECT_EQ(ToJson(*price, Dialect::Save), text);  // the numbers of the kind are there, also when they are 0
    }
    Ref<Currency> price;
    Reading by{Dialect::Save};
    TypeOf<Ref<Currency>>().Read(&price, Json::Parse(R"({"pr":5.0})"), by);  // a number that is left out is 0
    EXPECT_EQ(price->PriceWithCurrencyCode(), "<sprite=0> 5");
    EXPECT_THROW(TypeOf<Ref<Currency>>().Read(&price, Json::Parse(R"({"l":0,"l2":99})"), by), JsonError);

    ClassItemPriceData data;
    RecordFromJson(data, R"({"roundToValue": 50, "priceRatios": [1, 2, 3], "classRatios": [1, 2, 4, 8, 16]})");
    EXPECT_EQ(data.GetRatio(CarClass::A, 2), 24);
}

TEST_F(CurrencyTest, ChangesAreToldAndSaved) {
    std::string told;
    Handler<LocalCurrencyType, double> changed(
        [&](LocalCurrencyType, double by) { told += ToText(by) + " " + ToText(manager->TotalSpendingCash) + ";"; });
    Handler<LocalCurrencyType, double, AnalyticItemRecord> spent(
        [&](LocalCurrencyType, double by, const AnalyticItemRecord& with) {
            told += "spent " + ToText(by) + " " + with.AnalyticItem->ItemId + ";";
        });
    EventManager::OnCurrencyChange += changed, EventManager::OnCurrencySpend += spent;
    manager->Add(CASH, 300, source);
    EXPECT_TRUE(manager->CheckCurrencyEnoughAndSpend(CASH, 100, record));
    EXPECT_FALSE(manager->CheckCurrencyEnoughAndSpend(CASH, 201, record));
    manager->Spend(CASH, 0, record);
    manager->Add(CASH, 0, source);
    EventManager::OnCurrencyChange -= changed, EventManager::OnCurrencySpend -= spent;
    EXPECT_EQ(told, "300 0;-100 0;spent -100 car;");
    EXPECT_EQ(manager->GetCurrencyValue(CASH), 200);
    EXPECT_EQ(manager->TotalEarningCash, 300);
    EXPECT_EQ(manager->TotalSpendingCash, 100);

    RunFrames(4);
    EXPECT_EQ(Json::Parse(GlobalVariablesHolder_SO::Instance()->GetSaveValue())["cm"].Text(),
              R"({"ndct":{"0":{"v":200.0},"1":{"v":0.0},"2":{"v":5.0},"3":{"v":10.0},"4":{"v":0.0},"5":{"v":0.0}},)"
              R"("ulf":{"v":false},"ult":{"v":false},"tec":300.0,"tsc":100.0})");
}

TEST_F(CurrencyTest, AListenerThatFailsCostsThePlayerNothing) {
    const Handler<LocalCurrencyType, double> fails([](LocalCurrencyType, double) { throw std::runtime_error("no display"); });
    EventManager::OnCurrencyChange += fails;
    LogCapture log;
    manager->Add(CASH, 300, source);
    EXPECT_TRUE(manager->CheckCurrencyEnoughAndSpend(CASH, 100, record));
    EventManager::OnCurrencyChange -= fails;
    EXPECT_TRUE(log.Has("no display"));
    EXPECT_EQ(manager->TotalEarningCash - manager->TotalSpendingCash, 200);
}

struct FuelTest : CurrencyTest {
    Ref<FuelCurrencyController> controller;
    void Begin(double fuel, int timerLeft = 0) {
        manager->SetCurrencyValue(FUEL, fuel);
        if (timerLeft)
            manager->FuelUnbiasedTimerObject = UnbiasedTimerObject::CreateTimerObject("FUELTIMER", static_cast<float>(timerLeft));
        controller = SceneObject::Make("Fuel")->Add<FuelCurrencyController>();
        controller->InitAwake();
        controller->OnEnableInit();
    }
    double Fuel() const { return manager->GetCurrencyValue(FUEL); }
    float TimeLeft() const {
        return manager->FuelUnbiasedTimerObject ? manager->FuelUnbiasedTimerObject->RemainingTimeFloat() : -1;
    }
};

TEST_F(FuelTest, ComesWhileTheGameIsClosed) {
    Begin(5, -1300);
    EXPECT_EQ(Fuel(), 8);
    EXPECT_EQ(TimeLeft(), 600);
    manager->Add(FUEL, 1, source);
    Pass(600);
    manager->FuelUnbiasedTimerObject->InvokeOnTimerFinished();
    EXPECT_EQ(Fuel(), 10);
    EXPECT_EQ(TimeLeft(), -1);

    manager->Spend(FUEL, 1, record);
    EXPECT_EQ(TimeLeft(), 600);
}

TEST_F(FuelTest, NeverExceedsTheTank) {
    Begin(0);
    std::string why;
    Handler<LocalCurrencyType, double, AnalyticItemRecord> spent(
        [&](LocalCurrencyType, double by, const AnalyticItemRecord& with) { why += ToText(by) + with.AnalyticItem->ItemId; });
    EventManager::OnCurrencySpend += spent;
    manager->Add(FUEL, 15, source);
    EventManager::OnCurrencySpend -= spent;
    EXPECT_EQ(Fuel(), 10);
    EXPECT_EQ(why, "-5capacity_limit");
    EXPECT_EQ(TimeLeft(), -1);

    manager->ExtraFuelCapacityCount = 1;
    EventManager::FuelCapacityBought(source);
    EXPECT_EQ(Fuel(), 20);
    EXPECT_EQ(TimeLeft(), -1);
}

TEST_F(FuelTest, RestsOnceItIsUnlimited) {
    Begin(3);
    EXPECT_EQ(TimeLeft(), 600);
    manager->SetIsUnlimitedFuelBought(true);
    EventManager::UnlimitedFuelBought(source);
    manager->Add(FUEL, 20, source);
    EXPECT_EQ(Fuel(), 23);
    controller->OnDisableInit();
}

TEST_F(CurrencyTest, TheResetFillsTheTankOfBefore) {
    manager->ExtraFuelCapacityCount = 2;
    manager->SetToDefaultValues();
    EXPECT_EQ(manager->GetCurrencyValue(FUEL), 30);
    EXPECT_EQ(manager->MaxFuelAmountWithExtraCapacityVariable(), 10);
}

TEST_F(CurrencyTest, StocksRunOut) {
    Ref<Stock_SO> stock = New<Stock_SO>();
    stock->defaultStockCount = 1;
    stock->SetToDefaultValues();
    int told = 0;
    Handler<Ref<Stock_SO>> changed([&](const Ref<Stock_SO>& which) { told += which == stock; });
    EventManager::OnStockHasChanged += changed;
    EXPECT_TRUE(stock->IsDefault() && stock->HasStock());
    stock->DecreaseStock();
    EXPECT_FALSE(stock->IsDefault() || stock->HasStock());
    stock->RefillStockToDefaultValue();
    EXPECT_TRUE(stock->HasStock());
    EXPECT_EQ(told, 2);
    EventManager::OnStockHasChanged -= changed;
}

TEST(Rewards, ComeByTheirChance) {
    Random::Seed(7);
    PotentialReward reward(nullptr, 30, false), never(nullptr, 0, false), claimed(nullptr, 100, true);
    int came = 0;
    for (int i = 0; i < 1000; ++i) {
        came += reward.IsRewardReady();
        EXPECT_FALSE(never.IsRewardReady() || claimed.IsRewardReady());
    }
    EXPECT_NEAR(came, 300, 50);
}

}  // namespace
