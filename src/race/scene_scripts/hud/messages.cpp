/*
 * Puts short messages over a scene and takes them away again. A message consists of a label and
 * the root that holds it: ShowOn writes the words and then switches the root on, Hide switches it
 * off. Build can make both at run time under the component's own transform. Near misses arrive by
 * event: a trigger raises one through NearMissEvents, and the UI, which listens while enabled,
 * shows its text and hides it after a delay.
 */
#include "race/scene_scripts/hud/messages.h"

#include "engine/assets/content.h"
#include "engine/physics/collider.h"
#include "engine/ui/canvas.h"
#include "engine/ui/font.h"
#include "engine/ui/label.h"

DESCRIBE(SceneMessage) {
    FIELD(root).MayBeEmpty();
    Operation("Hide", &SceneMessage::Hide);
}
DESCRIBE(RaceCountdownUI) {
    FIELD(messageText);
    Operation("Show", &RaceCountdownUI::Show);
}
DESCRIBE(SceneScripts::RaceTimerMessage) {
    FIELD(timerText).MayBeEmpty();
    FIELD(createRuntimeUIIfMissing);
    Operation("Show", &Self::Show);
}
DESCRIBE(NearMissTrigger) { FIELD(vehicleLayerName); }
DESCRIBE(NearMissUI) {
    FIELD(counterText).MayBeEmpty();
    FIELD(createRuntimeUIIfMissing);
    FIELD(visibleSeconds);
    Operation("ShowNearMiss", &NearMissUI::ShowNearMiss);
}

void SceneMessage::Hide() {
    if (root) root->SetActive(false);
}

void SceneMessage::ShowOn(const Ref<Label>& label, std::string message) {
    if (label) label->SetText(std::move(message));
    if (root) root->SetActive(true);
}

Ref<Label> SceneMessage::Build(const Look& look) {
    // Returns empty and leaves root as it was, so callers must cope with a missing label; ShowOn
    // does.
    if (!GetInParents<Canvas>()) return {};
    const Ref<RectTransform> place = RectTransform::Make(look.rootName, transform);
    place->SetAnchors(look.anchor, look.anchor);
    place->SetPivot(look.pivot);
    place->SetAnchoredPosition(look.position);
    place->SetSizeDelta(look.size);
    // From here on Hide and ShowOn switch the built object, in place of whatever root held before.
    root = place->object;

    const Ref<RectTransform> whole = RectTransform::Make(look.labelName, place.Get());
    whole->SetAt(RectAt::Fill);
    whole->SetSizeDelta({});
    const Ref<Label> label = whole->object->Add<Label>();
    label->SetFont(Assets::Load<Font>("Title"));
    label->SetAlignment(Alignment::MiddleCenter);
    label->SetColor(look.color);
    label->SetSize(look.letterSize);
    label->SetSmallestSize(look.smallestLetterSize);
    label->raycastTarget = false;
    return label;
}

void SceneScripts::RaceTimerMessage::BuildIfMissing() {
    // Both pieces must be there to count as given. With just one of them set, Build replaces the
    // pair, so the label always sits under the root that is switched.
    if (!createRuntimeUIIfMissing || (root && timerText)) return;
    timerText = Build({"Race Timer Root", "Race Timer Text", {0.5f, 1}, {0.5f, 1}, {0, -32}, {260, 72}, Color::Black(), 42, 26});
}

void SceneScripts::RaceTimerMessage::Show(std::string message) {
    BuildIfMissing();
    ShowOn(timerText, std::move(message));
}

void NearMissTrigger::Awake() { vehicleLayer = LayerMask({vehicleLayerName}); }

void NearMissTrigger::OnTriggerEnter(Collider& other) {
    // The collider may belong to a part of the vehicle, so climb until an object in the vehicle
    // layer turns up. For layer 8 the mask is 256, and 256 >> 8 & 1 is 1. A mask of 0 matches
    // nothing, and the climb ends at null.
    const Transform* vehicle = other.transform;
    while (vehicle && (vehicleLayer >> vehicle->object->layer & 1) == 0) vehicle = vehicle->Parent();
    // insert reports true just the first time, so a vehicle with several colliders, or one that
    // comes back, raises a single near miss per trigger.
    if (vehicle && countedVehicles.insert(vehicle->Id()).second) NearMissEvents::RaiseNearMiss();
}

void NearMissUI::Awake() {
    if (createRuntimeUIIfMissing && !(root && counterText))
        counterText = Build({"Near Miss Root", "Text", {0.5f, 0.72f}, {0.5f, 0.5f}, {}, {360, 70}, Color::White(), 36, 22});
    Hide();
}

void NearMissUI::OnEnable() { subscriptions.Add(NearMissEvents::NearMissTriggered, Bind<&NearMissUI::ShowNearMiss>(this)); }

void NearMissUI::OnDisable() {
    subscriptions.Clear();
    hideRoutine.Stop();
}

void NearMissUI::ShowNearMiss() {
    ShowOn(counterText, "NEAR MISS");
    // The earlier wait has to go first, or it would hide the new message too soon. With 1 second
    // visible, misses at 0 and 0.6 s keep the text up until 1.6 s.
    hideRoutine.Stop();
    hideRoutine = StartRoutine(HideLater());
}

Routine NearMissUI::HideLater() {
    co_await Seconds(visibleSeconds);
    Hide();
}
