/*
 * Drives shader properties of lens materials from Update and from tweens, and keeps the animators
 * disabled while they are hidden. TakeMaterial has to come before such writes, so Awake and Show
 * both go through Init. LensAnimator fades and trades places with its source picture, and every
 * way of hiding it ends in Finish. LensChevronAnimator has no fade, but a pulse can speed it up.
 * LensAnimationView works either of them through LensAnimatorBase.
 */
#include "ui/framework/effects/lens_animator.h"

#include "cars/catalogue/car_database.h"
#include "engine/render/material.h"
#include "engine/render/shader.h"
#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/tween.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/picture.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/events/car_system.h"

DESCRIBE(LensAnimatorBase) {
    FIELD(image).MayBeEmpty();
    FIELD(showing);
}
DESCRIBE(LensAnimator) {
    FIELD(source).MayBeEmpty();
    FIELD(fadeDuration);
    FIELD(colorDuration);
    FIELD(cyclePeriod);
}
DESCRIBE(LensChevronAnimator) {
    FIELD(bandsPerSecond);
    FIELD(pulseSpeedMultiplier);
    FIELD(pulseRiseDuration);
    FIELD(pulseHoldDuration);
    FIELD(pulseFallDuration);
}
DESCRIBE(LensAnimationView) {
    FIELD(lens).MayBeEmpty();
    FIELD(color);
    FIELD(pulseOnUpgrade);
}

namespace {
const PropertyId ColorId = "_Color", PhaseId = "_LensPhase", StrengthId = "_Strength";
const PropertyId ScrollId = "_Scroll", AspectId = "_Aspect";
}  // namespace

// Works on a copy, so that the values written here do not reach other pictures with the same
// material. True comes back on the first call alone, which lets Init do its setup once.
bool LensAnimatorBase::TakeMaterial() {
    if (material) return false;
    if (!image) image = Get<Picture>();
    material = image->GetMaterial()->Copy();
    image->SetMaterial(material);
    return true;
}

void LensAnimator::Init() {
    if (!TakeMaterial()) return;
    image->raycastTarget = image->maskable = false;
    currentColor = material->GetColor(ColorId);
    SetStrength(0);
    if (showing) return;
    image->SetEnabled(false);
    SetEnabled(false);
}

void LensAnimator::Show(Color color) {
    Init();
    TweenColor(color);
    if (std::exchange(showing, true)) return;
    SetEnabled(true);
    SyncSource();
    Fade(1);
}

void LensAnimator::Hide() {
    if (!std::exchange(showing, false)) return;
    if (IsActiveAndEnabled() && strength > 0) Fade(0);
    else Finish();
}

void LensAnimator::Update() {
    // A full turn takes cyclePeriod: at 60 s, half a second adds about 0.052. The floor of 1 s
    // also keeps a period of 0 from dividing.
    phase = Repeat(phase + Time::UnscaledDelta() * 2 * kPi / std::max(cyclePeriod, 1.f), 2 * kPi);
    material->SetFloat(PhaseId, phase);
    SyncSource();
}

// If it is disabled while fading out, the source would stay hidden, so the end state is set at
// once.
void LensAnimator::OnDisable() {
    if (showing) return;
    if (colorTween) colorTween->Kill();
    Finish();
}

void LensAnimator::OnDestroy() {
    if (source) source->SetShown(true);
}

void LensAnimator::SetStrength(float next) { material->SetFloat(StrengthId, strength = next); }
void LensAnimator::SetColor(Color next) { material->SetColor(ColorId, currentColor = next); }

void LensAnimator::TweenColor(Color target) {
    if (target == currentColor) return;
    if (colorTween) colorTween->Kill();
    if (strength <= 0) return SetColor(target);
    colorTween = TweenValue(currentColor, target, colorDuration, [this](Color now) { SetColor(now); });
    colorTween->SetEase(Ease::InOutSine)->SetUnscaled()->BindTo(this);
}

// Starts from the present strength, so turning round midway does not jump. showing is read when
// the tween ends: after a fade in it is true, and Finish is left out.
void LensAnimator::Fade(float target) {
    if (fadeTween) fadeTween->Kill();
    fadeTween = TweenValue(strength, target, fadeDuration, [this](float now) { SetStrength(now); });
    fadeTween->SetEase(Ease::InOutSine)->SetUnscaled()->BindTo(this)->Then([this] {
        if (!showing) Finish();
    });
}

void LensAnimator::Finish() {
    Init();
    if (fadeTween) fadeTween->Kill();
    SetStrength(0);
    if (image) image->SetEnabled(false);
    if (source) source->SetShown(true);
    SetEnabled(false);
}

// Runs every frame, so changes of the source's sprite and colour carry over. The source is hidden
// only when the image has a sprite to draw in its stead.
void LensAnimator::SyncSource() {
    if (!source) return image->SetEnabled(true);
    if (image->GetSprite() != source->GetSprite()) {
        image->SetSprite(source->GetSprite());
        image->SetKeepsAspect(source->KeepsAspect());
    }
    image->SetColor(source->GetColor());
    image->SetEnabled(static_cast<bool>(image->GetSprite()));
    source->SetShown(!image->GetSprite());
}

void LensChevronAnimator::Init() {
    if (!TakeMaterial()) return;
    UpdateAspect();
    if (!showing) SetEnabled(false);
}

void LensChevronAnimator::Show(Color) {
    Init();
    showing = true;
    SetEnabled(true);
    UpdateAspect();
}

void LensChevronAnimator::Hide() {
    showing = false;
    KillPulse();
    SetEnabled(false);
}

// A pulse during a pulse starts afresh from 1. With the defaults the speed rises to 140 times,
// holds and falls back within 1 s.
void LensChevronAnimator::Pulse() {
    if (!showing) return;
    KillPulse();
    const auto setSpeed = [this](float now) { speedMultiplier = now; };
    pulse = NewSequence();
    pulse->Append(TweenValue(1.f, pulseSpeedMultiplier, pulseRiseDuration, setSpeed)->SetEase(Ease::OutQuad));
    pulse->AppendInterval(pulseHoldDuration);
    pulse->Append(TweenValue(pulseSpeedMultiplier, 1.f, pulseFallDuration, setSpeed)->SetEase(Ease::OutCubic));
    pulse->SetUnscaled()->BindTo(this);
}

void LensChevronAnimator::KillPulse() {
    if (pulse) std::exchange(pulse, nullptr)->Kill();
    speedMultiplier = 1;
}

void LensChevronAnimator::Update() {
    // At the height of a default pulse, 0.125 * 140 makes 17.5 bands a second: 0.29 in a frame of
    // 1/60 s, but 0.58 in one of 1/30 s, which is cut to 0.45.
    scroll = Repeat(scroll + std::min(Time::UnscaledDelta() * bandsPerSecond * speedMultiplier, MaxBandsPerFrame), 1);
    material->SetFloat(ScrollId, scroll);
}

void LensChevronAnimator::UpdateAspect() {
    const Vector2 size = Place().Size();
    // The size may change before Init has made the material, and a height of 0 gives no ratio.
    if (material && size.y > 0) material->SetFloat(AspectId, size.x / size.y);
}

void LensAnimationView::OnEnableInit() {
    QuenbrelUIComponent::OnEnableInit();
    if (!lens) return;
    lens->Show(color);
    if (pulseOnUpgrade)
        subscriptions.Add(Quenbrel::CarSystem::EventManager::OnCarUpgraded, Bind<&LensAnimationView::OnCarUpgraded>(this));
}

void LensAnimationView::OnDisableInit() {
    QuenbrelUIComponent::OnDisableInit();
    if (!lens) return;
    subscriptions.Clear();
    lens->Hide();
}
