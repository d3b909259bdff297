#pragma once

// Slows the game's time and its physics step together, and brings both back: the step at once, the time by and by.
class SlowMotion {
public:
    void Begin(float scale);  // during a recovery it keeps the values from before the first slowing
    void End(float recoverSeconds);
    void Recover();  // each frame
    void EndAtOnce();

    bool OwnsTime() const { return timeCaptured || recovering; }
    bool IsRecovering() const { return recovering; }
    float CapturedTimeScale() const { return capturedTimeScale; }
    float CapturedFixedDeltaTime() const { return capturedFixedDeltaTime; }

private:
    bool timeCaptured = false;
    float capturedTimeScale = 1;
    float capturedFixedDeltaTime = 0.02f;

    bool recovering = false;
    double recoverStartUnscaled = 0;
    float recoverFromScale = 1;
    float recoverDuration = 0;
};
