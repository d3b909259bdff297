#pragma once

#include "engine/core.h"
#include "foundation/graphics/blob_shadow_settings.h"
#include "graphics/shadows/blob_shadow_renderer.h"

struct Image;

// The switches of blob shadows, which get their values back at its end.
struct KeptBlobShadows {
    const BlobShadowMode mode = BlobShadowSettings::Mode;
    const BlobShadowInstancedRenderer::BlobDrawPath path = BlobShadowInstancedRenderer::DrawPath;
    const float footprintScale = BlobShadowSettings::FootprintScale;
    const bool disableDistanceFade = BlobShadowSettings::DisableDistanceFade;

    KeptBlobShadows() = default;
    KeptBlobShadows(const KeptBlobShadows&) = delete;
    ~KeptBlobShadows();
};

// What the blobs put on the screen in each way of drawing them: it counts the pixels that differ from a picture without blobs.
class BlobShadowDevicePixelProbe : public Component {
    using enum BlobShadowMode;
    using enum BlobShadowInstancedRenderer::BlobDrawPath;

public:
    static constexpr int SampleStep = 2, ChangeThreshold = 12;  // every second pixel each way; of 3 x 255

    struct Case {
        const char* Label;
        BlobShadowMode Mode;
        BlobShadowInstancedRenderer::BlobDrawPath Path;
        float Scale = 1;  // of the blobs
    };
    static const std::array<Case, 8> Cases;

    struct Samples {
        int imageWidth = 0, imageHeight = 0, width = 0, height = 0;
        std::vector<std::array<uint8_t, 4>> pixels;
    };
    static Samples Sample(const Image& screen);

    struct Difference {
        int changed = 0, darker = 0;
        int spanX = 0, spanY = 0;  // samples from the first to the last that changed
    };
    static Difference Compare(const Samples& before, const Samples& after);  // of the same size

    Routine Run(int settleFrames);

private:
    void Measure(const Case& wanted) const;

    Samples baseline;
};
