#include "ui/framework/effects/attention_fx.h"

#include "engine/math/random.h"
#include "engine/render/material.h"
#include "engine/render/shader.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/selectable.h"
#include "engine/ui/sprite.h"
#include "ui/framework/effects/attention_graphics.h"

DESCRIBE(UIAttentionFx) {
    FIELD(profile);
    FIELD(sheenMaterial);
    FIELD(glintArea).MayBeEmpty();
    FIELD(isolateCanvas);
    FIELD(requireInteractable);
    Operation("PlayNow", &Self::PlayNow);
}

namespace {

const PropertyId kAttentionAnim = "_Anim", kAttentionComet = "_Comet";

Ref<SceneObject> MakeFxLayer(std::string name, const SceneObject& parent) {
    const Ref<RectTransform> rect = RectTransform::Make(std::move(name), parent.transform);
    rect->SetAt(RectAt::Fill);
    rect->SetInsets({});
    rect->object->layer = parent.layer;
    return rect->object;
}

Vector2 PointIn(Rect area, Vector2 share) { return {area.x + area.width * share.x, area.y + area.height * share.y}; }

// By chance within the part of the area, and clear of the others if that can be had.
Vector2 FreePoint(Rect area, Rect part, const List<Vector2>& others, float leastDistance) {
    Vector2 point;
    for (int tries = 0; tries <= 30; ++tries) {
        point = PointIn(area, PointIn(part, {Random::Value(), Random::Value()}));
        if (std::ranges::none_of(others, [&](Vector2 other) { return Distance(point, other) < leastDistance; })) break;
    }
    return point;
}

}  // namespace

void UIAttentionFx::Build() {
    if (sheen || !profile || !sheenMaterial) return;
    if (requireInteractable) selectable = Get<Selectable>();
    if (isolateCanvas && profile->bigShow.punch && !Get<Canvas>()) {
        object->Add<Canvas>();
        if (std::ranges::any_of(GetAllInChildren<Graphic>(true), &Graphic::raycastTarget)) object->Add<Raycaster>();
    }

    const Ref<SceneObject> fxRoot = MakeFxLayer("Attention Fx", *object);
    fxRoot->Add<Canvas>();
    fxRoot->Add<LayoutElement>()->ignoreLayout = true;
    material = sheenMaterial->Copy();
    material->name += " (Instance)";
    sheen = MakeFxLayer("Sheen", *fxRoot)->Add<UIAttentionSheen>();
    sheen->SetMaterial(material);
    sheen->SetShown(false);
    sheen->raycastTarget = false;
    if (!profile->bigShow.HasParticles() && !profile->smallShow.HasParticles()) return;
    particles = MakeFxLayer("Particles", *fxRoot)->Add<UIAttentionParticles>();
    particles->SetTexture(profile->AnySprite());
    particles->raycastTarget = false;
}

void UIAttentionFx::OnEnable() {
    Build();
    wasVisible = false;
    parentCanvases.clear();
}

void UIAttentionFx::OnDisable() { StopShow(); }

void UIAttentionFx::PlayNow() {
    if (!IsActiveAndEnabled() || !sheen) return;
    showIndex = 0;
    wasVisible = true;
    StopShow();
    StartShow();
}

bool UIAttentionFx::IsVisible() const {
    return std::ranges::all_of(parentCanvases, [](const Ref<Canvas>& canvas) { return canvas && canvas->IsEnabled(); }) &&
           (!selectable || selectable->IsInteractable()) && CanvasGroup::AlphaAt(Place()) >= 0.9f;
}

void UIAttentionFx::Update() {
    if (!sheen) return;
    // Not earlier: a view adds its canvas when it wakes.
    if (parentCanvases.empty())
        for (Transform* at = transform; at; at = at->Parent())
            if (Ref<Canvas> canvas = at->Get<Canvas>()) parentCanvases.push_back(canvas);
    if (!IsVisible()) {
        if (std::exchange(wasVisible, false)) StopShow();
        return;
    }
    const double now = Time::UnscaledNow();
    if (!std::exchange(wasVisible, true)) {
        showIndex = 0;
        nextShowAt = now + profile->firstDelay;
    }
    if (!show && now < nextShowAt) return;
    if (!show) StartShow();

    const auto time = static_cast<float>(now - showStart);
    Animate(time);
    if (particles) particles->Tick(now);
    if (time >= profile->LengthOf(*show) && !(particles && particles->HasAlive())) EndShow();
}

void UIAttentionFx::StartShow() {
    show = profile->IsBigShow(showIndex++) ? &profile->bigShow : &profile->smallShow;
    nextGlint = 0;
    burstDone = false;
    showStart = Time::UnscaledNow();
    nextShowAt = showStart + std::max(profile->interval, 0.5f);
    baseScale = transform->LocalScale();
    SetStaticShaderValues();
    sheen->SetShown(true);
}

void UIAttentionFx::SetStaticShaderValues() {
    const UIAttentionFxProfile_SO& look = *profile;
    const Vector2 size = Place().Size();
    const float width = std::max(size.x, 1.f);
    material->SetVector("_RectSize", {size.x, size.y, 0, 0});
    material->SetVector("_Band", {width * look.wideWidth, width * look.bandGap, width * look.narrowWidth,
                                  std::max(width * look.bandSoftness, 0.01f)});
    material->SetVector("_BandAlpha", {look.wideAlpha, look.narrowAlpha, -std::tan(look.sheenAngle * kToRadians), 0});
    material->SetVector("_Frame", {look.cornerRadius, look.frameLineWidth, look.frameGlowSize, look.frameGlowAlpha});
    material->SetColor("_BandColor", look.bandColor);
    material->SetColor("_FrameColor", look.frameColor);
    material->SetVector("_CometGlow", {look.frameRunGlowSize, look.frameRunGlowAlpha, look.edgeCatch, look.edgeCatchWidth});
    material->SetVector("_Shape", {std::max(look.hexTipInset, 0.f), 0, 0, 0});
    material->SetVector(kAttentionComet, {});
    sheen->SetPadding(3 * std::max(look.frameGlowSize, look.frameRunGlowSize));
}

void UIAttentionFx::Animate(float time) {
    while (nextGlint < show->glints.Count() && time >= show->glints[nextGlint].time) EmitGlint(show->glints[nextGlint++]);
    if (show->burst && time >= show->burstTime && !std::exchange(burstDone, true)) EmitBurst();

    const float punch = show->punch ? profile->PunchAt(time - show->punchTime) : 1;
    if (std::exchange(scaled, punch != 1) || scaled) transform->SetLocalScale(baseScale * punch);

    Vector4 anim{.z = show->flash ? profile->FlashAt(time - show->flashTime) : 0};
    if (const float since = time - show->sheenTime; since >= 0 && since < show->sheenDuration) {
        anim.x = SmoothStep(0, 1, since / show->sheenDuration);
        anim.y = show->sheenStrength;
    }
    material->SetVector(kAttentionAnim, anim);
    if (show->frameRun) material->SetVector(kAttentionComet, profile->CometAt(time - show->frameRunTime, show->frameRunDuration));
}

void UIAttentionFx::EmitGlint(const UIAttentionFxProfile_SO::GlintEvent& glint) {
    const RectTransform& area = glintArea ? *glintArea : particles->Place();
    const Vector2 point = PointIn(area.GetRect(), {Clamp01(glint.point.x), Clamp01(glint.point.y)});
    const Vector3 at = particles->transform->ToLocal(area.ToWorld({point.x, point.y, 0}));
    particles->EmitGlint({.sprite = profile->glintSprite,
                          .position = {at.x, at.y},
                          .size = glint.size * Place().Size().y,
                          .start = showStart + glint.time,
                          .life = profile->glintLife,
                          .color = profile->glintColor});
}

void UIAttentionFx::EmitBurst() {
    const UIAttentionFxProfile_SO& look = *profile;
    const Rect area = particles->GetRect();
    List<Vector2> spawnPoints;
    List<Ref<Sprite>> usedSprites;
    for (int i = 0; i < show->burstCount; ++i) {
        const Vector2 point = FreePoint(area, look.spawnArea, spawnPoints, look.minDistance * area.height);
        Ref<Sprite> sprite = i == 0 && look.firstEmoji ? look.firstEmoji : look.PickEmoji();
        for (int tries = 0; tries < 4 && usedSprites.Contains(sprite); ++tries) sprite = look.PickEmoji();
        spawnPoints.push_back(point);
        usedSprites.push_back(sprite);
        const float drift =
            look.outward > 0 ? (point.x - area.Center().x) * look.outward : area.height * Random::Range(-0.03f, 0.03f);
        particles->EmitPop({.sprite = sprite,
                            .position = point,
                            .size = area.height * Random::Range(look.emojiSize.x, look.emojiSize.y),
                            .start = showStart + show->burstTime + look.stagger * static_cast<float>(i),
                            .life = look.emojiLife,
                            .rise = area.height * Random::Range(look.rise.x, look.rise.y),
                            .drift = drift,
                            .tilt = Random::Range(-look.maxRotation, look.maxRotation)});
    }
}

void UIAttentionFx::EndShow() {
    show = nullptr;
    if (sheen) sheen->SetShown(false);
    material->SetVector(kAttentionAnim, {});
    material->SetVector(kAttentionComet, {});
    if (nextShowAt <= Time::UnscaledNow()) nextShowAt = Time::UnscaledNow() + 0.5;
}

void UIAttentionFx::StopShow() {
    if (std::exchange(scaled, false)) transform->SetLocalScale(baseScale);
    if (particles) particles->Clear();
    if (show) EndShow();
}
