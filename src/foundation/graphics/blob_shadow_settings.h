// Switches for the dark blobs under all cars. The game leaves them as they are; measurements turn them.
#pragma once

#include <utility>

enum class BlobShadowMode { Off, Legacy, GroundFit };  // Legacy: the flat plane that hangs under the car

class BlobShadowSettings {
public:
    static inline BlobShadowMode Mode = BlobShadowMode::GroundFit;
    static inline int Revision = 0;  // when it is another one, each blob takes up the mode
    static void SetMode(BlobShadowMode mode) { Revision += std::exchange(Mode, mode) != mode; }

    static inline float FootprintScale = 1;
    static inline bool DisableDistanceFade = false, DisableCulling = false;
    static inline int VisibleThisFrame = 0;  // who reads it sets it back
};
