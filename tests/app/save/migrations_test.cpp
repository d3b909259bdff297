// Saves of older versions, and progress that is deleted.
#include "app/save/local_progress.h"
#include "app/save/save_manager.h"
#include "app/save/save_system_post_processor.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/looks/customization_group.h"
#include "cars/upgrades/upgrade_lines.h"
#include "economy/cards/card.h"
#include "economy/store/store_variables.h"
#include "engine/app/program.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/reward.h"
#include "foundation/holders/global_variables_holder.h"
#include "support/engine_test.h"

using Quenbrel::Managers::LocalProgress;

namespace {

struct MigrationsTest : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        Preferences::DeleteAll();
        migrations = SceneObject::Make("Managers")->Add<SaveSystemPostProcessor>();
        cars->items.clear();
        for (const char* id : {"swift", "heavy"}) {
            Ref<CarDatabase_SO> car = New<CarDatabase_SO>();
            car->id = id;
            car->carModelSO = realCars[0]->carModelSO;
            car->customizationGroupDict[CustomizationType::BodyColor] = New<CustomizationGroup>();
            cars->items.push_back(car);
        }
        manager->LoadDefaultsAll();
    }
    void TearDown() override {
        cars->items = realCars;
        manager->AllRaceListHoldersSO()->items.clear();
        manager->LoadDefaultsAll();
        Preferences::DeleteAll();
        EngineTest::TearDown();
    }
    void Given(int version, std::string_view globals = "") {
        Preferences::SetText("global", "{\"ss\":4,\"vs\":" + std::to_string(version) + std::string(globals) + "}");
        manager->LoadAll();
    }

    SaveManager* manager = SaveManager::Instance().Get();
    GlobalVariablesHolder_SO* global = manager->GlobalVariables().Get();
    StoreVariables_SO* store = manager->StoreVariables().Get();
    AllCarsDatabase_SO* cars = manager->AllCarsDatabase().Get();
    List<Ref<CarDatabase_SO>> realCars = cars->items;
    LocalCurrencyManager_SO* currencies = global->currencyManager.Get();
    Ref<SaveSystemPostProcessor> migrations;
};

TEST_F(MigrationsTest, ANewPlayerBeginsAtTheCurrentForm) {
    cars->items[1]->initiallyUnlocked = true;
    migrations->PreProcess();
    EXPECT_EQ(cars->activeCarID, "heavy");
    Json stored = Json::Parse(global->GetSaveValue());
    EXPECT_EQ(stored["vs"].AsInteger(), 23);
    EXPECT_EQ(stored["pvs"].AsInteger(), 1);
    EXPECT_EQ(stored["cm"]["ndct"].Text(),
              R"({"0":{"v":0.0},"1":{"v":0.0},"2":{"v":5.0},"3":{"v":10.0},"4":{"v":0.0},"5":{"v":0.0}})");
}

TEST_F(MigrationsTest, ACurrentSaveIsLeftAlone) {
    Given(23);
    global->DeleteKey();
    migrations->PreProcess();
    EXPECT_EQ(global->GetSaveValue(), "");
    migrations->PostProcess();
    EXPECT_EQ(global->PostSaveVersion, 1);
    EXPECT_NE(global->GetSaveValue(), "");
}

TEST_F(MigrationsTest, EachStepRunsOnlyForSavesOlderThanItself) {
    for (int version = 9; version <= 22; ++version) {
        SCOPED_TRACE(version);
        manager->LoadDefaultsAll();
        store->isVipUserBought->Value = store->isUltimateNoAdsBought->Value = store->isAnyInAppItemBought = true;
        currencies->ExtraFuelCapacity = 6;
        global->SessionCount = 4;
        global->PreSaveVersion = version;
        migrations->PreProcess();
        EXPECT_EQ(store->inAppItemBoughtCount, version < 10 ? 1 : 0);
        EXPECT_EQ(currencies->ExtraFuelCapacityCount, version < 13 ? 3 : 0);
        EXPECT_EQ(store->isExtraCashBonusBought->Value, version < 15);
        EXPECT_EQ(store->isCustomBodyColorBought->Value, version < 17);
        EXPECT_EQ(store->isUnlockAllDecalSlotsBought->Value, version < 19);
        EXPECT_TRUE(global->isUpgradeCooldownRemoveBought->Value);
        EXPECT_EQ(global->PreSaveVersion, 23);
    }
}

TEST_F(MigrationsTest, AValueThatCannotBeReadCostsNothingButItself) {
    for (const char* damage : {R"("sts":{"fps":{"v":"x"}},)", R"("sts":null,)"}) {
        Preferences::DeleteAll();
        const std::string text = std::string("{") + damage + R"("cm":{"ndct":{"0":{"v":1234.0}}},"sp":["a","a"]})";
        Preferences::SetText("global", text);
        LogCapture log;
        manager->LoadAll();
        EXPECT_EQ(currencies->GetCurrencyValue(LocalCurrencyType::CASH), 1234) << damage;
        EXPECT_EQ(global->JoinedSocialPlatforms.size(), 1u);
        EXPECT_THAT(*Files::Read(Program::DataFolder() + "/preferences.sqlite.damaged"), testing::HasSubstr(text));
        EXPECT_TRUE(log.Has("the rest of it holds"));
    }
}

TEST_F(MigrationsTest, WhatWasBoughtStaysBought) {
    Preferences::SetText("store", R"({"fcap":{"v":true},"vu":{"v":true},"u_ads":{"v":true},"iap":true})");
    Given(8, R"(,"cm":{"efc":3})");
    migrations->PreProcess();
    EXPECT_EQ(currencies->ExtraFuelCapacity, 5);
    EXPECT_EQ(currencies->ExtraFuelCapacityCount, 2);
    EXPECT_EQ(store->inAppItemBoughtCount, 1);
    for (const auto& flag :
         {store->isExtraCashBonusBought, store->isCustomBodyColorBought, store->isUnlockAllDecalSlotsBought,
          currencies->isUnlimitedFuelBought, currencies->isUnlimitedTicketBought, global->isUpgradeCooldownRemoveBought})
        EXPECT_TRUE(flag->Value) << flag->name;

    manager->LoadAll();  // as after a restart
    EXPECT_EQ(global->PreSaveVersion, 23);
    EXPECT_EQ(currencies->ExtraFuelCapacityCount, 2);
    EXPECT_TRUE(store->isExtraCashBonusBought->Value);
}

TEST_F(MigrationsTest, StoredTextsThatAreMissingEndNothing) {
    Given(1, R"(,"pv":["1.0","1.1","1.0"])");
    migrations->PreProcess();
    EXPECT_EQ(global->PlayedVersions, (List<std::string>{"1.0", "1.1"}));
    EXPECT_EQ(global->PreSaveVersion, 23);
    EXPECT_FALSE(cars->IsCarsUpdated);
}

TEST_F(MigrationsTest, TheLooksOfACarBecomeOneCar) {
    Preferences::SetText("cars", R"({"it":[
        {"id":"swift-1","cus":0,"cc":3,"upg":{"v":{"0":{"l":1.5}}},"cust":{"0":{"sv":"red","l":[]}}},
        {"id":"heavy-1","cus":0},
        {"id":"swift-2","cus":2,"cc":7,"upg":{"v":{"0":{"l":1.0},"2":{"l":3.0}}},
         "cust":{"0":{"l":[]},"3":{"l":[{"id":"own","d":true,"ls":1,"cip":{"l":3,"id":"own","decalList":[]}}]}}}]})");
    Given(6);
    cars->items[0]->customizationGroupDict[CustomizationType::Decal] = New<CustomizationGroup>();
    migrations->PreProcess();

    const auto& swift = cars->items[0];
    EXPECT_EQ(cars->items.Count(), 2);
    EXPECT_EQ(swift->unlockStatus, CarUnlockStatus::Unlocked);
    EXPECT_EQ(swift->carUpgradeVariablesHolder->upgradeVariables.At(CarUpgradeType::TopSpeed)->level, 1.5f);
    EXPECT_EQ(swift->carUpgradeVariablesHolder->upgradeVariables.At(CarUpgradeType::Handling)->level, 3);
    EXPECT_EQ(swift->customizationGroupDict.At(CustomizationType::Decal)->itemList.Count(), 1);
    EXPECT_EQ(swift->customizationGroupDict.At(CustomizationType::BodyColor)->savedItemId, "-1");
    EXPECT_EQ(cars->activeCarID, "swift");
    EXPECT_TRUE(cars->IsCarsUpdated);
    EXPECT_EQ(Json::Parse(Preferences::GetText("garage"))["gl"].Text(), R"([["swift"]])");
}

struct Gift : Reward_Base {
    List<Ref<Object>> cards;
    List<Ref<Object>> GiveReward(const AnalyticItemSource&) override { return cards; }
    List<Ref<Object>> GetGuaranteedRewards() const override { return cards; }
    List<CardType> GetGuaranteedRewardTypes() const override { return {}; }
    bool CheckCarRewardIsExist(const Ref<CarDatabase_SO>&) const override { return false; }
    List<std::pair<Ref<Object>, bool>> GetPossibleCards() const override { return {}; }
    std::string Name() const override { return "gift"; }
    ::RewardType RewardType() const override { return ::RewardType::CardReward; }
};

TEST_F(MigrationsTest, WonCareerRacesHaveGivenTheirAvatars) {
    Given(23);
    List<Ref<UserProfileAvatar>> avatars;
    Ref<RaceCategoryListHolder_SO> series = New<RaceCategoryListHolder_SO>();
    series->raceCategory = RaceCategory::Career;
    series->activeRaceIndex = 2;
    for (int i = 0; i < 3; ++i) {  // the second for certain, the first maybe, the third not won yet
        Ref<AvatarCard> card = New<AvatarCard>();
        avatars.push_back(card->cardObject = New<UserProfileAvatar>());
        Ref<Gift> gift = New<Gift>();
        gift->cards = {card};
        series->raceSOList.push_back(New<Race_SO>());
        series->raceSOList.back()->rewards = {New<PotentialReward>(gift, i == 0 ? 99.f : 100.f, false)};
    }
    manager->AllRaceListHoldersSO()->items = {series};
    migrations->PreProcess();
    EXPECT_EQ(avatars[0]->LockStatus, LockStatus::Locked);
    EXPECT_EQ(avatars[1]->LockStatus, LockStatus::Unlocked);
    EXPECT_EQ(avatars[2]->LockStatus, LockStatus::Locked);
}

TEST_F(MigrationsTest, DeletedProgressKeepsConsentAndSettings) {
    manager->SaveAll();
    Preferences::SetText("global", R"({"ss":5,"sts":{"q":1},"cs":1})");
    for (const char* key : {"global.damaged-1", "global.damaged-2"}) Preferences::SetText(key, "{");  // of an earlier version
    Files::Write(Files::PersistentFolder() + "/CarThumbs/swift.png", "x");
    LogCapture log;
    store->SaveAtEndOfTheFrame();  // must not bring the progress back
    LocalProgress::Request(true);
    RunFrames(4);
    EXPECT_TRUE(LocalProgress::WipePending() && LocalProgress::NoticePending());
    EXPECT_FALSE(LocalProgress::ReloadRequired());
    EXPECT_TRUE(log.Has("[LocalProgress] Local progress deleted before the save load."));
    EXPECT_FALSE(Files::Read(Files::PersistentFolder() + "/CarThumbs/swift.png"));
    for (const char* key : {"store", "global.damaged-1", "global.damaged-2"}) EXPECT_FALSE(Preferences::Has(key)) << key;
    EXPECT_EQ(global->GetSaveValue(), R"({"cs":1,"sts":{"q":1}})");

    Preferences::SetText("store", "{}");  // as a program that ended half way leaves it
    LocalProgress::BeforeSaveLoad();
    EXPECT_TRUE(log.Has("[LocalProgress] Pending deletion finished before the save load."));
    EXPECT_FALSE(Preferences::Has("store") || LocalProgress::WipePending());
    manager->LoadAll();
    EXPECT_EQ(global->SessionCount, 0);
    EXPECT_EQ(global->ConsentState, ConsentState::Approved);
    LocalProgress::Request(false);
    EXPECT_TRUE(LocalProgress::ReloadRequired());
    EXPECT_TRUE(log.Has("deleted; the game reloads."));
    LocalProgress::ClearNotice();
    EXPECT_FALSE(LocalProgress::NoticePending());
}

}  // namespace
