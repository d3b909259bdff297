#include "career/active_race/active_race_variables_holder.h"
#include "engine/app/loop.h"
#include "engine/input/device.h"
#include "engine/ui/focus.h"
#include "engine/ui/picture.h"
#include "presentation/lights/car_light_controller.h"
#include "race_screens.h"
#include "services/ads/ad_events.h"
#include "ui/framework/effects/background_view_manager.h"
#include "vehicle_bridge/extras/car_light_states.h"

namespace {

bool IsBlurred() { return Scenes::FindFirst<BlurryBackgroundViewManager>()->uiImage->IsEnabled(); }

TEST_F(RaceScreensTest, AfterAPauseTheRaceStandsStillForThreeSeconds) {
    Start("ch1_career/2", kEmptyRoad);
    RunSeconds(1);
    Back();
    ASSERT_TRUE(Shows("Pause"));
    const double pausedAt = Time::Now();
    RunFrames(60);
    Back();
    ASSERT_TRUE(Shows("HUD"));
    RunFrames(170);
    EXPECT_EQ(Time::Now(), pausedAt);
    RunFrames(20);
    EXPECT_EQ(Time::Scale(), 1);

    // Paused again during the countdown, it neither runs on behind the pause nor stays still for good.
    for (const int frames : {30, 30, 400}) {
        Back();
        RunFrames(frames);
    }
    EXPECT_EQ(Time::Scale(), 0);
    Back();
    RunFrames(200);
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(RaceScreensTest, LeavingTheWindowPausesAndLeavingItAgainDoesNotResume) {
    Start("FreeRide", kEmptyRoad);
    for (const bool focused : {false, true, false}) {
        Loop::OnFocus(focused);
        RunFrames(40);
        EXPECT_TRUE(Shows("Pause"));
    }
    Loop::OnFocus(true);
}

TEST_F(RaceScreensTest, TheRaceIsBlurredBehindThePauseAndClearBehindTheSettings) {
    Start("FreeRide", kEmptyRoad);
    const auto after = [](auto step) {
        step();
        RunFrames(30);
        return IsBlurred();
    };
    const auto minimise = [] { Loop::OnPause(true), RunFrames(2), Loop::OnPause(false); };
    const std::function<void()> ways[] = {minimise, Back};
    for (const auto& pause : ways) {
        EXPECT_TRUE(after(pause));
        ASSERT_TRUE(Shows("Pause"));
        EXPECT_FALSE(after([] { Control("Settings")->Click(); }));
        EXPECT_TRUE(after(Back));
        EXPECT_FALSE(after(Back));
        EXPECT_TRUE(Shows("HUD"));
    }
}

TEST_F(RaceScreensTest, ThePadsStartPausesAndResumes) {
    Start("FreeRide", kEmptyRoad);
    for (const char* shown : {"Pause", "HUD", "Pause"}) {
        for (const bool pressed : {true, false}) InputDevices::Move("<Gamepad>/start", pressed), RunFrames(40);
        EXPECT_TRUE(Shows(shown));
    }
    // Enter is another key of that action, and presses what has the focus.
    Focus::Set(Control("Settings"));
    for (const bool pressed : {true, false}) InputDevices::Move("<Keyboard>/enter", pressed), RunFrames(40);
    EXPECT_TRUE(Shows("Pause"));
    EXPECT_EQ(PopUps::Visible().size(), 1);
    Back();
    RunFrames(40);
}

TEST_F(RaceScreensTest, ThePadsCrossSignalsInTheRaceAndOnlyMovesTheFocusOnThePauseScreen) {
    Start("FreeRide", kEmptyRoad);
    const auto signalAfter = [](const char* control) {
        for (const bool pressed : {true, false}) InputDevices::Move(control, pressed), RunFrames(2);
        return Player()->GetInChildren<CarLightController>()->Signal();
    };
    EXPECT_EQ(signalAfter("<Gamepad>/dpad/down"), TurnSignal::Hazard);
    Back();
    RunFrames(40);
    EXPECT_EQ(signalAfter("<Gamepad>/dpad/down"), TurnSignal::Hazard);
}

TEST_F(RaceScreensTest, PullingOutThePadPausesUnlessTheKeysOrAnotherDrive) {
    Start("FreeRide", kEmptyRoad);
    const Ref<InputDevice> idle = InputDevices::Add("Gamepad"), lent = InputDevices::Add("Gamepad"), held = InputDevices::Add("Gamepad");
    for (const Ref<InputDevice>& pad : {idle, lent, held}) {
        InputDevices::Move(*pad->Find("rightTrigger"), 1);
        RunFrames(2);
        if (pad == idle) InputDevices::Move("<Keyboard>/w", true), RunFrames(2);
        if (pad == lent) InputDevices::Move(*held->Find("leftTrigger"), 0.5f), RunFrames(2);
        InputDevices::Remove(pad);
        RunFrames(40);
        EXPECT_EQ(Shows("Pause"), pad == held);
    }
    InputDevices::Move("<Keyboard>/w", false);
}

class ContinueTest : public RaceScreensTest {
protected:
    // The car is held where it is until the clock has run out.
    static bool RunOutOfTime() {
        const Vector3 at = Player()->Position();
        const Quaternion facing = Player()->Rotation();
        return RunUntil([&] { return Place(Player(), at, facing, 0), ShowsPopUp("RaceContinuePopUp"); }, 200);
    }
};

TEST_F(ContinueTest, AVideoBuysTwentySecondsOnce) {
    Handler<> reward;
    listening.Add(Quenbrel::StoreSystem::EventManager::OnTryShowRewardedVideo,
                  [&](const AnalyticItemRecord&, Handler<> onSuccess) { reward = onSuccess; });
    Start("TimeTrial", kEmptyRoad);
    ASSERT_TRUE(RunOutOfTime());
    const double failedAt = Time::Now();
    RunFrames(60);
    EXPECT_TRUE(ShowsText("+20s"));
    EXPECT_FALSE(Control("GiveUpButton")) << "it comes late";
    Back();
    Loop::OnFocus(false);
    Loop::OnFocus(true);
    RunFrames(90);
    EXPECT_FALSE(Shows("Pause"));
    ASSERT_TRUE(Control("GiveUpButton"));
    EXPECT_TRUE(IsBlurred());

    Control("ContinueButton")->Click();
    RunFrames(5);
    reward();
    reward();
    for (const Ref<PopUp>& popUp : PopUps::Visible())
        if (popUp->popUpName != "RaceContinuePopUp") popUp->Hide();
    RunFrames(160);
    EXPECT_EQ(Time::Now(), failedAt) << "it counts down";
    EXPECT_FALSE(IsBlurred()) << "the player must see where his car is";
    Loop::OnFocus(false);
    ASSERT_TRUE(RunUntil([] { return !ShowsPopUp("RaceContinuePopUp"); }, 1));
    EXPECT_TRUE(RunUntil([] { return Shows("Pause"); }, 1)) << "who has left during the countdown finds his seconds again";
    Loop::OnFocus(true);
    RunFrames(40);
    Back();

    ASSERT_TRUE(RunOutOfTime());
    EXPECT_NEAR(Time::Now() - failedAt, 20, 0.5);
    EXPECT_FALSE(Control("ContinueButton"));
    ASSERT_TRUE(RunUntil([] { return Shows("Results"); }));
    EXPECT_TRUE(ShowsText("Defeat"));
    EXPECT_EQ(Time::Scale(), 1);
}

}  // namespace
