/*
 * Publishes the clear coat's extra reflection as a shader global; an override of 0 also replaces a
 * race's 0.08.
 */
#include "cars/car_paint_presets.h"

#include "engine/render/material.h"

void CarPaintPresets::ApplyCoatF0Extra(bool raceScene) {
    const float extra = coatF0ExtraOverride >= 0 ? coatF0ExtraOverride : raceScene ? 0.08f : 0;
    ShaderGlobals::Values().SetFloat("_CarPaintCoatF0Extra", extra);
}
