#include "app/save/save_manager.h"
#include "cars/catalogue/profile_avatars.h"
#include "engine/render/camera.h"
#include "engine/render/quality.h"
#include "engine/time/clock.h"
#include "engine/ui/focus.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "foundation/events/common.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/quality/game_settings_manager_global.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/resolved_graphics_settings.h"
#include "support/menu_test.h"
#include "ui/account/player_avatar_selection_popup.h"
#include "ui/framework/core/ui_events.h"

namespace {

class SettingsWindow : public MenuTest {
protected:
    static SettingsVariablesHolder_SO& Settings() { return *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO; }
    static void Open(const std::string& tab) {
        Click("Balances/Settings");
        Click("Tabs/" + tab);
    }
    static void Slide(std::string_view slider, float to) { Eyes::Controls(slider)[0].As<Slider>()->Set(to); }
};

TEST_F(SettingsWindow, ASingleChoiceMakesTheGraphicsCustomUntilTheyEqualAPresetAgain) {
    Open("Graphics");
    Slide("ResolutionRow/SliderGroup/Slider", 2);
    EXPECT_TRUE(Eyes::SeesText("Custom"));
    EXPECT_EQ(Quality::Current().renderScale, 0.85f);

    Slide("ResolutionRow/SliderGroup/Slider", 3);
    Slide("BrightnessRow/SliderGroup/Slider", 4);  // no part of a preset
    EXPECT_TRUE(Eyes::SeesText("+2"));
    EXPECT_FALSE(Settings().isGraphicsCustom);
    EXPECT_EQ(Quality::Current().renderScale, 1);
    EXPECT_EQ(GraphicsSettingsState::Current().brightness, 2);

    Click("UpscalerRow/Choices/On");
    Click("Preset/Right");
    EXPECT_EQ(GraphicsQualityLevels::CurrentTier(), 0);
    EXPECT_FALSE(Quality::Levels()[3].sharpUpscaling);

    Click("ResetButton");
    Click("No");
    EXPECT_EQ(GraphicsQualityLevels::CurrentTier(), 0);
    Click("ResetButton");
    Click("Yes");
    EXPECT_EQ(GraphicsQualityLevels::CurrentTier(), 3);
    EXPECT_EQ(Settings().graphicsBrightness, 0);
}

TEST_F(SettingsWindow, ThePostEffectsRowRemembersItsChildrenAndComesOnWithOneOfThem) {
    const ResolvedGraphicsSettings& applied = GraphicsSettingsState::Current();
    const auto effects = [&] { return std::array{applied.postMaster, applied.bloom, applied.lensFlare, applied.antiAliasing}; };
    Open("Graphics");
    Click("BloomRow/Choices/Off");
    Click("PostMasterRow/Choices/Off");
    EXPECT_THAT(effects(), testing::Each(false));
    Click("PostMasterRow/Choices/On");
    EXPECT_THAT(effects(), testing::ElementsAre(true, false, true, true));
    Click("PostMasterRow/Choices/Off");
    Click("BloomRow/Choices/On");
    EXPECT_THAT(effects(), testing::ElementsAre(true, true, false, false));
}

TEST_F(SettingsWindow, ButtonsAloneLockTheGas) {
    Open("Gameplay");
    Click("Controls/Choices/Buttons");
    const auto manual = Eyes::Controls("Gas/Choices/Manual")[0].As<Toggle>();
    EXPECT_FALSE(manual->IsInteractable() || manual->IsOn());
    Click("Controls/Choices/Wheel");
    EXPECT_TRUE(manual->IsInteractable() && manual->IsOn());
}

TEST_F(SettingsWindow, WhatWasChosenIsThereAfterARestart) {
    Open("Gameplay");
    Click("Controls/Choices/Left");
    Click("Gas/Choices/Automatic");
    Click("Unit/Choices/Mph");
    Click("SteeringWeight/Left");
    Click("Lane assist/Choices/Off");
    Click("Tabs/Camera");
    Click("Mode/Right");
    Click("SaveButton");
    Slide("ValueSlider", 1);
    EXPECT_TRUE(Eyes::SeesText("+0.80 m")) << "higher than the camera of whatever car will race";
    Click("Tabs/Audio");
    Slide("MusicSlider", 0);
    Slide("SfxSlider", 0.375f);
    EXPECT_TRUE(Eyes::SeesText("38%"));
    Click("Tabs/Graphics");
    Click("Fps/Left");
    Click("ShadowsRow/Choices/Off");
    Back();

    CarControlSettings& controls = *Settings().carControlSettings;
    controls.SetGasControlForCurrentType(CarControlType::MANUEL);
    Settings().SetToDefaultValues();
    Time::SetTargetFrameRate(61);
    Quenbrel::Common::EventManager::SettingsChanged(2);
    SaveManager::Instance()->LoadAll();
    Scenes::FindFirst<GameSettingsManager_Global>()->InitAwake();

    EXPECT_EQ(controls.controlSettingType, CarControlSettingType::LEFTY_GAS_BRAKE_STEERING);
    EXPECT_EQ(controls.SelectedCarControlType(), CarControlType::AUTO_GAS);
    EXPECT_FALSE(Settings().isKMH->Value || Settings().isLaneAssistOn->Value);
    EXPECT_EQ(Settings().steeringWeight, SteeringWeight::Light);
    EXPECT_EQ(Settings().PreferredRaceCameraModeValue(), static_cast<int>(RaceCameraMode::ChaseNear));
    EXPECT_EQ(Settings().raceCameraTuning.Get(RaceCameraMode::ChaseNear, RaceCameraTuningParameter::Height), 1);
    EXPECT_EQ(Settings().musicVolume->Value, 0);
    EXPECT_EQ(Time::TargetFrameRate(), 30);
    EXPECT_EQ(Quality::Current().shadowDistance, 0);
}

TEST_F(SettingsWindow, InARaceTheCameraFollowsAtOnceAndOffersOnlyWhatItCan) {
    Start("ch1_career/1", {.traffic = false, .screens = true});
    Back();
    Click("Race/Settings");
    Click("Tabs/Camera");
    Click("Parameters/Choices/Fov");
    EXPECT_TRUE(Eyes::SeesText("52°"));
    const float authored = Camera::Main()->fieldOfView;
    Slide("ValueSlider", 1);
    Settle();
    EXPECT_GT(Camera::Main()->fieldOfView, authored + 2);
    Click("ResetAllButton");
    EXPECT_NEAR(Camera::Main()->fieldOfView, authored, 0.1);

    Click("Mode/Left");
    EXPECT_TRUE(Eyes::SeesText("Cockpit"));
    EXPECT_FALSE(Eyes::Controls("Parameters/Choices/Shake")[0]->IsInteractable());
    EXPECT_EQ(Settings().PreferredRaceCameraModeValue(), static_cast<int>(RaceCameraMode::ChaseFar)) << "it was not saved";
}

TEST_F(SettingsWindow, ThePlayerIsAskedForAnAvatarAfterHisFirstRaceUntilHeHasOne) {
    const auto isAsked = [] {
        Quenbrel::Common::EventManager::SceneReadyToPlay();
        Settle();
        Settle();
        return Eyes::SeesPopUp("AvatarSelectionPopup");
    };
    const auto& avatars = AllUserProfileAvatars_SO::Instance();
    avatars->FindItemById("minnow")->LockStatus = LockStatus::Unlocked;
    EXPECT_FALSE(isAsked());
    GlobalVariablesHolder_SO::Instance()->PlayedRaceCount = 1;
    ASSERT_TRUE(isAsked());
    EXPECT_TRUE(Eyes::Controls("Content/Nobody").empty());  // he has not won it
    Click("Content/Minnow");
    Scenes::FindFirst<PlayerAvatarSelectionPopup>()->scrollRect->SetPosition(Axis::Horizontal, 0);
    for (const char* name : {"StartButton", "Close"}) {
        const Selectable& rightmost = *Eyes::Controls(name)[0];
        EXPECT_EQ(Focus::Next(rightmost, {1, 0}), &rightmost) << "not an avatar that is out of view";
    }
    Click("StartButton");
    EXPECT_EQ(avatars->activeId, "minnow");
    EXPECT_FALSE(isAsked());
}

TEST_F(SettingsWindow, AFrameThatThePlayerHasWonCanBeWorn) {
    const auto& frames = AllUserProfileAvatarFrames_SO::Instance();
    const auto openChoice = [] {
        Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::AvatarSelectionPopup);
        Settle();
        Settle();
    };
    openChoice();
    EXPECT_TRUE(Eyes::Controls("Frames/Content/Plain").empty()) << "there is nothing to choose";
    Click("StartButton");
    Settle();

    frames->FindItemById("2")->LockStatus = LockStatus::Unlocked;
    openChoice();
    EXPECT_TRUE(Eyes::Controls("Frames/Content/Gold").empty());
    Click("Frames/Content/Ocean");
    Click("StartButton");
    EXPECT_EQ(frames->activeId, "2");
}

}  // namespace
