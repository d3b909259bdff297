// Ends race after race as won, and writes what the way from the finish to the results takes. Nothing of it pays.
#pragma once

#include "bench/config.h"
#include "bench/loading/sequence_record.h"
#include "bench/stopwatch.h"
#include "foundation/events/subscriptions.h"

class GraphicsBenchGameOver : public Object {
public:
    static constexpr double PostReleaseSeconds = 3, WindowTimeout = 60, RaceStartTimeout = 90;
    static constexpr const char* DefaultCar = "Wick";

    GraphicsBenchGameOver(const BenchConfig& config, std::function<Routine(std::string at)> waitGarage);
    Routine Run();

    static void ApplyArm(const std::string& arm);     // "c4+u1": the opponent's card four times as large; unused assets go
    std::string SelectRace(std::string& text) const;  // answers what is wrong; the text tells what was chosen

private:
    Routine Cycles();
    Routine Window(std::string arm, std::string fieldsBefore);
    void Subscribe();  // to the way from the finish to the results
    void OnFinalize();
    void OnReleased();
    void LogWindow(const std::string& arm, int memoryBefore, const std::string& fieldsBefore) const;

    const BenchConfig config;
    const std::function<Routine(std::string)> waitGarage;
    int cycle = 1;
    bool raceStarted = false, released = false;
    SequenceRecord record;
    Stopwatch capture;
    double captureMs = -1;
    Subscriptions subscriptions{this}, verdict{this};
};
