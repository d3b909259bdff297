#include "challenges/game/refresh_timer.h"

#include "engine/core/log.h"
#include "engine/text/format.h"
#include "foundation/events/common.h"
#include "foundation/time/unbiased_timer.h"

void ChallengeRefreshTimer::Set(std::string id, DateTime due) {
    Remove();
    timer = UnbiasedTimerObject::CreateTimerObject(std::move(id), due);
    timer->OnTimerFinished += [this](Ref<UnbiasedTimerObject>) {
        Remove();
        refresh();
    };
    Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(timer, false);
    if (timer->IsTimerOnList) return;
    Remove();
    LogError(
        Format("{0} challenge refresh timer could not be registered. UnbiasedTimerManager must be initialized first.", owner));
}

void ChallengeRefreshTimer::Remove() {
    const Ref<UnbiasedTimerObject> old = std::exchange(timer, nullptr);
    if (!old) return;
    old->OnTimerFinished.Clear();
    if (old->IsTimerOnList) Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(old);
}
