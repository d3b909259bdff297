#pragma once

class ThermalAutoScaler {
public:
    static inline bool IosLock = false;  // what the makers say from afar
};
