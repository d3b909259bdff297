/*
 * Compares two resolved settings by what they would show, and holds the current one for the
 * program. Publish does not compare, so equal settings are announced again unless the caller asks
 * EquivalentTo first.
 */
#include "graphics/quality/resolved_graphics_settings.h"

#include "engine/app/loop.h"
#include "graphics/quality/graphics_quality_levels.h"

using Resolved = ResolvedGraphicsSettings;

bool Resolved::EquivalentTo(const Resolved& other) const {
    using R = Resolved;
    const auto equal = [&]<class T>(T R::*field) {
        if constexpr (std::is_same_v<T, float>) return Near(this->*field, other.*field);
        else return this->*field == other.*field;
    };
    const auto same = [&](auto... fields) { return (equal(fields) && ...); };
    // Once the switches are equal, looking at this side's is enough. Details of what is off do not
    // count: without bloom, qualities 1 and 3 match. A shadowDistance of 0 serves as off.
    const auto sameWhileOn = [&](auto on, auto... fields) { return equal(on) && (!(this->*on) || same(fields...)); };

    const bool samePostEffects = same(&R::colorGrading, &R::vignette, &R::chromaticAberration, &R::antiAliasingMode) &&
                                 sameWhileOn(&R::bloom, &R::bloomQuality) && sameWhileOn(&R::lensFlare, &R::lensFlareQuality);
    // isCustom is left out, so a custom selection can match a preset. The vista's clip and fog
    // need no entry, as ApplyVista puts them into farClipPlane and fogDensity.
    return same(&R::qualityLevel, &R::msaaSampleCount, &R::renderScale, &R::fsrUpscaler) &&
           sameWhileOn(&R::shadowDistance, &R::shadowResolution, &R::shadowCascadeCount, &R::softShadows) &&
           same(&R::textureMipmapLimit, &R::textureFiltering, &R::anisotropicFiltering, &R::envHeroFullResolution) &&
           same(&R::lodBias, &R::nearClipPlane, &R::farClipPlane, &R::vistaEnabled, &R::detailDistance) &&
           same(&R::fogStartDistance, &R::fogEndDistance, &R::fogDensity) && sameWhileOn(&R::rearViewMirror, &R::mirrorQuality) &&
           sameWhileOn(&R::realtimeReflections, &R::realtimeReflectionQuality, &R::reflectionFacesPerFrame,
                       &R::reflectionFramesPerFace, &R::reflectionResolution, &R::reflectionFarClip) &&
           sameWhileOn(&R::trackReflections, &R::trackReflectionResolution, &R::trackReflectionRate, &R::trackReflectionWindow,
                       &R::trackReflectionSet) &&
           sameWhileOn(&R::cameraMotionBlur, &R::cameraMotionBlurQuality, &R::motionBlurDownsample) &&
           same(&R::colorVision, &R::brightness, &R::postMaster) && (!postMaster || samePostEffects);
}

Resolved GraphicsSettingsState::current;
bool GraphicsSettingsState::hasValue = false;

void GraphicsSettingsState::Publish(const Resolved& resolved) {
    // Stored before Changed is raised, so a listener that reads the state finds the new values.
    current = resolved;
    hasValue = true;
    Changed(resolved);
}

void GraphicsSettingsState::ResetStatics() {
    current = {};
    hasValue = false;
    // Drops the listeners as well, so they have to subscribe again after a reset.
    Changed = {};
    PipelineOverride::Reset();
}

namespace {
const AtStart resetState(StartMoment::ResetStatics, GraphicsSettingsState::ResetStatics);
}
