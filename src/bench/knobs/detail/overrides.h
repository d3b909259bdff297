// What knobs put in place of the player's settings. The settings themselves stay; the scene is drawn as if they were others.
#pragma once

#include "engine/core.h"

class Camera;

// Below 0: as the settings say.
struct PostKnobs {
    int postOverride = -1, flareOverride = -1;  // off, on
    int cvOverride = -1, briOverride = -1;      // steps
    int fsrOverride = -1;

    void Apply() const;
    bool operator==(const PostKnobs&) const = default;
    static PostKnobs Now;
};
inline PostKnobs PostKnobs::Now;

// Distant scenery; 0: as the settings say.
struct VistaKnobs {
    int vistaOverride = -1;                  // -1: as the settings say
    float ddOverride = 0, vfarOverride = 0;  // m
    float fogdOverride = 0;

    void Apply() const;
    bool operator==(const VistaKnobs&) const = default;
    static VistaKnobs Now;
};
inline VistaKnobs VistaKnobs::Now;

void SetFar(float metres);  // the fog is as thick there as it was at the old end
void SetNear(float metres);
void SetFogDensity(float density);
float FogAtFar(const Ref<Camera>& camera);  // how much of a colour is left there; -1 without a camera
