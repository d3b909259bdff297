// Keeps the textures from files within a budget of graphics memory. While they take more, those that are seen from afar lose
// their largest copies; they get them back as the main camera comes nearer. It works only in frames that are drawn.
#pragma once

#include "engine/objects/component.h"

class TextureStreaming {
public:
    static bool IsActive();
    static void SetActive(bool on);  // off: each texture has its copies again
    static inline float BudgetMB = 512;
    static inline int RenderersPerFrame = 128;  // that are asked what they need

    // As the last round through all renderers has found them. Bytes count what lies in the graphics memory.
    struct Figures {
        int64_t desired = 0;       // if each had just the copies that it needs
        int64_t current = 0;
        int64_t total = 0;         // if none had lost any
        int64_t nonStreaming = 0;  // what no budget changes; a part of each of the three
        int renderers = 0, textures = 0;
    };
    static const Figures& Now();
};

// On the main camera.
class StreamingController : public Component {
public:
    float mipBias = 0;  // copies by which textures are wanted coarser; negative: finer
};
