#pragma once

#include "vehicle_bridge/parts/car_component.h"

class SettingsType_SO;

// What a racing car's tyres throw up and leave on the road, as the player's quality level has it.
class TyreEffectsQuality : public RaceCarComponent {
public:
    void Update();

private:
    struct Applied {
        const SettingsType_SO* level = nullptr;
        bool isRacing = false;  // otherwise they burn out before the start
        size_t wheels = 0;      // that have their particles
        bool operator==(const Applied&) const = default;
    };
    void Apply(const SettingsType_SO& level, bool isRacing);

    Applied applied;
};
