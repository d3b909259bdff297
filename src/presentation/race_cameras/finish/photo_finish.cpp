#include "presentation/race_cameras/finish/photo_finish.h"

#include "career/active_race/active_race_variables_holder.h"
#include "engine/physics/collider.h"
#include "foundation/events/hubs.h"
#include "vehicle_bridge/parts/track_tags.h"

DESCRIBE(PhotoFinishAIController) {}

DESCRIBE(PhotoFinishController) {
    FIELD(isAlwaysEnable);
    FIELD(photoFinishAIController);
}

void PhotoFinishAIController::Note(const Collider& other, bool inside) {
    if (other.object->tag != TrackTags::AICar) return;
    if (!opponentAICarTransform) opponentAICarTransform = ActiveRaceVariablesHolder_SO::Instance()->GetOpponentAITransform();
    if (opponentAICarTransform == other.transform->Root()) IsOpponentAIIsInFinishLine = inside;
}

void PhotoFinishController::OnTriggerEnter(Collider& other) {
    if (other.object->tag != TrackTags::Player || isTriggered || ActiveRaceVariablesHolder_SO::Instance()->IsMultiPlayer) return;
    if (!isAlwaysEnable && !photoFinishAIController->IsOpponentAIIsInFinishLine) return;
    isTriggered = true;
    RaceHub::PhotoFinishAreaEnter();
}

void PhotoFinishController::OnTriggerExit(Collider& other) {
    if (other.object->tag == TrackTags::Player && std::exchange(isTriggered, false)) RaceHub::PhotoFinishAreaExit();
}
