#include "support/engine_test.h"

#include "engine/time/clock.h"

namespace {

std::vector<std::string> calls;

struct Recorder : Component {
    std::string label;
    Ref<Component> friendly;
    Ref<SceneObject> elsewhere;
    void Say(const char* what) { calls.push_back(label.empty() ? object->name + "." + what : label + "." + what); }
    void Awake() { Say("Awake"); }
    void OnEnable() { Say("OnEnable"); }
    void Start() { Say("Start"); }
    void FixedUpdate() { Say("FixedUpdate"); }
    void Update() { Say("Update"); }
    void LateUpdate() { Say("LateUpdate"); }
    void OnDisable() { Say("OnDisable"); }
    void OnDestroy() { Say("OnDestroy"); }
};
struct EarlyRecorder : Recorder {};
struct Thrower : Component {
    void Update() { throw std::runtime_error("oh"); }
};

DESCRIBE(Recorder) {
    Field("label", &Recorder::label);
    Field("friendly", &Recorder::friendly);
    Field("elsewhere", &Recorder::elsewhere);
}
DESCRIBE(EarlyRecorder) { Order(-5); }

class LifeTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        calls.clear();
    }
    static std::vector<std::string> Taken() { return std::exchange(calls, {}); }
};

using testing::ElementsAre;

TEST_F(LifeTest, HooksRunInTheirOrder) {
    Ref<SceneObject> object = SceneObject::Make("A");
    object->Add<Recorder>();
    EXPECT_THAT(Taken(), ElementsAre("A.Awake", "A.OnEnable"));
    RunFrames(1);
    std::vector<std::string> first = Taken();
    std::erase(first, "A.FixedUpdate");  // a frame has a physics step or none
    EXPECT_THAT(first, ElementsAre("A.Start", "A.Update", "A.LateUpdate"));
    for (int i = 0; i < 3 && calls.size() < 3; ++i) calls.clear(), RunFrames(1);
    EXPECT_THAT(Taken(), ElementsAre("A.FixedUpdate", "A.Update", "A.LateUpdate"));
    DestroyNow(object);
    EXPECT_THAT(Taken(), ElementsAre("A.OnDisable", "A.OnDestroy"));
    EXPECT_FALSE(object);
    EXPECT_THROW(object->SetActive(true), EmptyReference);
}

TEST_F(LifeTest, OrderNumbersWinOverTheHierarchy) {
    Ref<SceneObject> parent = SceneObject::Make("Parent", nullptr, false);
    Ref<SceneObject> child = SceneObject::Make("Child", parent->transform);
    child->Add<Recorder>();
    parent->Add<Recorder>();
    child->Add<EarlyRecorder>()->label = "Early";
    EXPECT_THAT(Taken(), ElementsAre());
    parent->SetActive(true);
    EXPECT_THAT(Taken(), ElementsAre("Early.Awake", "Early.OnEnable", "Child.Awake", "Child.OnEnable", "Parent.Awake", "Parent.OnEnable"));
    RunFrames(1);
    Taken();
    RunFrames(1);
    EXPECT_TRUE(calls.front().starts_with("Early."));
}

TEST_F(LifeTest, SwitchingOffStopsHooksAndRoutinesAtOnce) {
    Ref<SceneObject> object = SceneObject::Make("A");
    Ref<Recorder> recorder = object->Add<Recorder>();
    RunFrames(1);
    Taken();
    recorder->SetEnabled(false);
    EXPECT_THAT(Taken(), ElementsAre("A.OnDisable"));
    RunFrames(2);
    EXPECT_THAT(Taken(), ElementsAre());
    recorder->SetEnabled(true);
    RunFrames(1);
    EXPECT_EQ(Taken().front(), "A.OnEnable");  // no second Start
}

TEST_F(LifeTest, ACopyRefersIntoItselfAndKeepsWhatIsOutside) {
    Ref<SceneObject> outside = SceneObject::Make("Outside");
    Ref<SceneObject> original = SceneObject::Make("Car", nullptr, false);
    Ref<SceneObject> part = SceneObject::Make("Part", original->transform);
    part->Add<Recorder>();
    Ref<Recorder> recorder = original->Add<Recorder>();
    recorder->friendly = part->Get<Recorder>();
    recorder->elsewhere = outside;

    Ref<SceneObject> copy = Clone(original);
    EXPECT_THAT(Taken(), ElementsAre());
    EXPECT_FALSE(copy->IsActive());
    Ref<Recorder> copied = copy->Get<Recorder>();
    EXPECT_EQ(copied->friendly->object, copy->transform->Child(0)->object);
    EXPECT_EQ(copied->elsewhere, outside);
}

TEST_F(LifeTest, AFailingHookEndsOnlyItsOwnCall) {
    LogCapture log;
    SceneObject::Make("Bad")->Add<Thrower>();
    SceneObject::Make("Good")->Add<Recorder>();
    RunFrames(1);
    EXPECT_TRUE(log.Has("Thrower of Bad failed: oh"));
    EXPECT_EQ(calls.back(), "Good.LateUpdate");
}

TEST_F(LifeTest, DestroyWaitsForTheEndOfTheFrame) {
    Ref<SceneObject> object = SceneObject::Make("A");
    Destroy(object);
    EXPECT_TRUE(object);
    RunFrames(1);
    EXPECT_FALSE(object);
}

TEST_F(LifeTest, WhatBeginsBeforeTheFirstSceneStays) {
    Scenes::EndAll();
    Ref<SceneObject> early = SceneObject::Make("Early");
    early->Add<Recorder>();
    EXPECT_THAT(Taken(), ElementsAre("Early.Awake", "Early.OnEnable"));
    Scenes::LoadNow("Empty");
    EXPECT_TRUE(early);
}

TEST_F(LifeTest, AnEndedKeyIsStillFoundByItsIdentity) {
    Ref<SceneObject> object = SceneObject::Make("A"), other = SceneObject::Make("B");
    std::unordered_map<Ref<SceneObject>, int> map{{object, 1}, {other, 2}};
    DestroyNow(object);
    DestroyNow(other);
    EXPECT_EQ(map[object], 1);
    EXPECT_EQ(map[other], 2);
    EXPECT_TRUE(object == nullptr);
}

TEST_F(LifeTest, PlacesFollowTheParent) {
    Ref<SceneObject> parent = SceneObject::Make("P"), child = SceneObject::Make("C");
    parent->transform->SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    child->transform->SetPosition({11, 0, 5});
    child->transform->SetParent(parent->transform);
    EXPECT_NEAR(child->transform->LocalPosition().x, -5, 1e-4);
    EXPECT_NEAR(child->transform->LocalPosition().z, 1, 1e-4);
    parent->transform->SetPosition({0, 0, 0});
    EXPECT_NEAR(child->transform->Position().x, 1, 1e-4);
}

TEST_F(LifeTest, WhateverWasAskedBeforeAMoveIsNewAfterIt) {
    const Ref<SceneObject> root = SceneObject::Make("Root"), middle = SceneObject::Make("Middle"), leaf = SceneObject::Make("Leaf");
    middle->transform->SetParent(root->transform, false);
    leaf->transform->SetParent(middle->transform, false);
    leaf->transform->SetLocalPosition({0, 0, 2});
    const Transform& at = *leaf->transform;
    const struct {
        std::function<Vector3()> ask;
        Vector3 before, after;
    } rows[] = {
        {[&] { return at.Position(); }, {0, 0, 2}, {2, 0, 0}},
        {[&] { return at.ToWorld({0, 0, 1}); }, {0, 0, 3}, {3, 0, 0}},
        {[&] { return at.ToLocal({2, 0, 0}); }, {2, 0, -2}, {0, 0, 0}},
        {[&] { return at.Forward(); }, {0, 0, 1}, {1, 0, 0}},
    };
    for (const auto& row : rows) {
        root->transform->SetRotation({});
        EXPECT_LT(Distance(row.ask(), row.before), 1e-4f);
        root->transform->SetRotation(Quaternion::Euler(0, 90, 0));
        EXPECT_LT(Distance(row.ask(), row.after), 1e-4f);
    }
}

TEST_F(LifeTest, AMoveReachesWhoWatchesOrCountsBelowThoughNobodyAsksForAPlace) {
    struct Watcher : PlaceWatcher {
        int heard = 0;
        void OnMoved() override { ++heard; }
    } watcher;
    const Ref<SceneObject> root = SceneObject::Make("Root"), middle = SceneObject::Make("Middle"), leaf = SceneObject::Make("Leaf");
    middle->transform->SetParent(root->transform, false);
    leaf->transform->SetParent(middle->transform, false);
    const auto move = [&] { root->transform->SetLocalPosition(root->transform->LocalPosition() + Vector3::Up()); };
    for (int round = 1; round <= 2; ++round) {
        watcher.Watch(*leaf->transform);
        move();
        move();
        EXPECT_EQ(watcher.heard, round);
    }

    const Ref<SceneObject> counted = SceneObject::Make("Counted");
    counted->transform->Changes();
    counted->transform->SetParent(leaf->transform, false);
    const uint32_t before = counted->transform->Changes();
    move();
    move();
    const uint32_t after = counted->transform->Changes();
    EXPECT_NE(after, before);
    move();
    EXPECT_NE(counted->transform->Changes(), after);

    const uint64_t within = counted->transform->LastMoveWithin(*root->transform);
    move();
    EXPECT_EQ(counted->transform->LastMoveWithin(*root->transform), within);
    middle->transform->SetLocalPosition(Vector3::Up());
    EXPECT_NE(counted->transform->LastMoveWithin(*root->transform), within);
}

}  // namespace
