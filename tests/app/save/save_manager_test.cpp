#include "app/save/save_manager.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/garage.h"
#include "economy/store/stock.h"
#include "economy/store/store_variables.h"
#include "engine/app/program.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_variables.h"
#include "support/engine_test.h"

namespace {

struct SaveManagerTest : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        Preferences::DeleteAll();
        manager->LoadDefaultsAll();
        manager->AnalyticsVariables()->SetToDefaultValues();
    }
    std::set<std::string> StoredKeys() const {
        std::set<std::string> keys;
        manager->ForEachDatabase([&](SaveableDatabaseRootOnly_Base& database) {
            if (Preferences::Has(database.SaveKey)) keys.insert(database.SaveKey);
        });
        return keys;
    }
    SaveManager* manager = SaveManager::Instance().Get();
    GlobalVariablesHolder_SO* global = manager->GlobalVariables().Get();
};

TEST_F(SaveManagerTest, TwelveDatabasesKeepTheirOwnTexts) {
    manager->SaveAll();
    EXPECT_EQ(StoredKeys().size(), 12u);
}

TEST_F(SaveManagerTest, ProgressComesBackAfterARestart) {
    global->WinStreak = 3;
    global->PlayedVersions = {"0.9", "1.0"};
    manager->StoreVariables()->isVipUserBought->Value = true;
    manager->SaveAll();
    manager->LoadDefaultsAll();
    EXPECT_EQ(global->WinStreak, 0);
    Preferences::Reopen();
    manager->LoadAll();
    EXPECT_EQ(global->WinStreak, 3);
    EXPECT_EQ(global->PlayedVersions, (List<std::string>{"0.9", "1.0"}));
    EXPECT_TRUE(manager->StoreVariables()->isVipUserBought->Value);
    manager->LoadAll();
    EXPECT_EQ(global->PlayedVersions.Count(), 2) << "a second load doubles nothing";
}

TEST_F(SaveManagerTest, LoadsAndSavesOneDatabaseAFrame) {
    SteppedRoutine save(manager->SaveAllAsync());
    for (size_t step = 1; step <= 12; ++step) {
        EXPECT_TRUE(save.Step());
        EXPECT_EQ(StoredKeys().size(), step);
    }
    EXPECT_FALSE(save.Step());
    SteppedRoutine load(manager->LoadAllAsync());
    for (int step = 1; step <= 12; ++step) EXPECT_TRUE(load.Step());
    EXPECT_FALSE(load.Step());
}

// Nothing that stands in the store may end the start of the game.
TEST_F(SaveManagerTest, AnUnreadableTextIsKeptInAFileAndTheRestIsLoaded) {
    global->WinStreak = 4;
    manager->SaveAll();
    const std::string damaged = R"({"aci":"x","it":[{"id")";
    Preferences::SetText(manager->AllCarsDatabase()->SaveKey, damaged);
    LogCapture log;
    global->WinStreak = 0;
    manager->LoadAll();
    EXPECT_EQ(global->WinStreak, 4);
    EXPECT_EQ(manager->AllCarsDatabase()->activeCarID, "");
    EXPECT_EQ(log.messages.size(), 1u);
    EXPECT_TRUE(log.Has("The saved text of All Cars Database cannot be read"));
    EXPECT_THAT(*Files::Read(Program::DataFolder() + "/preferences.sqlite.damaged"), testing::HasSubstr(damaged));
}

void ForEachValue(Json& value, const std::function<void(Json&)>& use) {
    use(value);
    if (value.IsArray())
        for (Json& item : value.Items()) ForEachValue(item, use);
    if (value.IsObject())
        for (Json::Member& member : value.Members()) ForEachValue(member.value, use);
}

// One value after the other is something else than it should be.
TEST_F(SaveManagerTest, WhateverStandsThereTheGameGoesOn) {
    const auto& cars = manager->AllCarsDatabase();
    const auto realCars = std::exchange(cars->items, {New<CarDatabase_SO>()});
    cars->items[0]->id = "swift";
    Ref<Stock_SO> stock = New<StockWithTime_SO>();
    stock->id = "pack";
    manager->StoreVariables()->stockItems = {stock};
    manager->SaveAll();
    std::map<std::string, std::string> texts{
        {"cars", R"({"aci":"swift","it":[{"id":"swift","cus":2,"upg":{"v":{"3":{"l":3.0}}},"ud":["a"],"cust":{"0":{"sv":"x"},
         "11":{"l":[{"d":true,"id":"own","ls":1,"cip":{"id":"own","l":11,"p":"AB"}}]}}}]})"},
        {"store",
         R"({"vu":{"v":true},"iapc":2,"stck":[{"id":"pack","c":4,"ut":{"st":1,"id":"a","edt":"2030-01-01T00:00:00"}}]})"},
        {"garage", R"({"gl":[["swift"]]})"},
        {"global", global->GetSaveValue()}};
    for (const auto& [key, text] : texts) {
        Json document = Json::Parse(text);
        ForEachValue(document, [&](Json& value) {
            for (const char* wrong : {"null", "-1", "\"x\"", "[null]", "{\"0\":null}"}) {
                const Json right = std::exchange(value, Json::Parse(wrong));
                Preferences::DeleteAll();
                Preferences::SetText(key, document.Text());
                LogCapture log;
                ASSERT_NO_THROW((manager->LoadAll(), manager->SaveAll())) << document.Text();
                value = right;
            }
        });
    }
    cars->items = realCars;
    manager->StoreVariables()->stockItems.clear();
}

TEST_F(SaveManagerTest, TheWholeSaveIsOneDocument) {
    global->WinStreak = 5;
    manager->AllCarsDatabase()->activeCarID = "fast";
    const std::string whole = manager->SaveDataString();
    manager->LoadDefaultsAll();
    manager->SaveInstant(whole);
    EXPECT_EQ(global->WinStreak, 0) << "memory follows with the next load";
    manager->LoadAll();
    EXPECT_EQ(manager->SaveDataString(), whole);

    manager->SaveInstant(R"({"gb":{"ws":7}})");
    EXPECT_EQ(StoredKeys(), (std::set<std::string>{"global"}));
    EXPECT_EQ(global->GetSaveValue(), R"({"ws":7})");

    for (const char* broken : {R"({"gb":{"ws":8})", R"({"gb":[]})", "[]"}) {
        EXPECT_THROW(manager->SaveInstant(broken), JsonError);
        EXPECT_EQ(global->GetSaveValue(), R"({"ws":7})") << "a text that cannot be read replaces nothing";
    }
    manager->SaveInstant("");
    EXPECT_TRUE(StoredKeys().empty());
}

TEST_F(SaveManagerTest, AnalyticsKeepWhatWasSent) {
    manager->AnalyticsVariables()->sentEvents = {"first"};
    manager->LoadDefaultsAll();
    EXPECT_EQ(manager->AnalyticsVariables()->SaveDataString(), R"({"e":["first"]})");
    manager->SerializationDisabledForConditional = true;
    EXPECT_EQ(manager->AnalyticsVariables()->SaveDataString(), "{}");
    manager->SerializationDisabledForConditional = false;
}

// Whoever stands behind the number of a kind must write that number, also when it is 0.
TEST(Kinds, ComeBackAsWhatTheyWere) {
    int tried = 0;
    for (const ClassTable* table : ClassTable::All()) {
        if (table->IsAbstract()) continue;
        for (const ClassTable* base : ClassTable::All()) {
            if (!base->IsAbstract() || !table->IsA(base->Type()) || Kinds::Of(base->Type()).Empty()) continue;
            const std::string text = ToJson(*table->Make(), Dialect::Save);
            SCOPED_TRACE(table->Name() + ": " + text);
            try {
                EXPECT_EQ(&Kinds::Of(base->Type()).Choose(Json::Parse(text)), table);
                ++tried;
            } catch (const JsonError& error) {
                // Some kinds have a number that saves do not know, but each has one.
                EXPECT_THAT(error.what(),
                            testing::Not(testing::AnyOf(testing::HasSubstr("lacks"), testing::EndsWith("no kind 0"))));
            }
        }
    }
    EXPECT_GT(tried, 3);
}

}  // namespace
