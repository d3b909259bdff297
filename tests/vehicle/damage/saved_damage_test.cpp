/*
 * Saves a car's damage to the preferences, changes the car, and checks what a load makes of it.
 * State boils the damage data, the visible vertices and a wheel's place down to one text, so that
 * before and after can be compared whole. The documents that a test needs to be old or broken are
 * made by editing a sound one and storing it under the same key. A document that doesn't fit has
 * to be refused before it touches the car.
 */
#include "engine/storage/preferences.h"
#include "vehicle/damage_fx/damage/damage_data.h"
#include "vehicle/damageable_car.h"

namespace {

class SavedDamageTest : public DamageableCarTest {
protected:
    // The car's save name, "Car", followed by a fixed ending.
    static constexpr const char* kKey = "Car_DamageData";

    void SetUp() override {
        DamageableCarTest::SetUp();
        lamp = AddLamp(kNose);
        part = AddPart(kNose);
        // The usual 5 points per unit become 20, so a part is loose after a hit of 3 and off after
        // one of 6.
        damage->partDamageMultiplier = 4;
    }
    void TearDown() override {
        // Preferences outlive the car, and the next test must not find this one's damage.
        Preferences::Delete(kKey);
        DamageableCarTest::TearDown();
    }

    static Json Stored() { return Json::Parse(Preferences::GetText(kKey)); }
    std::string State() {
        Torvex_Damage::DamageData data;
        data.Initialize(*damage);
        // The data alone would not show whether a load also reached the mesh and the wheel, so
        // both are added as they stand in the scene.
        return RecordToJson(data) + RecordToJson(Shown(nose)) + RecordToJson(Wheel(0)->transform->LocalPosition());
    }

    Ref<Torvex_Light> lamp;
    Ref<Torvex_DetachablePart> part;
};

TEST_F(SavedDamageTest, TheDocumentHasItsFieldsInOrder) {
    Wake();
    Hit(2);
    settings->verboseLog = true;
    LogCapture log;
    damage->Save();
    EXPECT_THAT(log.messages, testing::ElementsAre("Damage Saved For Car"));
    const Json stored = Stored();
    std::string names;
    for (const Json::Member& member : stored.Members()) names += member.name + " ";
    EXPECT_EQ(names, "originalMeshData damagedMeshData originalWheelData damagedWheelData lightData dataVersion zoneHealth "
                     "partData wheelDeflated ");
    EXPECT_EQ(stored["dataVersion"].AsInteger(), 1);
    EXPECT_EQ(stored["zoneHealth"].Text(), "[94.0,100.0,100.0,100.0]");
    // Two units at 20 points each leave 60 of 100.
    EXPECT_EQ(stored["partData"].Text(), R"([{"strength":60.0,"broken":false}])");
    // The sheet's first corner, in the shape it had before the hit.
    EXPECT_EQ(stored["originalMeshData"].Items()[0]["meshVerts"].Items()[0].Text(), R"({"x":-1.0,"y":-1.0,"z":0.0})");
}

TEST_F(SavedDamageTest, ALoadGivesARepairedCarItsDamageBack) {
    Wake();
    Hit(6);
    Wheel(3)->Deflate();
    RunFrames();
    const std::string wrecked = State();
    damage->Save();
    Repair();
    ASSERT_NE(State(), wrecked);
    Heard();
    damage->Load();
    // Compared without running a frame: the load itself has to put everything in place.
    EXPECT_EQ(State(), wrecked);
    EXPECT_THAT(Heard(), testing::ElementsAre("lost Hood", "damaged"));
    // Otherwise the loaded car would count as whole, and a later repair would do nothing.
    EXPECT_FALSE(damage->repaired);
}

TEST_F(SavedDamageTest, ALoadGivesAWreckItsWholeShapeBack) {
    Wake();
    const std::string whole = State();
    damage->Save();
    // Each round starts from the whole car that the load before it restored.
    for (const float impulse : {3.f, 6.f}) {  // the part is loose, then off
        Hit(impulse);
        Wheel(3)->Deflate();
        RunFrames();
        damage->Load();
        EXPECT_EQ(State(), whole);
        EXPECT_EQ(part->Joint()->angularXMotion, JointMotion::Locked);
        EXPECT_EQ(part->transform->Parent(), car->transform);
    }
}

TEST_F(SavedDamageTest, ASoftBodyTakesTheLoadedDentsAlsoOnAPartThatIsOff) {
    Wake();
    Hit(6);
    RunFrames();
    const std::string wrecked = State();
    damage->Save();
    Repair();
    // Added after saving, so the document comes from a car without a solver and is loaded into one
    // whose meshes the solver owns.
    const Ref<Torvex_DeformationSolver> solver = Part<Torvex_DeformationSolver>(*car->object);
    RunFrames(6);
    ASSERT_TRUE(solver->OwnsMeshes());
    Hit(1);
    RunSeconds(0.3);
    Repair();
    // With the solver a repair takes longer than one frame. The load comes in the middle of it and
    // must replace it, or the dents would be smoothed out again.
    ASSERT_TRUE(damage->RepairPending());

    damage->Load();
    RunSeconds(1);
    EXPECT_FALSE(damage->RepairPending());
    EXPECT_EQ(State(), wrecked);
    // 6 units at 0.1 m each. The part is off the car by now, but its panel is dented all the same.
    EXPECT_NEAR(Depth(part->GetInChildren<MeshFilter>()), 0.6f, 0.01f);
    EXPECT_NEAR(solver->GetIsland(0)->MaxDisplacementFromAuthored(), 0.6f, 1e-4f);
    EXPECT_EQ(solver->FrozenIslandCount(), 1);
}

TEST_F(SavedDamageTest, AnOldDocumentRestoresVerticesWheelsAndTheLampsThatItHas) {
    const Ref<Torvex_Light> second = AddLamp(kNose);
    Wake();
    Hit(6);
    damage->Save();
    Repair();
    Json stored = Stored();
    // Without a version the zone health and parts are ignored, although the document still holds
    // them.
    stored.Remove("dataVersion");
    // One entry for two lamps: the first is restored, the second stays as it is.
    stored.Find("lightData")->Items().pop_back();
    Preferences::SetText(kKey, stored.Text());
    damage->Load();
    EXPECT_NEAR(Depth(nose), 0.6f, 1e-5f);
    EXPECT_GT(damage->GetWheelDamageOffset(0), 0);
    EXPECT_TRUE(lamp->broken);
    EXPECT_FALSE(second->broken || part->Broken());
    EXPECT_EQ(damage->GetZoneHealth(0), 1);
}

TEST_F(SavedDamageTest, WhatDoesNotFitIsToldAndLeavesTheCarAsItWas) {
    Wake();
    Hit(6);
    damage->Save();
    const Json sound = Stored();
    Repair();
    // A dent of its own makes the car differ both from a whole one and from the saved wreck, so a
    // partial load or an unwanted repair would show.
    Hit(1);
    RunFrames();
    const std::string before = State();
    Heard();

    // Takes the last entry off a copy of the sound document: from the list itself or, if an inner
    // name is given, from that list in its first item.
    const auto shortened = [&](const char* list, const char* inner = nullptr) {
        Json stored = sound;
        Json::Array& items = stored.Find(list)->Items();
        (inner ? items[0].Find(inner)->Items() : items).pop_back();
        return stored.Text();
    };
    const std::string otherRig =
        "Saved damage data doesn't match the current rig of vehicle 'Car' (mesh/wheel layout changed since "
        "save). Skipping load; vehicle left intact.";
    const std::string unreadable = "Damage data couldn't found on the vehicle named: Car!";
    const std::pair<std::string, std::string> cases[] = {
        {shortened("damagedMeshData", "meshVerts"), otherRig},
        {shortened("originalMeshData", "meshVerts"), otherRig},
        {shortened("damagedMeshData"), otherRig},
        {shortened("originalMeshData"), otherRig},
        {shortened("damagedWheelData"), otherRig},
        {shortened("originalWheelData"), otherRig},
        {"{}", otherRig},
        {"", unreadable},
        {sound.Text().substr(0, 500), unreadable},
        {R"({"zoneHealth":"high"})", unreadable},
    };
    LogCapture log;
    // The first seven can be read but don't match the car; the other three can't be turned into
    // damage data at all.
    for (const auto& [text, message] : cases) {
        Preferences::SetText(kKey, text);
        damage->Load();
        EXPECT_THAT(std::exchange(log.messages, {}), testing::ElementsAre(message)) << text.substr(0, 60);
    }
    // With the key gone there is nothing to judge, which gets a message different from that for a
    // bad document.
    damage->Delete();
    damage->Load();
    Torvex_DamageData::SaveDamage(*Make("Bare"), "Bare");
    Torvex_DamageData::LoadDamage(*Make("Bare"), "Car");
    const std::string noDamage = "Damage component couldn't found on the vehicle named: Bare!";
    EXPECT_THAT(log.messages, testing::ElementsAre("No saved damage data found for key 'Car_DamageData'.", noDamage, noDamage));
    EXPECT_EQ(State(), before);
    EXPECT_THAT(Heard(), testing::IsEmpty());
}

}  // namespace
