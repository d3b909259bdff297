#include "career/constants/race_constants.h"
#include "engine/audio/audio_source.h"
#include "foundation/sounds/audio_player_ui.h"
#include "race/police/police_catch_stinger.h"
#include "race/police/police_chase_session.h"
#include "race_ai/core/police_chase_agent.h"
#include "support/race_test.h"

namespace {

struct IdlePolice : Object, IPoliceChaseAgent {
    bool IsChasing() const override { return chases; }
    void EnterPoliceChaseMode() override { chases = true; }
    void ExitPoliceChaseMode() override { chases = false; }
    void SetPoliceBehaviorProfile(Ref<PoliceBehaviorProfileSO>) override {}
    bool TrySpawnNearPlayer(float leadDistance) override { return leadDistance < 0; }
    void BeginPoliceGrace(float) override {}

    bool chases = false;
};

using ChaseTest = RaceTest;

TEST_F(ChaseTest, TimeNearThePoliceAddsUpToABustAndDrainsAwayFromThem) {
    PoliceChaseSession chase([] { return 1.5f; }, false);
    for (int i = 0; i < 2; ++i) chase.RegisterPolice(New<IdlePolice>(), SceneObject::Make("Patrol")->transform, nullptr);
    const Vector3 near{chase.PerimeterDistance(), 0, 0}, clear = near * 1.01f;
    const float drain = RaceConstants_SO::Instance()->policeDifficulty.Evaluate(1.5f).bustedDrain;

    EXPECT_TRUE(chase.Tick(4, near).perimeterBreached);
    EXPECT_EQ(chase.CaptureTime(), 4) << "two capture no faster than one";
    EXPECT_FALSE(chase.Tick(1, clear).perimeterBreached);
    EXPECT_FLOAT_EQ(chase.CaptureTime(), 4 - drain);
    chase.Tick(100, clear);
    EXPECT_TRUE(chase.Tick(chase.ScaledBustedDuration(), near).busted);
    EXPECT_FALSE(chase.Tick(1, near).busted) << "it is told once";

    chase.ReduceCapture(0.25f);
    EXPECT_FLOAT_EQ(chase.CaptureNormalized(), 0.75f);
    EXPECT_EQ(chase.RespawnAllBehindPlayer(30), 2);
    chase.BeginGrace(4);
    EXPECT_FALSE(chase.Tick(3.9f, near).perimeterBreached);
    EXPECT_TRUE(chase.Tick(0.2f, near).perimeterBreached);
    chase.Dispose();
}

TEST_F(ChaseTest, TheStingersPeakFallsOnTheArrest) {
    const Ref<Transform> owner = SceneObject::Make("Chase")->transform;
    PoliceCatchStinger stinger(*owner);
    stinger.EnsureSource();
    const Ref<AudioSource> source = owner->GetInChildren<AudioSource>();
    const float peak = AudioPlayerUI_SO::Instance()->policeCatchStinger.peakTime;
    const auto clipSeconds = [&] { return static_cast<double>(source->TimeSamples()) / source->Clip()->Frequency(); };

    stinger.Update(true, peak + 2, 1);
    EXPECT_FALSE(source->IsPlaying()) << "the arrest is too far off";
    stinger.Update(true, peak + 2, 3);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_NEAR(clipSeconds(), 1, 0.05);
    stinger.Update(true, peak + 2, peak + 1);
    EXPECT_NEAR(clipSeconds(), peak - 1, 0.05);

    stinger.Update(false, peak + 2, peak + 1);
    RunSeconds(0.4);
    EXPECT_FALSE(source->IsPlaying());
    stinger.Dispose();
}

}  // namespace
