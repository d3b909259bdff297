/*
 * Checks how drawing gets cheaper when the device is hot or short of memory, and how a chosen tier
 * reaches cameras, textures, mirrors and shaders. The tests put made-up readings behind function
 * hooks or send the events of the settings, let time pass where a rule needs it, and read the
 * resulting quality, mip limit or frame rate. The ladder and the lock take the time as an argument
 * and need no scene. Much of the rest lives in statics that outlast a test, so the fixture resets
 * them.
 */
#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/adaptation/device_thermal.h"
#include "graphics/adaptation/in_race_upgrade_guard.h"
#include "graphics/adaptation/memory_pressure_brake.h"
#include "graphics/adaptation/thermal_auto_scaler.h"
#include "graphics/adaptation/thermal_ladder.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/resolved_graphics_settings.h"
#include "graphics/scenery/render_visibility_group.h"
#include "graphics/scenery/texture_aniso_tier_cap.h"
#include "graphics/scenery/vista_applier.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "support/race_test.h"

namespace {

namespace Hub = Quenbrel::Common::EventManager;

class Adaptation : public RaceTest {
protected:
    // Without these resets, a hot or memory-starved state would carry over into the next test.
    void TearDown() override {
        ThermalAutoScaler::RestoreScale();
        ThermalAutoScaler::ResetStatics();
        InRaceUpgradeGuard::ResetStatics();
        MemoryPressureBrake::ResetStatics();
        MemoryPressureBrake::Reset();
        RaceTest::TearDown();
    }
    static SettingsVariablesHolder_SO& Settings() { return *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO; }
    // The first event carries the tier and the second has no value of its own, so the tier has to
    // be sent first.
    static void ChooseTier(int tier) {
        Hub::SettingsChanged(tier);
        Hub::GraphicsSettingChanged();
    }
};

TEST(Heat, TheLadderClimbsSlowlyAndNeedsAMissedBudgetForTheCap) {
    ThermalAutoLadder ladder;
    std::vector<std::string> steps;
    // Heat stays at 2 until 200 seconds and then drops to 0, while the budget is missed from 100
    // to 118.
    for (int now = 0; now <= 330; now += 2) {
        const bool missed = now >= 100 && now < 120;
        if (ladder.Step(now, now < 200 ? 2 : 0, missed))
            steps.push_back(Format("{0}s {1} {2}", now, ladder.Level(), ladder.Reason()));
    }
    // Ten seconds of heat bring level 1 and thirty more level 2. Heat of 2 leads no further: level
    // 3 comes after ten seconds of missed budget, at 110. Going down takes 60 cool seconds a
    // level, from 200 to 260 and on to 320, so the run ends before level 0.
    EXPECT_THAT(steps, testing::ElementsAre("10s 1 thermal2", "40s 2 thermal2", "110s 3 budget", "260s 2 cool0", "320s 1 cool0"));
    EXPECT_EQ(ThermalAutoLadder::FpsCap(3, 120), 40);
    // 0.6 * 0.8 is 0.48, which is lifted to the floor of 0.5. A scale already under the floor is
    // neither lifted nor lowered, so 0.4 stays 0.4.
    EXPECT_EQ(ThermalAutoLadder::ScaledRenderScale(0.6f, 0.8f), 0.5f);
    EXPECT_EQ(ThermalAutoLadder::ScaledRenderScale(0.4f, 0.8f), 0.4f);
}

TEST(Heat, TheLockComesAtOnceAndGoesStepByStep) {
    ThermalLockHold hold;
    // Each entry is the time, the heat and the cap expected. Heat of 3 sets 15 at once, and it
    // holds at 2 seconds though the heat is gone. Thirty cool seconds give 30 at 32, and thirty
    // more give 0 at 62.
    for (const auto& [now, thermal, cap] : {std::tuple(0, 3, 15), {2, 0, 15}, {32, 0, 30}, {60, 0, 30}, {62, 0, 0}})
        EXPECT_EQ(hold.Step(now, thermal), cap) << now;
    // NAN stands for a missing reading and gives -1, as does a battery of 0 degrees below.
    for (const auto& [headroom, level] : {std::pair(NAN, -1), {0.5f, 0}, {0.75f, 1}, {0.9f, 2}, {1.2f, 3}})
        EXPECT_EQ(DeviceThermal::HeadroomLevel(headroom), level);
    for (const auto& [celsius, level] : {std::pair(0.f, -1), {35.f, 0}, {37.f, 2}, {45.f, 3}})
        EXPECT_EQ(DeviceThermal::BatteryLevel(celsius), level);
}

TEST_F(Adaptation, AHotDeviceDrawsLessOnTopOfTheSettingsUntilItIsLeftAlone) {
    ThermalAutoScaler::AutoEnabled = true;
    ThermalAutoScaler::SignalOverride = [] { return 3; };
    Hub::TargetFPSChanged(60);
    RunSeconds(3);
    EXPECT_FLOAT_EQ(Quality::Current().renderScale, 0.8f);
    EXPECT_EQ(Time::TargetFrameRate(), 30);

    Settings().isGraphicsCustom = true;
    Settings().graphicsResolution->Value = 2;
    ChooseTier(3);
    // The custom resolution gives 0.85 and the heat multiplies it by 0.8, which makes 0.68.
    // Applying settings must not wipe out the factor for heat.
    EXPECT_FLOAT_EQ(Quality::Current().renderScale, 0.85f * 0.8f);

    // The signal still reports 3, so what brings back full scale and 60 frames is switching the
    // scaler off.
    Settings().isGraphicsCustom = ThermalAutoScaler::AutoEnabled = false;
    ChooseTier(3);
    RunSeconds(3);
    EXPECT_EQ(Quality::Current().renderScale, 1);
    EXPECT_EQ(Time::TargetFrameRate(), 60);
}

TEST_F(Adaptation, TheBrakeHalvesTexturesOnlyWhenMemoryStaysShortAndHoldsUntilTheNextScene) {
    LogCapture log;
    MemoryPressureBrake::AvailableMB = [] { return 900; };
    // Starts the count at nought, so that the log line below can name exactly two warnings.
    MemoryPressureBrake::Warnings = 0;
    // If the mirror were already off, finding it off after the brake would prove nothing.
    ASSERT_TRUE(CockpitMirrorSettings::Enabled());
    Loop::OnLowMemory();
    Loop::OnLowMemory();
    RunSeconds(3);
    // The two warnings make one brake. With 900 MB free it takes the mirror but leaves the
    // textures whole.
    EXPECT_TRUE(log.Has("BRAKE end reason=lowMemory#1 footMB=-1 freedTotalMB=? warnings=2"));
    EXPECT_FALSE(CockpitMirrorSettings::Enabled());
    EXPECT_EQ(TextureDetail::MipLimit(), 0);

    MemoryPressureBrake::AvailableMB = [] { return 300; };
    RunSeconds(6);
    // A limit of 1 halves each side of a texture, leaving about a quarter of its memory.
    EXPECT_EQ(TextureDetail::MipLimit(), 1);
    // Applying settings again must not lift the limit while the brake holds.
    Hub::GraphicsSettingChanged();
    EXPECT_EQ(TextureDetail::MipLimit(), 1);

    MemoryPressureBrake::Reset();
    // Reset lets go of the brake, and the next scene's event then brings back textures and mirror.
    Hub::SceneReadyToPlay();
    EXPECT_EQ(TextureDetail::MipLimit(), 0);
    EXPECT_TRUE(CockpitMirrorSettings::Enabled());
}

TEST_F(Adaptation, InARaceWithLittleMemoryTheTierFallsAtOnceButRisesOnlyWithTheNextScene) {
    Start("ch1_career/1", {.traffic = false});
    LogCapture log;
    InRaceUpgradeGuard::AvailableMB = [] { return 300; };
    // Going down is let through even with 300 MB free, as it doesn't ask for more memory.
    ChooseTier(0);
    EXPECT_EQ(GraphicsQualityLevels::CurrentTier(), 0);
    EXPECT_EQ(Camera::Main()->layerDistances[0], 512);
    EXPECT_EQ(Camera::Main()->layerDistances[VistaApplier::VistaLayer()], 0);

    ChooseTier(4);
    EXPECT_TRUE(log.Has("GUARD deferred source=tier availMB=300 q=0->4 custom=0"));
    EXPECT_EQ(GraphicsSettingsState::Current().qualityLevel, 0);
    // The tier isn't chosen again here: the guard has kept the request for 4 and grants it with
    // the next scene.
    Hub::SceneReadyToPlay();
    EXPECT_EQ(GraphicsQualityLevels::CurrentTier(), 4);
}

TEST_F(Adaptation, ATierReachesTheBlurTheMirrorAndTheShadersAndACustomSelectionLeavesNoTrace) {
    const auto mipBias = [] { return ShaderGlobals::Values().Find("_MipmapBias")->number.x; };
    const LogCapture log;
    ChooseTier(4);
    // ChooseTier sends two events, and the line must come exactly twice. Tier 4 is told as level
    // 5.
    EXPECT_EQ(std::ranges::count_if(log.messages,
                                    [](const auto& line) { return line.find("level=5 mode=Full samples=6") != line.npos; }),
              2);
    EXPECT_TRUE(log.Has("tierDS=1"));
    EXPECT_EQ(mipBias(), 0);  // 1600 pixels across
    ChooseTier(3);
    EXPECT_EQ(mipBias(), -1);

    // Kept as the measure for what must return once the custom selection is switched off.
    const QualityLevel authored = Quality::Current();
    Settings().isGraphicsCustom = Settings().graphicsUpscaler = true;
    Settings().graphicsShadowsOn = false;
    ChooseTier(3);
    EXPECT_TRUE(Quality::Current().sharpUpscaling && Quality::Current().shadowDistance == 0);
    // Shadows go by their distance alone, while the size stays as authored.
    EXPECT_EQ(Quality::Current().shadowSize, authored.shadowSize);
    Settings().isGraphicsCustom = false;
    // The guard works when the tier is applied, so the flag can be cleared before the checks. As a
    // static it would otherwise reach later tests.
    AutoGraphicSettingsManager::DebugForceSecondaryCameraGuard = true;
    ChooseTier(3);
    AutoGraphicSettingsManager::DebugForceSecondaryCameraGuard = false;
    EXPECT_TRUE(!Quality::Current().sharpUpscaling && Quality::Current().shadowDistance == authored.shadowDistance);
    EXPECT_FALSE(CockpitMirrorSettings::Enabled() || CarRealtimeReflectionSettings::Enabled());
}

TEST_F(Adaptation, WhatCarsWearAndWhatLiesBesideTheRoadShrinkByRulesOfTheirOwn) {
    // The group matters because one mip limit costs each group a different amount of detail.
    EXPECT_EQ(Assets::Load<Texture>("CarBlob")->mipGroup, TextureMipGroups::HeroCar);
    EXPECT_EQ(Assets::Load<Texture>("Gravel")->mipGroup, TextureMipGroups::EnvHero);
    EXPECT_EQ(Assets::Load<Texture>("Asphalt")->mipGroup, "");
}

TEST_F(EngineTest, TheMipLimitFreesMemoryAndGroupsShrinkByTheirOwnRules) {
    const Ref<Texture> grass = Assets::Load<Texture>("Grass");
    const auto halvings = [&](const char* group, int limit, bool envHeroFull) {
        grass->mipGroup = group;
        TextureDetail::SetMipLimit(limit);
        TextureMipGroups::Apply(limit, envHeroFull);
        grass->Handle();
        // A full RGBA picture of 512 by 512 with its smaller levels takes 512 * 512 * 4 * 4 / 3
        // bytes. Each halving divides that by four, so half the log2 of the ratio is the number of
        // halvings: a sixteenth of the memory gives 4 / 2 = 2. Rounding evens out the smallest
        // levels.
        return RoundToInt(std::log2(512.0 * 512 * 4 * 4 / 3 / static_cast<double>(grass->Bytes())) / 2);
    };
    // At a limit of 2 the car textures lose one level less than the limit, EnvHero one more, and a
    // texture without a group exactly 2.
    EXPECT_EQ(halvings("HeroCar", 2, false), 1);
    EXPECT_EQ(halvings("EnvHero", 2, false), 3);
    EXPECT_EQ(halvings("EnvHero", 0, true), 0);
    EXPECT_EQ(halvings("", 2, false), 2);
    EXPECT_EQ(halvings("", 0, true), 0);
}

TEST_F(EngineTest, TheScenesTexturesGetTheLevelButTheSkysKeepTheirOwn) {
    // Every material gets a new texture, so changing one can't show up in another.
    const auto textured = [&](int anisotropy) {
        const auto material = New<Material>("Lit");
        material->SetTexture("_BaseMap", New<Texture>(4, 4));
        material->GetTexture("_BaseMap")->SetAnisotropy(anisotropy);
        SceneObject::Make("Thing")->Add<MeshRenderer>()->SetSharedMaterials({material});
        return material;
    };
    const std::array materials = {textured(1), textured(8), textured(16)};
    const auto levels = [&] {
        std::vector<int> all;
        for (const auto& material : materials) all.push_back(material->GetTexture("_BaseMap")->Anisotropy());
        return all;
    };
    SceneObject::Make("Sky")->Add<Environment>()->sky = materials[2];

    TextureAnisoTierCap::RebuildSceneTextureCacheAndApply(4);
    // At 4 the scene's textures are set to the level, even up from 1, while the sky's texture
    // stays at 16.
    EXPECT_THAT(levels(), testing::ElementsAre(4, 4, 16));
    TextureAnisoTierCap::Apply(2);
    // At 2 the level is a ceiling on the authored values: 1 stays 1, while 8 and the sky's 16 come
    // down to 2. The 4 applied before must not be taken for an authored value.
    EXPECT_THAT(levels(), testing::ElementsAre(1, 2, 2));
    TextureAnisoTierCap::Restore();
    EXPECT_THAT(levels(), testing::ElementsAre(1, 8, 16));
}

TEST_F(EngineTest, AVisibilityGroupCountsWhatIsWrongBelowItAndPutsItRight) {
    const auto group = SceneObject::Make("Hall")->Add<RenderVisibilityGroup>();
    SceneObject::Make("Floor", group->transform, false)->Add<MeshRenderer>();
    group->targetLayer = 7;
    group->applyProbeUsageToChildren = true;
    group->probeUsage = ReflectionProbeUsage::BlendProbes;
    group->applyAnchorToChildren = true;
    group->reflectionProbeAnchor = group->transform;
    // Hall and Floor are both on the wrong layer. Auditing changes nothing, so Apply still finds
    // all of it.
    EXPECT_EQ(group->Audit().layerMismatches, 2);
    EXPECT_EQ(group->Audit().anchorMismatches, 2);
    // The two layer and two anchor mismatches add up to 4, and the second run returns 0 because it
    // counts changes, not objects.
    EXPECT_EQ(group->Apply(), 4);
    EXPECT_EQ(group->Apply(), 0);
}

}  // namespace
