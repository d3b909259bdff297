/*
 * Holds back graphics settings that need more memory while a race runs and little is available.
 * ShouldDefer() compares them with those in force and only notes in Pending that something waits.
 * The settings themselves aren't kept, so whoever gets true from TakePending() has to supply them
 * again.
 */
#include "graphics/adaptation/in_race_upgrade_guard.h"

#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "graphics/quality/resolved_graphics_settings.h"

bool InRaceUpgradeGuard::ShouldDefer(const ResolvedGraphicsSettings& next, std::string_view source) {
    if (Suspended || !GraphicsSettingsState::HasValue()) return false;
    const ResolvedGraphicsSettings& current = GraphicsSettingsState::Current();
    // Settings that add nothing pass even when memory is short, and end an earlier wait.
    if (!AddsMemory(current, next)) {
        if (std::exchange(Pending, false)) Log(Format("GUARD cleared source={0}", source));
        return false;
    }
    // -1 stands for no race as well as for no reading, and both let the settings through. In a
    // race 449 waits and 450 passes.
    const int available = IsRaceRunning() ? AvailableMB() : -1;
    if (available < 0 || available >= MinAvailableMB) return false;
    Pending = true;
    Log(Format("GUARD deferred source={0} availMB={1} q={2}->{3} custom={4}", source, available, current.qualityLevel,
               next.qualityLevel, next.isCustom ? 1 : 0));
    return true;
}

bool InRaceUpgradeGuard::TakePending() {
    // Clears the mark as it reads it, so one wait is answered with true once.
    if (!std::exchange(Pending, false)) return false;
    Log("GUARD apply at scene ready");
    return true;
}

bool InRaceUpgradeGuard::AddsMemory(const ResolvedGraphicsSettings& current, const ResolvedGraphicsSettings& next) {
    using R = ResolvedGraphicsSettings;
    // One field that rises is enough, whatever the others save.
    const auto anyRises = [&](auto... fields) { return ((next.*fields > current.*fields) || ...); };
    return anyRises(&R::qualityLevel, &R::fsrUpscaler, &R::shadowResolution, &R::msaaSampleCount, &R::envHeroFullResolution,
                    &R::vistaEnabled, &R::postMaster, &R::cameraMotionBlur, &R::antiAliasing) ||
           next.renderScale > current.renderScale + 0.001f || next.textureMipmapLimit < current.textureMipmapLimit ||
           (next.rearViewMirror && anyRises(&R::rearViewMirror, &R::mirrorQuality)) ||
           next.ReflectionLevel() > current.ReflectionLevel() ||
           (next.ReflectionLevel() >= 1 && anyRises(&R::reflectionResolution)) ||
           (next.bloom && anyRises(&R::bloom, &R::bloomQuality));
}

bool InRaceUpgradeGuard::IsRaceRunning() {
    return GlobalConstantsHolder_SO::IsRaceScene(GlobalVariablesHolder_SO::Instance()->CurrentSceneName);
}

void InRaceUpgradeGuard::ResetStatics() {
    Pending = Suspended = false;
    AvailableMB = DeviceMemory::AvailableMB;
}
