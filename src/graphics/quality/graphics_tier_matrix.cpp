/*
 * Holds the table of tier rows and the default numbers that fill it. The constructor gives both
 * platform columns the same default rows, and GetPreset picks one by tier and platform prefix,
 * using the iOS column only once iosColumn is set. Both columns are reached through lists of
 * member pointers, so a new tier has to go into both lists, the header's count and the number
 * lists of CreateDefault. The descriptions at the top repeat the header's fields and enumerators
 * and must be kept in step with them.
 */
#include "graphics/quality/graphics_tier_matrix.h"

#include "graphics/quality/graphics_quality_levels.h"

using TierMatrix = GraphicsTierMatrix_SO;
using TierRow = TierMatrix::GraphicsSettings;

DESCRIBE_ENUM(AntiAliasingMode, Off, FXAA, SMAALow, SMAAMedium, SMAAHigh);
DESCRIBE_ENUM(ColorVisionMode, Off, Protanopia, Deuteranopia, Tritanopia);
DESCRIBE_ENUM(AnisotropicFiltering, Disable, Enable, ForceEnable);
DESCRIBE_ENUM(TierMatrix::LowMediumHighLevel, Low, Medium, High);
DESCRIBE_ENUM(TierMatrix::TextureMipmapLimitLevel, FullResolution, HalfResolution, QuarterResolution, EighthResolution);
DESCRIBE_ENUM(TierMatrix::TextureFilteringLevel, OneX, TwoX, FourX, EightX, SixteenX);
DESCRIBE_ENUM(TierMatrix::NearClipPlaneValue, PointOne);
DESCRIBE_ENUM(TierMatrix::FarClipPlaneValue, FiveHundredTwelve, SevenHundredSixtyEight, OneThousandTwentyFour,
              OneThousandFiveHundredThirtySix, TwoThousandFortyEight, ThreeThousand);
DESCRIBE_ENUM(TierMatrix::VistaFarClipValue, Six, Eight, Ten);
DESCRIBE_ENUM(TierMatrix::FogStartDistanceValue, SixtyFour, OneHundredTwentyEight, TwoHundredFiftySix);
DESCRIBE_ENUM(TierMatrix::FogEndDistanceValue, FiveHundredTwelve, OneThousandTwentyFour, TwoThousandFortyEight);
DESCRIBE_ENUM(TierMatrix::ShadowDistanceValue, Off, Twenty, FortyFive, Sixty, Eighty, OneHundredEighty, TwoHundredFifty);
DESCRIBE_ENUM(TierMatrix::ShadowResolutionValue, Disabled, FiveHundredTwelve, OneThousandTwentyFour, TwoThousandFortyEight,
              FourThousandNinetySix);
DESCRIBE_ENUM(TierMatrix::ShadowCascadeCountValue, Disabled, One, Two, Three, Four);
DESCRIBE_ENUM(TierMatrix::MsaaSampleCountValue, One, Two, Four);
DESCRIBE(GraphicsTierMatrix_SO::GraphicsSettings) {
    FIELD(displayName);
    FIELD(defaultTargetFps);
    FIELD(renderScale);
    FIELD(fsrUpscaler);
    FIELD(msaaSampleCountValue);
    FIELD(shadowDistanceValue);
    FIELD(shadowResolutionValue);
    FIELD(shadowCascadeCountValue);
    FIELD(softShadows);
    FIELD(textureMipmapLimitLevel);
    FIELD(textureFilteringLevel);
    FIELD(envHeroFullResolution);
    FIELD(anisotropicFiltering);
    FIELD(lodBias);
    FIELD(nearClipPlaneValue);
    FIELD(farClipPlaneValue);
    FIELD(fogStartDistanceValue);
    FIELD(fogEndDistanceValue);
    FIELD(fogDensity);
    FIELD(vistaEnabled);
    FIELD(vistaFarClipValue);
    FIELD(vistaFogDensity);
    FIELD(rearViewMirror);
    FIELD(mirrorQuality);
    FIELD(realtimeReflections);
    FIELD(realtimeReflectionQuality);
    FIELD(reflectionFacesPerFrame);
    FIELD(reflectionFramesPerFace);
    FIELD(reflectionResolution);
    FIELD(reflectionFarClip);
    FIELD(trackReflections);
    FIELD(trackReflectionResolution);
    FIELD(trackReflectionRate);
    FIELD(trackReflectionWindow);
    FIELD(trackReflectionSet);
    FIELD(cameraMotionBlur);
    FIELD(cameraMotionBlurQuality);
    FIELD(motionBlurDownsample);
    FIELD(postMaster);
    FIELD(colorGrading);
    FIELD(vignette);
    FIELD(chromaticAberration);
    FIELD(bloomEnabled);
    FIELD(bloomQuality);
    FIELD(lensFlare);
    FIELD(lensFlareQuality);
    FIELD(antiAliasing);
    FIELD(colorVision);
}
DESCRIBE(GraphicsTierMatrix_SO) {
    FIELD(veryLow);
    FIELD(low);
    FIELD(medium);
    FIELD(high);
    FIELD(ultra);
    FIELD(iosColumn);
    FIELD(iosVeryLow);
    FIELD(iosLow);
    FIELD(iosMedium);
    FIELD(iosHigh);
    FIELD(iosUltra);
}

namespace {
// The index is the tier number, so the order counts, and both lists need TierCount entries because
// the loops below run up to that.
constexpr std::array kAndroidRows = {&TierMatrix::veryLow, &TierMatrix::low, &TierMatrix::medium, &TierMatrix::high,
                                     &TierMatrix::ultra};
constexpr std::array kIosRows = {&TierMatrix::iosVeryLow, &TierMatrix::iosLow, &TierMatrix::iosMedium, &TierMatrix::iosHigh,
                                 &TierMatrix::iosUltra};
}  // namespace

TierMatrix::GraphicsTierMatrix_SO() {
    // One default row for each tier goes into both columns. iosColumn stays false, so the iOS rows
    // lie unused until the content or CopyAndroidToIos sets it.
    for (int tier = 0; tier < TierCount; ++tier)
        this->*kAndroidRows[tier] = this->*kIosRows[tier] = CreateDefault(GraphicsQualityLevels::TierNames[tier], tier);
}

Ref<TierMatrix> TierMatrix::Load() { return Assets::Load<TierMatrix>(ResourcesPath); }

TierRow TierMatrix::GetPreset(int tier, std::string_view platformPrefix) const {
    // An iOS prefix without an iOS column gets the Android rows, as does any other prefix. The
    // tier is clamped, so 7 gives ultra and -1 gives veryLow.
    const auto& rows = iosColumn && platformPrefix == GraphicsQualityLevels::IosPrefix ? kIosRows : kAndroidRows;
    return this->*rows[Clamp(tier, 0, TierCount - 1)];
}

// Overwrites whatever the iOS rows held. From then on the columns are separate, and a later change
// to an Android row does not reach iOS.
void TierMatrix::CopyAndroidToIos() {
    for (int tier = 0; tier < TierCount; ++tier) this->*kIosRows[tier] = this->*kAndroidRows[tier];
    iosColumn = true;
}

TierRow TierMatrix::CreateDefault(std::string displayName, int tier) {
    // Clamped before the lambdas capture it, as they index their lists without a check.
    tier = Clamp(tier, 0, TierCount - 1);
    // Each list runs from veryLow to ultra, so tier 3 reads the fourth number. A list that is too
    // short still compiles and gives 0 for the tiers it lacks.
    const auto whole = [tier](std::array<int, TierCount> byTier) { return byTier[tier]; };
    const auto number = [tier](std::array<float, TierCount> byTier) { return byTier[tier]; };
    // The enums are made from the numbers they stand for: tier 3 gets shadows up to 80 m at 2048
    // with 2 cascades. Fields not named keep the header's defaults, so the upscaler, soft shadows,
    // vista and chromatic aberration are off. The far plane times the fog density is about 2.048
    // in each tier, such as 1024 times 0.002; moving one alone breaks that ratio.
    return {
        .displayName = std::move(displayName),
        .defaultTargetFps = whole({40, 40, 60, 60, 60}),
        .renderScale = number({0.3f, 0.5f, 0.64f, 0.85f, 1}),
        .msaaSampleCountValue = MsaaSampleCountValue::One,
        .shadowDistanceValue = ShadowDistanceValue{whole({0, 60, 60, 80, 250})},
        .shadowResolutionValue = ShadowResolutionValue{whole({0, 2048, 2048, 2048, 4096})},
        .shadowCascadeCountValue = ShadowCascadeCountValue{whole({0, 2, 2, 2, 4})},
        .textureMipmapLimitLevel = TextureMipmapLimitLevel{whole({2, 1, 0, 0, 0})},
        .textureFilteringLevel = TextureFilteringLevel{whole({1, 2, 2, 8, 16})},
        .envHeroFullResolution = tier >= 3,
        .anisotropicFiltering = tier >= 1 ? AnisotropicFiltering::Enable : AnisotropicFiltering::Disable,
        .lodBias = number({0.5f, 0.55f, 0.6f, 0.8f, 1.5f}),
        .farClipPlaneValue = FarClipPlaneValue{whole({768, 768, 1024, 1536, 3000})},
        .fogStartDistanceValue = FogStartDistanceValue{whole({64, 64, 64, 128, 256})},
        .fogEndDistanceValue = FogEndDistanceValue{whole({512, 512, 512, 1024, 2048})},
        .fogDensity = number({0.0026666669f, 0.0026666669f, 0.002f, 0.0013333334f, 0.0006826667f}),
        .vistaFarClipValue = VistaFarClipValue::Eight,
        .vistaFogDensity = DefaultVistaFogDensity,
        .rearViewMirror = tier >= 2,
        .mirrorQuality = LowMediumHighLevel{whole({0, 0, 1, 2, 2})},
        .realtimeReflections = tier >= 1,
        .realtimeReflectionQuality = whole({1, 1, 1, 3, 5}),
        .reflectionFacesPerFrame = whole({0, 0, 0, 0, 2}),
        .reflectionFramesPerFace = whole({0, 0, 0, 1, 1}),
        .reflectionResolution = whole({0, 0, 0, 128, 256}),
        .reflectionFarClip = number({0, 0, 0, 0, 600}),
        .trackReflections = tier >= 1,
        .trackReflectionRate = DefaultTrackReflectionRate,
        .trackReflectionWindow = DefaultTrackReflectionWindow,
        .trackReflectionSet = whole({0, 0, 0, 0, 1}),
        .cameraMotionBlur = tier >= 2,
        .cameraMotionBlurQuality = tier + 1,
        .motionBlurDownsample = whole({0, 0, 0, 0, 1}),
        .postMaster = tier >= 2,
        .colorGrading = true,
        .vignette = true,
        .bloomEnabled = tier >= 3,
        .bloomQuality = whole({1, 1, 1, 1, 3}),
        .lensFlare = tier >= 2,
        .lensFlareQuality = whole({1, 1, 1, 1, 2}),
        .antiAliasing = tier >= 2 ? AntiAliasingMode::FXAA : AntiAliasingMode::Off,
    };
}

int TierMatrix::FirstLaunchFps(int rowFps, int panelHz) {
    // The test for at least 1 stands before the remainder, so a row of 0 never divides. Even means
    // that each frame lasts a whole number of refreshes: 40 is kept at 120 Hz, but at 60 Hz the
    // remainder is 20 and the result is 60. The fallback itself is not tested against the panel,
    // so 90 Hz gets 60 too.
    const bool even = rowFps >= 1 && rowFps <= std::min(FallbackTargetFps, panelHz) && panelHz % rowFps == 0;
    return even ? rowFps : FallbackTargetFps;
}
