#include "vehicle/core/ground_materials.h"

#include "engine/audio/audio_clip.h"
#include "engine/objects/scene_object.h"
#include "engine/physics/physics_material.h"
#include "vehicle/core/asset_instance.h"
#include "vehicle/effects/wheel_slip_particles.h"

DESCRIBE(GroundMaterialFrictions) {
    Field("groundMaterial", &GroundMaterialFrictions::groundMaterial);
    Field("forwardStiffness", &GroundMaterialFrictions::forwardStiffness);
    Field("sidewaysStiffness", &GroundMaterialFrictions::sidewaysStiffness);
    Field("slip", &GroundMaterialFrictions::slip);
    Field("damp", &GroundMaterialFrictions::damp);
    Field("volume", &GroundMaterialFrictions::volume);
    Field("groundParticles", &GroundMaterialFrictions::groundParticles);
    Field("groundSound", &GroundMaterialFrictions::groundSound);
    Field("skidmark", &GroundMaterialFrictions::skidmark);
}
DESCRIBE(SplatmapIndexes) { Field("index", &SplatmapIndexes::index); }
DESCRIBE(TerrainFrictions) {
    Field("groundMaterial", &TerrainFrictions::groundMaterial);
    Field("splatmapIndexes", &TerrainFrictions::splatmapIndexes);
}
DESCRIBE(Torvex_GroundMaterials) {
    Field("frictions", &Torvex_GroundMaterials::frictions);
    Field("terrainFrictions", &Torvex_GroundMaterials::terrainFrictions);
}

const Ref<Torvex_GroundMaterials>& Torvex_GroundMaterials::Instance() {
    return AssetInstance<Torvex_GroundMaterials>("Torvex_GroundMaterials");
}

void Torvex_GroundMaterials::CheckWheelPrefabsForMissingScript() {
    for (const Ref<GroundMaterialFrictions>& ground : frictions)
        if (ground && ground->groundParticles) ground->groundParticles->GetOrAdd<Torvex_WheelSlipParticles>();
}
