/*
 * Holds the settings, the live state and the controls of a score challenge. Other code starts it
 * with StartChallenge or the setup methods, feeds it through AddScore, and follows it through the
 * events or the read-only queries. The settings and the score are public fields, but the outcome
 * flags are private and change only through the methods.
 */
#pragma once

#include "engine/events/event.h"
#include "engine/objects/scene_object.h"

class CanvasGroup;
class Label;
class Slider;

// A score to reach, perhaps against a countdown, and the bar that shows it. It finds its pieces on the screen by their names.
class NearMissScoreLadderModule : public Component {
public:
    bool isActive = true;  // shown, and scoring
    bool startTimerOnEnable = true;
    int targetScore = 10000, currentScore = 0;
    bool useTimeLimit = true;
    // The limit is the setting; the remaining time is live state, filled from it by ResetTimer in
    // Awake.
    float timeLimitSeconds = 60, remainingTimeSeconds = 0;
    bool debugLogs = false;

    bool autoBindUIOnAwake = true, autoBindInactiveObjects = true;
    std::string uiRootName = "NearMissHUD";
    std::string ladderGroupName = "NearMissLadderGroup";
    std::string targetScoreSliderName = "LadderProgressSlider";
    std::string targetScoreTextName = "LadderTargetScoreText";
    std::string currentScoreTextName = "LadderCurrentScoreText";
    std::string progressPercentTextName = "LadderPercentText";
    std::string timerTextName = "LadderTimerText";
    // Each may be empty.
    Ref<CanvasGroup> ladderGroup;
    Ref<Slider> targetScoreSlider;
    Ref<Label> targetScoreText, currentScoreText, progressPercentText, timerText;

    Event<int, int> OnScoreChanged;  // the score, the target
    Event<> OnTargetReached, OnTimeExpired, OnChallengeFailed;

    bool TargetReached() const { return targetReached; }
    bool ChallengeFailed() const { return challengeFailed; }
    bool TimerRunning() const { return timerRunning; }
    float Progress01() const;
    // The share of time still left, so it falls from 1 to 0: 15 s of 60 gives 0.25. Without a
    // limit it is 0.
    float TimeProgress01() const { return timeLimitSeconds > 0 ? Clamp01(remainingTimeSeconds / timeLimitSeconds) : 0; }

    void StartChallenge(int target, float timeLimit);
    void SetupTarget(int target, bool resetProgress);
    void SetupTargetWithTime(int target, float timeLimit, bool resetProgress);  // 0: no limit
    // At least 1, since a target of 0 would be reached by an empty score.
    void SetTargetScore(int target) { targetScore = std::max(target, 1); }
    // Also fills the remaining time, where SetupTargetWithTime without a reset merely cuts it
    // down. It leaves useTimeLimit as it is.
    void SetTimeLimitSeconds(float seconds) { remainingTimeSeconds = timeLimitSeconds = std::max(seconds, 0.f); }
    void ResetLadder();
    void AddScore(int points);

    void SetActiveMode(bool active);
    void EnableMode() { SetActiveMode(true); }
    void DisableMode() { SetActiveMode(false); }
    void EnableModeWithReset();

    void StartTimer();
    void StopTimer();
    void ResetTimer(bool startAfterReset);

    void BindUIReferences();
    void RefreshUI();

    void Awake();
    void Update();

private:
    // The gate for AddScore, StartTimer and Update: once the run is won or lost, points and time
    // stand still even though the ladder may still be shown.
    bool IsOpen() const { return isActive && !targetReached && !challengeFailed; }
    void Complete();
    void Expire();
    void RefreshTimer();
    Transform* FindRoot() const;

    bool targetReached = false, timerRunning = false, challengeFailed = false;
};
