#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class ActiveRaceVariablesHolder_SO;

// Stops the game's time while anybody wants a pause. A race with other players goes on.
class TimeManager : public SubManager {
public:
    Ref<ActiveRaceVariablesHolder_SO> activeRaceVariablesHolderSo;
    int pauseGameCounter = 0;  // pauses that have not ended

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    void PauseGame(bool pause);
    void SetTimeScale(float scale);

    // Slow motion, down to a standstill. A pause wins over it, and it is back when the pause ends.
    static void SetPlaySpeed(float speed);
    static float PlaySpeed() { return playSpeed; }

private:
    static inline float playSpeed = 1;
    static inline bool isPaused = false;
    Subscriptions subscriptions{this};
};
