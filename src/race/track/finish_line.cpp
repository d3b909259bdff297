/*
 * Hides the finish gantry until the player reaches a trigger before it, and can shut down the
 * whole finish. The trigger raises an event, on which each enabled drawer shows its pieces and
 * stops listening.
 */
#include "race/track/finish_line.h"

#include "engine/physics/collider.h"
#include "foundation/events/hubs.h"
#include "presentation/race_cameras/finish/photo_finish.h"
#include "race/track/check_points.h"

DESCRIBE(FinishPointCustomDrawer) { FIELD(sceneObjectsToShowWhenTriggered); }
DESCRIBE(ShowFinishLineObjects) {}

namespace {

template <class T>
void DeactivateAll() {
    for (const Ref<T>& component : Scenes::FindAll<T>(true)) component->object->SetActive(false);
}

}  // namespace

void FinishLineSwitch::DisableInScene() {
    for (const Ref<SceneObject>& finish : Scenes::FindAllWithTag(TrackTags::Finish)) finish->SetActive(false);
    // A drawer's pieces are objects of their own, so each drawer has to hide them itself.
    for (const Ref<FinishPointCustomDrawer>& drawer : Scenes::FindAll<FinishPointCustomDrawer>(true)) drawer->HideFinishLine();
    DeactivateAll<PhotoFinishController>();
    DeactivateAll<PhotoFinishAIController>();
    DeactivateAll<ShowFinishLineObjects>();
    LogInfo("[Finish Line] Kapalı: finish collider, finish çizgisi ve photo-finish controller'ları devre dışı.");
}

void FinishPointCustomDrawer::OnEnable() {
    subscriptions.Add(RaceHub::OnShowFinishLineObjects, Bind<&FinishPointCustomDrawer::OnShowFinishLineObjects>(this));
    // Enabling a drawer again hides the pieces until the next event.
    ShowObjects(false);
}

void FinishPointCustomDrawer::OnDisable() { subscriptions.Clear(); }

void FinishPointCustomDrawer::OnShowFinishLineObjects() {
    ShowObjects(true);
    subscriptions.Clear();
}

void FinishPointCustomDrawer::ShowObjects(bool show) {
    for (const Ref<SceneObject>& piece : sceneObjectsToShowWhenTriggered) piece->SetActive(show);
}

void FinishPointCustomDrawer::HideFinishLine() {
    // Disabling comes with OnDisable, which drops the subscription, so a later event can't bring
    // the pieces back.
    SetEnabled(false);
    ShowObjects(false);
}

void ShowFinishLineObjects::OnTriggerEnter(Collider& other) {
    if (other.object->tag == TrackTags::Player) RaceHub::ShowFinishLineObjects();
}
