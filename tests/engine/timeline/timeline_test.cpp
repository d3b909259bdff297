/*
 * Plays a four-second timeline that moves a camera between virtual cameras and sends signals on
 * its way. The fixture builds the shots, binds the track to the camera's brain and starts playing,
 * so a test begins with the timeline under way. The tests then let time run, jump or hold the
 * clock, and judge by the camera's position and the list of what was heard.
 */
#include "engine/camera/camera_brain.h"
#include "engine/render/camera.h"
#include "engine/timeline/timeline_player.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;

// Two shots that overlap from 1 to 3 s, and a signal at each whole second.
struct TimelineTest : EngineTest {
    // Play comes last, once the shots, signals, binding and listeners are in place.
    void SetUp() override {
        EngineTest::SetUp();
        camera = SceneObject::Make("Camera")->Add<Camera>();
        player = SceneObject::Make("Player")->Add<TimelinePlayer>();
        player->timeline = New<Timeline>();
        player->timeline->duration = 4;
        player->timeline->tracks = {{"Shots", {{"Near", 0, 3}, {"Far", 1, 4, Ease::Linear}}}};
        AddShot("Near", 10, -1);
        AddShot("Far", 20, -1);
        // Its priority of 10 beats the -1 of the other two, so the camera goes to x = 99 as soon
        // as the timeline lets go.
        AddShot("Usual", 99, 10);
        for (int second : {1, 2, 3, 4}) AddSignal(second);
        player->BindTrack("Shots", camera->object->Add<CameraBrain>());
        player->OnStopped += [this] { heard.push_back(0); };
        player->Play();
    }
    void AddShot(const std::string& name, float x, int priority) {
        const Ref<SceneObject> shot = SceneObject::Make(name, player->transform);
        shot->transform->SetPosition({x, 0, 0});
        shot->Add<VirtualCamera>()->priority = priority;
    }
    // The marker and the reaction meet through the same text, the second written as a number.
    void AddSignal(int second) {
        const Ref<TimelineSignal> signal = New<TimelineSignal>();
        signal->time = static_cast<float>(second);
        signal->signal = std::to_string(second);
        player->timeline->markers.push_back(signal);
        // The room is for the four signals of SetUp; more of them would need a larger number here.
        player->reactions.reserve(4);  // a copied event leaves its listeners behind
        player->reactions.emplace_back(TimelinePlayer::Reaction{signal->signal}).calls +=
            [this, second] { heard.push_back(second); };
    }

    Ref<Camera> camera;
    Ref<TimelinePlayer> player;
    std::vector<int> heard;  // 0: it has stopped
};

TEST_F(TimelineTest, ItShowsItsShotsAndThenLetsGo) {
    // The times add up to 0.5, 2, 3.5 and 4.5 s. At 2 s the blend from 1 to 3 s is half done, so x
    // lies midway between 10 and 20; at 4.5 s the timeline is over.
    for (auto [seconds, x] : {std::pair(0.5, 10.f), {1.5, 15.f}, {1.5, 20.f}, {1.0, 99.f}}) {
        RunSeconds(seconds);
        EXPECT_NEAR(camera->transform->Position().x, x, 0.01f);
    }
    EXPECT_THAT(heard, ElementsAre(1, 2, 3, 4, 0));
}

TEST_F(TimelineTest, AJumpLeavesOutTheSignalsOnItsWay) {
    // The signal at exactly 3 s is still heard, while those at 1 and 2 s are skipped.
    player->JumpTo(3);
    RunSeconds(2);
    EXPECT_THAT(heard, ElementsAre(3, 4, 0));
}

TEST_F(TimelineTest, APauseHoldsIt) {
    Time::SetScale(0);
    // Five seconds would outlast the timeline if it ran on unscaled time.
    RunSeconds(5);
    Time::SetScale(1);
    EXPECT_TRUE(heard.empty() && player->IsPlaying());
}

}  // namespace
