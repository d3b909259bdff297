/*
 * Swaps the held environment's reflection for the track's cube while enabled, and puts the old one
 * back afterwards.
 */
#include "foundation/graphics/track_default_reflection.h"

#include "engine/render/cube_texture.h"
#include "engine/render/light.h"

DESCRIBE(TrackDefaultReflection) {
    Order(1);  // after the environment that comes with it
    FIELD(cube).MayBeEmpty();
    FIELD(intensity);
}

void TrackDefaultReflection::OnEnable() {
    if (!cube) return;
    environment = Environment::Holding();
    if (environment) {
        previousCube = std::exchange(environment->reflection, cube);
        previousIntensity = std::exchange(environment->reflectionIntensity, intensity);
    }
    // Set before the event, so that listeners asking Active() get the new answer.
    applied = active = true;
    ActiveChanged(true);
}

void TrackDefaultReflection::OnDisable() {
    // Without a cube OnEnable changed nothing, so there is nothing to restore or announce.
    if (!std::exchange(applied, false)) return;
    if (environment) {
        environment->reflection = std::exchange(previousCube, nullptr);
        environment->reflectionIntensity = previousIntensity;
    }
    active = false;
    ActiveChanged(false);
}
