/*
 * Checks how chosen graphics settings turn into post-processing state, and whether that state
 * shows in the rendered picture. The tests share a small scene with a dark red background. They
 * hand a ResolvedGraphicsSettings to the effects object, through Preview for the bare decision or
 * ApplyDriven to put it in force, then read pixels, drawn settings or counters. What is applied
 * holds until the next ApplyDriven, ReleaseDriven or SetEnabled(false), so the steps inside a test
 * build on one another. Tests that change Quality::Current or a loaded asset put the old value
 * back themselves.
 */
#include "cars/paint/post_fx_runtime_state.h"
#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "engine/render/quality.h"
#include "engine/render/screen.h"
#include "engine/render/shader.h"
#include "graphics/post/camera_motion_blur.h"
#include "graphics/post/color_vision_matrices.h"
#include "graphics/post/scene_post_fx.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "support/engine_test.h"

namespace {

class PostFXTest : public EngineTest {
protected:
    // The background #400000 has no green or blue in it, so later tests can tell a post from the
    // ground by green alone, and can see colour that grading moves into blue.
    void SetUp() override {
        EngineTest::SetUp();
        // A post by the road, and a car that keeps pace with the camera.
        const Ref<SceneObject> all = Clone(MakeContent(Json::Parse(R"({ "children": [
            { "template": "ScenePostFX" }, { "template": "Daylight" }, { "components": [{ "kind": "LensFlare" }], "position": [0, 0, -9] },
            { "template": "Box", "position": [3, 0, 6], "scale": [0.2, 9, 0.2] },
            { "tag": "MainCamera", "components": [{ "kind": "Camera", "clear": "Color", "background": "#400000" }], "children": [
                { "template": "Box", "layer": "Traffic", "position": [-3, 0, 6], "scale": [0.2, 9, 0.2] }] }] })"),
                                                       "Lane")
                                               .As<SceneObject>());
        // Asked for after the clone, because the ScenePostFX template in that content is what
        // brings the component.
        effects = SkarvoltScenePostFX::Active();
        RunFrames();
    }
    void TearDown() override {
        EngineTest::TearDown();
        // Published settings are static and would otherwise reach the next test.
        GraphicsSettingsState::ResetStatics();
    }
    static Vector3 Rgb(Color color) { return {color.r, color.g, color.b}; }
    // Frames run first so that what was just applied is in the picture. Pixel (2, 2) lies away
    // from both posts, so it shows the background as the effects leave it.
    static Color Corner() {
        RunFrames();
        return Screen::Read().ColorAt(2, 2);
    }

    Ref<SkarvoltScenePostFX> effects;
};

TEST_F(PostFXTest, TheMasterSwitchLeavesOnlyWhatTheLookOrTheEnlargingNeeds) {
    // postMaster is left unset, so the effects asked for here count for nothing until something
    // else needs the post pass.
    ResolvedGraphicsSettings wanted{
        .colorGrading = true, .vignette = true, .bloom = true, .lensFlare = true, .antiAliasing = true};
    EXPECT_FALSE(effects->Preview(wanted, true).post);
    // Enlarging needs the pass but not the look, hence upscaleOnly with grading and vignette still
    // off.
    wanted.fsrUpscaler = true;
    DrivenState state = effects->Preview(wanted, true);
    EXPECT_TRUE(state.post && state.upscaleOnly && !state.colorGrading && !state.vignette);
    // Brightness is part of the look: it lets grading and vignette through, while bloom, flares
    // and smoothing go on waiting for the master switch.
    wanted.brightness = 2;
    state = effects->Preview(wanted, true);
    EXPECT_TRUE(state.lookOnly && state.colorGrading && state.vignette && !state.bloom && !state.lensFlare);
    EXPECT_EQ(state.antiAliasingMode, AntiAliasingMode::Off);

    // No antiAliasingMode was named in the wanted settings; with the master on, the answer is
    // FXAA.
    wanted.postMaster = true;
    EXPECT_EQ(effects->Preview(wanted, true).antiAliasingMode, AntiAliasingMode::FXAA);
    EXPECT_FALSE(effects->Preview(wanted, false).bloom);
    // A scene policy outranks the player's choice both ways: Never drops the bloom that was asked
    // for, and SceneOwned brings chromatic aberration that was not.
    effects->sceneProfile = New<ScenePostFXProfile_SO>();
    effects->sceneProfile->bloom = EffectPolicy::Never;
    effects->sceneProfile->chromaticAberration = EffectPolicy::SceneOwned;
    state = effects->Preview(wanted, true);
    EXPECT_TRUE(!state.bloom && state.chromaticAberration);
}

TEST_F(PostFXTest, TheSettingsReachThePictureAndTheFlaresUntilItLetsGo) {
    const Ref<LensFlare> flare = Scenes::FindFirst<LensFlare>(true);
    effects->ApplyDriven({.postMaster = true, .bloom = true, .lensFlare = true, .lensFlareQuality = 2});
    // The baseline for the comparisons below: the same corner with no vignette, brightness or
    // colour correction.
    const Color plain = Corner();
    EXPECT_TRUE(PostFXRuntimeState::BloomActive() && flare->IsEnabled() && flare->occlusionSamples == 16);

    // Each ApplyDriven replaces the whole state instead of adding to it. Leaving lensFlare out is
    // therefore enough to switch the flare off.
    effects->ApplyDriven({.postMaster = true, .vignette = true});
    EXPECT_LT(Corner().r, plain.r - 0.01f);
    EXPECT_FALSE(flare->IsEnabled());
    effects->ApplyDriven({.fsrUpscaler = true});
    EXPECT_FALSE(Camera::Main()->hdr);
    effects->ApplyDriven({.brightness = 2});
    EXPECT_GT(Corner().r, plain.r + 0.05f);
    // The ground is pure red, so a rise in blue can come only from the correction spreading red
    // into the other channels.
    effects->ApplyDriven({.colorVision = ColorVisionMode::Protanopia});
    EXPECT_GT(Corner().b, plain.b + 0.05f);

    // Disabling must undo what was driven: the shared runtime state and the override profile go,
    // and the flare falls from the 16 samples of quality 2 to 8.
    effects->SetEnabled(false);
    EXPECT_TRUE(!PostFXRuntimeState::HasValue() && !effects->RuntimeOverrideProfile() && flare->occlusionSamples == 8);
}

TEST_F(PostFXTest, WhereShadingIsPlainAnEnlargedPictureHasTheColoursOfALargeOne) {
    // The level is global and is put back by hand on the last line. The checks in between are
    // EXPECT, since a failing ASSERT would return early and leave the changed level behind.
    const QualityLevel before = std::exchange(Quality::Current(), QualityLevel{.samples = 1, .plainShading = true, .bloom = false});
    // Three different channel values, so that a shift in one channel or a swap of two shows up in
    // the distance.
    Camera::Main()->background = {0.6f, 0.3f, 0.1f, 1};
    const auto cornerAt = [](float scale) {
        Quality::Current().renderScale = scale;
        return Rgb(Corner());
    };
    // The first element fixes the type of the list, and the braced ones after it are built as the
    // same type. The cases are no look, brightness, and colour correction.
    for (const ResolvedGraphicsSettings& wanted : {ResolvedGraphicsSettings{}, {.brightness = 2}, {.colorVision = ColorVisionMode::Protanopia}}) {
        effects->ApplyDriven(wanted);
        EXPECT_LT(Distance(cornerAt(0.6f), cornerAt(1)), 0.01f);
    }
    Quality::Current() = before;
}

TEST_F(PostFXTest, WhereShadingIsPlainAClearGroundStaysClear) {
    // A render scale of 0.6 sends the picture through enlarging, where the alpha of the background
    // could get lost on the way to the target.
    const QualityLevel before = std::exchange(Quality::Current(), QualityLevel{.renderScale = 0.6f, .samples = 1, .plainShading = true});
    effects->ApplyDriven({});
    const Ref<RenderTarget> picture = New<RenderTarget>(64, 64);
    Camera& camera = *Camera::Main();
    camera.background = Color::Clear();
    camera.target = picture;
    camera.Render(*picture);
    EXPECT_EQ(picture->Read().ColorAt(2, 2).a, 0);
    Quality::Current() = before;
}

TEST_F(PostFXTest, WhiteBalanceHueAndSplitToningColourThePictureUnlessGradingIsOff) {
    // look is a piece of JSON for a PostEffects component; strongest and weakest index the Vector3
    // from Rgb, so 0 is red, 1 green and 2 blue.
    struct Case {
        const char* look;
        Color background;
        int strongest, weakest;  // channels
    };
    // In a grey the channels are equal, so a difference between them afterwards comes from the
    // grading.
    const Color dark = {0.25f, 0.25f, 0.25f, 1}, bright = {0.8f, 0.8f, 0.8f, 1};
    // A hue shift of 120 degrees turns red into green. Split toning gives the dark grey the blue
    // of the shadows and the bright one the red of the highlights; a toneBalance of 100 makes even
    // the dark grey count as a highlight.
    const Case cases[] = {
        {R"("temperature": 100)", dark, 0, 2},
        {R"("whiteTint": -100)", dark, 1, 0},
        {R"("hueShift": 120)", {0.5f, 0, 0, 1}, 1, 0},
        {R"("shadowTone": "#0000FF", "highlightTone": "#FF0000")", dark, 2, 0},
        {R"("shadowTone": "#0000FF", "highlightTone": "#FF0000")", bright, 0, 2},
        {R"("shadowTone": "#0000FF", "highlightTone": "#FF0000", "toneBalance": 100)", dark, 0, 2},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.look);
        Camera::Main()->background = one.background;
        // Grading is off at first, so adding the look below must leave the corner as it was. Only
        // the second ApplyDriven lets it through.
        effects->ApplyDriven({.postMaster = true});
        const Color plain = Corner();
        const Json look = Json::Parse(R"({ "components": [{ "kind": "PostEffects", )" + std::string(one.look) + "}] }");
        const Ref<SceneObject> scene = Clone(MakeContent(look, "Look").As<SceneObject>());
        EXPECT_LT(Distance(Rgb(Corner()), Rgb(plain)), 0.01f);
        effects->ApplyDriven({.postMaster = true, .colorGrading = true});
        const Vector3 graded = Rgb(Corner());
        EXPECT_GT(graded[one.strongest], graded[one.weakest] + 0.04f);
        // Without this the look would still be in the scene for the next case and tint its plain
        // colour.
        scene->SetActive(false);
    }
}

TEST_F(PostFXTest, ThePlayersVolumeLiesOverOthersAndCountsBrightnessFromALookThatComesLater) {
    const Ref<PostVolume> other = SceneObject::Make("Other")->Add<PostVolume>();
    other->sharedProfile = New<PostOverrides>();
    other->sharedProfile->vignette.intensity = 1;
    other->sharedProfile->whiteBalance.temperature = 40;
    // Half weight gives half the way from 0 to 40, hence the temperature of 20 below. The full
    // vignette does not come through at all, because the driven state has it off and lies on top.
    other->weight = 0.5f;
    // Drawn(1) does not take in layer 5, so there the temperature stays 0.
    other->object->layer = 5;
    effects->ApplyDriven({.postMaster = true, .colorGrading = true, .brightness = 2});
    EXPECT_EQ(PostEffects::Drawn().vignette, 0);
    EXPECT_EQ(PostEffects::Drawn().temperature, 20);
    EXPECT_EQ(PostEffects::Drawn(1).temperature, 0);

    Clone(Assets::Load<SceneObject>("Night"));
    // Were the look's exposure the usual one, the next check could not tell whether brightness was
    // counted from the look or from the default.
    ASSERT_NE(PostEffects::Current().exposure, PostSettings::kUsualExposure);
    EXPECT_NEAR(PostEffects::Drawn().exposure, PostEffects::Current().exposure * 2, 1e-4f);

    effects->ApplyDriven({.colorVision = ColorVisionMode::Protanopia});
    // Unequal components, so that swapped rows or columns of the matrix would give another result.
    const Vector3 light = {1, 2, 4};
    EXPECT_LT(Distance(PostEffects::Drawn().channelMixer.Direction(light),
                       ColorVisionMatrices::ForGrading(ColorVisionMode::Protanopia, false).Direction(light)),
              1e-4f);
    EXPECT_EQ(effects->RuntimeOverrideProfile()->colorAdjustments.postExposure, 0);

    effects->ReleaseDriven();
    effects->ApplyDriven({});  // a camera that keeps its effects shows none of the look either
    EXPECT_EQ(PostEffects::Drawn().saturation, 1);

    effects->ReleaseDriven();
    EXPECT_GT(PostEffects::Drawn().vignette, 0.5f);
    // The count comes after frames have run; by then the player's volume is gone and the one made
    // above is left.
    RunFrames();
    EXPECT_EQ(Scenes::FindAll<PostVolume>(true).Count(), 1);
}

TEST_F(PostFXTest, FlaresForceTheDepthTextureWhereTheProfileSaysSo) {
    // The counter keeps running, so the copies made while Corner draws are the difference of two
    // readings.
    const auto copiesOfAFrame = [] {
        const int64_t before = DrawCounts::depthCopies;
        Corner();
        return DrawCounts::depthCopies - before;
    };
    const auto showFlares = [this](bool on) {
        effects->ApplyDriven({.postMaster = true, .lensFlare = on});
        // With the flares themselves forced off, a depth copy follows from the driven state and
        // not from a flare being drawn. It is set again after each ApplyDriven.
        for (const Ref<LensFlare>& flare : Scenes::FindAll<LensFlare>(true)) flare->forcedOff = true;
    };
    showFlares(true);
    EXPECT_EQ(copiesOfAFrame(), 0);
    // The scene's own profile asks for no depth copy; without a profile, flares that are on cost
    // one.
    effects->sceneProfile = nullptr;
    showFlares(true);
    EXPECT_EQ(copiesOfAFrame(), 1);
    showFlares(false);
    EXPECT_EQ(copiesOfAFrame(), 0);
}

TEST_F(PostFXTest, WhileItIsNotDrivenTheRuleOfTheLevelOrOfItsTierHolds) {
    const Ref<PostEffects> kept = SceneObject::Make("Kept")->Add<PostEffects>(),
                           other = SceneObject::Make("Other")->Add<PostEffects>();
    effects->drivenByGraphicsSettings = false;
    // The empty entry must be passed over. A managed volume stays on only if the matching rule
    // lists it, so kept does and other does not.
    effects->managedVolumes = {kept, nullptr, other};
    effects->rules = {{"iOS - High", true, AntiAliasingMode::SMAAMedium, true, {kept}}};
    effects->Apply();
    EXPECT_TRUE(kept->IsEnabled() && !other->IsEnabled() && Camera::Main()->postEffects);
    EXPECT_EQ(Camera::Main()->smoothEdges, EdgeSmoothing::TracedMedium);
    EXPECT_EQ(Camera::Main()->depthTexture, DepthTextureOption::On);

    // Now no rule fits the level, which switches off both managed volumes and the camera's effects
    // and hands the depth texture back to the pipeline.
    effects->rules[0].qualityLevelName = "Android - Low";
    effects->Apply();
    EXPECT_FALSE(kept->IsEnabled() || Camera::Main()->postEffects);
    EXPECT_EQ(Camera::Main()->depthTexture, DepthTextureOption::UsePipelineSettings);
}

TEST_F(PostFXTest, MotionBlursTheRoadsideButNeitherCarsNorACut) {
    GraphicsSettingsState::Publish({});
    CameraMotionBlurRuntime::Enabled = true;
    // The camera stops at x = 0 whatever the step, so the pictures differ only by the movement
    // just before. x * 2 / width is 0 in the left half, where the car is, and 1 in the right half,
    // where the post is.
    const auto widthsAfter = [](float step) {  // in pixels, of the car and of the post
        for (const float x : {-step, 0.f}) {
            Camera::Main()->transform->SetPosition({x, 0, 0});
            RunFrames();
        }
        const Image picture = Screen::Read();
        std::array<int, 2> widths{};
        for (int x = 0; x < picture.width; ++x) widths[x * 2 / picture.width] += picture.ColorAt(x, picture.height / 2).g > 0.1f;
        return widths;
    };
    const auto still = widthsAfter(0), moving = widthsAfter(1);
    EXPECT_LT(moving[1], still[1] - 15);  // its edges melt into the dark behind it
    EXPECT_NEAR(moving[0], still[0], 3);
    // A jump of 15 counts as a cut, so the widths must match those of the still picture exactly.
    EXPECT_EQ(widthsAfter(15), still);

    // A reference into the loaded settings themselves: without the shader there is no blur, and
    // the authored one has to go back for later users.
    Ref<Shader>& shader = Assets::Load<CameraMotionBlurSettings>("CameraMotionBlurFeature")->shader;
    const Ref<Shader> authored = std::exchange(shader, nullptr);
    EXPECT_EQ(widthsAfter(1), still);
    shader = authored;
}

TEST_F(PostFXTest, EachWayOfSmoothingPutsTonesBetweenTheStairsOfAnEdge) {
    QualityLevel& level = Quality::Current();
    // One sample, since multisampling would itself put tones on the edges and hide what each mode
    // adds.
    const int samples = std::exchange(level.samples, 1);
    // Tilting the camera gives the roadside post slanted, stepped edges. The car tilts along with
    // the camera and stays upright in the picture, which is why only the right half is counted.
    Camera::Main()->transform->SetRotation(Quaternion::Euler(0, 0, 8));
    const auto tonesBetween = [&](AntiAliasingMode mode) {
        effects->ApplyDriven({.postMaster = true, .antiAliasing = mode != AntiAliasingMode::Off, .antiAliasingMode = mode});
        RunFrames();
        const Image picture = Screen::Read();
        // Counts pixels whose green lies from 11 to 59, between the ground, which has none, and
        // the lit post.
        int count = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = picture.width / 2; x < picture.width; ++x) count += picture.At(x, y)[1] > 10 && picture.At(x, y)[1] < 60;
        return count;
    };
    const int stairs = tonesBetween(AntiAliasingMode::Off);
    for (const auto mode : {AntiAliasingMode::FXAA, AntiAliasingMode::SMAALow, AntiAliasingMode::SMAAHigh})
        EXPECT_GT(tonesBetween(mode), stairs + 100);
    level.samples = samples;
}

// Grey stays grey when each row of the matrix sums to 1, so a vector of ones must come back
// unchanged.
TEST(ColorVision, LeavesGreyAsItIs) {
    for (const auto mode : {ColorVisionMode::Protanopia, ColorVisionMode::Deuteranopia, ColorVisionMode::Tritanopia})
        for (const bool aces : {false, true})
            EXPECT_LT(Distance(ColorVisionMatrices::ForGrading(mode, aces).Direction(Vector3::One()), Vector3::One()), 1e-3f);
    // How much of pure red ends up in green: 0.5934 - 0.1145, about 0.4789.
    EXPECT_NEAR(ColorVisionMatrices::Correction(ColorVisionMode::Protanopia).Direction({1, 0, 0}).y, 0.7 * 0.847714 - 0.114503,
                1e-5);
}

}  // namespace
