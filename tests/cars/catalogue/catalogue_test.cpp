// Owning cars: the catalogue in the save, the garage, prices, upgrades and parts.
#include "app/managers/unbiased_timer_manager.h"
#include "app/save/save_manager.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/catalogue/cash_constants.h"
#include "cars/catalogue/garage.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/looks/random_looks.h"
#include "cars/paint/custom_color.h"
#include "cars/paint/decals.h"
#include "cars/upgrades/car_upgrade_manager.h"
#include "cars/upgrades/performance_parts.h"
#include "cars/upgrades/performance_parts_manager.h"
#include "cars/upgrades/upgrade_value_helper.h"
#include "engine/math/random.h"
#include "engine/members/skipped_members.h"
#include "engine/storage/preferences.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/car_system.h"
#include "support/engine_test.h"

namespace {

namespace Hub = Quenbrel::CarSystem::EventManager;
using testing::ElementsAre;
using Type = CustomizationType;
constexpr CarUpgradeType kTopSpeed = CarUpgradeType::TopSpeed;

struct CatalogueTest : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        saves.LoadDefaultsAll();
    }
    void TearDown() override {
        SaveManager::FinishPendingSaves();
        saves.LoadDefaultsAll();
        Preferences::DeleteAll();
        EngineTest::TearDown();
    }
    Ref<CarDatabase_SO> Owned(const char* id) {
        cars.GetCarSOByID(id)->UnlockDirect();
        return cars.GetCarSOByID(id);
    }
    static UpgradeVariable& Line(const Ref<CarDatabase_SO>& car) {
        return *car->carUpgradeVariablesHolder->GetUpgradeVariableByType(kTopSpeed);
    }
    void Restart() {
        saves.SaveAll();
        saves.LoadDefaultsAll();
        saves.LoadAll();
    }

    SaveManager& saves = *SaveManager::Instance();
    AllCarsDatabase_SO& cars = *AllCarsDatabase_SO::Instance();
    Garage_SO& garage = *saves.GarageSO();
    const Ref<CarDatabase_SO> wick = cars.GetCarSOByID("wick");
};

TEST_F(CatalogueTest, CarsHaveNames) {
    EXPECT_EQ(wick->CarName(), "Tavrin Wick");
    EXPECT_EQ(Assets::Load<CarDatabase_SO>("Ambulance")->CarName(), "Ambulance") << "its maker has the same name";
    EXPECT_EQ(CarSystemConstantsHolder_SO::Instance()->GetManufacturerName(CarManufacturer::McLeroy), "McLeroy");
    const Ref<CarDatabase_SO> bare = New<CarDatabase_SO>();
    EXPECT_EQ(bare->CarName(), "Car");
    bare->name = "Old Database";
    EXPECT_EQ(bare->CarName(), "Old");
}

TEST_F(CatalogueTest, ASecondCarWithAnothersIdOrModelIsRefused) {
    const auto list = New<AllCarsDatabase_SO>();
    const auto second = New<CarDatabase_SO>();
    list->items = {wick, second};
    for (const bool sharesId : {true, false}) {
        second->id = sharesId ? "wick" : "copy";
        second->carModelSO = sharesId ? nullptr : wick->carModelSO;
        EXPECT_THROW(list->OnLoaded(), ContentError);
    }
    second->carModelSO = cars.GetCarSOByID("zibi")->carModelSO;
    EXPECT_NO_THROW(list->OnLoaded());
}

TEST_F(CatalogueTest, CardsMakeACarUnlockable) {
    const Ref<CarDatabase_SO> car = New<CarDatabase_SO>();
    car->requiredCardsToUnlock = 3;
    car->AddCards(-5);
    EXPECT_EQ(car->cardCount, 0);
    EXPECT_FALSE(car->Unlock());
    car->AddCards(3);
    car->AddCards(-1);
    EXPECT_EQ(car->UnlockStatus(), CarUnlockStatus::LockedButUnlockable);
    EXPECT_TRUE(car->Unlock() && car->IsUnlocked());
}

TEST_F(CatalogueTest, NothingDoneToACopyReachesTheOriginal) {
    Line(wick).level = 3;
    wick->starsEarned = 2;
    const Ref<CarDatabase_SO> racer = wick->CloneForRace();
    EXPECT_EQ(racer->carUpgradeVariablesHolder->FinalUpgradeLevels().TopSpeed, 3) << "without the stars";
    EXPECT_EQ(wick->carUpgradeVariablesHolder->GetFinalUpgradeLevel(kTopSpeed), 7);
    EXPECT_EQ(Line(wick->Clone(false)).level, 0);

    const std::string saved = cars.SaveDataString();
    Line(racer).Upgrade();
    RandomCustomizationHelper::RandomizeCustomization(racer);
    EXPECT_EQ(cars.SaveDataString(), saved);
    EXPECT_FALSE(cars.RememberRaceCarAsActive(racer));
    EXPECT_TRUE(cars.RememberRaceCarAsActive(wick));
}

TEST_F(CatalogueTest, OnlyWhatThePlayerHasChangedIsSaved) {
    const auto saved = [&] { return Json::Parse(cars.SaveDataString())["it"].Items(); };
    ASSERT_EQ(saved().size(), 1u);
    EXPECT_FALSE(saved()[0].Has("upg"));
    Line(Owned("zibi")).level = 2;
    EXPECT_EQ(saved()[1]["upg"].Text(), R"({"v":{"0":{"l":2.0}}})");
    EXPECT_EQ(saved()[1]["cus"].AsInteger(), 2);
}

TEST_F(CatalogueTest, WhatThePlayerMadeComesBackOnce) {
    const auto paint = CustomColorCustomizationItemProperties::CreateInstance("mine");
    paint->mainColor = {0.3f, 1, 0.5f, 1};
    paint->gloss = 0;
    CustomizationGroup& paints = *wick->customizationGroupDict.At(Type::BodyColor);
    paints.savedItemId = paints.AddUnlocked(paint)->ID();
    const std::string plate = ChangeTextCustomizationItemProperties::CreateEmptySlotOnCar(*wick, "HELLO")->ID();
    const auto slot = DecalSlotCustomizationItemProperties::CreateEmptySlotOnCar(*wick);
    const Ref<Decal_SO> gone = New<Decal_SO>();
    gone->id = "of an earlier version";
    for (const auto& decal : {All_Decals_SO::Instance()->FindItemById("star"), gone})
        slot->PropertiesAs<DecalSlotCustomizationItemProperties>()->decalList.push_back(
            New<DecalData>(decal, Vector3{1, 2, 3}, Quaternion()));
    wick->unlockedDecals = {"star"};

    Restart();
    cars.LoadJsonData(cars.GetSaveValue());
    const auto loaded = paints.SavedCustomizationItem()->PropertiesAs<CustomColorCustomizationItemProperties>();
    EXPECT_TRUE(loaded != paint && loaded->Equals(*paint));
    EXPECT_EQ(loaded->ChromeOverride(), std::nullopt);
    const auto itemOf = [&](Type type, const std::string& id) {
        return wick->customizationGroupDict.At(type)->GetCustomizationItemById(id);
    };
    EXPECT_EQ(itemOf(Type::LicensePlateText, plate)->PropertiesAs<ChangeTextCustomizationItemProperties>()->plateText, "HELLO");
    const auto& decals = itemOf(Type::Decal, slot->ID())->PropertiesAs<DecalSlotCustomizationItemProperties>()->decalList;
    ASSERT_EQ(decals.Count(), 1);
    EXPECT_EQ(decals[0]->decalCameraData.Position, (Vector3{1, 2, 3}));
    EXPECT_THAT(wick->unlockedDecals, ElementsAre("star"));
}

TEST_F(CatalogueTest, WhatNoPlayerCanHaveIsNotTakenFromASave) {
    SkippedMembers skipped;
    UpgradeVariable& line = *wick->carUpgradeVariablesHolder->GetUpgradeVariableByType(CarUpgradeType::Brakes);
    line.level = 2;
    FromJson(line, Json::Parse(R"({"l":-3})"), Dialect::Save);
    EXPECT_EQ(line.level, 2);

    const auto paint = New<CustomColorCustomizationItemProperties>();
    paint->mainColor.hue = 0.5f;
    FromJson(*paint, Json::Parse(R"({"mc":{"h":7,"s":0.25}})"), Dialect::Save);
    EXPECT_EQ(paint->mainColor.hue, 0.5f);
    EXPECT_EQ(paint->mainColor.saturation, 0.25f);

    FromJson(*LocalCurrencyManager_SO::Instance(), Json::Parse(R"({"ndct":{"0":{"v":"NaN"}}})"), Dialect::Save);
    EXPECT_TRUE(std::isfinite(LocalCurrencyManager_SO::Instance()->GetCurrencyValue(LocalCurrencyType::CASH)));
    EXPECT_EQ(skipped.problems.size(), 3u);

    std::string decals;
    for (int i = 0; i < 20'000; ++i) decals += R"({"s":"star"},)";
    decals.pop_back();
    const auto livery = New<DecalSlotCustomizationItemProperties>();
    FromJson(*livery, Json::Parse("{\"dl\":[" + decals + "]}"), Dialect::Save);
    EXPECT_EQ(livery->decalList.Count(), 100);
}

TEST_F(CatalogueTest, ANewSlotNeverTakesAnIdThatIsInUse) {
    CustomizationGroup& liveries = *wick->customizationGroupDict.At(Type::Decal);
    liveries.AddUnlocked(DecalSlotCustomizationItemProperties::CreateInstance("3"));
    EXPECT_EQ(DecalSlotCustomizationItemProperties::CreateEmptySlotOnCar(*wick)->ID(), "4");
}

TEST_F(CatalogueTest, RivalsWearTheSameLooksForTheSameSeedAndNoColourTwice) {
    auto& pools = *AISelectedCustomizationItems_SO::Instance();
    const auto colours = [&](int rivals) {
        Random::Seed(7);
        pools.ResetSelectedBodyColors();
        List<std::string> worn;
        for (int i = 0; i < rivals; ++i) {
            const Ref<CarDatabase_SO> rival = wick->CloneForRace();
            RandomCustomizationHelper::RandomizeCustomization(rival);
            worn.push_back(rival->customizationGroupDict.At(Type::BodyColor)->savedItemId);
        }
        return worn;
    };
    const int pool = pools.GetItems(Type::BodyColor).Count();
    const List<std::string> worn = colours(pool + 1);
    EXPECT_EQ(worn, colours(pool + 1));
    EXPECT_EQ(std::set(worn.begin(), worn.end()).size(), worn.size());
    EXPECT_EQ(worn.back(), "sky") << "the pool is used up";
}

TEST_F(CatalogueTest, TheGarageMendsItself) {
    for (const char* id : {"plodder", "zibi", "brina"}) Owned(id);
    garage.garageIndexAndCarIDListList = {{"zibi", "umbrel", "wick"}, {"wick", "gone", "brina"}};
    EXPECT_THAT(garage.GetStoredCarIds(), ElementsAre("zibi", "wick", "brina", "plodder"));
    EXPECT_EQ(garage.GetNextCarIdInGarageByActiveCar(), "zibi") << "no car is active";

    garage.SetActiveGarageIndex(1);
    EXPECT_EQ(cars.ActiveCarDatabase(), wick);
    EXPECT_EQ(garage.GarageIndexAndCarIDListList(), (List<Garage_SO::Page>{{}, {"wick"}, {}, {}}));
    garage.SwapCar("wick", "plodder", wick);
    EXPECT_FALSE(garage.IsNextCarExist());
    RunSeconds(0.2);
    EXPECT_EQ(Json::Parse(garage.GetSaveValue())["gl"].Text(), R"([["zibi","plodder","brina","wick"]])");
}

TEST_F(CatalogueTest, RewardsAndPricesRoundHalvesToEven) {
    const Ref<CashConstants_SO> cash = Clone(CarSystemConstantsHolder_SO::Instance()->cashConstants);
    cash->baseRaceCashReward = 1000;
    const auto reward = [&](float curve, bool isWin) {
        return cash->GetRaceCategoryReward({false, Curve::Constant(curve), 0.2f}, CarClass::D, 1, isWin);
    };
    EXPECT_EQ(reward(1.125f, true), 1100);
    EXPECT_EQ(reward(1.375f, true), 1400);
    EXPECT_EQ(reward(1.375f, false), 300);
    EXPECT_EQ(cash->GetCustomizationItemPrice(CarClass::C, PriceRatio::Cheap, true), 800);
    EXPECT_EQ(cash->GetAvatarPrice(Rarity::Legendary, PriceRatio::Normal, false), 40);
    EXPECT_EQ(CarUpgradePriceCalculator::GetUpgradePrice(CarClass::C, kTopSpeed, 2), 1250) << "1280, rounded down";
}

TEST_F(CatalogueTest, OwnedAvatarsAreListedFirstAndPrizesLast) {
    auto& avatars = *AllUserProfileAvatars_SO::Instance();
    const auto listed = avatars.GetListableParts();
    EXPECT_EQ(listed[0], avatars.Active());
    EXPECT_EQ(listed[1]->rarity, Rarity::Legendary);
    EXPECT_FALSE(listed.back()->Price());
    EXPECT_EQ(avatars.GetItemByIdOrDefault("nobody knows it")->id, "0");
}

struct UpgradeTest : CatalogueTest {
    void SetUp() override {
        CatalogueTest::SetUp();
        StartManagers();
    }
    void StartManagers() {
        DestroyNow(managers);
        managers = SceneObject::Make("Managers");
        timers = managers->Add<UnbiasedTimerManager>();
        parts = managers->Add<PerformancePartsManager>();
        parts->allPerformanceParts = saves.AllPerformancePartsSO();
        timers->InitAwake();
        parts->InitAwake();
        const auto upgrades = managers->Add<CarUpgradeManager>();
        upgrades->InitAwake();
        upgrades->OnEnableInit();
    }
    static double Cash() { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(LocalCurrencyType::CASH); }
    static void SetCash(double cash) { LocalCurrencyManager_SO::Instance()->SetCurrencyValue(LocalCurrencyType::CASH, cash); }

    Ref<SceneObject> managers;
    Ref<UnbiasedTimerManager> timers;
    Ref<PerformancePartsManager> parts;
};

TEST_F(UpgradeTest, AnUpgradeIsPaidForOnlyWhenItIsGiven) {
    const double price = Line(wick).UpgradePrice;
    SetCash(2 * price);
    const float before = wick->carUpgradeVariablesHolder->GetVehiclePoint();
    const float promised = CarUpgradeValueHelper::GetEffectValueOnVP(*wick->carUpgradeVariablesHolder, kTopSpeed);
    Hub::UpgradeCar(wick, kTopSpeed);
    Hub::UpgradeCar(wick, kTopSpeed);
    EXPECT_EQ(Line(wick).level, 1) << "the second costs more";
    EXPECT_EQ(Cash(), price);
    EXPECT_FLOAT_EQ(wick->carUpgradeVariablesHolder->GetVehiclePoint(), before + promised);

    SetCash(9000);
    Line(wick).level = 5;
    Hub::UpgradeCar(wick, kTopSpeed);
    EXPECT_EQ(Line(wick).level, 5);
    EXPECT_EQ(Cash(), 9000);
}

TEST_F(UpgradeTest, AWaitingUpgradeOutlastsARestart) {
    const Ref<CarDatabase_SO> fennet = Owned("fennet");
    Line(fennet).level = 3;
    SetCash(10000);
    Hub::UpgradeCar(fennet, kTopSpeed);
    Hub::UpgradeCar(fennet, kTopSpeed);
    EXPECT_EQ(Cash(), 10000 - Line(fennet).UpgradePrice);
    Restart();
    StartManagers();
    EXPECT_EQ(Line(fennet).GetCarUpgradeState(), CarUpgradeState::InProgress);
    RunSeconds(31);
    timers->UpdateInit(10);
    EXPECT_EQ(Line(fennet).level, 4);

    Hub::UpgradeCar(fennet, kTopSpeed);
    Hub::UpgradeCooldownRemoveBought();
    timers->UpdateInit(10);
    EXPECT_EQ(Line(fennet).GetCarUpgradeState(), CarUpgradeState::MaxOut);
}

TEST_F(UpgradeTest, AFirstUpgradeThatRanOutWhileTheGameWasClosedIsGiven) {
    Line(wick).SetUpgradeTimer("ut_wick0", 1);
    Restart();
    RunSeconds(2);
    StartManagers();
    EXPECT_EQ(Line(wick).level, 1);
}

TEST_F(UpgradeTest, PartsCountInOpenSlotsAlsoAfterARestart) {
    const auto works = parts->GetPerformancePartyByID("Part_D_Works"),
               common = parts->GetPerformancePartyByID("Part_D_TopSpeed_Common");
    works->totalCount = common->totalCount = 1;
    EXPECT_FALSE(parts->UsePerformancePartAtIndex(Owned("zibi"), works, kTopSpeed, 0)) << "another maker";
    EXPECT_TRUE(parts->UsePerformancePartAtIndex(wick, works, kTopSpeed, 0));
    EXPECT_FALSE(parts->UsePerformancePartAtIndex(wick, works, kTopSpeed, 1)) << "none is spare";
    EXPECT_TRUE(parts->UsePerformancePartAtIndex(wick, common, kTopSpeed, 1));
    Restart();
    StartManagers();
    EXPECT_FLOAT_EQ(wick->carUpgradeVariablesHolder->FinalUpgradeLevels().TopSpeed, 1) << "the second slot opens at stage 2";
    Line(wick).Upgrade();
    EXPECT_FLOAT_EQ(wick->carUpgradeVariablesHolder->FinalUpgradeLevels().TopSpeed, 2.2f);
    EXPECT_TRUE(parts->GetAvailablePerformanceParts(*wick, kTopSpeed).empty());
    parts->RemovePerformancePartFromIndex(wick, kTopSpeed, 0);
    EXPECT_THAT(parts->GetAvailablePerformanceParts(*wick, kTopSpeed), ElementsAre(works));
}

}  // namespace
