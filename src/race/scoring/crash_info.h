#pragma once

#include "engine/standard.h"

enum class CrashSource { Wall, Traffic, Vehicle, Prop };

// A hit of the player's car, measured by how much it changed the car's speed.
struct CrashInfo {
    float DeltaVKmh = 0;
    float ImpactDeltaVKmh = 0;  // in the contact that follows an impact: together with that impact
    float Impulse = 0;          // N·s
    float MassKg = 0;
    CrashSource Source = CrashSource::Wall;
    float PlayerSpeedKmh = 0;
    bool IsMergedFollowUp = false;  // it belongs to a crash just before
    bool FromScrape = false;        // of lasting contact, not of an impact

    std::string ToText() const;
};
