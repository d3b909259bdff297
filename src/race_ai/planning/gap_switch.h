// The lateral that the car makes for. Several times a second it hears a proposal, and decides whether to change its mind.
#pragma once

#include "race_ai/planning/gap_choice.h"

namespace RaceAI {

class GapSwitch : public DriverPart {
public:
    using DriverPart::DriverPart;

    float lateral = 0;
    EscapeLane escape;

    void Tick(float seconds);
    void Consider(const GapProposal& proposal);
    void Clear();

    bool IsCommitted() const { return commitTimer > 0; }
    float RecentSide() const { return reversalTimer > 0 ? lastSide : 0; }  // of the last switch, while going back costs extra

    // s
    float FreeAheadHorizon() const;
    float EscapeChangeTime() const;
    float LeastEscapeTime() const;
    bool HasEscapeLane() const;

private:
    void SwitchTo(float next, bool remembersSide);
    void EndSettling();
    float CommitTime() const;
    void Reanchor();

    float scanTimer = 0, reversalTimer = 0;  // s
    float commitTimer = 0;                   // s; it runs on below 0
    float lastSide = 0;
    bool settling = false;  // on the way to a lateral that a rival has switched to
};

}  // namespace RaceAI
