// The sounding parts of a car, on a bare body.
#include "engine/assets/content.h"
#include "engine/physics/collision.h"
#include "presentation/car_sound/contacts/car_impact_audio.h"
#include "presentation/car_sound/contacts/car_scrape_audio.h"
#include "presentation/car_sound/contacts/prop_impact_audio_pool.h"
#include "presentation/car_sound/contacts/road_barriers.h"
#include "presentation/car_sound/surroundings/ambulance_heartbeat_audio.h"
#include "presentation/car_sound/surroundings/car_siren_audio.h"
#include "presentation/car_sound/surroundings/pass_by_audio.h"
#include "presentation/lights/car_light_controller.h"
#include "support/engine_test.h"
#include "support/listening.h"

namespace {

// Fixture for the parts that make a car sound: a bare car with a component controller, and a
// profile whose silent clips differ by name, so a test tells from the clip's name which case was
// chosen. Parts are put on with Fit, fed contacts with Touch, and stepped with Tick.
class CarPartsTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        car = SceneObject::Make("Car");
        parts = car->Add<CarComponentController>();
        profile->carClips = {{SilentClip("light")}, {SilentClip("medium")}, {SilentClip("heavy")}};
        // Two light wall clips, since the check that a clip is not repeated needs another one to
        // turn to. The medium and heavy wall lists stay empty.
        profile->wallClips.light = {SilentClip("wall 1"), SilentClip("wall 2")};
        profile->metalScrapeClips = {SilentClip("metal")};
        profile->concreteScrapeClips = {SilentClip("concrete")};
    }
    template <class Part>
    Ref<Part> Fit(const std::function<void(Part&)>& prepare) {
        const Ref<Part> part = car->Add<Part>();
        prepare(*part);
        parts->RegisterComponent(part);
        part->Init(parts, true);
        return part;
    }
    // With something at the car's left: x is the speed into it, z that along it.
    static void Touch(ICarComponentCollisionProxy& part, const char* layer, Vector3 velocity, const char* tag = "") {
        const Ref<SceneObject> other = SceneObject::Make("Other");
        other->layer = LayerNamed(layer);
        other->tag = tag;
        // The contact point is the velocity itself. The place of a voice therefore tells which
        // touch it belongs to: one at {6, 0, 0} is heard at x = 6.
        const ContactPoint contact[] = {{.point = velocity, .normal = Vector3::Right()}};
        part.OnCollisionEnterProxy({.object = other.Get(), .relativeVelocity = velocity, .contacts = contact});
    }
    static void Tick(IUpdateInit& part, double seconds, const std::function<void()>& eachFrame = [] {}) {
        // Each round runs the frame first, then delivers the contacts, then updates the part, so
        // the update sees contacts of its own frame. At least one frame runs, however short the
        // time asked for.
        for (const double end = Time::Now() + seconds; Time::Now() < end;) {
            RunFrames();
            eachFrame();
            part.UpdateInit(Time::Delta());
        }
    }

    Ref<SceneObject> car;
    Ref<CarComponentController> parts;
    Ref<CarImpactAudioProfile_SO> profile = New<CarImpactAudioProfile_SO>();
};

TEST_F(CarPartsTest, ACrashSoundsByWhatWasHitAndHowHard) {
    const auto impact = Fit<CarImpactAudio>([&](CarImpactAudio& it) { it.profile = profile, it.debugLogs = true; });
    // The cases walk the thresholds: 1.4 m/s is too soft and 1.5 is just enough. A heavy hit on
    // Default gets a wall clip although the profile has only light ones, and "clip=wall" fits
    // either of the two.
    const struct {
        const char* layer;
        float speed;
        const char* outcome;
    } cases[] = {{"Traffic", 1.4f, "→ below light threshold"},
                 {"Traffic", 1.5f, "Light PLAY vol=0.13 clip=light"},
                 {"Traffic", 5, "Medium PLAY vol=0.18 clip=medium"},
                 {"Barrier", 25, "Car → Other (Barrier) vn=25.00 m/s (90 km/h) rel=25.00 m/s → Heavy PLAY vol=0.38 clip=heavy"},
                 {"Default", 25, "Heavy PLAY vol=0.38 clip=wall"},
                 {"Road", 25, "→ ignored surface"},
                 {"UI", 25, "→ ignored surface"}};
    for (const auto& [layer, speed, outcome] : cases) {
        // A fresh capture in each round, because the check below wants exactly one message for one
        // touch.
        LogCapture log;
        // Crashes that follow each other too closely are dropped, as 0.05 s is in the next test;
        // 0.12 s is long enough to keep the cases apart.
        RunSeconds(0.12);
        Touch(*impact, layer, {speed, 0, 0});
        EXPECT_THAT(log.messages, testing::ElementsAre(testing::HasSubstr(outcome)));
    }
    // Four of the seven cases play, the ones at 1.5 and 5 and two at 25 m/s, but there are only
    // three voices.
    EXPECT_EQ(Playing(*car, "Impact Voice").size(), 3) << "the fourth has cut off the first";
    // With "wall 1" given as the last clip, "wall 2" is the only choice left. Ten tries, because
    // an even pick between both would pass a single one half of the time.
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(profile->PickCrashClip(ImpactSurface::Wall, ImpactTier::Light, profile->wallClips.light[0])->name, "wall 2");
}

TEST_F(CarPartsTest, SomeCrashesAreNotHeard) {
    const auto scrape = Fit<CarScrapeAudio>([&](CarScrapeAudio& it) { it.profile = profile; });
    const auto impact = Fit<CarImpactAudio>([&](CarImpactAudio& it) { it.profile = profile; });
    // Scraping along the barrier for 0.2 s first makes the scrape active when the soft touch
    // comes.
    Tick(*scrape, 0.2, [&] { Touch(*scrape, "Barrier", {0, 0, 20}); });
    Touch(*impact, "Torvex_Vehicle", {20, 0, 0}, "Player");
    // 2 m/s is above the 1.5 that sounds in the test before, so it is the scrape that keeps this
    // one quiet.
    Touch(*impact, "Barrier", {2, 0, 0});
    EXPECT_TRUE(Playing(*car, "Impact").empty()) << "the player's own, and a touch while it scrapes";
    // 6 m/s is hard enough to be heard in spite of the scrape.
    Touch(*impact, "Barrier", {6, 0, 0});
    RunSeconds(0.05);
    Touch(*impact, "Barrier", {20, 0, 0});
    ASSERT_EQ(Playing(*car, "Impact").size(), 1) << "the second came too soon";
    // x = 6 shows that the first crash was kept; the later one is dropped although it is harder.
    EXPECT_EQ(Playing(*car, "Impact")[0]->transform->Position().x, 6);
}

TEST_F(CarPartsTest, AScrapeFollowsTheFastestContactAndDiesAway) {
    const auto scrape = Fit<CarScrapeAudio>([&](CarScrapeAudio& it) { it.profile = profile; });
    // Neither contact may start a scrape: the first goes into the barrier at 9 m/s and along it at
    // only 1, the second is with the player's own vehicle.
    Tick(*scrape, 0.2, [&] { Touch(*scrape, "Barrier", {9, 0, 1}), Touch(*scrape, "Torvex_Vehicle", {0, 0, 20}, "Player"); });
    EXPECT_TRUE(Playing(*car).empty());
    // Both touches arrive in the same frame. The road's 8 m/s wins over the barrier's 5, so a
    // scrape takes notice of the road, which a crash ignores.
    Tick(*scrape, 0.4, [&] { Touch(*scrape, "Road", {0, 0, 8}), Touch(*scrape, "Barrier", {0, 0, 5}); });
    ASSERT_EQ(Playing(*car).size(), 1);
    // The voice is kept by reference, since Playing no longer lists it once it has stopped.
    const Ref<AudioSource> voice = Playing(*car)[0];
    EXPECT_EQ(voice->Clip()->name, "concrete");
    EXPECT_NEAR(voice->volume, 0.4f, 0.001f);
    EXPECT_NEAR(voice->pitch, 1.025f, 0.001f);
    EXPECT_EQ(voice->transform->Position().z, 8);
    // No contacts from here on, so the volume falls from 0.4 to about a third of that, and in the
    // next 0.8 s to a full stop.
    Tick(*scrape, 0.2);
    EXPECT_NEAR(voice->volume, 0.13f, 0.02f) << "after the timeout and one release time, give or take a frame";
    Tick(*scrape, 0.8);
    EXPECT_FALSE(voice->IsPlaying());
}

TEST_F(CarPartsTest, ABarrierScrapesLikeWhatItIsMadeOf) {
    const Ref<RoadBarriers> barriers = SceneObject::Make("Barriers")->Add<RoadBarriers>();
    barriers->object->layer = LayerNamed("Barrier");
    barriers->halfWidth = 15;
    // Railed points stand at z = 0, 8 and so on up to 80. Multiples of 8 are exact in a float, so
    // the last one is not lost to rounding.
    for (float z = 0; z <= 80; z += 8) barriers->railed.push_back({0, 0, z});
    const auto scrape = Fit<CarScrapeAudio>([&](CarScrapeAudio& it) { it.profile = profile; });
    // The rail point lies at the road's edge, x = 15, between the railed points at 40 and 48. The
    // median is near the middle of the road, and the bridge is at the edge but 15 m beyond the
    // last railed point; both count as concrete.
    const auto [rail, median, bridge] = std::tuple(Vector3{15, 1, 44}, Vector3{0.4f, 1, 44}, Vector3{15, 1, 95});
    for (const auto& [point, clip] : {std::pair(rail, "metal"), {median, "concrete"}, {bridge, "concrete"}}) {
        const ContactPoint contact[] = {{.point = point, .normal = -Vector3::Right()}};
        Tick(*scrape, 0.2, [&] {
            scrape->OnCollisionEnterProxy({.object = barriers->object, .relativeVelocity = {0, 0, 20}, .contacts = contact});
        });
        ASSERT_EQ(Playing(*car).size(), 1);
        EXPECT_EQ(Playing(*car)[0]->Clip()->name, clip);
        // Lets the scrape die away, so that the next point starts one with its own clip and a
        // single voice is playing.
        Tick(*scrape, 1.5);
    }
}

TEST_F(CarPartsTest, ASirenSoundsInBurstsWhileTheLightsAreOn) {
    const Ref<CarLightController> lights = SceneObject::Make("Lights", nullptr, false)->Add<CarLightController>();
    parts->RegisterComponent(lights);
    const auto siren = Fit<CarSirenAudio>([](CarSirenAudio& it) {
        // The missing clip has to be passed over. Ranges with equal ends and no pitch randomness
        // take chance out of the timings below.
        it.clips = {nullptr, SilentClip("wail")};
        it.randomLoopCount = {2, 2};
        it.randomSilenceTime = {1, 1};
        it.pitchRandomness = 0;
    });
    Tick(*siren, 0.5);
    EXPECT_TRUE(Playing(*car).empty());
    lights->sirenOn = true;
    // Steps frame by frame to the start of a silence, from which the next times are counted. The
    // limit of 150 steps ends the loop should no silence come.
    for (int i = 0; i < 150 && siren->CurrentState() != CarSirenAudio::State::Silent; ++i) Tick(*siren, 0.01);
    Tick(*siren, 0.9);
    EXPECT_TRUE(Playing(*car).empty());
    // 0.9 + 0.7 s is 1.6 s after the silence began, hence about 0.6 s into the next burst, which
    // is at full volume by then.
    Tick(*siren, 0.7);
    ASSERT_EQ(Playing(*car).size(), 1);
    const Ref<AudioSource> voice = Playing(*car)[0];
    EXPECT_FLOAT_EQ(voice->volume, 0.7f);
    Tick(*siren, 1);
    // Now about 1.6 s into a burst of some 2 s. Half of the 0.8 s fade is over, so 0.7 has become
    // 0.35.
    EXPECT_NEAR(voice->volume, 0.35f, 0.06f) << "half way through its last 0.8 s";
    lights->sirenOn = false;
    Tick(*siren, 0.01);
    EXPECT_FALSE(voice->IsPlaying());
}

class PassByTest : public CarPartsTest {
protected:
    void SetUp() override {
        CarPartsTest::SetUp();
        body = car->Add<RigidBody>();
        // Nothing is under the car, so with gravity it would fall while it drives.
        body->SetUsesGravity(false);
        // 0.4 is the moment in the clip, in seconds, that should coincide with the cars being
        // level. The empty second entry must not be picked.
        passBy = Fit<PassByAudio>([](PassByAudio& it) { it.passByClips = {{SilentClip("whoosh"), 0.4f}, {}}; });
    }
    // Drives up to a car that stands 25 m ahead.
    Ref<AudioSource> Approach(float side, float speed, float until = 0) {
        const Ref<SceneObject> other = SceneObject::Make("Other");
        // Measured from where the car is now, so Approach can be called again further down the
        // road.
        const float z = car->transform->Position().z + 25;
        other->layer = LayerNamed("Traffic");
        other->transform->SetPosition({side, 1, z});
        other->Add<BoxCollider>();
        body->SetVelocity({0, 0, speed});
        while (car->transform->Position().z < z - until) RunFrames();
        return Playing(*car).empty() ? nullptr : Playing(*car)[0];
    }

    Ref<RigidBody> body;
    Ref<PassByAudio> passBy;
};

TEST_F(PassByTest, ItIsLoudestWhenTheCarsAreSideBySide) {
    const Ref<AudioSource> near = Approach(2, 30);
    ASSERT_TRUE(near);
    // The clip has to start early to be 0.4 s in at this moment: at 30 m/s that is 12 m before the
    // other car.
    EXPECT_NEAR(static_cast<float>(near->TimeSamples()) / 8000, 0.4f, 0.05f);
    EXPECT_EQ(near->transform->Position().x, 2);
    const float nearVolume = near->volume;
    // Gives the first whoosh time to end, as Approach returns the first voice that is playing.
    RunSeconds(1);
    EXPECT_LT(Approach(-3, 30)->volume, 0.7f * nearVolume);
}

TEST_F(PassByTest, NotWhenSlowOrHeadingIntoIt) {
    // The same side distance as in the test before at half the speed, then the same speed with the
    // other car almost in the way.
    EXPECT_FALSE(Approach(2, 15));
    EXPECT_FALSE(Approach(1.3f, 30));
}

TEST_F(PassByTest, ACollisionOrSwervingAwayCallsItOff) {
    ASSERT_TRUE(Approach(2, 30, 8));
    // A touch without any speed is enough to end it.
    Touch(*passBy, "Barrier", {});
    RunSeconds(0.12);
    EXPECT_TRUE(Playing(*car).empty());
    RunSeconds(1);
    // At 20 m/s the sound starts 0.4 × 20 = 8 m before the other car, so 7 m before it the clip
    // has only just begun.
    ASSERT_TRUE(Approach(3, 20, 7));
    body->SetVelocity({-20, 0, 20});
    // 0.35 s is the time the remaining 7 m would have taken; the voice is gone by when the cars
    // would have been level.
    RunSeconds(0.35);
    EXPECT_TRUE(Playing(*car).empty());
}

TEST_F(CarPartsTest, PropsKnockNoFasterThanTheirGap) {
    PropImpactAudioPool pool(car->transform, {.defaultImpactClips = {SilentClip("knock")}});
    // A list that holds only a missing clip falls back to the default knock. The 0 given as third
    // argument still gives a volume of 0.28, not silence.
    pool.PlayImpactSound({nullptr}, {}, 0, 1);
    RunFrames(2);
    // Two frames later this is dropped: one voice is playing and it is still the knock.
    pool.PlayImpactSound({SilentClip("cone")}, {}, 1, 1);
    ASSERT_EQ(Playing(*car).size(), 1);
    EXPECT_EQ(Playing(*car)[0]->Clip()->name, "knock");
    EXPECT_FLOAT_EQ(Playing(*car)[0]->volume, 0.28f);
    RunFrames(2);
    // The same call with 2 as its last argument is heard, with the prop's own clip.
    pool.PlayImpactSound({SilentClip("cone")}, {}, 1, 2);
    EXPECT_EQ(Playing(*car).back()->Clip()->name, "cone");
    EXPECT_EQ(Playing(*car).back()->volume, 1);
}

TEST_F(CarPartsTest, TheHeartBeatsByItsIntensityAndTheFlatLineCutsIt) {
    const auto heart = car->Add<AmbulanceHeartbeatAudio>();
    // One second of constant 0.5, so the recorded peak divided by 0.5 is the gain: 0.675 at half
    // intensity.
    heart->lubClip = AudioClip::Make("lub", std::vector<float>(8000, 0.5f), 1, 8000);
    heart->flatlineClip = SilentClip("flat");
    heart->Prepare();
    heart->PlayLub(0.5f);
    EXPECT_NEAR(Recording::Of(0.2).Peak(), 0.5f * 0.675f, 0.001f);
    heart->PlayFlatline();
    RunFrames(2);
    // The flat line's clip is silent and the lub has most of its second left, so a peak of 0
    // proves that the lub was cut.
    EXPECT_EQ(Recording::Of(0.1).Peak(), 0);
}

}  // namespace
