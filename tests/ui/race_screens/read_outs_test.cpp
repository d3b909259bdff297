// What the HUD makes of what happens in a race.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/track.h"
#include "engine/scripted_player/eyes.h"
#include "engine/ui/hud_marker_system.h"
#include "engine/ui/slider.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/settings_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/scoring/in_race_bonus_controller_base.h"
#include "race/scoring/in_race_bonus_manager.h"
#include "race_screens.h"
#include "ui/race/controls/mobile_buttons.h"
#include "ui/race/hud/bonuses/bonus_banner.h"
#include "ui/race/hud/bonuses/follower_hud.h"
#include "ui/race/hud/instruments.h"
#include "ui/race/hud/modes/speed_trap_hud.h"
#include "ui/race/hud/positions/checkpoint_progress.h"
#include "ui/race/hud/positions/hud_icon_setter.h"
#include "ui/race/hud/positions/race_positions.h"
#include "ui/race/hud/race_timer_ui.h"

namespace {

class ReadOutsTest : public RaceScreensTest {
protected:
    // A car that stands earns no bonus of its own.
    static void StandFor(double seconds) {
        const Vector3 at = Player()->Position();
        const Quaternion facing = Player()->Rotation();
        RunUntil([&] { return Place(Player(), at, facing, 0), false; }, seconds);
    }
    static Ref<InRaceBonusController_Base> Bonus(InGameBonusType type) {
        const auto& all = Registry().inRaceBonusManager->GetAvailableBonuses();
        return *std::ranges::find_if(all, [&](const auto& bonus) { return bonus->BonusType() == type; });
    }
};

TEST_F(ReadOutsTest, TheBannerIsReadBeforeANewerBonusTakesItAndGoesAfterTheLast) {
    Start("FreeRide", kEmptyRoad);
    StandFor(6);
    const Ref<Label> header = Scenes::FindFirst<InRaceBonusAnimationTweens>()->headerText;
    Bonus(InGameBonusType::NearMiss)->AddPoints(150);
    StandFor(0.2);
    Bonus(InGameBonusType::Drafting)->AddPoints(20);
    StandFor(0.7);
    EXPECT_EQ(header->Text(), "Near miss");
    StandFor(1.2);
    EXPECT_EQ(header->Text(), "Slipstream");
    EXPECT_EQ(header->GetColor().a, 1);
    StandFor(5);
    EXPECT_EQ(header->GetColor().a, 0);
}

TEST_F(ReadOutsTest, ABonusThatEndsWhileTheBannerTurnsToItKeepsItsPoints) {
    Start("FreeRide", kEmptyRoad);
    StandFor(6);
    Bonus(InGameBonusType::Drafting)->AddPoints(20);
    StandFor(1.2);
    Bonus(InGameBonusType::NearMiss)->AddPoints(150);
    StandFor(1.6);
    Bonus(InGameBonusType::NearMiss)->EndNotificationNow();
    StandFor(0.8);
    const auto banner = Scenes::FindFirst<InRaceBonusAnimationTweens>();
    EXPECT_EQ(banner->headerText->Text(), "Slipstream");
    EXPECT_EQ(banner->valueText->Text(), "20");
}

TEST_F(ReadOutsTest, TheGaugeTellsWhenTheCarGoesBackwards) {
    Start("FreeRide", kEmptyRoad);
    const Ref<Label> gear = Scenes::FindFirst<RpmUI>()->gearLabel;
    StandFor(0.5);
    InputDevices::Move("<Keyboard>/s", 1.f);
    RunSeconds(3);
    InputDevices::Move("<Keyboard>/s", 0.f);
    EXPECT_EQ(gear->Text(), "R");
    InputDevices::Move("<Keyboard>/w", 1.f);
    RunSeconds(4);
    InputDevices::Move("<Keyboard>/w", 0.f);
    EXPECT_NE(gear->Text(), "R");
}

TEST_F(ReadOutsTest, GainsOfViewersJoinTheCountOnceAfterTheLast) {
    Start("ch1_career/2", kEmptyRoad);
    StandFor(3);
    const auto audience = Scenes::FindFirst<InRaceFollowerHud>();
    const std::string before = audience->viewerCountText->Text();
    for (int gain = 0; gain < 3; ++gain) {
        Bonus(InGameBonusType::NearMiss)->AddPoints(150);
        StandFor(1);
        EXPECT_TRUE(audience->viewerDeltaText->IsShown());
        EXPECT_EQ(audience->viewerCountText->Text(), before);
    }
    StandFor(0.6);
    EXPECT_NE(audience->viewerCountText->Text(), before);
    EXPECT_FALSE(audience->viewerDeltaText->IsShown());
}

TEST_F(ReadOutsTest, TheLastSecondsAreRedUntilTimeIsAdded) {
    Start("TimeTrial", kEmptyRoad);
    const auto clock = Scenes::FindFirst<Quenbrel::UI::RaceTimerUI>();
    for (const auto& [left, isRed] : {std::pair{6.f, false}, {5.9f, true}, {0.f, true}, {20.f, false}}) {
        clock->SetTimerText(left);
        EXPECT_EQ(clock->timerSecText->GetColor() == clock->lastSecondsColor, isRed) << left;
    }
}

TEST_F(ReadOutsTest, TheAverageSlidesInAtTheFirstTrapInTheColourOfItsResult) {
    Start("SpeedTrap", kEmptyRoad);
    const auto traps = Scenes::FindFirst<SpeedTrapHudController>();
    const float hiddenAt = traps->slideTarget->AnchoredPosition().y;
    const Color plain = traps->averageValueText->GetColor();
    EXPECT_EQ(traps->averageValueText->Text(), "-");
    for (const auto& [kmh, color] : {std::pair{180.f, traps->aboveTargetColor}, {179.f, traps->belowTargetColor}}) {
        RaceHub::SpeedTrapGatePassed(0, kmh, 180, kmh);
        EXPECT_EQ(traps->averageValueText->GetColor(), color);
        StandFor(1);
        EXPECT_EQ(traps->averageValueText->GetColor(), plain);
        EXPECT_FLOAT_EQ(traps->slideTarget->AnchoredPosition().y, hiddenAt - traps->hiddenOffsetY);
    }
}

TEST_F(ReadOutsTest, ADuelMarksItsRivalAndShowsWhoIsHowFar) {
    Start("ch1_career/1", kEmptyRoad);
    RunFrames(2);
    EXPECT_EQ(UIReferenceManager_RacingSystem::Instance()->HudNameText->Text(), "Cousin Dov");
    const auto bars = Scenes::FindFirst<CarPositionsUI>();
    const auto share = [&](int car) { return bars->sliders[car]->Get<Slider>()->Value(); };
    EXPECT_LT(share(0), 0.02f);
    Carry(Player(), Variables().trackSo->FinishCPIndex - 1);
    RunFrames(20);
    EXPECT_GT(share(0), 0.8f);
    EXPECT_LT(share(0), 1);
    EXPECT_LT(share(1), 0.1f);
    EXPECT_TRUE(Scenes::FindFirst<HudMarkerSystem>()->offScreen->object->IsActive()) << "he is behind";
}

TEST_F(ReadOutsTest, TheObjectivesAreSeenInTheIntroAndLeaveAfterTheStart) {
    Choose("ch1_trials/1", kEmptyRoad);
    Load(kEmptyRoad);
    RunSeconds(1);
    EXPECT_TRUE(Eyes::SeesText("Finish within"));
    RunIntro();
    RunSeconds(3);
    EXPECT_FALSE(Eyes::SeesText("Finish within"));
}

TEST_F(ReadOutsTest, AnotherSetupWhileTheControlsSlideInPutsThemInItsPlaces) {
    using enum CarControlSettingType;
    Choose("FreeRide", kEmptyRoad);
    Load(kEmptyRoad);
    const RaceButtonsElement& left = Scenes::FindFirst<Dravik_MobileButtons>()->standardRaceButtonElements[0];
    const Vector2 place{70, 123};
    left.DataFor(LEFTY_GAS_BRAKE_STEERING)->positionPlaceHolderTransform->SetAnchoredPosition(place);
    const Ref<CarControlSettings> settings = Registry().settingsVariablesHolderSO->carControlSettings;
    for (const CarControlSettingType setup : {ONLY_STEERING_BUTTONS, LEFTY_GAS_BRAKE_STEERING}) {
        settings->controlSettingType = setup;
        CarHub::CarControlSettingsChanged(settings);
        RaceHub::ShowButtonsBeforeRaceStart();
        RunFrames(10);
    }
    EXPECT_EQ(left.actualButtonTransform->AnchoredPosition(), place);
}

}  // namespace
