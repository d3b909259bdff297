// Distant scenery: the layer "Vista" is seen up to the horizon, everything else only as far as the detail distance.
#pragma once

#include "engine/core/object.h"

class Camera;
struct ResolvedGraphicsSettings;

class VistaApplier {
public:
    static constexpr const char* LayerName = "Vista";
    static constexpr int LayerCount = 32;
    using Distances = std::array<float, LayerCount>;  // m, by layer; 0: as far as the camera sees

    static int VistaLayer();  // -1 when there is none
    static bool IsActive(const ResolvedGraphicsSettings& resolved);
    static void FillDistances(Distances& distances, bool on, float detailDistance, int vistaLayer);
    static void Apply(const Ref<Camera>& camera, const ResolvedGraphicsSettings& resolved);  // the camera may be empty
};
