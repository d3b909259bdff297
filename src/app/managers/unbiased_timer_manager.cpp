#include "app/managers/unbiased_timer_manager.h"

#include "career/catalogue/all_race_list_holders.h"
#include "cars/catalogue/all_cars_database.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"

using namespace Quenbrel::Common;
using Timer = Ref<UnbiasedTimerObject>;

DESCRIBE(UnbiasedTimerManager) {}

namespace {

// Timers with the same id stand for the same countdown.
auto PlaceOf(const std::string& id, const List<Timer>& timers) {
    return std::find_if(timers.begin(), timers.end(), [&](const Timer& timer) { return timer->id == id; });
}
Timer Equal(const std::string& id, const List<Timer>& timers) {
    auto at = PlaceOf(id, timers);
    return at == timers.end() ? Timer() : *at;
}
bool Remove(const Timer& timer, List<Timer>& timers) {
    auto at = PlaceOf(timer->id, timers);
    if (at == timers.end()) return false;
    timers.erase(at);
    return true;
}

// One that was set while the clock was ahead would run until then, in each session anew unless its owner is saved.
void KeepWithinDuration(const Timer& timer) {
    if (!timer->KeepWithinDuration()) return;
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
    AllRaceListHolders_SO::Instance()->SaveAtEndOfTheFrame();
}

}  // namespace

void UnbiasedTimerManager::InitAwake() {
    allUnbiasedTimerObjects.clear();
    inProgressUnbiasedTimerObjects.clear();
    subscriptions.Add(EventManager::OnAddUnbiasedTimedObjectToList, Bind<&UnbiasedTimerManager::Register>(this));
    subscriptions.Add(EventManager::OnGetUnbiasedTimer, Bind<&UnbiasedTimerManager::Find>(this));
    subscriptions.Add(EventManager::OnRemoveUnbiasedTimedObjectFromList, Bind<&UnbiasedTimerManager::Unregister>(this));
}

void UnbiasedTimerManager::OnDisableInit() {
    subscriptions.Clear();
    ClearClaimedTimers();
    for (const Timer& listed : allUnbiasedTimerObjects) listed->IsTimerOnList = false;
}

void UnbiasedTimerManager::Register(Timer added, bool) {
    added->IsTimerOnList = true;
    added->SetStatus(UnbiasedTimerStatus::IN_PROG);
    inProgressUnbiasedTimerObjects.push_back(added);
    allUnbiasedTimerObjects.push_back(added);
    KeepWithinDuration(added);
}

void UnbiasedTimerManager::KeepWithinDurations() {
    for (const Timer& timer : List<Timer>(inProgressUnbiasedTimerObjects)) KeepWithinDuration(timer);
}

void UnbiasedTimerManager::Unregister(Timer removed) {
    const bool wasRunning = Remove(removed, inProgressUnbiasedTimerObjects);
    if (Remove(removed, allUnbiasedTimerObjects) || wasRunning) removed->IsTimerOnList = false;
}

Timer UnbiasedTimerManager::Find(std::string id) { return Equal(id, allUnbiasedTimerObjects); }
bool UnbiasedTimerManager::IsTimerExists(const Timer& timer) const { return !!Equal(timer->id, allUnbiasedTimerObjects); }

void UnbiasedTimerManager::UpdateInit(float deltaTime) {
    timer += deltaTime;
    if (timer <= timeToWaitForUpdate) return;
    timer = 0;
    UpdateTimers();
}

void UnbiasedTimerManager::UpdateTimers() {
    ClearClaimedTimers();
    UpdateInProgressTimers();
    ClearClaimedTimers();
}

void UnbiasedTimerManager::ClearClaimedTimers() {
    for (size_t i = allUnbiasedTimerObjects.size(); i-- > 0;) {
        const Timer claimed = allUnbiasedTimerObjects[i];
        if (claimed->Status() != UnbiasedTimerStatus::USER_HAS_SEEN) continue;
        claimed->IsTimerOnList = false;
        allUnbiasedTimerObjects.RemoveAt(i);
    }
}

// From the last one to the first: owners that hear of an end take timers off the list, or put new ones on.
void UnbiasedTimerManager::UpdateInProgressTimers() {
    List<Timer>& running = inProgressUnbiasedTimerObjects;
    for (size_t i = running.size(); i-- > 0;) {
        if (running.empty()) return;
        i = std::min(i, running.size() - 1);
        Timer looked = running[i];
        if (looked->IsTimerZero()) {
            looked->SetStatus(UnbiasedTimerStatus::COMPLETED_NOT_SHOWN);
            looked->InvokeOnTimerFinished();
            if (Timer now = Equal(looked->id, running)) looked = now;
        }
        if (looked->Status() != UnbiasedTimerStatus::IN_PROG) Remove(looked, running);
    }
}
