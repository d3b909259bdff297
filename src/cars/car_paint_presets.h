#pragma once

class CarPaintPresets {
public:
    static inline float coatF0ExtraOverride = -1;  // 0 or more: in place of what the kind of scene gives
    // How strongly the clear coat of all cars reflects.
    static void ApplyCoatF0Extra(bool raceScene);
};
