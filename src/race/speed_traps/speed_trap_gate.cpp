#include "race/speed_traps/speed_trap_gate.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/world_text.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/unit_helper.h"
#include "race/speed_traps/hologram_road_fit.h"
#include "race/track/check_points.h"

DESCRIBE(SpeedTrapGate) {
    FIELD(trigger);
    FIELD(visualRoot);
    FIELD(roadFit);
    FIELD(speedText);
    FIELD(unitText);
    FIELD(hideDelaySeconds);
    FIELD(textFadeSeconds);
}

void SpeedTrapGate::Init(int index, float targetKmh, Handler<SpeedTrapGate&> passed) {
    onPassed = std::move(passed);
    Index = index;
    TargetKmh = targetKmh;
    ShowTarget();
    subscriptions.Add(CommonHub::OnKMHChanged, [this](bool) { ShowTarget(); });
    texts = visualRoot->GetAllInChildren<WorldText>(true);
    roadFit->Fit();
}

void SpeedTrapGate::ShowTarget() {
    speedText->SetText(std::to_string(UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(TargetKmh)));
    unitText->SetText(UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings());
}

bool SpeedTrapGate::IsPlayer(const Collider& collider) {
    const RigidBody* body = collider.AttachedBody();
    return collider.object->tag == TrackTags::Player || (body && body->object->tag == TrackTags::Player);
}

void SpeedTrapGate::OnTriggerEnter(Collider& other) {
    if (isPassed || !IsPlayer(other)) return;
    isPassed = true;
    trigger->SetEnabled(false);
    onPassed(*this);
    Hide();
}

void SpeedTrapGate::Hide() {
    constexpr float kShrinkSeconds = 0.25f;
    TweenValue<float>(1, 0, textFadeSeconds, [this](float alpha) { SetTextAlpha(alpha); })->SetTarget(visualRoot);
    TweenScale(visualRoot->transform, 0, kShrinkSeconds)
        ->SetDelay(hideDelaySeconds)
        ->SetEase(Ease::InBack)
        ->Then({this, [this] { visualRoot->SetActive(false); }});
}

void SpeedTrapGate::SetTextAlpha(float alpha) {
    for (const Ref<WorldText>& text : texts) text->SetColor(text->GetColor().WithAlpha(alpha));
}
