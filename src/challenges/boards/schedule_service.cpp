/*
 * Resolves the moment to a period through the policy, then has the board service activate the
 * board under that period's id. Without a period it returns early with the default result,
 * OutsideSchedule, and doesn't call the service.
 */
#include "challenges/boards/schedule_service.h"

ChallengeBoardRefreshResult ChallengeBoardScheduleService::Refresh(const ChallengeBoardDefinition& board,
                                                                   const IChallengePeriodPolicy& periodPolicy, DateTime now) {
    const std::optional<ChallengePeriod> period = periodPolicy.TryResolve(now);
    if (!period) return {};
    const ChallengeBoardActivationResult activation = boards.Activate(board, period->Id);
    switch (activation.Status) {
        case ChallengeBoardActivationStatus::Activated: return {ChallengeBoardRefreshStatus::Activated, period, activation};
        case ChallengeBoardActivationStatus::Restored: return {ChallengeBoardRefreshStatus::Restored, period, activation};
        // Other outcomes become one failure here, but the activation is passed along so the caller
        // can still read its status.
        default: return {ChallengeBoardRefreshStatus::ActivationFailed, period, activation};
    }
}
