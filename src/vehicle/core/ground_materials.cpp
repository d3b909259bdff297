#include "vehicle/core/ground_materials.h"

#include "engine/audio/audio_clip.h"
#include "engine/objects/scene_object.h"
#include "engine/physics/physics_material.h"
#include "vehicle/core/asset_instance.h"
#include "vehicle/effects/wheel_slip_particles.h"

DESCRIBE(GroundMaterialFrictions) {
    FIELD(groundMaterial);
    FIELD(forwardStiffness);
    FIELD(sidewaysStiffness);
    FIELD(slip);
    FIELD(damp);
    FIELD(volume);
    FIELD(groundParticles);
    FIELD(groundSound);
    FIELD(skidmark);
}
DESCRIBE(SplatmapIndexes) { FIELD(index); }
DESCRIBE(TerrainFrictions) {
    FIELD(groundMaterial);
    FIELD(splatmapIndexes);
}
DESCRIBE(Torvex_GroundMaterials) {
    FIELD(frictions);
    FIELD(terrainFrictions);
}

const Ref<Torvex_GroundMaterials>& Torvex_GroundMaterials::Instance() {
    return AssetInstance<Torvex_GroundMaterials>("Torvex_GroundMaterials");
}

void Torvex_GroundMaterials::CheckWheelPrefabsForMissingScript() {
    for (const Ref<GroundMaterialFrictions>& ground : frictions)
        if (ground && ground->groundParticles) ground->groundParticles->GetOrAdd<Torvex_WheelSlipParticles>();
}
