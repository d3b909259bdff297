/*
 * Turns the stored graphics choices into one set of values to draw with. SelectionFrom reads the
 * settings into a plain selection, and Resolve starts from the tier row of its quality level; for
 * a custom selection Customizer then overwrites groups of that result from other rows or straight
 * from the selection. The Copy helpers serve both passes, so their groups are filled the same way
 * in each. The second half brings older stored choices up to the current version and writes rows
 * into them. SelectionFrom does not look at the version, so EnsureMigrated belongs before it.
 */
#include "graphics/quality/graphics_settings_resolver.h"

#include "foundation/holders/settings_variables_holder.h"

using Resolver = GraphicsSettingsResolver;

namespace {

void CopyTextures(ResolvedGraphicsSettings& resolved, const Resolver::Preset& row) {
    resolved.textureMipmapLimit = row.textureMipmapLimit();
    resolved.textureFiltering = row.textureFiltering();
    resolved.envHeroFullResolution = row.envHeroFullResolution;
    resolved.anisotropicFiltering = row.anisotropicFiltering;
}

// ApplyVista has to come last, as it replaces farClipPlane and fogDensity for a row with distant
// scenery. In the other order the row's plain values would win.
void CopyDistances(ResolvedGraphicsSettings& resolved, const Resolver::Preset& row) {
    resolved.lodBias = row.lodBias;
    resolved.nearClipPlane = row.nearClipPlane();
    resolved.farClipPlane = row.farClipPlane();
    resolved.fogStartDistance = row.fogStartDistance();
    resolved.fogEndDistance = row.fogEndDistance();
    resolved.fogDensity = row.fogDensity;
    Resolver::ApplyVista(resolved, row);
}

void CopyShadows(ResolvedGraphicsSettings& resolved, const Resolver::Preset& row) {
    resolved.shadowDistance = row.shadowDistance();
    resolved.shadowResolution = row.shadowResolution();
    resolved.shadowCascadeCount = row.shadowCascadeCount();
    resolved.softShadows = row.softShadows;
}

// Puts each group of a custom selection in the place of the preset's.
struct Customizer {
    // The members only refer to what the caller owns, so Resolve builds a Customizer as a
    // temporary and runs All at once. resolved must already hold a full base row, because some
    // values are kept or read from it, such as the MSAA samples and the anti-aliasing mode.
    const Resolver::Profile& matrix;
    const GraphicsUserSelection& selection;
    std::string_view prefix;
    ResolvedGraphicsSettings& resolved;

    void All() {
        resolved.renderScale = Row(selection.resolution).renderScale;
        resolved.fsrUpscaler = selection.fsrUpscaler;
        CopyTextures(resolved, Row(selection.texture));
        CopyDistances(resolved, Row(selection.renderDistance));
        Shadows();
        Reflections();
        MotionBlur();
        PostEffects();
    }

    Resolver::Preset Row(int level) const { return Resolver::Row(matrix, level, prefix); }
    Resolver::Preset TopRowWith(const auto& test) const { return Resolver::TopRowWith(matrix, prefix, test); }

    void Shadows() {
        // With shadows on, a slider at 0 still asks for row 1, as ShadowRow goes no lower.
        const Resolver::Preset row = Row(Resolver::ShadowRow(selection.shadowsOn, selection.shadows));
        // An empty preset sets distance, resolution and cascades to 0 and soft shadows to off
        // together, so nothing of the base row's shadows is left behind.
        CopyShadows(resolved, selection.shadowsOn && row.shadowDistance() > 0 ? row : Resolver::Preset());
    }

    void Reflections() {
        resolved.rearViewMirror = selection.rearMirror;
        resolved.mirrorQuality = Clamp(selection.mirrorQuality, 0, 2);

        // The slider counts from 0 and the rows from 1, so 0 to 4 becomes 1 to 5.
        const int quality = Resolver::Clamp(selection.reflectionQuality) + 1;
        resolved.realtimeReflections = selection.reflections;
        resolved.realtimeReflectionQuality = quality;
        // The overrides need a row of exactly this quality, the highest if several share it. Among
        // the default rows quality 5 finds tier 4 with its resolution of 256, while none has
        // quality 2; that gives an empty row, whose zeros keep the step's own values.
        const auto hasIt = [&](const auto& row) { return row.realtimeReflectionQuality == quality; };
        Resolver::CopyReflectionOverrides(resolved, TopRowWith(hasIt));
        // Track reflections settle for the highest tier at or below the chosen quality, so steps
        // between the rows find one too: no default row has 4, but tier 3 with its 3 will do.
        const auto hasNoMore = [&](const auto& row) {
            return row.realtimeReflections && row.realtimeReflectionQuality <= quality;
        };
        Resolver::CopyTrackReflections(resolved, TopRowWith(hasNoMore));
        // The player's switch can turn off what the row has, but not turn on what it lacks.
        resolved.trackReflections &= selection.reflections;
    }

    void MotionBlur() {
        const int quality = Resolver::Clamp(selection.motionBlurQuality) + 1;
        resolved.cameraMotionBlur = selection.motionBlur;
        resolved.cameraMotionBlurQuality = quality;
        // By default a row's blur quality is its tier + 1, so 5 reaches tier 4 and a downsample of
        // 1. Without a match the downsample is 0, which leaves it to the effect.
        const auto hasIt = [&](const auto& row) { return row.cameraMotionBlurQuality == quality; };
        resolved.motionBlurDownsample = TopRowWith(hasIt).motionBlurDownsample;
    }

    void PostEffects() {
        resolved.postMaster = selection.postMaster;
        resolved.bloom = selection.bloom;
        resolved.bloomQuality = Clamp(selection.bloomQuality, 1, 3);
        resolved.lensFlare = selection.lensFlare;
        resolved.lensFlareQuality = Clamp(selection.lensFlareQuality, 1, 2);
        resolved.antiAliasing = selection.antiAliasing;
        // The selection knows only on or off, so the mode is that of the base row, raised to FXAA
        // where the row has Off; SMAAHigh would stay. This relies on Off and FXAA being the two
        // lowest enumerators.
        resolved.antiAliasingMode =
            selection.antiAliasing ? std::max(resolved.antiAliasingMode, AntiAliasingMode::FXAA) : AntiAliasingMode::Off;
    }
};

}  // namespace

// Copies the choices as stored, without bringing them into range; Resolve and the row lookups do
// that later.
GraphicsUserSelection Resolver::SelectionFrom(const SettingsVariablesHolder_SO& settings) {
    return {
        .qualityLevel = static_cast<int>(settings.qualitySettings),
        .isCustom = settings.isGraphicsCustom,
        .resolution = settings.graphicsResolution->Value,
        .texture = settings.graphicsTextureQuality->Value,
        .renderDistance = settings.graphicsRenderDistance->Value,
        .shadows = settings.graphicsShadows->Value,
        .shadowsOn = settings.graphicsShadowsOn,
        .fsrUpscaler = settings.graphicsUpscaler,
        .rearMirror = settings.graphicsRearMirror,
        .mirrorQuality = settings.graphicsMirrorQuality,
        .reflections = settings.graphicsRealtimeReflections->Value,
        .reflectionQuality = settings.graphicsReflectionQuality->Value,
        .motionBlur = settings.graphicsMotionBlur->Value,
        .motionBlurQuality = settings.graphicsMotionBlurQuality->Value,
        .postMaster = settings.graphicsPostMaster,
        .colorGrading = settings.graphicsColorCorrection,
        .bloom = settings.graphicsBloom,
        .bloomQuality = settings.graphicsBloomQuality,
        .vignette = settings.graphicsVignette,
        .chromaticAberration = settings.graphicsChromaticAberration,
        .lensFlare = settings.graphicsLensFlare,
        .lensFlareQuality = settings.graphicsLensFlareQuality,
        .antiAliasing = settings.graphicsAntiAliasing,
        .colorVision = settings.graphicsColorVision,
        .brightness = settings.graphicsBrightness,
    };
}

ResolvedGraphicsSettings Resolver::Resolve(const Profile& matrix, const GraphicsUserSelection& selection,
                                           std::string_view prefix) {
    // Clamped here and not just in Row, because the level is also reported in the result.
    const int level = Clamp(selection.qualityLevel);
    ResolvedGraphicsSettings resolved = FromRow(Row(matrix, level, prefix), level, selection.isCustom);
    // Colour vision and brightness are the player's own with a preset too, so they are set outside
    // the custom branch. The class's one-argument Clamp hides the global one, hence the ::.
    resolved.colorVision = static_cast<ColorVisionMode>(::Clamp(selection.colorVision, 0, 3));
    resolved.brightness = ::Clamp(selection.brightness, -BrightnessSteps, BrightnessSteps);
    if (selection.isCustom) Customizer{matrix, selection, prefix, resolved}.All();
    return resolved;
}

// Both ways clamp the level, so Customizer can pass its sliders as they are. Without a matrix the
// prefix has no effect.
Resolver::Preset Resolver::Row(const Profile& matrix, int level, std::string_view prefix) {
    return matrix ? matrix->GetPreset(level, prefix) : GraphicsTierMatrix_SO::CreateDefault({}, level);
}

Resolver::Preset Resolver::TopRowWith(const Profile& matrix, std::string_view prefix,
                                      const std::function<bool(const Preset&)>& test) {
    for (int level = LevelCount - 1; level >= 0; --level)
        if (Preset row = Row(matrix, level, prefix); test(row)) return row;
    return {};
}

// Brightness is not part of a row, so the result lacks the player's until Resolve sets it.
ResolvedGraphicsSettings Resolver::FromRow(const Preset& row, int level, bool isCustom) {
    ResolvedGraphicsSettings resolved{
        .qualityLevel = level,
        .isCustom = isCustom,
        .renderScale = row.renderScale,
        .fsrUpscaler = row.fsrUpscaler,
        .msaaSampleCount = row.msaaSampleCount(),
        .rearViewMirror = row.rearViewMirror,
        .mirrorQuality = static_cast<int>(row.mirrorQuality),
        .realtimeReflections = row.realtimeReflections,
        .realtimeReflectionQuality = row.realtimeReflectionQuality,
        .cameraMotionBlur = row.cameraMotionBlur,
        .cameraMotionBlurQuality = row.cameraMotionBlurQuality,
        .motionBlurDownsample = row.motionBlurDownsample,
        .postMaster = row.postMaster,
        .colorGrading = row.colorGrading,
        .vignette = row.vignette,
        .chromaticAberration = row.chromaticAberration,
        .bloom = row.bloomEnabled,
        .bloomQuality = row.bloomQuality,
        .lensFlare = row.lensFlare,
        .lensFlareQuality = row.lensFlareQuality,
        .antiAliasing = row.antiAliasing != AntiAliasingMode::Off,
        .antiAliasingMode = row.antiAliasing,
        .colorVision = row.colorVision,
    };
    CopyShadows(resolved, row);
    CopyTextures(resolved, row);
    CopyDistances(resolved, row);
    CopyReflectionOverrides(resolved, row);
    CopyTrackReflections(resolved, row);
    return resolved;
}

int Resolver::CustomBaseLevel(int resolution, int texture, int renderDistance, int shadows) {
    // Dividing by 4.0 keeps the fraction for the rounding: 4, 3, 2 and 2 give 2.75 and so tier 3,
    // where whole division would give 2.
    return RoundToInt((Clamp(resolution) + Clamp(texture) + Clamp(renderDistance) + Clamp(shadows)) / 4.0);
}

int Resolver::CustomBaseLevel(int resolution, int texture, int renderDistance, int shadows, bool shadowsOn) {
    // The shadow slider counts as at least 1 even with shadows off, so the switch matters only for
    // the floor below. With all sliders at 0 the mean of 0.25 rounds to 0, which shadows raise to
    // 1.
    const int level = CustomBaseLevel(resolution, texture, renderDistance, ShadowRow(true, shadows));
    return shadowsOn ? std::max(1, level) : level;
}

// Needs farClipPlane and fogDensity to be set already, since without vista it leaves both alone.
// detailDistance keeps the row's own far plane either way: a row of 1024 with a vista of Eight
// gives 1024 there and 8000 as farClipPlane.
void Resolver::ApplyVista(ResolvedGraphicsSettings& resolved, const Preset& row) {
    resolved.detailDistance = row.farClipPlane();
    resolved.vistaEnabled = row.vistaEnabled;
    resolved.vistaFarClip = row.vistaFarClip();
    resolved.vistaFogDensity = row.effectiveVistaFogDensity();
    if (!row.vistaEnabled) return;
    resolved.farClipPlane = resolved.vistaFarClip;
    resolved.fogDensity = resolved.vistaFogDensity;
}

void Resolver::CopyReflectionOverrides(ResolvedGraphicsSettings& resolved, const Preset& row) {
    resolved.reflectionFacesPerFrame = row.reflectionFacesPerFrame;
    resolved.reflectionFramesPerFace = row.reflectionFramesPerFace;
    resolved.reflectionResolution = row.reflectionResolution;
    resolved.reflectionFarClip = row.reflectionFarClip;
}

void Resolver::CopyTrackReflections(ResolvedGraphicsSettings& resolved, const Preset& row) {
    resolved.trackReflections = row.trackReflections;
    resolved.trackReflectionResolution = row.trackReflectionResolution;
    resolved.trackReflectionRate = row.trackReflectionRate;
    resolved.trackReflectionWindow = row.trackReflectionWindow;
    resolved.trackReflectionSet = row.trackReflectionSet;
}

// --- The stored choices ---

void GraphicsSettingsMigration::EnsureMigrated(SettingsVariablesHolder_SO& settings, const Resolver::Profile& matrix) {
    // The version is written last, so a migrated store stops here. Version 1 needs only the shadow
    // switch and the upscaler below; any other older version goes through the sync first.
    if (settings.graphicsSettingsVersion >= CurrentVersion) return;
    const int preset = static_cast<int>(settings.qualitySettings);
    if (settings.graphicsSettingsVersion != 1 && settings.isGraphicsCustom) {
        // SyncPostFromRow also writes the mirror, so the mirror of the render distance row has to
        // be written after it. Reflections and motion blur stay as stored.
        SyncPostFromRow(settings, Resolver::Row(matrix, settings.graphicsPostProcessing->Value));
        const Resolver::Preset distances = Resolver::Row(matrix, settings.graphicsRenderDistance->Value);
        settings.graphicsRearMirror = distances.rearViewMirror;
        settings.graphicsMirrorQuality = static_cast<int>(distances.mirrorQuality);
    } else if (settings.graphicsSettingsVersion != 1) {
        SyncToLevel(settings, matrix, preset);
    }

    // Read only now, since SyncToLevel may just have moved the sliders.
    const GraphicsUserSelection chosen = Resolver::SelectionFrom(settings);
    settings.graphicsShadowsOn = chosen.shadows >= 1 && Resolver::Row(matrix, chosen.shadows).shadowDistance() > 0;
    // This form takes the shadow slider as it stands: 4, 3, 2 and 0 average 2.25 and give tier 2.
    const int custom = Resolver::CustomBaseLevel(chosen.resolution, chosen.texture, chosen.renderDistance, chosen.shadows);
    settings.graphicsUpscaler = Resolver::Row(matrix, chosen.isCustom ? custom : preset).fsrUpscaler;
    settings.graphicsSettingsVersion = CurrentVersion;
}

void GraphicsSettingsMigration::SyncToLevel(SettingsVariablesHolder_SO& settings, const Resolver::Profile& matrix, int level) {
    const Resolver::Preset row = Resolver::Row(matrix, level);
    for (const auto& slider : {settings.graphicsResolution, settings.graphicsTextureQuality, settings.graphicsRenderDistance,
                               settings.graphicsShadows, settings.graphicsPostProcessing})
        slider->Value = Resolver::Clamp(level);
    settings.graphicsShadowsOn = row.shadowDistance() > 0;
    settings.graphicsUpscaler = row.fsrUpscaler;
    settings.graphicsRealtimeReflections->Value = row.realtimeReflections;
    // Takes back the + 1 of Customizer: a row's 5 is stored as 4 and resolves to 5 again. The
    // clamp turns the -1 from a row with 0 into 0.
    settings.graphicsReflectionQuality->Value = Resolver::Clamp(row.realtimeReflectionQuality - 1);
    settings.graphicsMotionBlur->Value = row.cameraMotionBlur;
    settings.graphicsMotionBlurQuality->Value = Resolver::Clamp(row.cameraMotionBlurQuality - 1);
    SyncPostFromRow(settings, row);
}

void GraphicsSettingsMigration::SyncPostFromRow(SettingsVariablesHolder_SO& settings, const Resolver::Preset& row) {
    settings.graphicsPostMaster = row.postMaster;
    settings.graphicsColorCorrection = row.colorGrading;
    settings.graphicsBloom = row.bloomEnabled;
    settings.graphicsBloomQuality = row.bloomQuality;
    settings.graphicsVignette = row.vignette;
    settings.graphicsChromaticAberration = row.chromaticAberration;
    settings.graphicsLensFlare = row.lensFlare;
    settings.graphicsLensFlareQuality = row.lensFlareQuality;
    // The exact mode is not stored; it comes from the base row again when the selection is
    // resolved.
    settings.graphicsAntiAliasing = row.antiAliasing != AntiAliasingMode::Off;
    settings.graphicsRearMirror = row.rearViewMirror;
    settings.graphicsMirrorQuality = static_cast<int>(row.mirrorQuality);
}
