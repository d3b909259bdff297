/*
 * Checks how a database of items becomes JSON text, when that text is written to the preferences,
 * and how it is read back into objects that already exist. Most tests share a harbour with the
 * ships a, b and c, stored under the key "harbour" in preferences that are emptied first.
 * SaveAtEndOfTheFrame only asks for a write, so tests run frames before they look at the result.
 * The rest covers references that are saved as ids, and variables that tell their listeners of
 * changes.
 */
#include <unistd.h>

#include <filesystem>

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/storage/preferences.h"
#include "engine/storage/value_store.h"
#include "foundation/save/id_converters.h"
#include "foundation/save/variables.h"
#include "support/engine_test.h"

namespace {

// The gap before 3 shows that a key is saved as the number of the value and not as its position.
enum class Slot { Engine, Tyres = 3 };
DESCRIBE_ENUM(Slot, Engine, Tyres);

struct Ship : SaveableDataAsset {
    int level = 0;
    std::array<int, 3> crew{};
    // Level alone decides whether a ship is still as authored and can be left out of the saved
    // text.
    bool IsDefault() const override { return level == 0; }
    void SetToDefaultValues() override { level = 0; }
};
DESCRIBE(Ship) {
    Field("level", &Ship::level).Saved("l");
    Field("crew", &Ship::crew).Saved("c");
}
// Made at run time by the player.
struct OwnShip : Ship {
    // A dynamic item is saved with "d":true, which lets a load create it again when no item with
    // its id is there.
    bool IsDynamic() const override { return true; }
};
DESCRIBE(OwnShip) {}

struct Harbour : SaveableDatabaseRootOnly<Ship> {
    OrderedMap<Slot, int> berths;
    Ref<Ship> flagship;
    // Exists from the start, because a load fills this object instead of replacing it. Whoever
    // holds the variable sees the loaded value.
    Ref<BoolVariable> isOpen = New<BoolVariable>();
    Ref<Ship> Add(std::string id, int level = 0) {
        items.push_back(New<Ship>());
        items.back()->id = std::move(id);
        items.back()->level = level;
        return items.back();
    }
    int writes = 0;
    bool fails = false;
    using SaveableDatabaseRootOnly::SaveInstant;
    // Counts before it may throw, so a failed attempt is counted as well.
    void SaveInstant(const std::string& json) override {
        ++writes;
        if (fails) throw std::runtime_error("no room");
        SaveableDatabaseRootOnly::SaveInstant(json);
    }
};
DESCRIBE(Harbour) {
    Base<SaveableDatabaseRootOnly<Ship>>();
    Field("berths", &Harbour::berths).Saved("b");
    Field("flagship", &Harbour::flagship).Saved("f");
    Field("isOpen", &Harbour::isOpen).Saved("o");
}

// The harbour is made with the fixture, before SetUp runs. Its key and ships follow once the
// engine and the empty preferences are ready.
struct DatabaseTest : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        Preferences::DeleteAll();
        harbour->SaveKey = "harbour";
        for (const char* id : {"a", "b", "c"}) harbour->Add(id);
    }
    Ref<Harbour> harbour = New<Harbour>();
};

TEST_F(DatabaseTest, HoldsWhatDiffersFromTheAuthoredState) {
    // No ship differs from its default, so the list is empty. The flagship is null and left out,
    // while the variable is written even when it is false.
    EXPECT_EQ(harbour->SaveDataString(), R"({"it":[],"b":{},"o":{"v":false}})");
    // One changed field brings the whole ship into the text, with its id and its untouched crew.
    harbour->items[1]->level = 4;
    harbour->berths[Slot::Tyres] = 2;
    harbour->flagship = harbour->items[0];  // still as it was authored
    EXPECT_EQ(harbour->SaveDataString(), R"({"it":[{"id":"b","l":4,"c":[0,0,0]}],"b":{"3":2},"o":{"v":false}})");
}

TEST_F(DatabaseTest, ReadingFillsTheObjectsThatAreThere) {
    harbour->flagship = harbour->items[0];
    Ref<Ship> third = harbour->items[2];
    Ref<BoolVariable> isOpen = harbour->isOpen;
    harbour->items[1]->level = 9;
    // The text mixes a known ship, an unknown one that is dropped, an unknown one with "d":true
    // that is created, an enum key given by name instead of number, and a key that no field has.
    // So 3 + 1 = 4 items remain.
    Preferences::SetText(
        "harbour",
        R"({"it":[{"id":"c","l":5,"c":[1,2,3]},{"id":"gone","l":1},{"id":"mine","l":2,"d":true}],"b":{"Tyres":7},"o":{"v":true},"x":1})");
    harbour->Load();
    EXPECT_EQ(third->level, 5);
    EXPECT_EQ(third->crew[2], 3);
    EXPECT_EQ(harbour->items[1]->level, 0) << "a load begins from the authored state";
    ASSERT_EQ(harbour->items.Count(), 4);
    EXPECT_EQ(harbour->FindItemById("mine")->level, 2);
    EXPECT_TRUE(isOpen->Value);
    EXPECT_EQ(harbour->berths.At(Slot::Tyres), 7);
    EXPECT_EQ(harbour->flagship, harbour->items[0]);

    // What was made at run time comes back after a restart.
    harbour->items.push_back(New<OwnShip>());
    harbour->items.back()->id = "own";
    harbour->items.back()->level = 1;
    const std::string text = harbour->SaveDataString();
    EXPECT_THAT(text, testing::HasSubstr(R"({"d":true,"id":"own","l":1)"));
    // Cuts the list back to the three authored ships, as after a restart. Now "own" can come only
    // from the text.
    harbour->items.resize(3);
    harbour->Load(text);
    EXPECT_EQ(harbour->FindItemById("own")->level, 1);

    // With no stored text and no reset to defaults, a load leaves the objects as they are, so the
    // level stays 5.
    harbour->DeleteKey();
    harbour->setToDefaultOnLoad = false;
    harbour->Load();
    EXPECT_EQ(third->level, 5);
}

TEST_F(DatabaseTest, ManyChangesMakeOneWrite) {
    for (int i = 1; i <= 5; ++i) {
        harbour->items[0]->level = i;
        harbour->SaveAtEndOfTheFrame();
    }
    RunFrames(2);  // the end of this frame, and 17 ms
    EXPECT_EQ(harbour->writes, 0);
    // Changed after the last request and yet found in the written text: the JSON is made at the
    // time of the write, not at the time of the request.
    harbour->items[0]->level = 6;
    RunFrames(1);
    EXPECT_EQ(harbour->writes, 1);
    EXPECT_THAT(harbour->GetSaveValue(), testing::HasSubstr(R"("l":6)"));
    RunFrames(5);
    EXPECT_EQ(harbour->writes, 1);
    // Pausing does not wait for the frames to pass but writes the pending request at once.
    harbour->SaveAtEndOfTheFrame();
    Loop::OnPause(true);
    EXPECT_EQ(harbour->writes, 2) << "a paused program may be ended";
}

TEST_F(DatabaseTest, WhatIsSavedWithinAFewFramesIsStoredTogether) {
    const Ref<Harbour> other = New<Harbour>();
    other->SaveKey = "other";
    // Reads a copy of the database, so the answer tells what has reached the disk and not what the
    // preferences hold in memory.
    const auto stored = [](const char* key) {
        std::filesystem::copy_file(Program::DataFolder() + "/preferences.sqlite", Program::DataFolder() + "/seen.sqlite",
                                   std::filesystem::copy_options::overwrite_existing);
        return ValueStore(Program::DataFolder() + "/seen.sqlite").Find(key) != nullptr;
    };
    RunFrames(5);
    harbour->SaveAtEndOfTheFrame();
    RunFrames(1);
    other->SaveAtEndOfTheFrame();
    Preferences::SetInt("at once", 1);
    // In each frame the three keys must be all absent or all present. The check after the loop
    // rules out that they were absent throughout.
    for (int frame = 0; frame < 5; ++frame) {
        RunFrames(1);
        EXPECT_EQ(stored("harbour"), stored("other")) << frame;
        EXPECT_EQ(stored("harbour"), stored("at once")) << frame;
    }
    EXPECT_TRUE(stored("other"));

    // Somebody who saves all the time holds nothing back for long.
    Preferences::SetInt("later", 1);
    // A request in every frame could put off the common write again and again. Twelve frames must
    // be enough for "later" to be stored all the same.
    for (int frame = 0; frame < 12; ++frame) {
        (frame % 2 ? harbour : other)->SaveAtEndOfTheFrame();
        RunFrames(1);
    }
    EXPECT_TRUE(stored("later"));
}

// The end of the program is final, so it has a process of its own.
TEST_F(DatabaseTest, DISABLED_EndOfTheProgram) {
    // The request is still pending when the loop ends, and no frame runs after it. Reopening the
    // preferences makes the printed text come from storage.
    harbour->items[0]->level = 8;
    harbour->SaveAtEndOfTheFrame();
    Loop::Quit();
    Loop::End();
    Preferences::Reopen();
    std::cout << "stored " << harbour->GetSaveValue() << std::endl;
}
TEST_F(DatabaseTest, WhatIsPendingIsWrittenBeforeTheProgramEnds) {
    // The process id is needed because "/proc/self" would mean the shell that popen starts. The
    // filter does not match the name of this test, so the child does not start itself again.
    const std::string self = "/proc/" + std::to_string(getpid()) + "/exe";
    std::unique_ptr<FILE, int (*)(FILE*)> run(
        popen(("exec " + self + " --gtest_also_run_disabled_tests --gtest_filter=*EndOfTheProgram").c_str(), "r"), pclose);
    std::string output;
    // A line longer than the buffer arrives in pieces, which are simply joined.
    for (char line[256]; fgets(line, sizeof line, run.get());) output += line;
    EXPECT_THAT(output, testing::HasSubstr(R"(stored {"it":[{"id":"a","l":8)"));
}

TEST_F(DatabaseTest, AFailedWriteDoesNotEndAllLaterOnes) {
    LogCapture log;
    harbour->fails = true;
    harbour->SaveAtEndOfTheFrame();
    RunFrames(4);
    EXPECT_TRUE(log.Has("no room"));
    harbour->fails = false;
    harbour->SaveAtEndOfTheFrame();
    RunFrames(4);
    // One failed write and one good one: the exception is logged and the next request is still
    // served.
    EXPECT_EQ(harbour->writes, 2);
    EXPECT_NE(harbour->GetSaveValue(), "");
}

struct ShipConverter {
    using Item = Ship;
    static std::string GetUniqueID(const Ship& ship) { return ship.id; }
    // Defined further down, since it needs the harbour that is declared there.
    static Ref<Ship> GetItem(const std::string& id);
};
struct Captain : Object {
    Ref<Ship> ship;
    List<Ref<Ship>> fleet;
    List<Ref<Ship>> checked;
};
DESCRIBE(Captain) {
    Field("ship", &Captain::ship).Saved("s").SavedAs(SavedById<ShipConverter>());
    Field("fleet", &Captain::fleet).Saved("f").SavedAs(ListSavedById<ShipConverter>());
    Field("checked", &Captain::checked).Saved("c").SavedAs(ISaveableArrayIDCheckerConverter<Ship>());
}
// Global because the converter's functions are static. The test sets it before anything is read
// and clears it at its end, so that it does not hold the harbour any longer.
Ref<Harbour> shipsOfAll;
Ref<Ship> ShipConverter::GetItem(const std::string& id) { return shipsOfAll->FindItemById(id); }

TEST_F(DatabaseTest, OthersReferToItemsByTheirId) {
    shipsOfAll = harbour;
    Ref<Captain> captain = New<Captain>(), again = New<Captain>();
    captain->ship = harbour->items[1];
    captain->ship->level = 1;
    captain->fleet = {harbour->items[2], harbour->items[0]};
    // Ship b has a changed level, but only its id belongs to the captain's text.
    EXPECT_EQ(ToJson(*captain, Dialect::Save), R"({"s":"b","f":["c","a"],"c":[]})");
    FromJson(*again, Json::Parse(R"({"s":"b","f":["c","gone","a"]})"), Dialect::Save);
    EXPECT_EQ(again->ship, harbour->items[1]);
    // An unknown id leaves an empty place, so the other ships keep their positions.
    EXPECT_EQ(again->fleet, (List<Ref<Ship>>{harbour->items[2], {}, harbour->items[0]}));

    LogCapture log;
    Ref<Ship> twin = New<Ship>(), nameless = New<Ship>();
    twin->id = "a";
    captain->checked = {harbour->items[0], twin, nameless};
    // Double and empty ids are reported but still written, so all three entries are there. A null
    // entry is an error and throws.
    EXPECT_EQ(Json::Parse(ToJson(*captain, Dialect::Save))["c"].Items().size(), 3u);
    EXPECT_TRUE(log.Has(" IDSI DUPLICATE!") && log.Has(" IDSI BOŞ!"));
    captain->checked = {nullptr};
    EXPECT_THROW(ToJson(*captain, Dialect::Save), std::logic_error);
    shipsOfAll = nullptr;
}

TEST(Variables, TellOnlyOfChanges) {
    ObservableValue<int> value(3);
    std::vector<int> heard;
    // Adds the value that is read inside the call to the one handed over: 4 * 10 + 4 = 44 shows
    // that the new value is stored before listeners are told.
    Handler<int> listener = [&](int now) { heard.push_back(now * 10 + value); };
    value.Register(listener);
    value.Register({}, true);
    value.SetValue(3);
    value.SetValue(4);
    // The second registration calls at once and counts separately. One Unregister therefore leaves
    // one, which ForceNotify reaches, and the three calls are the change to 4, this one and the
    // forced one.
    value.Register(listener, true);
    value.Unregister(listener);
    value.ForceNotify();
    value.Unregister(listener);
    value.SetValue(5);
    EXPECT_EQ(heard, (std::vector<int>{44, 44, 44}));
}

TEST(Variables, ChangeByTheirKind) {
    Ref<BoolVariable> flag = New<BoolVariable>();
    flag->Value = true;
    flag->ApplyChange(false);
    EXPECT_FALSE(flag->Value);
    Ref<IntVariable> number = New<IntVariable>();
    // The sum wraps round: INT_MAX + 2 becomes INT_MIN + 1, which is -2147483647.
    number->Value = INT_MAX;
    number->ApplyChange(2);
    EXPECT_EQ(number->Value, INT_MIN + 1);
    EXPECT_EQ(ToJson(*number, Dialect::Save), R"({"v":-2147483647})");

    LogCapture log;
    EXPECT_FALSE(BoolVariable::IsTrue({}));
    EXPECT_TRUE(log.Has("Null reference from BoolVariable. Did you forget to assign it?"));
    IntReference reference(7);
    EXPECT_EQ(reference, 7);
    // Until now the constant 7 was read. From here the reference follows the variable.
    reference.UseConstant = false;
    reference.Variable = number;
    EXPECT_EQ(reference, INT_MIN + 1);
}

}  // namespace
