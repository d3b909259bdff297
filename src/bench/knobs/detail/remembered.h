// What knobs set that nothing here draws by. It is only told again.
#pragma once

struct RememberedKnobs {
    int skin = 4;   // bones of each vertex
    int tsRed = 7;  // copies by which streaming may shrink a texture
    int lst = 0;    // how much of the calls each message tells

    static RememberedKnobs Now;
};
inline RememberedKnobs RememberedKnobs::Now;

struct ProbeTextureKnob {
    static inline int Mode = 1;
};
