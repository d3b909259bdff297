#pragma once

#include "engine/standard.h"

// When the start and the loading screens wait for the player's answer about privacy.
class BootConsentHold {
public:
    static constexpr float MaxHoldSeconds = 60;        // of loading that the player sees; then nothing waits any more
    static constexpr int HoldRenderFrameInterval = 2;  // while it waits, the loading screen draws every second frame
    static inline bool PromptSharesMainThread = false;

    static bool ConsentPending(bool bootLoadWaits, bool gatePending, bool sdkInitFlowPending) {
        return bootLoadWaits && (gatePending || sdkInitFlowPending);
    }
    static bool HoldReady(bool consentPending, float uncoveredSeconds) {
        return consentPending && uncoveredSeconds < MaxHoldSeconds;
    }
    static bool HoldHeavyStep(bool consentPending, bool promptSharesMainThread, const std::function<bool()>& isPromptVisible,
                              float uncoveredSeconds) {
        return promptSharesMainThread && HoldReady(consentPending, uncoveredSeconds) && isPromptVisible();
    }
};
