// One run in one line, for those who balance the game.
#pragma once

#include <variant>

#include "engine/core/list.h"
#include "engine/text/date_time.h"
#include "race/telemetry/report_numbers.h"

// What is not a number, and a count below 0, does not apply to the run.
struct PlaytestRaceRow {
    static constexpr std::string_view Finished = "bitti", Quit = "cikti", Abandoned = "terk";  // of Event
    static constexpr std::string_view Win = "kazandi", Lose = "kaybetti";                      // of Result
    static constexpr std::string_view TimeEnded = "sure_bitti", ObjectiveFailed = "gorev";     // of Dnf

    DateTime Time;
    std::string Version, Platform, Device;
    std::string Session, DeviceName, DeviceId, UserName;  // left to whoever collects the rows, as is the next
    int UserId = -1;
    std::string Event;

    std::string Race;
    int Chapter = 0;
    std::string Category, CategoryClass;
    int RaceNumber = 0, Attempt = 0;
    std::string Mode;
    std::string TimeSource;  // "Model" or "Authored"
    bool IsMultiplayer = false;

    std::string Car, CarClass;
    float VehiclePoint = 0, AverageLevel = 0;
    std::string Levels, Control;
    float ModelDifficulty = kNoNumber, ModelVehiclePoint = kNoNumber;

    std::string OpponentCar;
    float OpponentVehiclePoint = kNoNumber, OpponentDifficulty = kNoNumber, OpponentSeconds = kNoNumber;

    std::string Result;
    std::string Dnf;  // why the finish was not reached
    float Seconds = kNoNumber;
    int Position = 0;
    float TargetSeconds = kNoNumber, TwoStarSeconds = kNoNumber, ThreeStarSeconds = kNoNumber;
    float RiskScore = kNoNumber, RiskTarget = kNoNumber;
    int TrafficContacts = 0, OpponentContacts = 0;
    std::string Traffic;  // its density
    float AverageFps = kNoNumber, ModelTrackSeconds = kNoNumber;
    int ContinuesUsed = -1;

    float CrashBudget = kNoNumber, CrashDamage = kNoNumber, ScrapeSeconds = kNoNumber;
    float ConditionMin = kNoNumber, ConditionEnd = kNoNumber;
    int CrashCount = -1;
    std::string FailCause;

    bool IsCleanFinish() const { return Event == Finished && Dnf.empty(); }
    bool IsDelivery() const { return !std::isnan(CrashBudget); }

    static std::string HeaderLine();
    std::string ToCsvLine() const;  // joined by semicolons
    static std::string Escape(std::string_view text);
    static std::string Int(int value) { return std::to_string(value); }
    static std::string F(float value, std::string_view pattern) { return NumberText(value, pattern); }
};

// The same as a record of a sheet, which has a tab for each game mode and only that mode's columns.
struct PlaytestSheetRow {
    using Value = std::variant<std::monostate, std::string, double>;
    static constexpr std::string_view IdColumn = "kayit_id", TimeTrialTab = "TimeTrial", RiskScoreTab = "RiskScore";

    std::string Tab, Id;
    List<std::string> Columns;
    List<Value> Values;  // one for each

    static std::optional<PlaytestSheetRow> Build(const PlaytestRaceRow& row);  // none for a mode without a tab
    static std::string TabOf(std::string_view mode);                           // empty for none
    static std::string IdOf(const PlaytestRaceRow& row);
    static bool HasOpponent(const PlaytestRaceRow& row);
    static Value Text(const std::string& text) { return text.empty() ? Value() : text; }
    static Value Number(float value, int decimals) { return std::isfinite(value) ? Rounded(value, decimals) : Value(); }
};
