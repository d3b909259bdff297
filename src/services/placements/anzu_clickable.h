#pragma once

#include "engine/assets/layer_set.h"
#include "foundation/init/mono_init.h"

class AdSurface;
class InputCarController;
class Material;
class Renderer;
struct InputContext;

// Lets the player open an advert in the scene by holding a finger or the mouse on it, while an overlay fills.
class AnzuClickable : public MonoInit_Base {
public:
    LayerSet targetLayer;
    float holdDuration = 1;        // s
    Ref<Renderer> targetRenderer;  // the overlay; its material has "_FillAmount"
    Ref<AdSurface> anzuAd;
    Ref<Transform> ClickHereParent;  // the hint, which pulses

    bool RaycastToSelf(Vector2 screenPosition) const;
    void SetAlpha(float fill);
    void SetAlphaInstant(float fill) { SetAlpha(currentAlpha = fill); }

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void Update();

private:
    void ShowOffer(bool on);
    void OnPointerDown(const InputContext&);
    void OnPointerUp(const InputContext&);
    Routine Hold();
    void OnHoldComplete();
    void FillTowards(float target, float seconds);
    Routine Fill(float target, float seconds);
    Routine PulseHint();

    Ref<InputCarController> input;  // while it is enabled
    RunningRoutine holdRoutine, alphaRoutine, pulseRoutine;
    Ref<Material> squareFillMaterial;
    bool isClickable = false;  // as the advert was seen last
    float currentAlpha = 0;    // how full the overlay is
    float elapsed = 0;         // s for which it has been held
    Vector3 clickHereInitialScale;  // in the world
};
