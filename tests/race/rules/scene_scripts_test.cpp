/*
 * Runs scene scripts on small scenes built by hand instead of on a loaded race. A test makes the
 * few objects a script needs, prods it by a direct call, a trigger entry or an event, lets time
 * pass with RunSeconds where the effect needs it, and then reads what the labels, pictures or
 * objects show. Several scripts find their partners through the scene or through static events, so
 * partners are made before the prod. The last test needs no scene and checks limits that mode
 * definitions put on their numbers.
 */
#include "engine/assets/content.h"
#include "engine/camera/virtual_camera.h"
#include "engine/physics/collider.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/slider.h"
#include "race/scene_scripts/game_manager.h"
#include "race/scene_scripts/hud/ecg_monitor_ui.h"
#include "race/scene_scripts/hud/messages.h"
#include "race/scene_scripts/hud/near_miss_score_ladder_module.h"
#include "race/scene_scripts/hud/police_pieces.h"
#include "race/scene_scripts/scene_pieces.h"
#include "race/scene_scripts/scene_script_events.h"
#include "support/engine_test.h"

namespace {

// Gives each test a fresh canvas, under which the helpers hang their pieces.
class HandMadeScene : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        screen = RectTransform::Make("NearMissHUD", nullptr);
        screen->object->Add<Canvas>();
    }

    // The name matters for scripts that look their pieces up by name; the others take the default.
    template <class T>
    Ref<T> OnScreen(std::string name = "Piece") {
        return RectTransform::Make(std::move(name), screen.Get())->object->Add<T>();
    }

    // For a component that needs its members before it wakes.
    template <class T>
    Ref<T> Woken(const std::function<void(T&)>& prepare) {
        // The object is made inactive, so adding the component does not wake it yet. It wakes at
        // SetActive, when prepare has filled its members.
        const Ref<SceneObject> object = RectTransform::Make("Piece", screen.Get(), false)->object;
        const Ref<T> component = object->Add<T>();
        prepare(*component);
        object->SetActive(true);
        return component;
    }

    // The collider sits on a child, as the trigger must find the car's layer or tag above the part
    // that touched it.
    static Ref<Collider> ColliderBelow(const Ref<SceneObject>& car) {
        return SceneObject::Make("Body", car->transform)->Add<BoxCollider>();
    }

    Ref<RectTransform> screen;
};

// The ladder is handed no references here; the names given to the pieces are the only link.
TEST_F(HandMadeScene, ALadderShowsItsScoreAndTimeOnThePiecesOfItsNames) {
    const auto group = OnScreen<CanvasGroup>("NearMissLadderGroup");
    const auto slider = OnScreen<Slider>("LadderProgressSlider");
    const auto target = OnScreen<Label>("LadderTargetScoreText"), percent = OnScreen<Label>("LadderPercentText");
    const auto timer = OnScreen<Label>("LadderTimerText");
    const auto ladder = OnScreen<NearMissScoreLadderModule>();
    ladder->AddScore(2500);
    // A negative score is ignored: 2500 of 10,000 is the 25% below, while 2000 would show 20%.
    ladder->AddScore(-500);
    RunSeconds(0.8);
    EXPECT_EQ(target->Text(), "10,000");
    EXPECT_EQ(percent->Text(), "25%");
    EXPECT_EQ(slider->Value(), 0.25f);
    EXPECT_EQ(timer->Text(), "01:00");
    RunSeconds(0.4);
    // Seconds are rounded up. After 0.8 s, 59.2 are left and show as 01:00; after 1.2 s, 58.8 show
    // as 00:59.
    EXPECT_EQ(timer->Text(), "00:59");

    // A time of 0 means no limit, hence the dashes. The 2500 points are kept, so the new target of
    // 2000 is reached at once.
    ladder->SetupTargetWithTime(2000, 0, false);
    EXPECT_EQ(timer->Text(), "--:--");
    EXPECT_TRUE(ladder->TargetReached());
    ladder->DisableMode();
    EXPECT_FALSE(group->object->IsActiveSelf());
}

TEST_F(HandMadeScene, ALadderIsClimbedOrRunsOut) {
    const auto ladder = OnScreen<NearMissScoreLadderModule>();
    std::string told;
    ladder->OnTargetReached += [&] { told += "reached "; };
    ladder->OnTimeExpired += [&] { told += "expired "; };
    ladder->OnChallengeFailed += [&] { told += "failed "; };
    // With 150 points the target is reached and the time that runs out afterwards must stay
    // silent. With 99 it expires and fails, in that order. The second pass also shows that a new
    // challenge forgets the end of the last.
    for (const auto& [points, expected] : {std::pair(150, "reached "), {99, "expired failed "}}) {
        ladder->StartChallenge(100, 1);
        ladder->AddScore(points);
        RunSeconds(1.1);
        // The challenge is over by now, so this point must not count: 99 stays 99 and does not
        // turn into a late success.
        ladder->AddScore(1);
        EXPECT_EQ(std::exchange(told, ""), expected);
        // The score is capped at the target, so 150 is kept as 100.
        EXPECT_EQ(ladder->currentScore, std::min(points, 100));
    }
}

TEST_F(HandMadeScene, EachVehicleIsOneNearMissThatShowsForASecond) {
    const auto message = OnScreen<NearMissUI>();
    const auto trigger = SceneObject::Make("Trigger")->Add<NearMissTrigger>();
    const Ref<SceneObject> car = SceneObject::Make("Car");
    const auto showsAfterEntry = [&] {
        trigger->OnTriggerEnter(*ColliderBelow(car));
        // Just under the second for which the message shows, so one that was renewed by the entry
        // would still be visible.
        RunSeconds(0.9);
        return message->root->IsActiveSelf();
    };
    EXPECT_FALSE(showsAfterEntry()) << "it is no vehicle yet";
    car->layer = LayerNamed("Torvex_Vehicle");
    EXPECT_TRUE(showsAfterEntry());
    EXPECT_EQ(message->counterText->Text(), "NEAR MISS");
    // By now 1.8 s have passed since the car first counted. A new collider of the same car did not
    // renew the message, so near misses are counted by vehicle, not by collider.
    EXPECT_FALSE(showsAfterEntry());
}

TEST_F(HandMadeScene, ARoadBlockThatThePlayerEvadesIsAnnouncedOnce) {
    const auto message = Woken<RoadBlockEvadeUI>([this](auto& it) {
        it.group = OnScreen<CanvasGroup>();
        it.messageText = OnScreen<Label>();
    });
    const auto trigger = SceneObject::Make("Trigger")->Add<RoadBlockEvadeTrigger>();
    trigger->Init(500, "THROUGH!");
    const Ref<SceneObject> car = SceneObject::Make("Car");
    const auto alphaAfterEntry = [&](double seconds) {
        trigger->OnTriggerEnter(*ColliderBelow(car));
        RunSeconds(seconds);
        return message->group->Alpha();
    };
    EXPECT_EQ(alphaAfterEntry(1), 0) << "it is not the player yet";
    car->tag = "Player";
    EXPECT_EQ(alphaAfterEntry(1), 1);
    EXPECT_EQ(message->messageText->Text(), "THROUGH!");
    // Two seconds after the first entry the message has faded; had this second entry announced it
    // again, alpha would be 1 as above.
    EXPECT_EQ(alphaAfterEntry(1), 0);
}

TEST_F(HandMadeScene, TheTimerMakesItsOwnLabelAndTheCountdownWaitsHidden) {
    const auto timer = OnScreen<SceneScripts::RaceTimerMessage>();
    // Hiding must work before anything was shown and must not lead to a second label.
    timer->Hide();
    timer->Show("12.5");
    // Counted before the countdown adds its own label to the same screen.
    EXPECT_EQ(screen->GetAllInChildren<Label>().Count(), 1);
    EXPECT_EQ(screen->GetInChildren<Label>()->Text(), "12.5");

    const auto countdown = Woken<RaceCountdownUI>([this](auto& it) {
        it.messageText = OnScreen<Label>();
        // The root is the label's own object, which the countdown switches off on waking and Show
        // switches on again.
        it.root = it.messageText->object;
    });
    EXPECT_FALSE(countdown->root->IsActiveSelf());
    countdown->Show("3");
    EXPECT_TRUE(countdown->root->IsActiveSelf());
    EXPECT_EQ(countdown->messageText->Text(), "3");
}

TEST_F(HandMadeScene, AHeartsTraceHasAPeakForEachBeatAndReddensWithTheRisk) {
    const auto monitor = OnScreen<Picture>()->object->Add<EcgMonitorUI>();
    const Image& trace = monitor->Pixels();
    monitor->SetBpm(60);
    RunSeconds(4);
    // Looks along one row high in the picture, which the peaks cross but the resting line does
    // not.
    const auto isLit = [&](int x) { return trace.ColorAt(x, trace.height * 8 / 10).g > 0.3f; };
    int crossings = 0;
    for (int x = 1; x < trace.width; ++x) crossings += isLit(x) && !isLit(x - 1);
    // Four seconds at 60 bpm are four beats, and each peak cuts the row once rising and once
    // falling, so eight lit stretches begin.
    EXPECT_EQ(crossings, 2 * 4) << "up and down";
    // The trace moves in from the right edge. Four seconds at 44 columns each fill 176, and three
    // columns beyond them must still be dark.
    EXPECT_LT(trace.ColorAt(trace.width - 4 * 44 - 3, trace.height / 2).g, 0.1f) << "it has not come further";

    // A risk far above 1 must still give a plain red.
    monitor->SetNormalizedRisk(7);
    RunSeconds(0.2);
    std::vector<Color> newest;
    // The rightmost column holds what was drawn last, after the risk rose. The height of the line
    // there is unknown, so the reddest pixel of the column stands for it.
    for (int y = 0; y < trace.height; ++y) newest.push_back(trace.ColorAt(trace.width - 1, y));
    const Color brightest = std::ranges::max(newest, {}, &Color::r);
    EXPECT_GT(brightest.r, 0.5f);
    EXPECT_LT(brightest.g, 0.1f);
}

TEST_F(HandMadeScene, TheFirstManagerStaysAndKeepsItsMode) {
    const auto first = SceneObject::Make("First")->Add<GameManager>();
    const auto second = SceneObject::Make("Second")->Add<GameManager>();
    // The second manager gives way to the first; a frame is run before its reference is tested for
    // being gone.
    RunFrames();
    EXPECT_EQ(GameManager::Instance(), first);
    EXPECT_FALSE(second);

    const auto street = New<StreetRaceModeDefinition>();
    street->modeType = RaceModeType::Street;
    first->SetSelectedMode(street);
    // Selecting nothing leaves the earlier choice in place.
    first->SetSelectedMode(nullptr);
    EXPECT_EQ(first->SelectedMode, RaceModeType::Street);
    // The manager is reached through a static Instance(), so it is removed at once and not left to
    // the next test.
    DestroyNow(first->object);
}

TEST_F(HandMadeScene, TheRaceManagersAreLoadedOnce) {
    // The capture must begin before the loader is made, since it complains about its empty prefab
    // as soon as it is added.
    LogCapture log;
    const auto loader = SceneObject::Make("Loader")->Add<RaceSceneManagersLoader>();
    EXPECT_TRUE(log.Has("prefab atanmamis"));

    loader->raceManagersPrefab = SceneObject::Make("Managers");
    const Ref<SceneObject> copy = loader->Load();
    EXPECT_NE(copy, loader->raceManagersPrefab);
    EXPECT_EQ(copy->name, "Managers");
    // Even under another name the copy must be recognised, so the second Load returns it and makes
    // no further one.
    copy->name = "RaceManagers";
    EXPECT_EQ(loader->Load(), copy);
}

TEST_F(HandMadeScene, ACameraCutsToTheCarThatIsLoaded) {
    const auto camera = SceneObject::Make("Camera")->Add<VirtualCamera>();
    const auto setter = camera->object->Add<CamRigTargetSetter>();
    const Ref<Transform> car = SceneObject::Make("Car")->transform;
    SceneScripts::EventManager::CarLoaded(car);
    // A disabled setter no longer listens, so the second event, in which the screen's transform
    // plays another car, must not move the camera's target.
    setter->SetEnabled(false);
    SceneScripts::EventManager::CarLoaded(screen);
    EXPECT_EQ(camera->follow, car);
    EXPECT_EQ(camera->lookAt, car);
}

TEST(ModeDefinitions, KeepTheirNumbersWithinSense) {
    const auto chase = New<PoliceChaseModeDefinition>();
    chase->roadBlockMaxDistance = 10;
    // A maximum of 10 is too small for the chase and is raised to 301.
    EXPECT_EQ(chase->RoadBlockMaxDistance(), 301);
    // An offset of 20 is asked for and cut back further the more things stand side by side. None
    // counts like one, and for nine the limit stops at 0 instead of turning negative.
    for (const auto& [things, offset] : {std::pair(0, 6), {1, 6}, {3, 1}, {9, 0}})
        EXPECT_EQ(chase->GetClampedSideOffset({.sideOffset = 20, .prefabs = List<Ref<SceneObject>>(things)}), offset) << things;

    const auto ambulance = New<AmbulanceModeDefinition>();
    ambulance->baseHeartRateBpm = 250;
    // The highest rate and the shock threshold may not lie below the base rate, so a base of 250
    // lifts both.
    EXPECT_EQ(ambulance->MaxHeartRateBpm(), 250);
    EXPECT_EQ(ambulance->ShockThresholdBpm(), 250);
}

}  // namespace
