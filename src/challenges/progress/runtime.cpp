/*
 * Passes a game event on to the engine unless its id is still among the last ones remembered.
 */
#include "challenges/progress/runtime.h"

ChallengeRuntime::ChallengeRuntime(size_t eventHistoryCapacity) : eventHistoryCapacity(eventHistoryCapacity) {
    if (eventHistoryCapacity < 1) throw std::out_of_range("eventHistoryCapacity");
}

ChallengeEventProcessingResult ChallengeRuntime::Process(const IChallengeGameEvent& gameEvent) {
    if (IsBlank(gameEvent.EventId)) throw std::invalid_argument("Challenge event id is required.");
    if (!processedEventIds.insert(gameEvent.EventId).second) return {true};
    // Set and queue hold the same ids, and the queue knows the oldest. With room for 2, a third id
    // pushes out the first.
    processedEventOrder.push_back(gameEvent.EventId);
    if (processedEventOrder.size() > eventHistoryCapacity) {
        processedEventIds.erase(processedEventOrder.front());
        processedEventOrder.pop_front();
    }
    return {false, Engine.Process(gameEvent)};
}
