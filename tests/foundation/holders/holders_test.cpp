// The player's settings and global state, constants, levels.
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/storage/preferences.h"
#include "engine/ui/font.h"
#include "engine/ui/sprite.h"
#include "foundation/events/common.h"
#include "foundation/holders/car_constants_holder.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/player_level_manager.h"
#include "foundation/holders/settings_type.h"
#include "foundation/holders/settings_variables_holder.h"
#include "support/engine_test.h"

namespace {

// Each test starts from empty preferences and default values, because the holder behind Instance()
// is shared by the tests. The settings are a part of global, so saving and loading them goes
// through global.
struct HoldersTest : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        // Cleared first, so that a Load in a test can't bring back what an earlier test saved.
        Preferences::DeleteAll();
        global->SetToDefaultValues();
    }
    void TearDown() override {
        global->SetToDefaultValues();
        EngineTest::TearDown();
    }
    Ref<GlobalVariablesHolder_SO> global = GlobalVariablesHolder_SO::Instance();
    Ref<SettingsVariablesHolder_SO> settings = global->settingsVariablesHolder_SO;
};

// --- settings ---

TEST_F(HoldersTest, AChosenQualityOutlivesTheProgram) {
    EXPECT_EQ(settings->qualitySettings, QualitySettings::HIGH);
    for (QualitySettings chosen : EnumValues<QualitySettings>()) {
        settings->qualitySettings = chosen;
        global->SaveInstant();
        // Overwritten in memory, so that a chosen value has to come back from the save.
        settings->qualitySettings = QualitySettings::LOW;
        global->Load();
        EXPECT_EQ(settings->qualitySettings, chosen) << EnumName(chosen);
        EXPECT_TRUE(global->ActiveSettingsType());
    }
    global->DeleteKey();
    global->Load();
    EXPECT_EQ(settings->qualitySettings, QualitySettings::HIGH) << "as a new player begins";
}

TEST_F(HoldersTest, SettingsComeBack) {
    settings->musicVolume->Value = 0;
    settings->isKMH->Value = false;
    settings->steeringWeight = SteeringWeight::Heavy;
    settings->graphicsBloom = true;
    settings->carControlSettings->controlSettingType = CarControlSettingType::CUSTOM;
    CustomControlData layout;
    layout.CarControlType = CarControlType::MANUEL;
    layout.ButtonDataDict[CarControlButtonType::Nos] = {true, {1, 2, 0}};
    settings->carControlSettings->customControlData = layout;
    settings->raceCameraTuning.Set(RaceCameraMode::Bonnet, RaceCameraTuningParameter::Fov, 0.75f);
    global->SaveInstant();
    const Json saved = Json::Parse(global->GetSaveValue())["sts"];
    EXPECT_EQ(saved["km"].Text(), R"({"v":false})");
    // Enums are saved as numbers: CUSTOM as 3, MANUEL as 1 and the Nos button as key 5. A renamed
    // key or a renumbered enum would no longer fit saves that players already have.
    EXPECT_EQ(saved["cs"].Text(), R"({"v":3,"cc":{"cct":1,"d":{"5":{"e":true,"p":{"x":1.0,"y":2.0,"z":0.0}}}},)"
                                  R"("gm":{"1":1,"2":1,"4":0,"5":1,"6":1,"7":1}})");
    // Only the mode that was changed is saved, with all six sliders: Fov is the fifth, and the
    // untouched ones hold the neutral 0.5.
    EXPECT_EQ(saved["camt"].Text(), R"({"m":{"3":[0.5,0.5,0.5,0.5,0.75,0.5]}})");

    // Memory is changed away from the saved values, so the checks after Load show what the save
    // carried.
    settings->SetToDefaultValues();
    settings->graphicsBloom = false;
    settings->carControlSettings->customControlData.reset();
    global->Load();
    EXPECT_EQ(settings->musicVolume->Value, 0);
    EXPECT_FALSE(settings->isKMH->Value);
    EXPECT_EQ(settings->SteeringWeight(), SteeringWeight::Heavy);
    EXPECT_TRUE(settings->graphicsBloom);
    EXPECT_EQ(settings->carControlSettings->SelectedCarControlType(), CarControlType::MANUEL);
    EXPECT_EQ(settings->raceCameraTuning.Get(RaceCameraMode::Bonnet, RaceCameraTuningParameter::Fov), 0.75f);

    // The round is repeated with false, since a save that left out false values would leave the
    // true in memory standing.
    settings->graphicsBloom = false;
    global->SaveInstant();
    settings->graphicsBloom = true;
    global->Load();
    EXPECT_FALSE(settings->graphicsBloom) << "what is switched off stays off";

    // None can be stored in the field, but the method answers Medium in its place.
    settings->steeringWeight = SteeringWeight::None;
    EXPECT_EQ(settings->SteeringWeight(), SteeringWeight::Medium);
    LogCapture log;
    EXPECT_FALSE(settings->GetVolumeProfile(SceneNames::Store, "Linux"));
    EXPECT_TRUE(log.Has("VolumeProfile not found for Scene: Store, Platform: Linux"));
}

TEST_F(HoldersTest, TheLayoutDecidesWhoHoldsTheThrottle) {
    Ref<CarControlSettings> controls = settings->carControlSettings;
    for (CarControlSettingType layout : EnumValues<CarControlSettingType>()) {
        controls->controlSettingType = layout;
        controls->customControlData.reset();
        const CarControlType before = controls->SelectedCarControlType();
        // The opposite of the control in force, so that a change can be seen in any layout that
        // takes one.
        const CarControlType other = before == CarControlType::MANUEL ? CarControlType::AUTO_GAS : CarControlType::MANUEL;
        controls->SetGasControlForCurrentType(other);
        // These two layouts decide the throttle themselves, and SetGasControlForCurrentType leaves
        // them as they were.
        const bool isFixed = layout == CarControlSettingType::ONLY_STEERING_BUTTONS || layout == CarControlSettingType::CUSTOM;
        EXPECT_EQ(controls->SelectedCarControlType(), isFixed ? before : other) << EnumName(layout);
        controls->SetGasControlForCurrentType(before);
    }
}

TEST(RaceCameras, AreTunedBySliders) {
    using enum RaceCameraTuningParameter;
    constexpr RaceCameraMode kMode = RaceCameraMode::ChaseFar;
    RaceCameraTuning tuning;
    EXPECT_TRUE(tuning.IsDefault());
    tuning.ResetMode(kMode);
    EXPECT_TRUE(tuning.ModeValues.Empty());
    // Valid parameters run from 0 to 5. A value for another one is dropped, yet the mode gets its
    // entry, filled with neutral values.
    for (int outside : {-1, 6}) tuning.Set(kMode, static_cast<RaceCameraTuningParameter>(outside), 1);
    EXPECT_EQ(tuning.ModeValues.At(kMode), RaceCameraTuning::CreateNeutralSet());
    tuning.Set(kMode, Shake, 1.3f);
    EXPECT_EQ(tuning.Get(kMode, Shake), 1);
    EXPECT_FALSE(tuning.IsDefault());
    tuning.ResetParameter(kMode, Shake);
    EXPECT_TRUE(tuning.IsDefault() && tuning.IsNeutral(kMode, Shake));
    tuning.ModeValues[kMode] = {0.1f, 0.2f};  // as a save with fewer sliders has it
    // Fov is at index 4, past the end of the two values, so it reads as neutral.
    EXPECT_EQ(tuning.Get(kMode, Fov), 0.5f);
    // A list that is too short is replaced by a neutral set before the write, so 0.1 and 0.2 are
    // gone and only Fov differs from 0.5.
    tuning.Set(kMode, Fov, 0);
    EXPECT_EQ(tuning.ModeValues.At(kMode), (List<float>{0.5f, 0.5f, 0.5f, 0.5f, 0, 0.5f}));

    RaceCameraTuningRanges_SO ranges;
    // Distance runs downwards, from 2.5 at slider 0 to -2.5 at slider 1; the 1.5 below is first
    // held to 1.
    EXPECT_EQ(ranges.Evaluate(Distance, 0), 2.5f);
    EXPECT_EQ(ranges.Evaluate(Distance, 1.5f), -2.5f);
    // The neutral 0.5 leaves the base value alone, while Height at its upper end gives 0.8 more
    // than the base of 3.
    EXPECT_EQ(ranges.Apply(Shake, 3, 0.5f), 3);
    EXPECT_EQ(ranges.Apply(Height, 3, 1), 3.8f);
    Culture::SetDevice("en-US");
    EXPECT_EQ(ranges.Format(Fov, 60, 1), "70.0 deg");
    EXPECT_EQ(ranges.Format(Damping, 60, 1), "2.00x");
    Culture::SetDevice("tr-TR");
    EXPECT_EQ(ranges.Format(Fov, 60, 1), "70,0 deg");
    // The device culture is shared, so Turkish is not left in force for later tests.
    Culture::SetDevice("");
    LogCapture log;
    ranges.name = "Ranges";
    ranges.ranges.clear();
    EXPECT_EQ(ranges.Apply(Fov, 60, 1), 60);
    EXPECT_TRUE(log.Has("Ranges: Fov icin aralik tanimlanmamis."));
}

// --- the player's state ---

TEST_F(HoldersTest, WhoIsVipHasWhatOthersBuy) {
    // Pairs a purchase with the method that must answer for it. Each of three reasons is enough
    // alone: the purchase itself, an active VIP or a bought VIP.
    const std::pair<Ref<BoolVariable>, bool (GlobalVariablesHolder_SO::*)() const> features[] = {
        {global->isPlateTextChangeBought, &GlobalVariablesHolder_SO::IsPlateTextChangeActive},
        {global->isUsernameChangeBought, &GlobalVariablesHolder_SO::IsUsernameChangeActive},
        {global->isExtraCashBonusBought, &GlobalVariablesHolder_SO::IsExtraCashBonusActive},
        {global->isCustomBodyColorBought, &GlobalVariablesHolder_SO::IsCustomBodyColorActive},
        {global->isUnlockAllDecalSlotsBought, &GlobalVariablesHolder_SO::IsUnlockAllDecalSlotsActive}};
    for (const auto& [bought, isActive] : features)
        for (const auto& reason : {bought, global->isVipUserActive, global->isVipUserBought}) {
            EXPECT_FALSE((global.Get()->*isActive)()) << bought->name;
            reason->Value = true;
            EXPECT_TRUE((global.Get()->*isActive)()) << bought->name << " by " << reason->name;
            // Cleared before the next reason, so each one is tried with the others off.
            reason->Value = false;
        }
}

TEST_F(HoldersTest, CountsByGameMode) {
    EXPECT_EQ(global->GetGameModeRacePlayCount(GameMode::Delivery), 0);
    EXPECT_EQ(global->GetGameModePersonalSkill(GameMode::Delivery), 0);
    global->IncreaseGameModeRacePlayCount(GameMode::Delivery);
    global->SetGameModePersonalSkill(GameMode::Delivery, 1.5f);
    global->SaveInstant();
    global->Load();
    EXPECT_EQ(global->GetGameModeRacePlayCount(GameMode::Delivery), 1);
    EXPECT_EQ(global->GetGameModePersonalSkill(GameMode::Delivery), 1.5f);
}

// --- constants ---

TEST_F(HoldersTest, EverySceneIsKnown) {
    for (SceneNames scene : EnumValues<SceneNames>()) {
        const SceneInfo& info = global->GlobalConstants()->sceneNames.At(scene);
        EXPECT_EQ(info.SceneNameEnum, scene);
        global->CurrentSceneName = info.SceneName;
        // Exactly one scene may answer to the current name, so two entries with the same SceneName
        // would fail.
        for (SceneNames other : EnumValues<SceneNames>()) EXPECT_EQ(global->IsCurrentScene(other), other == scene);
    }
    EXPECT_TRUE(GlobalConstantsHolder_SO::IsRaceScene("Racing"));
    EXPECT_FALSE(GlobalConstantsHolder_SO::IsMainMenuScene("Racing"));
}

TEST_F(HoldersTest, EveryCustomizationHasItsNameAndIcon) {
    const Ref<Font> icons = Assets::Load<Font>("Icons");
    for (CustomizationType type : EnumValues<CustomizationType>()) {
        const CustomizationItemInfo& info = global->GlobalConstants()->cartItemsDict.At(type);
        EXPECT_NE(info.LocalizedInfo(), "") << EnumName(type);
        // Named gives 0 for a name the icon font does not have.
        EXPECT_NE(icons->Named(info.icon->icon), 0u) << info.icon->icon;
    }
}

TEST_F(HoldersTest, UpgradesMakeCarsBetter) {
    // A copy is changed, because the constants from Instance() are shared with the other tests.
    const Ref<CarConstantsHolder_SO> own = Clone(CarSystemConstantsHolder_SO::Instance()->carConstantsHolder);
    const List<CarStatRange> speeds = {{180, 230}, {215, 265}, {250, 300}, {285, 340}, {320, 385}};
    const List<CarStatRange> others = {{200, 400}, {330, 530}, {460, 660}, {590, 790}, {720, 950}};
    own->carStatValuesLookUp = {{speeds, others, others, others}};
    own->statMinMaxRanges = {{{180, 385}}};
    own->carVehiclePointLookUpV2 = {-200, {1, 0.25f, 0.25f, 0.25f}};
    own->eachUpgradeVPEffectByClasses = {10, 10, 10, 10.25f, 11.875f};
    const CarConstantsHolder_SO& cars = *own;
    const CarStatRange plain = cars.GetCarStatRange(RaceType::STREET, CarStatType::TopSpeed, CarClass::D, 0);
    const CarStatRange best = cars.GetCarStatRange(RaceType::STREET, CarStatType::TopSpeed, CarClass::D, 1);
    EXPECT_EQ(best.minValue - plain.minValue, 20);  // two of the five steps from 180 to 230
    EXPECT_EQ(best.maxValue - plain.maxValue, 20);
    EXPECT_EQ(cars.GetStatValue(2, RaceType::STREET, CarStatType::TopSpeed, CarClass::D, 0.5f), 210);
    EXPECT_EQ(cars.GetNosMultiplierBasedOnGameMode(GameMode::FreeRide), 1);
    EXPECT_EQ(cars.TotalUserUpgradeCount(), 5);
    EXPECT_THROW(cars.GetMinMaxRangeForStat(static_cast<RaceType>(2), CarStatType::TopSpeed), std::out_of_range);

    // Carries the points from one class to the next: average upgrade 1 in a class must be worth
    // more than in the class before it.
    float before = 0;
    for (CarClass carClass : EnumValues<CarClass>()) {
        EXPECT_EQ(cars.upgradeWaitingTimes[static_cast<size_t>(carClass)].size(), 5u);
        EXPECT_GT(cars.GetVPFromAvgUpgrade(carClass, 1), before);
        before = cars.GetVPFromAvgUpgrade(carClass, 1);
        // The two conversions undo each other, at a fractional average too; the tolerance allows
        // for float rounding.
        for (float level : {1.f, 2.5f, 6.f})
            EXPECT_NEAR(cars.GetAvgUpgradeFromVP(cars.GetVPFromAvgUpgrade(carClass, level), carClass), level, 0.01f);
        // By now before holds this class's value with all four stats at 1, so raising a single
        // stat, by either argument, must lift the points.
        EXPECT_GT(cars.GetVP(carClass, {1, 1, 1, 1}, {1, 0, 0, 0}), before);
        EXPECT_GT(cars.GetVP(carClass, {2, 1, 1, 1}, {}), before);
    }
}

TEST_F(HoldersTest, ExperienceLeadsToTheNextLevel) {
    Ref<PlayerLevelManager> manager = SceneObject::Make("Level")->Add<PlayerLevelManager>();
    PlayerLevelData& level = global->playerLevelData;
    EXPECT_EQ(level.LevelPercantage(), 0);
    manager->InitAwake();
    manager->OnEnableInit();
    EXPECT_EQ(level.xpRequiredForNextLevel->Value, 100);
    std::vector<int> heard;
    Handler<int> listener([&](int now) { heard.push_back(now); });
    using namespace Quenbrel::Common;
    EventManager::OnPlayerLevelUp += listener;
    EventManager::PlayerEarnedXp(90);
    EXPECT_EQ(level.LevelPercantage(), 0.9f);
    EventManager::PlayerEarnedXp(30);
    EXPECT_EQ(level.currentLevel->Value, 2);
    // 90 + 30 = 120 points: 100 are spent on the level and 20 are carried over.
    EXPECT_EQ(level.xpGainedInThisLevel->Value, 20);
    EventManager::PlayerEarnedXp(1000);
    // The 1000 points raise level 2 to 3 only. What is left exceeds the next requirement, and the
    // share is held at 1.
    EXPECT_EQ(level.LevelPercantage(), 1) << "one gain is one level at most";
    // A gain of 0 still runs the check, so the points left over now pay for level 4.
    EventManager::PlayerEarnedXp(0);
    EXPECT_EQ(heard, (std::vector<int>{2, 3, 4}));
    // The listener writes to the local heard, so it must be gone from the event before the test
    // ends.
    EventManager::OnPlayerLevelUp -= listener;
    manager->OnDisableInit();

    // Nothing here saves by hand: the new level has to reach the save within these frames for Load
    // to find it.
    RunFrames(4);
    global->Load();
    EXPECT_EQ(level.currentLevel->Value, 4);
    manager->InitAwake();
    EXPECT_EQ(level.xpRequiredForNextLevel->Value,
              GlobalConstantsHolder_SO::Instance()->playerLevelConstants->GetRequiredXPAtLevel(4));
}

}  // namespace
