/*
 * Feeds custom spotlights to the shaders through global arrays. Spots register with one manager
 * when enabled and leave it when disabled. Its Update writes the colours, angles, positions and
 * directions of the first ten with their count, and switches a shader keyword on while there are
 * spots.
 */
#include "cars/lighting/custom_spotlight.h"

#include "engine/objects/scene.h"
#include "engine/render/material.h"

DESCRIBE(CustomSpotlight) {
    FIELD(color);
    FIELD(intensity);
    FIELD(spotAngle);
    FIELD(innerSpotAngle);
    FIELD(range);
}
DESCRIBE(CustomSpotlightManager) {}

void CustomSpotlight::OnEnable() { CustomSpotlightManager::Instance()->Register(this); }

void CustomSpotlight::OnDisable() {
    // FindFirst rather than Instance(), which would make a new manager just for the spot to leave
    // it.
    if (const auto manager = Scenes::FindFirst<CustomSpotlightManager>()) manager->Unregister(this);
}

Ref<CustomSpotlightManager> CustomSpotlightManager::Instance() {
    if (const auto there = Scenes::FindFirst<CustomSpotlightManager>()) return there;
    const Ref<SceneObject> holder = SceneObject::Make("CustomSpotlightManager");
    Scenes::KeepAcrossScenes(*holder);
    return holder->Add<CustomSpotlightManager>();
}

void CustomSpotlightManager::Register(const Ref<CustomSpotlight>& spot) {
    if (!customSpotlights.Contains(spot)) customSpotlights.push_back(spot);
}

void CustomSpotlightManager::Update() {
    const size_t count = std::min<size_t>(customSpotlights.size(), MaxLightCount);
    // After the last spot has left, one more pass runs to write a count of 0 and turn the keyword
    // off.
    if (count == 0 && !keywordState) return;
    std::array<Vector4, MaxLightCount> colors, angles, positions, directions;
    for (size_t i = 0; i < count; ++i) {
        const CustomSpotlight& spot = *customSpotlights[i];
        const Color light = spot.color * spot.intensity;
        const Vector3 place = spot.transform->Position(), back = -spot.transform->Forward();
        colors[i] = {light.r, light.g, light.b, light.a};
        // The last value is the reciprocal of the angles' difference: 30 and 10 degrees give about
        // 1 / 20 = 0.05. The small addend keeps equal angles from dividing by zero.
        angles[i] = {spot.spotAngle, spot.innerSpotAngle, spot.range, 1 / (spot.spotAngle - spot.innerSpotAngle + 0.00001f)};
        positions[i] = {place.x, place.y, place.z, 1};
        directions[i] = {back.x, back.y, back.z, 1};
    }
    PropertyValues& globals = ShaderGlobals::Values();
    globals.SetArray("_CustomSpotlight_Colors", colors);
    globals.SetArray("_CustomSpotlight_Angles", angles);
    globals.SetArray("_CustomSpotlight_Positions", positions);
    globals.SetArray("_CustomSpotlight_Directions", directions);
    globals.SetFloat("_CustomSpotlight_Count", static_cast<float>(count));
    // The exchange stores the new state and returns the old one, so the keyword is set only when
    // it changes.
    if (std::exchange(keywordState, count > 0) != (count > 0))
        ShaderGlobals::SetKeyword("_CUSTOM_ADDITIONAL_LIGHTS", keywordState);
}
