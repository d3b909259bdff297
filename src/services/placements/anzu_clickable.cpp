/*
 * Runs the hold that opens the advert: a press that lands on this object starts Hold, which counts
 * elapsed up to holdDuration and then calls Interact. Update mirrors the advert's isClickable and
 * shows or hides overlay and hint when it changes. The look has its own routines: FillTowards
 * stops the running fill before it starts another, so two fills never compete for currentAlpha,
 * and PulseHint swings the hint's size.
 */
#include "services/placements/anzu_clickable.h"

#include "engine/input/device.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/services/in_game_ads.h"
#include "engine/time/clock.h"
#include "foundation/helpers/pointer_over_ui_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/input/input_car_controller.h"

DESCRIBE(AnzuClickable) {
    FIELD(targetLayer);
    FIELD(holdDuration);
    FIELD(targetRenderer);
    FIELD(anzuAd);
    FIELD(ClickHereParent);
}

namespace {

constexpr float kReach = 100;                            // m
constexpr float kFollowSeconds = 0.1f, kFadeSeconds = 0.5f;  // of the overlay: while it is held, and after it has opened
constexpr float kLargestHint = 1.1f, kSmallestHint = 0.9f;
constexpr float kHalfPulse = 0.5f;  // s

Vector2 TouchPosition() {  // the mouse drives a touch too
    const std::vector<Control*> found = InputDevices::Find("<Touchscreen>/primaryTouch/position");
    // Without a touchscreen the position is (0, 0).
    return found.empty() ? Vector2{} : found[0]->Read<Vector2>();
}

float Share(float of, float whole) { return whole != 0 ? of / whole : 0; }

}  // namespace

void AnzuClickable::FirstInit() {
    MonoInit_Base::FirstInit();
    squareFillMaterial = targetRenderer->SharedMaterial();
}

void AnzuClickable::OnEnableInit() {
    MonoInit_Base::OnEnableInit();
    // When the remote value is off, this returns before input exists, which is why OnDisableInit
    // tests for it.
    if (!GlobalVariablesHolder_SO::Instance()->GetRemoteValue<bool>("anzuClickableAds")) {
        SetEnabled(false);
        return ShowOffer(false);
    }
    input = New<InputCarController>();
    input->BasicControl().PointerDown->OnPerformed += Bind<&AnzuClickable::OnPointerDown>(this);
    input->BasicControl().PointerUp->OnPerformed += Bind<&AnzuClickable::OnPointerUp>(this);
    input->BasicControl().Enable();
    clickHereInitialScale = ClickHereParent->Scale();
    pulseRoutine = StartRoutine(PulseHint());
}

void AnzuClickable::OnDisableInit() {
    MonoInit_Base::OnDisableInit();
    pulseRoutine.Stop();
    if (input) std::exchange(input, nullptr)->Dispose();
}

void AnzuClickable::Update() {
    // Acts on a change only; otherwise the fill and the held time would go back to zero in every
    // frame of a hold.
    if (!Enabled || anzuAd->isClickable == isClickable) return;
    isClickable = anzuAd->isClickable;
    ShowOffer(isClickable);
    elapsed = 0;
    SetAlphaInstant(0);
    ClickHereParent->SetLocalScale(clickHereInitialScale);
}

void AnzuClickable::ShowOffer(bool on) {
    ClickHereParent->object->SetActive(on);
    targetRenderer->object->SetActive(on);
}

// --- holding ---

bool AnzuClickable::RaycastToSelf(Vector2 screenPosition) const {
    const Ref<Camera> camera = Camera::Main();
    RayHit hit;
    // Only colliders in targetLayer count. Another object's collider in front on that layer takes
    // the hit, and the answer is no.
    return camera && Physics::Raycast(camera->FromScreen(screenPosition), hit, kReach, targetLayer) &&
           hit.collider->object == object;
}

void AnzuClickable::OnPointerDown(const InputContext&) {
    if (!isClickable || PointerOverUIHelper::IsOverUI(TouchPosition()) || !RaycastToSelf(TouchPosition())) return;
    holdRoutine.Stop();
    elapsed = 0;
    holdRoutine = StartRoutine(Hold());
}

void AnzuClickable::OnPointerUp(const InputContext&) {
    if (!holdRoutine) return;
    holdRoutine.Stop();
    // Drains for as long as it was held: released after 0.4 s, the overlay empties in 0.4 s.
    FillTowards(0, std::exchange(elapsed, 0.f));
}

Routine AnzuClickable::Hold() {
    // A holdDuration of zero or less skips the loop, so the hold completes at once and the
    // division below never meets a zero.
    while (elapsed < holdDuration) {
        // Checked in every frame, so sliding off the object cancels the hold, as does an advert
        // that stops being clickable.
        if (!RaycastToSelf(TouchPosition()) || !anzuAd->isClickable) co_return FillTowards(0, elapsed);
        elapsed += Time::Delta();
        // Each frame starts a new short fill from the present level, so the overlay glides after
        // the held time instead of jumping.
        FillTowards(std::clamp(elapsed / holdDuration, 0.f, 1.f), kFollowSeconds);
        co_await NextFrame();
    }
    OnHoldComplete();
}

void AnzuClickable::OnHoldComplete() {
    if (isClickable) anzuAd->Interact(0);
    elapsed = 0;
    FillTowards(0, kFadeSeconds);
}

// --- the look ---

void AnzuClickable::SetAlpha(float fill) {
    if (squareFillMaterial) squareFillMaterial->SetFloat("_FillAmount", fill);
}

void AnzuClickable::FillTowards(float target, float seconds) {
    alphaRoutine.Stop();
    alphaRoutine = StartRoutine(Fill(target, seconds));
}

Routine AnzuClickable::Fill(float target, float seconds) {
    const float start = currentAlpha;
    // With zero seconds the loop is skipped and the target is set directly, so nothing is divided
    // by zero.
    for (float time = 0; time < seconds; co_await NextFrame()) {
        time += Time::Delta();
        SetAlphaInstant(start + (target - start) * std::min(time / seconds, 1.f));
    }
    SetAlphaInstant(target);
}

Routine AnzuClickable::PulseHint() {
    float from = kLargestHint, to = kSmallestHint;
    for (float part = 0; ClickHereParent && ClickHereParent->Parent(); co_await NextFrame()) {
        part += Time::Delta() / kHalfPulse;
        // Worked out before the swap, so each half ends exactly on its limit: going from 1.1 to
        // 0.9, a part of 0.5 gives 1.0 and a part of 1.2 gives 0.9.
        const float factor = from + (to - from) * std::min(part, 1.f);
        if (part >= 1) {
            part = 0;
            std::swap(from, to);
        }
        // Dividing by the parent's scale keeps the hint's size in the world: 2 under a parent of 4
        // gives 0.5 locally, before the factor.
        const Vector3 own = clickHereInitialScale, parent = ClickHereParent->Parent()->Scale();
        ClickHereParent->SetLocalScale(Vector3{Share(own.x, parent.x), Share(own.y, parent.y), Share(own.z, parent.z)} * factor);
    }
}
