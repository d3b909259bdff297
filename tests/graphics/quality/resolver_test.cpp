/*
 * Checks how a quality tier or a player's single choices become the settings that are drawn, and
 * how the first tier is picked for a device. Rows come from a GraphicsTierMatrix_SO, Resolve
 * combines them with a GraphicsUserSelection, and the migration writes a tier out as single
 * choices or fills in older settings. The tables must agree with the engine's own quality levels,
 * which the first test compares tier by tier. The last test covers the static motion blur state,
 * its version counter and its log.
 */
#include "engine/assets/content.h"
#include "engine/render/quality.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/graphics_settings_resolver.h"
#include "graphics/scenery/terrain_fade_quality.h"
#include "support/engine_test.h"

namespace {

using Resolver = GraphicsSettingsResolver;
using Tiers = EngineTest;

TEST_F(Tiers, TheProfileAgreesWithTheEnginesLevels) {
    for (int tier = 0; tier < 5; ++tier) {
        SCOPED_TRACE(tier);
        const auto row = GraphicsTierMatrix_SO::Load()->GetPreset(tier);
        // The row and the level are two separate tables joined by the tier, so a change to one has
        // to be made in the other as well.
        const QualityLevel& level = Quality::Levels().at(GraphicsQualityLevels::FindLevel(tier));
        EXPECT_EQ(row.displayName, GraphicsQualityLevels::TierNames[tier]);
        EXPECT_EQ(std::tuple(row.renderScale, row.fsrUpscaler, row.msaaSampleCount(), row.shadowDistance(), row.softShadows),
                  std::tie(level.renderScale, level.sharpUpscaling, level.samples, level.shadowDistance, level.softShadows));
        // With a shadow distance of 0 no shadows are drawn, so the resolution and the cascades are
        // free to differ.
        if (row.shadowDistance() == 0) continue;
        EXPECT_EQ(std::tuple(row.shadowResolution(), row.shadowCascadeCount()), std::tie(level.shadowSize, level.shadowCascades));
    }
}

// A field takes either the name of a step or a number. Tier 1 is the low row filled in here.
// EighthResolution resolves to a mipmap limit of 3, since halving three times gives an eighth, and
// the near plane keeps its default of 0.1.
TEST_F(Tiers, RowsTakeTheirStepsByNameOrByNumber) {
    const auto matrix = MakeContent(Json::Parse(R"({ "kind": "GraphicsTierMatrix_SO", "low": {
        "farClipPlaneValue": "TwoThousandFortyEight", "shadowDistanceValue": 45, "textureMipmapLimitLevel": "EighthResolution",
        "mirrorQuality": "High", "vistaFarClipValue": 0 } })"),
                                    "Tiers")
                            .As<GraphicsTierMatrix_SO>();
    EXPECT_EQ(matrix->low.shadowDistanceValue, GraphicsTierMatrix_SO::ShadowDistanceValue::FortyFive);
    const ResolvedGraphicsSettings resolved = Resolver::Resolve(matrix, {.qualityLevel = 1});
    EXPECT_EQ(std::tie(resolved.nearClipPlane, resolved.farClipPlane, resolved.vistaFarClip), std::tuple(0.1f, 2048, 8000));
    EXPECT_EQ(std::tie(resolved.shadowDistance, resolved.textureMipmapLimit, resolved.mirrorQuality), std::tuple(45, 3, 2));
}

TEST_F(Tiers, AreFoundByNumberAndByName) {
    const auto matrix = New<GraphicsTierMatrix_SO>();
    // A tier out of range is brought to the nearest end: -3 gives the first row and 9 the last.
    EXPECT_EQ(matrix->GetPreset(-3).displayName, "Very Low");
    EXPECT_EQ(matrix->GetPreset(9).displayName, "Ultra");
    // The iOS row is filled in but has no effect until iosColumn is set; before that, asking for
    // iOS gives the common row with 0.6.
    matrix->iosMedium.lodBias = 9;
    EXPECT_EQ(matrix->GetPreset(2, "iOS").lodBias, 0.6f);
    matrix->iosColumn = true;
    EXPECT_EQ(matrix->GetPreset(2, "iOS").lodBias, 9);

    EXPECT_EQ(GraphicsQualityLevels::TierOf("iOS - High"), 3);
    // The tier name is matched with its case, so "high" is not found, whereas TerrainFadeQuality
    // below accepts "very low".
    EXPECT_EQ(GraphicsQualityLevels::TierOf("Android - high"), -1);
    // No level here is both iOS and Low, so the Low level of the other platform at index 1 is
    // taken.
    EXPECT_EQ(GraphicsQualityLevels::FindLevel({"Other", "Android - Low"}, 1, "iOS"), 1);
    EXPECT_EQ(TerrainFadeQuality::ScaleForQuality("Android - very low"), 0.0625f);
    EXPECT_EQ(TerrainFadeQuality::ScaleForQuality("Custom"), 1);
}

TEST_F(Tiers, EachPresetWrittenOutAsSingleChoicesDrawsTheSameAndNoOtherDoes) {
    // The second profile is empty, so the built-in rows are put through the same check as the
    // loaded ones.
    for (const Resolver::Profile& matrix : {GraphicsTierMatrix_SO::Load(), Resolver::Profile()})
        for (int written = 0; written < 5; ++written) {
            const auto settings = New<SettingsVariablesHolder_SO>();
            GraphicsSettingsMigration::SyncToLevel(*settings, matrix, written);
            for (int level = 0; level < 5; ++level) {
                // The single choices stay those of the written tier while qualityLevel moves
                // through the five. With isCustom set the choices decide, so the two results agree
                // just where level equals written.
                GraphicsUserSelection selection = Resolver::SelectionFrom(*settings);
                selection.qualityLevel = level;
                const auto preset = Resolver::Resolve(matrix, selection);
                selection.isCustom = true;
                EXPECT_EQ(Resolver::Resolve(matrix, selection).EquivalentTo(preset), level == written) << written << " " << level;
            }
        }
}

TEST_F(Tiers, ACustomSelectionTakesEachGroupFromItsOwnRow) {
    // Each group points at another row: resolution at 4, texture at 0, render distance at 3. The
    // values expected below are those of these rows and not of level 2.
    GraphicsUserSelection selection{.qualityLevel = 2, .isCustom = true, .resolution = 4, .texture = 0, .renderDistance = 3};
    selection.reflections = selection.shadowsOn = true;
    selection.reflectionQuality = 3;
    // Both are out of range on purpose: 7 ends at Tritanopia, and -5 ends at -1 EV.
    selection.colorVision = 7;
    selection.brightness = -5;
    const auto resolved = Resolver::Resolve({}, selection);
    EXPECT_EQ(resolved.renderScale, 1);
    EXPECT_EQ(resolved.textureMipmapLimit, 2);
    EXPECT_EQ(resolved.farClipPlane, 1536);
    EXPECT_EQ(resolved.shadowDistance, 60);
    EXPECT_EQ(resolved.ReflectionLevel(), 4);
    EXPECT_EQ(resolved.reflectionResolution, 0);  // no row has that quality
    EXPECT_TRUE(resolved.trackReflections);
    EXPECT_TRUE(resolved.vignette);
    EXPECT_EQ(resolved.colorVision, ColorVisionMode::Tritanopia);
    EXPECT_EQ(resolved.BrightnessEV(), -1);

    // The switch outranks the quality: shadows at 4 still give a resolution of 0.
    selection.shadowsOn = false;
    selection.shadows = 4;
    EXPECT_EQ(Resolver::Resolve({}, selection).shadowResolution, 0);
    // The results fit a mean rounded half to even: 0.5 gives 0, 2.5 gives 2 and 3.5 gives 4. The
    // last flag lifts 0 to 1.
    EXPECT_EQ(Resolver::CustomBaseLevel(0, 1, 1, 0), 0);
    EXPECT_EQ(Resolver::CustomBaseLevel(2, 2, 3, 3), 2);
    EXPECT_EQ(Resolver::CustomBaseLevel(3, 3, 4, 4), 4);
    EXPECT_EQ(Resolver::CustomBaseLevel(0, 0, 0, 0, true), 1);
}

TEST_F(Tiers, OlderSettingsAreBroughtUpOnce) {
    const auto settings = New<SettingsVariablesHolder_SO>();
    settings->isGraphicsCustom = true;
    settings->graphicsPostProcessing->Value = 4;
    settings->graphicsShadows->Value = 2;
    GraphicsSettingsMigration::EnsureMigrated(*settings, {});
    EXPECT_EQ(settings->graphicsBloomQuality, 3);
    EXPECT_FALSE(settings->graphicsRearMirror);  // by the render distance
    EXPECT_TRUE(settings->graphicsShadowsOn);

    // The player's later choice must survive a second call, which would otherwise switch shadows
    // on again because the old shadow quality is 2.
    settings->graphicsShadowsOn = false;
    GraphicsSettingsMigration::EnsureMigrated(*settings, {});
    EXPECT_FALSE(settings->graphicsShadowsOn);
}

TEST(FirstLaunch, TheTierFollowsTheCardAndTheMemory) {
    using Auto = AutoGraphicSettingsManager;
    // Card, memory and expected tier. Little memory lowers the tier, as for the Mali-G715, which
    // drops from 3 to 2 at 4096; a memory of 0 does not. The software renderer stays at 0 however
    // much there is.
    const std::tuple<const char*, int, int> cases[] = {{"llvmpipe (LLVM 15.0.7, 256 bits)", 32000, 0},
                                                       {"GeForce GTX 1060", 16000, 3},
                                                       {"Some other card", 0, 2},
                                                       {"Adreno (TM) 509", 6000, 0},
                                                       {"Adreno (TM) 618", 6000, 1},
                                                       {"Adreno (TM) 740", 6000, 3},
                                                       {"Adreno (TM) 3", 6000, 2},
                                                       {"Mali-G52 MC2", 6000, 1},
                                                       {"Mali-G78", 6000, 2},
                                                       {"Mali-G715", 6000, 3},
                                                       {"Mali-G715", 4096, 2},
                                                       {"Xclipse 920", 3072, 1},
                                                       {"Mali-T830", 6000, 0},
                                                       {"PowerVR Rogue", 6000, 1}};
    for (const auto& [card, memory, tier] : cases) EXPECT_EQ(Auto::DesktopFirstLaunchTier(card, memory), tier) << card;
    for (const auto& [card, tier] : {std::pair("Apple A14 GPU", 1), {"Apple M1", 1}, {"Apple A15 GPU", 3}, {"Apple A17", 4}})
        EXPECT_EQ(Auto::IosFirstLaunchTier(card), tier) << card;
    // A row's 40 holds on a 120 Hz panel, which is three times 40, but not at 90, which is 2.25
    // times. Fitting is not enough alone: 72 goes twice into 144 and still gives 60.
    for (const auto& [row, panel, fps] : {std::tuple(40, 120, 40), {40, 90, 60}, {0, 120, 60}, {72, 144, 60}, {30, 0, 60}})
        EXPECT_EQ(GraphicsTierMatrix_SO::FirstLaunchFps(row, panel), fps);
}

TEST(MotionBlurState, OnlyRealChangesCountAndAreLogged) {
    using Blur = CameraMotionBlurRuntime;
    LogCapture log;
    // 9 is brought down to 5, so setting 5 afterwards changes nothing, and clearing overrides that
    // are not set does not count either.
    Blur::Level = 9;
    const int version = Blur::StateVersion;
    log.Clear();
    Blur::Level = 5;
    Blur::ClearOverrides();
    EXPECT_TRUE(log.messages.empty());

    Blur::MaskDownsampleOverride = 3;
    // One step up, for the override alone. The log shows both the 3 that was asked for and the 4
    // in use, with -1 for overrides that are not set.
    EXPECT_EQ(Blur::StateVersion, version + 1);
    EXPECT_TRUE(log.Has("level=5 mode=Full samples=6 blurDS=0 mask=True maskDS=4 ovr=-1/-1/3"));
    EXPECT_TRUE(log.Has("intensity=-1 exposure=-1 maxBlur=-1"));
    Blur::ClearOverrides();
    EXPECT_EQ(Blur::MaskDownsample(), 1);
}

}  // namespace
