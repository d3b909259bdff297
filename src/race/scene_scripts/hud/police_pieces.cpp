/*
 * Connects a police chase to the HUD. A road block trigger raises the static OnEvaded event with
 * its message, and the evade UI, subscribed while enabled, pops the text up and fades it out.
 * Separately, the busted bar asks the played race's escape objective each frame how far the
 * capture has come.
 */
#include "race/scene_scripts/hud/police_pieces.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "engine/physics/collider.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/ui_tweens.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/track/check_points.h"

DESCRIBE(RoadBlockEvadeTrigger) {
    FIELD(score);
    FIELD(message);
}
DESCRIBE(RoadBlockEvadeUI) {
    FIELD(group);
    FIELD(messageText);
    FIELD(visibleDuration);
    Operation("Show", &RoadBlockEvadeUI::Show);
}
DESCRIBE(PoliceBustedBar) { FIELD(slider).MayBeEmpty(); }

void RoadBlockEvadeTrigger::Init(int points, std::string text) {
    score = points;
    message = std::move(text);
}

void RoadBlockEvadeTrigger::OnTriggerEnter(Collider& other) {
    // The tag is read from the root, so any collider of the player's car will do. It is tested
    // first, because the exchange uses up the single shot and other traffic must not do that.
    if (other.transform->Root()->object->tag == TrackTags::Player && !std::exchange(triggered, true)) OnEvaded(message);
}

void RoadBlockEvadeUI::Awake() {
    group->SetAlpha(0);
    group->SetInteractable(false);
    group->SetBlocksRaycasts(false);
}

void RoadBlockEvadeUI::OnEnable() { subscriptions.Add(RoadBlockEvadeTrigger::OnEvaded, Bind<&RoadBlockEvadeUI::Show>(this)); }
void RoadBlockEvadeUI::OnDisable() { subscriptions.Clear(); }

void RoadBlockEvadeUI::Show(std::string message) {
    Transform* const place = group->transform;
    messageText->SetText(std::move(message));
    // A message still on its way is stopped first, or two sequences would pull at the same alpha
    // and scale.
    if (sequence) sequence->Kill();
    group->SetAlpha(0);
    place->SetLocalScale(Vector3::One() * 0.8f);

    sequence = NewSequence();
    // Join runs beside the step appended before it. With 1.2 s visible that makes 0.18 s in, 0.1 s
    // to settle, 1.2 s held and 0.25 s out, 1.73 s in all.
    sequence->Append(TweenFade(group, 1, 0.12f))->Join(TweenScale(place, 1.15f, 0.18f)->SetEase(Ease::OutBack));
    sequence->Append(TweenScale(place, 1, 0.1f))->AppendInterval(visibleDuration);
    sequence->Append(TweenFade(group, 0, 0.25f))->Join(TweenScale(place, 0.85f, 0.25f)->SetEase(Ease::InBack));
    sequence->BindTo(this);
}

void PoliceBustedBar::Awake() {
    if (!slider) slider = GetInChildren<Slider>(true);
}

void PoliceBustedBar::Update() {
    const Ref<ReferenceManager_RacingSystem> scene = ReferenceManager_RacingSystem::Instance();
    // Tried each frame until there is a played race, then never again. A race without this
    // objective leaves it empty, and the bar stays at 0.
    if (!objectiveSearched && scene && scene->activeRaceVariablesHolder->PlayedRace) {
        objective = scene->activeRaceVariablesHolder->PlayedRace->GetObjectiveByType<EscapeFromPoliceObjective>();
        objectiveSearched = true;
    }
    if (slider) slider->Set(objective ? objective->CaptureNormalized() : 0);
}
