#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "engine/ui/focus.h"
#include "engine/ui/slider.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/scene_scripts/hud/police_pieces.h"
#include "race_screens.h"
#include "ui/race/controls/mobile_buttons.h"
#include "ui/race/hud/bonuses/follower_hud.h"
#include "ui/race/hud/modes/delivery_hud.h"
#include "ui/race/hud/modes/risk_score_source_toast.h"
#include "ui/race/hud/positions/hud_icon_setter.h"
#include "ui/race/hud/race_timer_ui.h"

namespace {

TEST(Hud, TheMarkerStaysWithAPatrolCarUntilAnotherIsClearlyNearer) {
    const struct {
        List<std::optional<float>> behind;
        int lit, chosen;
    } cases[] = {{{30, 25}, 0, 0}, {{30, 21}, 0, 1}, {{30, 25}, -1, 1}, {{std::nullopt, 90}, 0, 1}, {{std::nullopt}, 0, -1}};
    for (const auto& [behind, lit, chosen] : cases) EXPECT_EQ(HUDIconSetter::ChoosePolice(behind, lit, 8), chosen);
}

TEST(Hud, TheAudienceIsShortenedAndNeverRoundedUp) {
    const InRaceFollowerHud::NumberFormats formats{"", "K", "M"};
    const std::pair<int, const char*> cases[] = {
        {999, "999"}, {1000, "1.0K"}, {99'999, "99.9K"}, {999'999, "999K"}, {1'290'000, "1.2M"}};
    for (const auto& [viewers, text] : cases) EXPECT_EQ(formats.Text(viewers), text);
}

TEST(Hud, TheStateOfADeliveryGoesFromTheFirstPictureToTheLast) {
    EXPECT_EQ(DeliveryHudController::StateIndex(1, 1, 0.2f, 4), 0);
    EXPECT_EQ(DeliveryHudController::StateIndex(0.5f, 1, 0.2f, 4), 2);
    EXPECT_EQ(DeliveryHudController::StateIndex(0.2f, 1, 0.2f, 4), 3);
    EXPECT_EQ(DeliveryHudController::StateIndex(0, 1, 0.2f, 4), 3);
    EXPECT_EQ(DeliveryHudController::StateIndex(0.5f, 0.5f, 0.5f, 4), 0);
}

TEST_F(RaceScreensTest, EveryModeHasAHudOnWhichNothingTakesTheFocus) {
    const std::pair<const char*, const char*> modes[] = {
        {"StandardStreetRace", "Position"}, {"HeadToHead", "Position"}, {"TimeTrial", ":"}, {"EscapeFromPolice", "Bust meter"},
        {"Delivery", "100%"}, {"Ambulance", "bpm"}, {"RiskScore", "x1"}, {"SpeedTrap", "Average"}, {"FreeRide", "km/h"}};
    for (const auto& [mode, text] : modes) {
        SCOPED_TRACE(mode);
        Start(mode, kEmptyRoad);
        RunSeconds(1);
        EXPECT_TRUE(ShowsText(text));
        EXPECT_FALSE(Focus::First());
    }
}

TEST_F(RaceScreensTest, TheClockShowsMinutesSecondsAndHundredths) {
    Start("TimeTrial", kEmptyRoad);
    const auto clock = Scenes::FindFirst<Quenbrel::UI::RaceTimerUI>();
    clock->SetMinuteGroupVisible(true);
    clock->SetTimerText(65.25f);
    EXPECT_THAT(clock->timerMinText->Text(), testing::HasSubstr("01"));
    EXPECT_THAT(clock->timerSecText->Text(), testing::HasSubstr("05"));
    EXPECT_THAT(clock->timerMiliText->Text(), testing::HasSubstr("25"));
}

TEST_F(RaceScreensTest, TheToastAddsUpABonusAndLetsAnotherOneWait) {
    Start("RiskScore", kEmptyRoad);
    const auto toast = Scenes::FindFirst<RiskScoreSourceToast>();
    const auto told = [&] { return toast->Get<Label>()->Text(); };
    for (const int points : {300, 411}) {
        toast->OnSourceHit(InGameBonusType::NearMiss, points);
        RunFrames(6);
    }
    EXPECT_THAT(told(), testing::HasSubstr("711"));
    toast->OnSourceHit(InGameBonusType::Drafting, 77777);
    RunFrames(30);
    EXPECT_THAT(told(), testing::HasSubstr("711"));
    RunFrames(30);
    EXPECT_THAT(told(), testing::HasSubstr("777"));
}

TEST_F(RaceScreensTest, RecoverIsDeadUntilACrashHasSlowedTheCar) {
    Start("FreeRide", kEmptyRoad);
    int resets = 0;
    listening.Add(RaceHub::OnResetPlayerCar, [&](Ref<Transform>) { ++resets; });
    const auto recoversAfter = [&](float impactKmh, float kmh) {
        Place(Player(), Player()->Position(), Player()->Rotation(), kmh);
        RunFrames(3);
        InGameHub::OnPlayerCollisionImpact(0, impactKmh, 0, false);
        RunFrames(20);
        const int before = resets;
        Press("<Keyboard>/r");
        return resets > before;
    };
    EXPECT_FALSE(recoversAfter(10, 0));
    EXPECT_FALSE(recoversAfter(50, 100));
    EXPECT_TRUE(recoversAfter(10.5f, 0));
    Press("<Keyboard>/r");
    EXPECT_EQ(resets, 1);
}

TEST_F(RaceScreensTest, EachSetupShowsItsOwnDrivingControls) {
    using enum CarControlSettingType;
    Start("FreeRide", kEmptyRoad);
    const auto controls = Scenes::FindFirst<Dravik_MobileButtons>();
    CarControlSettings& settings = *Registry().settingsVariablesHolderSO->carControlSettings;
    const struct {
        CarControlSettingType setup;
        CarControlType gas;
        const char* shown;
    } cases[] = {{KEYBOARD, CarControlType::MANUEL, ""},
                 {ONLY_STEERING_BUTTONS, CarControlType::AUTO_GAS, "Left Right Brake Nitro "},
                 {STEERING_WHEEL_GAS_BRAKE, CarControlType::MANUEL, "Wheel Gas Brake Nitro Handbrake "},
                 {RIGHTY_GAS_BRAKE_STEERING, CarControlType::AUTO_GAS, "Left Right Brake Nitro Handbrake "}};
    for (const auto& [setup, gas, shown] : cases) {
        settings.controlSettingType = setup;
        settings.SetGasControlForCurrentType(gas);
        controls->CheckController();
        std::string names;
        for (const RaceButtonsElement& control : controls->standardRaceButtonElements)
            if (control.controlButtonType != CarControlButtonType::Unknown && control.actualButtonTransform->object->IsActive())
                names += control.actualButtonTransform->object->name + " ";
        EXPECT_EQ(names, shown);
    }
}

TEST_F(RaceScreensTest, ALayoutOfThePlayersOwnPlacesTheControlsThatItHasSwitchedOn) {
    using enum CarControlButtonType;
    CarControlSettings& settings = *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->carControlSettings;
    settings.controlSettingType = CarControlSettingType::CUSTOM;
    auto& layout = settings.customControlData.emplace().ButtonDataDict;
    layout[Brake] = {true, {-120, 35, 0}};
    layout[Gas] = {false, {80, 10, 0}};
    Start("FreeRide", kEmptyRoad);
    RunSeconds(2);
    for (const RaceButtonsElement& control : Scenes::FindFirst<Dravik_MobileButtons>()->standardRaceButtonElements) {
        if (control.controlButtonType == Unknown) continue;
        const RectTransform& place = *control.actualButtonTransform;
        EXPECT_EQ(place.object->IsActive(), control.controlButtonType == Brake) << place.object->name;
        if (control.controlButtonType == Brake) EXPECT_LT(Distance(place.LocalPosition(), layout[Brake].Position), 0.01f);
    }
}

TEST_F(RaceScreensTest, TheBustedBarFillsBesideThePoliceAndDrainsAwayFromThem) {
    const auto chase = Start("EscapeFromPolice", kEmptyRoad)->GetObjectiveByType<EscapeFromPoliceObjective>();
    const Ref<Slider> bar = Scenes::FindFirst<PoliceBustedBar>()->slider;
    const auto fillsTo = [&](float policeBehind, const std::function<bool()>& done) {
        return RunUntil([&] {
            Place(Player(), CheckPoint(5)->Position(), CheckPoint(5)->Rotation(), 0);
            for (int i = 0; i < Variables().OpponentCars.Count(); ++i) {
                const float behind = policeBehind + 7 * static_cast<float>(i);
                Place(Opponent(i), CheckPoint(5)->ToWorld({3, 0, -behind}), CheckPoint(5)->Rotation(), 0);
            }
            return done();
        });
    };
    ASSERT_TRUE(fillsTo(0, [&] { return bar->Value() > 0.5f; }));
    EXPECT_NEAR(bar->Value(), chase->CaptureNormalized(), 0.02);
    EXPECT_TRUE(fillsTo(70, [&] { return bar->Value() < 0.3f; }));
}

}  // namespace
