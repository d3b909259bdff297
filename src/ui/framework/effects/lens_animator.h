// Lenses: moving patterns over a picture that draw the eye to it. They go on while the game stands still.
#pragma once

#include "engine/ui/rect_transform.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "ui/framework/core/view_components.h"

class CarDatabase_SO;
class Material;
class Picture;
class Sequence;
class Tween;

class LensAnimatorBase : public ScreenComponent {
public:
    Ref<Picture> image;    // empty: that of its own object; it gets a copy of its material
    bool showing = false;  // or fading in

    virtual void Show(Color color) = 0;
    virtual void Hide() = 0;
    virtual void Pulse() {}

protected:
    bool TakeMaterial();  // false when that was done before
    Ref<Material> material;
};

// A sheen that takes over the look of another picture.
class LensAnimator : public LensAnimatorBase {
public:
    Ref<Picture> source;          // is not drawn while the lens is
    float fadeDuration = 0.45f;   // s
    float colorDuration = 0.35f;  // s
    float cyclePeriod = 60;       // s

    void Show(Color color) override;
    void Hide() override;

    void Awake() { Init(); }
    void Update();
    void OnDisable();
    void OnDestroy();

private:
    void Init();
    void SetStrength(float next);
    void SetColor(Color next);
    void TweenColor(Color target);
    void Fade(float target);
    void Finish();
    void SyncSource();

    Ref<Tween> fadeTween, colorTween;
    float strength = 0;  // 0 to 1
    float phase = 0;     // 0 to 2 pi
    Color currentColor;
};

// Chevrons that scroll, and rush on for a moment at a pulse.
class LensChevronAnimator : public LensAnimatorBase, public RectListener {
public:
    static constexpr float MaxBandsPerFrame = 0.45f;  // more would seem to run backward

    float bandsPerSecond = 0.125f;
    float pulseSpeedMultiplier = 140;
    float pulseRiseDuration = 0.1f, pulseHoldDuration = 0.4f, pulseFallDuration = 0.5f;  // s

    void Show(Color color) override;
    void Hide() override;
    void Pulse() override;

    void Awake() { Init(); }
    void Update();
    void OnRectSizeChanged() override { UpdateAspect(); }

private:
    void Init();
    void KillPulse();
    void UpdateAspect();

    Ref<Sequence> pulse;
    float scroll = 0;  // 0 to 1
    float speedMultiplier = 1;
};

// Shows a lens for as long as its screen is shown.
class LensAnimationView : public QuenbrelUIComponent {
public:
    Ref<LensAnimatorBase> lens;
    Color color{0, 0, 0, 0.25f};
    bool pulseOnUpgrade = false;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnCarUpgraded(Ref<CarDatabase_SO>, CarUpgradeType) { lens->Pulse(); }
    Subscriptions subscriptions{this};
};
