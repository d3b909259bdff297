/*
 * Ties a period policy to the board service and reports what came of a refresh. The service is
 * held by reference, so it must outlive the scheduler.
 */
#pragma once

#include "challenges/boards/board_service.h"
#include "challenges/boards/periods.h"

enum class ChallengeBoardRefreshStatus { Activated, Restored, OutsideSchedule, ActivationFailed };

struct ChallengeBoardRefreshResult {
    ChallengeBoardRefreshStatus Status = ChallengeBoardRefreshStatus::OutsideSchedule;
    // Empty, like Activation, when the moment lies outside the schedule. A failed activation still
    // fills both.
    std::optional<ChallengePeriod> Period;
    std::optional<ChallengeBoardActivationResult> Activation;

    // A restored board doesn't count as a change.
    bool Changed() const { return Status == ChallengeBoardRefreshStatus::Activated; }
    // The pointer leads into this result, so don't keep it after the result is gone.
    const ChallengeBoardViewData* Board() const { return Activation && Activation->Board ? &*Activation->Board : nullptr; }
};

// Brings a board to the period of the moment.
class ChallengeBoardScheduleService {
public:
    explicit ChallengeBoardScheduleService(ChallengeBoardService& boards) : boards(boards) {}
    ChallengeBoardRefreshResult Refresh(const ChallengeBoardDefinition& board, const IChallengePeriodPolicy& periodPolicy,
                                        DateTime now);

private:
    ChallengeBoardService& boards;
};
