// Copies of templates that come by address.
#include "foundation/helpers/addressed_load.h"

#include "engine/app/loop.h"
#include "engine/ui/sprite.h"
#include "foundation/helpers/coroutine_helper.h"
#include "foundation/helpers/resource_reference.h"
#include "support/engine_test.h"

namespace {

// Has no behaviour. It only marks an object as one with logic.
class Logic : public Component {};
DESCRIBE(Logic) {}

// A template from a text: "level(wall(brick) gate* lamp! -door)". * has logic, ! has the tag of details, - is inactive.
SceneObject* Build(const char*& text, Transform* parent) {
    // The position in the text is passed by reference, so a nested call moves it on for its caller
    // as well.
    const bool isActive = *text != '-';
    if (!isActive) ++text;
    std::string name;
    while (std::isalnum(static_cast<unsigned char>(*text))) name += *text++;
    SceneObject* object = Life::Begin(name, parent, nullptr);
    Life::SetActiveSelf(*object, isActive);
    for (; *text == '*' || *text == '!'; ++text) {
        if (*text == '*') Life::AddSleeping(*object, TableOfComponent<Logic>());
        else object->tag = "HiddenInLow";
    }
    // Each round steps over one character, the bracket or the single blank between two children.
    // For "(a b)" that is '(' before a and ' ' before b, and the ')' after b ends the loop. The
    // text needs exactly one blank between children and a closing bracket for each open one.
    if (*text == '(') {
        while (*text != ')') Build(++text, object->transform);
        ++text;
    }
    return object;
}

// Prepares the component that runs routines for code outside of components. The shared handler
// keeps what arrives, and tests look at it after running frames.
struct AddressedTest : EngineTest {
    using Spawn = AddressedInstantiateHelper::Spawn;
    void SetUp() override {
        EngineTest::SetUp();
        runner = SceneObject::Make("Runner")->Add<CoroutineHelper>();
        runner->InitAwake();
    }
    Ref<CoroutineHelper> runner;
    Ref<SceneObject> arrived;
    Handler<Ref<SceneObject>> arrive = [this](const Ref<SceneObject>& object) { arrived = object; };
};

TEST_F(AddressedTest, ACopyComesToItsPlace) {
    Ref<SceneObject> place = SceneObject::Make("Place");
    place->transform->SetPose({1, 2, 3}, Quaternion::Euler(0, 90, 0));
    // The three ways of making a copy must agree in its place, in its phases and in what they
    // leave behind.
    for (Spawn spawn : {Spawn::AssetSystem, Spawn::Async, Spawn::Sliced}) {
        std::vector<int> phases;
        Handler<const std::string&, int, const Ref<SceneObject>&> sink(
            [&](const std::string& address, int phase, const Ref<SceneObject>& object) {
                EXPECT_EQ(address, "TestPlate");
                // Phase -1 comes before there is a copy, and the later phases hand it over.
                EXPECT_EQ(static_cast<bool>(object), phase >= 0);
                phases.push_back(phase);
            });
        AddressedInstantiateHelper::PhaseSink += sink;
        Ref<AddressedInstantiateHelper> helper = AddressedInstantiateHelper::Begin("TestPlate", place->transform, arrive, spawn);
        // Moved after the start: the copy belongs where the place was when it was asked for, so
        // the two end up 5 apart.
        place->transform->Translate({5, 0, 0});
        EXPECT_FALSE(arrived);
        RunFrames(8);
        ASSERT_TRUE(arrived);
        EXPECT_TRUE(arrived->IsActive());
        EXPECT_FALSE(arrived->transform->Parent());
        EXPECT_EQ(arrived->GetScene(), scene.Get());
        EXPECT_NEAR(Distance(arrived->transform->Position(), place->transform->Position()), 5, 1e-5);
        EXPECT_EQ(phases, (std::vector<int>{-1, 0, 1, 2}));
        EXPECT_FALSE(Scenes::FindObject("PrefabSpawnHolder"));
        helper->ReleaseInstance();
        RunFrames(2);
        // The reference was not cleared here. It tests false because its object has been
        // destroyed.
        EXPECT_FALSE(arrived);
        AddressedInstantiateHelper::PhaseSink -= sink;
        // The next round needs the first position again, as this one moved the place.
        place->transform->SetPosition({1, 2, 3});
    }
}

TEST_F(AddressedTest, SceneryAppearsPieceByPiece) {
    // On the left is a template, on the right the names that are still switched off when the copy
    // first becomes active. In the last row yard holds a gate with logic and has to be awake at
    // once, so not yard but its child b is a piece.
    const std::pair<const char*, const char*> cases[] = {
        {"level*(wall(brick) gate*(bar))", "wall"},              // logic wakes at once, with all below it
        {"level(house(a b c d e))", "a b c d e"},                // what holds everything is no piece
        {"level(house(a b c d e) -cellar)", "house a b c d e"},  // many children come one by one
        {"level(house(a b) lamp!(bulb) -cellar)", "house"},      // details are switched by others
        {"level(hall(a) yard(gate* b(c)))", "hall b"},
    };
    for (const auto& [tree, pieces] : cases) {
        SCOPED_TRACE(tree);
        arrived = nullptr;
        Ref<SceneObject> copy;
        // Phase 1 hands over the copy before it has become active, so the test can look at it
        // before the arrival is told.
        Handler<const std::string&, int, const Ref<SceneObject>&> sink(
            [&](const std::string&, int phase, const Ref<SceneObject>& object) { phase == 1 ? void(copy = object) : void(); });
        AddressedInstantiateHelper::PhaseSink += sink;
        const char* text = tree;
        // The text serves as the address too, which gives every row a template of its own.
        Assets::Keep(Build(text, nullptr), tree);
        AddressedInstantiateHelper::Begin(tree, nullptr, arrive, Spawn::Sliced, 5);
        while (!copy || !copy->IsActive()) RunFrames(1);

        // Looks at each object's own switch, inactive ones included. A brick inside a hidden wall
        // is switched on itself and is not listed.
        auto hidden = [&] {
            std::set<std::string> names;
            for (const Ref<Transform>& part : copy->GetAllInChildren<Transform>(true))
                if (!part->object->IsActiveSelf()) names.insert(part->object->name);
            return names;
        };
        std::set<std::string> expected;
        std::stringstream words(pieces);
        for (std::string word; words >> word;) expected.insert(word);
        // An object that is inactive in the template is no hidden piece: it is off at first and
        // must still be off at the end.
        const bool hasCellar = std::string_view(tree).find("-cellar") != std::string_view::npos;
        if (hasCellar) expected.insert("cellar");
        EXPECT_EQ(hidden(), expected);
        EXPECT_FALSE(arrived);
        // The last pieces appear in this frame, and only then is the arrival told.
        RunFrames(1);
        EXPECT_EQ(arrived, copy);
        EXPECT_EQ(hidden(), hasCellar ? std::set<std::string>{"cellar"} : std::set<std::string>());
        AddressedInstantiateHelper::PhaseSink -= sink;
    }
}

TEST_F(AddressedTest, WhatIsNoLongerWantedNeverComes) {
    // Releases after 0 to 5 frames, to meet the copying at different stages.
    for (int frames = 0; frames < 6; ++frames) {
        Ref<AddressedInstantiateHelper> helper = AddressedInstantiateHelper::Begin("TestPlate", nullptr, arrive, Spawn::Sliced);
        RunFrames(frames);
        helper->ReleaseInstance();
        // Forgets a copy that came in time, so anything found later arrived after the release.
        arrived = nullptr;
        RunFrames(8);
        EXPECT_FALSE(arrived) << "released after " << frames;
        EXPECT_FALSE(Scenes::FindObject("Plate") || Scenes::FindObject("PrefabSpawnHolder"));
    }
}

TEST_F(AddressedTest, AMissingTemplateIsReported) {
    LogCapture log;
    int failures = 0;
    AddressedInstantiateHelper::Begin("Nothing", nullptr, arrive, Spawn::AssetSystem, 0, [&] { ++failures; });
    AddressedInstantiateHelper::Begin("Nothing", nullptr, arrive);
    RunFrames(4);
    // Both requests fail, but only the first was given a handler for it.
    EXPECT_EQ(failures, 1);
    EXPECT_FALSE(arrived);
}

TEST_F(AddressedTest, AnAssetIsKeptUntilItIsReleased) {
    Ref<Sprite> shown;
    const Handler<AssetLoad&> show = [&](AssetLoad& load) { shown = load.Result<Sprite>(); };
    // The second picture is released before a frame has run, so its handler must not be called at
    // all.
    AddressedLoadToMemoryHelper<Sprite> picture("Gold", show), unwanted("Fuel", [](AssetLoad&) { ADD_FAILURE(); });
    unwanted.ReleaseInstance();
    RunFrames(3);
    EXPECT_EQ(shown, Assets::Load<Sprite>("Gold"));
    picture.ReleaseInstance();
    // Releasing a second time is allowed.
    picture.ReleaseInstance();
    RunFrames(2);

    EXPECT_EQ(SceneObjectResourceReference{"TestPlate"}.GetObject(), Assets::Load<SceneObject>("TestPlate"));
    EXPECT_EQ(TextAssetResourceReference{"TestNotes"}.GetObject()->text, "as it stands\n");
    EXPECT_FALSE(TextAssetResourceReference{"Nothing"}.GetObject());
}

TEST_F(AddressedTest, RoutinesOutsideOfComponents) {
    // Static because the functions of a local struct cannot use the ordinary variables around it.
    static int steps;
    struct Count {
        static Routine ToThree() {
            for (steps = 1; steps < 3; ++steps) co_await NextFrame();
        }
    };
    RunningRoutine running = CoroutineHelper::StartCoroutine(Count::ToThree());
    RunFrames(1);
    // The start runs up to the first wait with steps at 1, and one frame makes it 2. Once stopped,
    // it stays there.
    EXPECT_EQ(steps, 2);
    CoroutineHelper::StopCoroutine(running);
    RunFrames(3);
    EXPECT_EQ(steps, 2);

    Loop::OnQuit();
    // After quitting, a routine is refused before its first line, which would have set steps back
    // to 1.
    EXPECT_FALSE(CoroutineHelper::CanRun() || CoroutineHelper::StartCoroutine(Count::ToThree()));
    EXPECT_EQ(steps, 2);
    // With nobody to run it, the routine goes through to its end at once, without waiting for
    // frames, and leaves steps at 3.
    CoroutineHelper::StartOrRunNow(Count::ToThree());
    EXPECT_EQ(steps, 3);
    runner->InitAwake();
    EXPECT_TRUE(CoroutineHelper::CanRun());
    runner->object->SetActive(false);
    EXPECT_FALSE(CoroutineHelper::CanRun());
}

}  // namespace
