#include "challenges/game/season_challenge_service.h"

#include "challenges/game/refresh_timer.h"
#include "economy/seasons/season_pass_data.h"
#include "engine/text/format.h"

namespace {

struct SeasonBoard {
    ChallengeBoardDefinition definition;
    AnchoredChallengePeriodPolicy policy;
    ChallengeBoardRefreshResult result;
};

struct SeasonBoards {
    DateTime startsAt, endsAt;
    SeasonBoard daily, weekly;
    std::set<std::string> activeInstances;
};

[[clang::no_destroy]] std::optional<SeasonBoards> seasonBoards;
[[clang::no_destroy]] ChallengeRefreshTimer seasonTimer("Season", SeasonChallengeService::Refresh);

void ClaimWhenReady(const ChallengeSessionChange& change) {
    if (change.Type == ChallengeSessionChangeType::ReadyToComplete &&
        seasonBoards->activeInstances.contains(change.Challenge.InstanceId))
        ChallengeSystemService::Claim(change.Challenge.InstanceId);
}

void ScheduleSeasonRefresh(DateTime now) {
    seasonTimer.Remove();
    if (now >= seasonBoards->endsAt) return;
    DateTime due = now < seasonBoards->startsAt ? seasonBoards->startsAt : seasonBoards->endsAt;
    for (const SeasonBoard* board : {&seasonBoards->daily, &seasonBoards->weekly})
        if (board->result.Period) due = std::min(due, board->result.Period->EndsAtUtc);
    seasonTimer.Set(Format("season-challenges:{0}", due.Ticks()), due);
}

}  // namespace

Event<> SeasonChallengeService::Refreshed;

void SeasonChallengeService::Initialize(const SeasonPassData& season) {
    Shutdown();
    const auto daily = Assets::Load<ChallengeBoardDefinitionAsset>(DailyResourceName);
    const auto weekly = Assets::Load<ChallengeBoardDefinitionAsset>(WeeklyResourceName);
    if (!daily || !weekly) throw std::logic_error("Season challenge board resources are missing.");
    const DateTime start = ChallengeClock::AsUtc(season.StartTime()), end = ChallengeClock::AsUtc(season.EndTime());
    seasonBoards =
        SeasonBoards{start,
                     end,
                     {daily->BuildDefinition(), {"season:" + season.id + ":day", start, TimeSpan::FromDays(1), end}},
                     {weekly->BuildDefinition(), {"season:" + season.id + ":week", start, TimeSpan::FromDays(7), end}}};
    ChallengeSystemService::Changed += ClaimWhenReady;
    Refresh();
}

void SeasonChallengeService::Shutdown() {
    seasonTimer.Remove();
    ChallengeSystemService::Changed -= ClaimWhenReady;
    seasonBoards.reset();
}

bool SeasonChallengeService::IsInitialized() { return seasonBoards.has_value(); }
const ChallengeBoardRefreshResult* SeasonChallengeService::Daily() {
    return seasonBoards ? &seasonBoards->daily.result : nullptr;
}
const ChallengeBoardRefreshResult* SeasonChallengeService::Weekly() {
    return seasonBoards ? &seasonBoards->weekly.result : nullptr;
}

void SeasonChallengeService::Refresh() {
    if (!seasonBoards) throw std::logic_error("Season challenge service has not been initialized.");
    const DateTime now = ChallengeClock::UtcNow();
    seasonBoards->activeInstances.clear();
    for (SeasonBoard* board : {&seasonBoards->daily, &seasonBoards->weekly}) {
        // What became ready while nobody listened, or whose grant has failed.
        ChallengeSystemService::ClaimEarned(board->definition.Id + ':');
        board->result = ChallengeSystemService::RefreshBoard(board->definition, board->policy, now);
        if (const ChallengeBoardViewData* view = board->result.Board())
            for (const ChallengeBoardSlotViewData& slot : view->Slots)
                seasonBoards->activeInstances.insert(slot.Challenge.InstanceId);
    }
    ScheduleSeasonRefresh(now);
    Refreshed();
}
