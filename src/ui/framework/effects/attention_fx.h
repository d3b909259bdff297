#pragma once

#include "engine/ui/rect_transform.h"
#include "ui/framework/effects/attention_fx_profile.h"

class Canvas;
class Material;
class Selectable;
class UIAttentionParticles;
class UIAttentionSheen;

// Lets a control call for attention every few seconds, while it is seen and can be used; also while the game stands still.
class UIAttentionFx : public ScreenComponent {
public:
    Ref<UIAttentionFxProfile_SO> profile;  // without it, or without the material, nothing happens
    Ref<Material> sheenMaterial;
    Ref<RectTransform> glintArea;  // empty: the control
    bool isolateCanvas = true;     // so that a punch does not build the whole screen anew
    bool requireInteractable = true;

    void PlayNow();  // the big show
    bool IsPlaying() const { return show != nullptr; }

    void OnEnable();
    void OnDisable();
    void Update();

private:
    using Show = UIAttentionFxProfile_SO::Show;

    void Build();
    bool IsVisible() const;
    void StartShow();
    void SetStaticShaderValues();
    void Animate(float time);
    void EmitGlint(const UIAttentionFxProfile_SO::GlintEvent& glint);
    void EmitBurst();
    void EndShow();
    void StopShow();

    Ref<UIAttentionSheen> sheen;          // once it is built
    Ref<UIAttentionParticles> particles;  // only when a show has some
    Ref<Material> material;
    Ref<Selectable> selectable;
    List<Ref<Canvas>> parentCanvases;

    bool wasVisible = false;
    const Show* show = nullptr;  // that plays
    int showIndex = 0;
    double showStart = 0, nextShowAt = 0;  // unscaled time
    int nextGlint = 0;
    bool burstDone = false;
    Vector3 baseScale = Vector3::One();
    bool scaled = false;
};
