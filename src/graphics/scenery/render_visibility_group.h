// For who makes content: says in which cameras and reflections everything below it belongs. The game itself calls neither tool.
#pragma once

#include "engine/render/renderer.h"

class RenderVisibilityGroup : public Component {
public:
    std::string role;  // why there is this group
    int targetLayer = 0;
    bool applyLayerToChildren = true;
    Ref<Transform> reflectionProbeAnchor;  // from where they take their probe
    bool applyAnchorToChildren = false;
    ReflectionProbeUsage probeUsage = ReflectionProbeUsage::Simple;
    bool applyProbeUsageToChildren = false;

    struct Findings {
        int layerMismatches = 0, anchorMismatches = 0, rendererCount = 0;  // a wrong use of probes counts as one of the anchor
    };
    Findings Audit() const;  // of its own object and all below it, inactive ones too
    int Apply();             // answers how many changes it has made
};
