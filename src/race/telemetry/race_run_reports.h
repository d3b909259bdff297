// What the analytics hear of a run.
#pragma once

#include "engine/standard.h"

class AnalyticsManager;
class RaceRun;
struct PlaytestRaceRow;

class RaceRunReports {
public:
    RaceRunReports(AnalyticsManager& analytics, const RaceRun& run) : analytics(analytics), run(run) {}

    void SendStart(int sessionRace, double sceneReadyRealtime) const;
    void SendResult(bool raceEndDone) const;  // only a race that was settled has stars, cash and progress

    static std::string ResultOf(const PlaytestRaceRow& row, bool busted);  // "win", "time_up" and so on
    static int ActiveChapterNumber();
    static bool IsBossSeriesFinished();  // that of the played race

private:
    void LogResult(bool raceEndDone) const;
    void LogDelivery() const;
    void LogProgress() const;
    void LogFinished() const;
    void SetProgressUserProperties() const;

    AnalyticsManager& analytics;
    const RaceRun& run;
};
