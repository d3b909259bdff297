#include "vehicle/damage_fx/lights/rainbow_emission.h"

#include "engine/render/renderer.h"

DESCRIBE(Torvex_RainbowEmission) {
    FIELD(targetName);
    FIELD(cycleSpeed);
    FIELD(intensity);
}

void Torvex_RainbowEmission::Start() {
    const Ref<SceneObject> target = Scenes::FindObject(targetName);
    const Ref<Renderer> renderer = target ? target->Get<Renderer>() : nullptr;
    if (renderer) targetMaterial = renderer->OwnMaterial();
    if (targetMaterial) return targetMaterial->SetKeyword("_EMISSION", true);
    LogWarning("Torvex_RainbowEmission: the object '" + targetName + (target ? "' has no renderer." : "' was not found."));
    SetEnabled(false);
}

void Torvex_RainbowEmission::Update() {
    hue = Repeat(hue + cycleSpeed * Time::Delta(), 1);
    if (targetMaterial) targetMaterial->SetColor("_EmissionColor", (FromHsv(hue, 1, 1) * intensity).WithAlpha(1));
}
