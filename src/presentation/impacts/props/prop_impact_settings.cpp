#include "presentation/impacts/props/prop_impact_settings.h"

#include "presentation/impacts/props/prop_impact_manager.h"

DESCRIBE_ENUM(PropDisarmMode, DestroyRigidbody, KeepAsleep);
DESCRIBE_ENUM(PropRestoreMode, DistanceBehind, RaceRestartOnly, Never);
DESCRIBE(PropImpactSettings_SO) {
    FIELD(systemEnabled);
    FIELD(aiCarsCanTrigger);
    FIELD(armRadius);
    FIELD(disarmRadiusMultiplier);
    FIELD(gridCellSize);
    FIELD(armCheckInterval);
    FIELD(maxArmedBodies);
    FIELD(maxArmsPerTick);
    FIELD(maxDisarmsPerTick);
    FIELD(disarmMode);
    FIELD(escapeSpeedFactor);
    FIELD(escapeLateralFraction);
    FIELD(ignoreSweepContacts);
    FIELD(despawnBehindDistance);
    FIELD(restoreMode);
    FIELD(restoreDistance);
    FIELD(carPenaltyBudgetKmhPerSecond);
    FIELD(propLayerName);
}

PropImpactSettings_SO& PropImpactSettings_SO::Instance() {
    static Ref<PropImpactSettings_SO> instance;
    if (!instance) instance = Assets::Load<PropImpactSettings_SO>(ResourceName);
    if (!instance) {
        LogWarning("[PropImpact] Resources/PropImpactSettings_SO not found. Falling back to default settings.");
        instance = New<PropImpactSettings_SO>();
        instance->name = "PropImpactSettings_SO (Runtime Default)";
    }
    return *instance;
}

void PropImpactSettings_SO::SetIgnoreSweepContacts(bool on) {
    ignoreSweepContacts = on;
    PropImpactManager::ApplySweepSetting();
}
