/*
 * Runs a score challenge and draws it on the HUD. Setup methods fix the target and the time limit,
 * AddScore raises the score up to the target, and Update counts the time down. The run ends in
 * Complete or in Expire, and either one closes the ladder to further points until it is set up
 * again. Changes of state end in RefreshUI, which writes whichever pieces are bound, while a
 * running countdown rewrites just the timer text. Awake binds those pieces by name and then fills
 * the timer.
 */
#include "race/scene_scripts/hud/near_miss_score_ladder_module.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"

DESCRIBE(NearMissScoreLadderModule) {
    FIELD(isActive);
    FIELD(startTimerOnEnable);
    FIELD(targetScore);
    FIELD(currentScore);
    FIELD(useTimeLimit);
    FIELD(timeLimitSeconds);
    FIELD(debugLogs);
    FIELD(autoBindUIOnAwake);
    FIELD(autoBindInactiveObjects);
    FIELD(uiRootName);
    FIELD(ladderGroupName);
    FIELD(targetScoreSliderName);
    FIELD(targetScoreTextName);
    FIELD(currentScoreTextName);
    FIELD(progressPercentTextName);
    FIELD(timerTextName);
    FIELD(ladderGroup).MayBeEmpty();
    FIELD(targetScoreSlider).MayBeEmpty();
    FIELD(targetScoreText).MayBeEmpty();
    FIELD(currentScoreText).MayBeEmpty();
    FIELD(progressPercentText).MayBeEmpty();
    FIELD(timerText).MayBeEmpty();
    Operation("AddScore", &Self::AddScore);
    Operation("SetActiveMode", &Self::SetActiveMode);
    Operation("EnableModeWithReset", &Self::EnableModeWithReset);
    Operation("ResetLadder", &Self::ResetLadder);
    Operation("StartTimer", &Self::StartTimer);
    Operation("StopTimer", &Self::StopTimer);
}

void NearMissScoreLadderModule::Awake() {
    if (autoBindUIOnAwake) BindUIReferences();
    // Comes after the binding, because the reset also refreshes the screen and so needs the labels
    // that were just found.
    ResetTimer(startTimerOnEnable);
}

float NearMissScoreLadderModule::Progress01() const {
    // Gives the share of the target from 0 to 1: 2500 of 10000 is 0.25. A target of 0 or less
    // gives 0 instead of a division by zero.
    return targetScore > 0 ? Clamp01(static_cast<float>(currentScore) / static_cast<float>(targetScore)) : 0;
}

// --- the score ---

void NearMissScoreLadderModule::StartChallenge(int target, float timeLimit) {
    // The reset must come first: it clears the reached and failed flags, and StartTimer does
    // nothing while either is set. StartTimer is called again at the end because SetActiveMode
    // starts the clock only with startTimerOnEnable; a second start keeps the time that is left.
    SetupTargetWithTime(target, timeLimit, true);
    SetActiveMode(true);
    StartTimer();
}

void NearMissScoreLadderModule::SetupTargetWithTime(int target, float timeLimit, bool resetProgress) {
    timeLimitSeconds = std::max(timeLimit, 0.f);
    useTimeLimit = timeLimitSeconds > 0;
    // Matters when progress is kept: with 50 s left and a new limit of 30, 30 s remain. With a
    // reset, ResetLadder fills the time anyway.
    remainingTimeSeconds = Clamp(remainingTimeSeconds, 0, timeLimitSeconds);
    SetupTarget(target, resetProgress);
}

void NearMissScoreLadderModule::SetupTarget(int target, bool resetProgress) {
    SetTargetScore(target);
    if (resetProgress) return ResetLadder();
    // A kept score is cut to the new target: 8000 against a target of 5000 becomes 5000 and counts
    // as reached. A higher target makes a reached ladder unreached again.
    currentScore = Clamp(currentScore, 0, targetScore);
    targetReached = currentScore >= targetScore;
    RefreshUI();
}

void NearMissScoreLadderModule::ResetLadder() {
    currentScore = 0;
    targetReached = challengeFailed = false;
    // Fills the time but leaves the clock stopped. The screen is refreshed on the way, through
    // StopTimer.
    ResetTimer(false);
}

void NearMissScoreLadderModule::AddScore(int points) {
    if (!IsOpen() || points < 1 || (useTimeLimit && remainingTimeSeconds <= 0)) return;
    // Adds no more than the room that is left, so the score ends exactly on the target and the sum
    // can't overflow: 9800 plus 500 of 10000 adds 200. The log line still gives the 500 that were
    // asked for.
    currentScore += std::min(points, targetScore - currentScore);
    RefreshUI();
    OnScoreChanged(currentScore, targetScore);
    if (debugLogs) LogInfo(Format("Score Ladder Add Score: +{0} | {1}/{2}", points, currentScore, targetScore));
    if (currentScore >= targetScore) Complete();
}

void NearMissScoreLadderModule::Complete() {
    // Set before the event, so listeners to OnTargetReached already find the ladder closed. They
    // hear it after OnScoreChanged for the same points.
    targetReached = true;
    StopTimer();
    OnTargetReached();
    if (debugLogs) LogInfo("Near Miss Score Ladder target reached!");
}

void NearMissScoreLadderModule::SetActiveMode(bool active) {
    isActive = active;
    if (!active) StopTimer();
    else if (startTimerOnEnable) StartTimer();
    RefreshUI();
}

void NearMissScoreLadderModule::EnableModeWithReset() {
    SetupTarget(targetScore, true);
    SetActiveMode(true);
}

// --- the countdown ---

void NearMissScoreLadderModule::StartTimer() {
    if (!IsOpen() || !useTimeLimit) return;
    // Time is filled up only when none is left, so a stop followed by a start goes on from where
    // it was.
    if (remainingTimeSeconds <= 0) remainingTimeSeconds = std::max(timeLimitSeconds, 0.f);
    timerRunning = true;
    RefreshUI();
}

void NearMissScoreLadderModule::StopTimer() {
    timerRunning = false;
    RefreshUI();
}

void NearMissScoreLadderModule::ResetTimer(bool startAfterReset) {
    remainingTimeSeconds = std::max(timeLimitSeconds, 0.f);
    StopTimer();
    if (startAfterReset) StartTimer();
}

void NearMissScoreLadderModule::Update() {
    if (!IsOpen() || !useTimeLimit || !timerRunning) return;
    // Cut at exactly 0, which is what makes the comparison with 0 below dependable.
    remainingTimeSeconds = std::max(0.f, remainingTimeSeconds - Time::Delta());
    RefreshTimer();
    if (remainingTimeSeconds == 0) Expire();
}

void NearMissScoreLadderModule::Expire() {
    StopTimer();
    OnTimeExpired();
    if (currentScore >= targetScore) return;
    // From here the ladder takes no points and no new start until ResetLadder clears the flag. It
    // is set before OnChallengeFailed, so listeners can read it.
    challengeFailed = true;
    OnChallengeFailed();
    if (debugLogs) LogInfo(Format("Near Miss Score Ladder failed. Score: {0}/{1}", currentScore, targetScore));
}

// --- the screen ---

Transform* NearMissScoreLadderModule::FindRoot() const {
    // The direct lookup comes first. If it finds nothing, the scene's roots are searched, each one
    // itself and then what lies below it, and the first match is kept.
    if (const Ref<SceneObject> active = Scenes::FindObject(uiRootName)) return active->transform;
    Transform* found = nullptr;
    Scenes::ForEachRoot([&](SceneObject& root) {
        if (!found) found = root.name == uiRootName ? root.transform : root.transform->FindDeep(uiRootName);
    });
    return found;
}

void NearMissScoreLadderModule::BindUIReferences() {
    const Transform* root = FindRoot();
    if (!root) return LogWarning("NearMissScoreLadderModule: UI root '" + uiRootName + "' not found.");

    std::string result = "NearMissScoreLadderModule UI Bind Result";
    // Takes the first piece of the wanted type whose object has the name. Without a match the
    // reference becomes empty, even if it was set by hand; when the UI root itself is missing, the
    // early return leaves the references alone.
    const auto bind = [&]<class Piece>(Ref<Piece>& piece, std::string_view member, const std::string& name) {
        const List<Ref<Piece>> all = root->GetAllInChildren<Piece>(autoBindInactiveObjects);
        const auto found = std::ranges::find(all, name, [](const Ref<Piece>& it) { return it->object->name; });
        piece = found == all.end() ? nullptr : *found;
        result += Format("\n{0}: {1}", member, piece ? piece->DisplayName() : "");
    };
    bind(ladderGroup, "ladderGroup", ladderGroupName);
    bind(targetScoreSlider, "targetScoreSlider", targetScoreSliderName);
    bind(targetScoreText, "targetScoreText", targetScoreTextName);
    bind(currentScoreText, "currentScoreText", currentScoreTextName);
    bind(progressPercentText, "progressPercentText", progressPercentTextName);
    bind(timerText, "timerText", timerTextName);
    if (debugLogs) LogInfo(result);
}

void NearMissScoreLadderModule::RefreshUI() {
    if (ladderGroup) {
        ladderGroup->object->SetActive(isActive);
        ladderGroup->SetAlpha(isActive ? 1 : 0);
        // The ladder is for display, so it takes no input and lets clicks through to what is
        // behind it.
        ladderGroup->SetInteractable(false);
        ladderGroup->SetBlocksRaycasts(false);
    }
    if (targetScoreSlider) {
        targetScoreSlider->SetRange(0, 1);
        targetScoreSlider->Set(Progress01());
        targetScoreSlider->SetInteractable(false);
    }
    if (targetScoreText) targetScoreText->SetText(ToText(targetScore, "N0"));
    if (currentScoreText) currentScoreText->SetText(ToText(currentScore, "N0"));
    if (progressPercentText) progressPercentText->SetText(Format("{0}%", RoundToInt(Progress01() * 100)));
    RefreshTimer();
}

void NearMissScoreLadderModule::RefreshTimer() {
    // Rounded up, so 59.2 s reads 01:00, 0.3 s reads 00:01, and 00:00 appears only when the time
    // is really gone.
    const int seconds = CeilToInt(remainingTimeSeconds);
    if (timerText) timerText->SetText(useTimeLimit ? Format("{0:00}:{1:00}", seconds / 60, seconds % 60) : "--:--");
}
