#pragma once

#include "engine/standard.h"

namespace Quenbrel::Managers {

// Of the form in which the law wants the player to be asked. The numbers from 0 on are its service's own.
enum class CmpFormStatus { Unreadable = -1, Unknown, NotRequired, Required, Obtained };
enum class ConsentGateDecision { Wait, ReleaseSdkTimeout, ReleaseFormTimeout };

// How long the start waits for the services that ask for consent. Its seconds stand still while something covers the game, and
// a long frame counts as two of them at most.
class ConsentGateClock {
public:
    static constexpr float SdkInitTimeoutSeconds = 20;  // while nothing happens that the player could see
    static constexpr float FormTimeoutSeconds = 120;    // while the form is open
    static constexpr float MaxStepSeconds = 2;

    float idleSince = 0;             // when the game was last seen covered, or the form last seen open
    bool SawCmpFormPending = false;  // the player had to be asked

    // Covered: nothing when nobody knows.
    static float Advance(float gateSeconds, float stepSeconds, std::optional<bool> covered) {
        if (covered.value_or(false)) return gateSeconds;
        const float step = std::max(stepSeconds, 0.f);
        return gateSeconds + (covered ? std::min(step, MaxStepSeconds) : step);
    }

    ConsentGateDecision Tick(float elapsed, CmpFormStatus status, bool trackingPromptPending, bool gameCovered) {
        if (status == CmpFormStatus::Required) SawCmpFormPending = true;
        const bool asks = status == CmpFormStatus::Required || trackingPromptPending;
        if (asks || gameCovered) {
            idleSince = elapsed;
            return asks && elapsed >= FormTimeoutSeconds ? ConsentGateDecision::ReleaseFormTimeout : ConsentGateDecision::Wait;
        }
        return elapsed - idleSince >= SdkInitTimeoutSeconds ? ConsentGateDecision::ReleaseSdkTimeout : ConsentGateDecision::Wait;
    }

    bool AnsweredCmpFormThisLaunch(CmpFormStatus now) const {
        return SawCmpFormPending && (now == CmpFormStatus::NotRequired || now == CmpFormStatus::Obtained);
    }
};

}  // namespace Quenbrel::Managers
