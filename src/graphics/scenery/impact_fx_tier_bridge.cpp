// Sparks and debris follow the graphics tier without knowing the graphics settings.
#include "engine/app/loop.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/resolved_graphics_settings.h"
#include "presentation/impacts/impact_fx_system.h"

namespace {

struct ImpactFxTierBridge {
    static void Hook() {
        ImpactFxSystem::TierProvider = GraphicsQualityLevels::CurrentTier;
        GraphicsSettingsState::Changed += +[](ResolvedGraphicsSettings) { ImpactFxSystem::NotifyTierChanged(); };
    }
};

const AtStart bridgeTier(StartMoment::BeforeFirstScene, ImpactFxTierBridge::Hook);

}  // namespace
