// The copies of a car's lamp materials: how they are made, and what the steady ones show.
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_profile.h"

namespace {

constexpr int kQueueOverGlass = 3001;

const LampGradientSettings& GradientOf(const CarLightProfile_SO& profile, int steadyLamp) {
    return *std::array{&profile.headlightGradient, &profile.tailLightGradient, &profile.brakeLightGradient}.at(steadyLamp);
}

void ShineEvenly(Material& lamp, const CarLightProfile_SO& profile) {
    lamp.SetShader(profile.gradientShader);
    lamp.SetVector("_LampGradientChannel", {});
    lamp.SetFloat("_LampEdgeBrightness", 1);
    lamp.SetFloat("_LampGrazingAngleDimming", 0);
}

}  // namespace

List<LampMaterialSlot> CarLightController::AllTailLightSlots() const {
    List<LampMaterialSlot> all = tailLightSlots;
    for (const auto* slots : {&leftSignalTailSlots, &rightSignalTailSlots}) all.insert(all.end(), slots->begin(), slots->end());
    return all;
}

void CarLightController::BindMaterials() {
    if (initialized || !profile) return;
    PushSignalBlinkGlobal();
    hasGradient = {};
    sequentialBound = WantsSequential();

    BindSteadyLamp(Head, headlightSlots, "headlight");
    BindSteadyLamp(Tail, tailLightSlots, "tail light");
    BindSteadyLamp(Brake, brakeLightSlots, "brake light");
    if (copies[Brake]) brakeLightBaseColor = copies[Brake]->GetColor("_BaseColor");
    BindSignalLamp(LeftSignal, leftSignalSlots, "left signal");
    BindSignalLamp(RightSignal, rightSignalSlots, "right signal");
    BindSignalLamp(LeftHead, leftSignalHeadSlots, "left signal head");
    BindSignalLamp(RightHead, rightSignalHeadSlots, "right signal head");
    BindSignalLamp(LeftTail, leftSignalTailSlots, "left signal tail");
    BindSignalLamp(RightTail, rightSignalTailSlots, "right signal tail");

    bloomTier = IsBloomTier();
    initialized = true;
    Apply();
}

void CarLightController::BindSteadyLamp(Lamp lamp, const List<LampMaterialSlot>& slots, std::string_view label) {
    if (!(copies[lamp] = originals.PutOneCopy(slots, label))) return;
    Material& copy = *copies[lamp];
    copy.SetKeyword("_EMISSION", true);
    for (const std::string& keyword : profile->keywordsToDisable) copy.SetKeyword(keyword, false);

    const bool takesBaseMap = emissionMapSource == EmissionMapSource::BaseMap ||
                              (emissionMapSource == EmissionMapSource::Profile && profile->useBaseMapAsEmissionMap);
    if (takesBaseMap && !copy.GetTexture("_EmissionMap") && copy.Has("_BaseMap"))
        copy.SetTexture("_EmissionMap", copy.GetTexture("_BaseMap"));

    const bool carriesSignal = lamp == Tail && sequentialBound && sequentialTailSteps.x > 0;
    if (!BindGradient(lamp) && carriesSignal) ShineEvenly(copy, *profile);
}

void CarLightController::BindSignalLamp(Lamp lamp, const List<LampMaterialSlot>& slots, std::string_view label) {
    if (slots.empty()) return;
    if (!profile->gradientShader)
        return LogWarning(Format("[CarLightController] {0}: profile '{1}' has no Lamp Lit shader; turn signals stay off.",
                                 object->name, profile->name));
    if (!(copies[lamp] = originals.PutOneCopy(slots, label))) return;
    ShineEvenly(*copies[lamp], *profile);
    copies[lamp]->SetTexture("_EmissionMap", {});
    if (lamp >= LeftTail) BindGradient(lamp);
}

// Signals inside the tail lights share their gradient.
bool CarLightController::BindGradient(Lamp lamp) {
    const int type = lamp <= Brake ? lamp : Tail;
    if (!profile->gradientShader || !HasGradientMask() || !GradientOf(*profile, type).enabled) return false;
    constexpr Vector4 kChannels[] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
    Material& copy = *copies[lamp];
    copy.SetShader(profile->gradientShader);
    copy.SetTexture("_LampGradientMask", gradientMask);
    copy.SetVector("_LampGradientMaskU", gradientMaskProjection[2 * type]);
    copy.SetVector("_LampGradientMaskV", gradientMaskProjection[2 * type + 1]);
    copy.SetVector("_LampGradientChannel", kChannels[type]);
    return hasGradient[lamp] = true;
}

void CarLightController::Apply() {
    if (!initialized) return;
    lightsOff = false;
    const TierBrightness& tier = profile->GetTier(bloomTier);
    const float boost = bloomTier && highBeamLit ? profile->HighBeam().lampBoostBloom : 1;
    const Color head = profile->headlightColor * (tier.headlight * boost);
    const Color tail = braking ? tier.tailLightBrakeColor * (tier.tailLight * tier.tailLightBrakeMultiplier)
                               : profile->tailLightColor * tier.tailLight;
    const Color brake = profile->brakeLightColor * (braking ? tier.brakeLightOn : tier.brakeLightIdle);
    for (const auto& [lamp, light] : {std::pair{Head, head}, {Tail, tail}, {Brake, brake}})
        if (copies[lamp]) copies[lamp]->SetColor("_EmissionColor", light);
    if (copies[Brake] && copies[Brake]->Has("_BaseColor"))
        copies[Brake]->SetColor(
            "_BaseColor", braking && profile->brakeLightTintsBaseColor ? profile->brakeLightBaseColorOn : brakeLightBaseColor);
    ApplySignals(head, tail);
    ApplySequence();

    const LampOverGlassMode mode = profile->drawLampsOverGlass;
    const bool isOverGlass = mode == LampOverGlassMode::Always || (mode == LampOverGlassMode::NoBloomTiers && !bloomTier);
    for (const Ref<Material>& copy : copies)
        if (copy) copy->SetQueue(isOverGlass ? kQueueOverGlass : -1);
    ApplyGradients();
    ApplySiren();
}

void CarLightController::ApplyGradients() {
    for (int lamp = 0; lamp < LampCount; ++lamp) {
        if (!hasGradient[lamp]) continue;
        const LampGradientSettings& gradient = GradientOf(*profile, lamp <= Brake ? lamp : Tail);
        copies[lamp]->SetFloat("_LampEdgeBrightness", gradient.edgeBrightness);
        copies[lamp]->SetFloat("_LampFullBrightCore", gradient.fullBrightCore);
        copies[lamp]->SetFloat("_LampFalloffCurve", gradient.falloffCurve);
        copies[lamp]->SetFloat("_LampGrazingAngleDimming", gradient.grazingAngleDimming);
    }
}

void CarLightController::SetLightsOff(bool off) {
    if (!initialized || !off) return Apply();
    lightsOff = true;
    for (const Lamp lamp : {Head, Tail, Brake})
        if (copies[lamp]) copies[lamp]->SetColor("_EmissionColor", Color::Black());
    ApplySignals(Color::Black(), Color::Black());
    if (copies[Tail]) copies[Tail]->SetVector("_LampSeqTail", {});
}
