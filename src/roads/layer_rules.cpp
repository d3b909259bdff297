// Tells the physics at the start which layers pass through each other.
#include "engine/app/loop.h"
#include "engine/assets/asset.h"
#include "engine/assets/content.h"
#include "engine/physics/physics.h"

namespace {

constexpr int kLayerCount = 32;

void ApplyLayerRules() {
    const Json rules = ReadContentJson(Assets::FileOf("layer_rules", ".json"));
    for (const Json::Member& rule : rules["passThrough"].Members())
        for (const Json& other : rule.value.Items()) Physics::IgnoreLayers(LayerNamed(rule.name), LayerNamed(other.AsText()));
    for (const Json::Member& rule : rules["meetOnly"].Members()) {
        uint32_t met = 0;
        for (const Json& other : rule.value.Items()) met |= LayerMask({other.AsText()});
        for (int layer = 0; layer < kLayerCount; ++layer)
            if (!(met >> layer & 1)) Physics::IgnoreLayers(LayerNamed(rule.name), layer);
    }
}

const AtStart applyLayerRules(StartMoment::BeforeFirstScene, &ApplyLayerRules);

}  // namespace
