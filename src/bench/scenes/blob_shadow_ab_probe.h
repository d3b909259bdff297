#pragma once

#include "bench/scenes/measured_frame.h"
#include "foundation/graphics/blob_shadow_settings.h"

class Camera;

// Tells what each kind of blob under the cars costs while one plays: they take turns every few frames. It gathers by the camera's
// place and heading, so that only what was seen from the same spot is compared. The file "blobab.cfg" switches it on.
class BlobShadowAbProbe : public Component {
public:
    static constexpr int StateCount = 3;

    std::string runTag;
    bool cycleStates = true;                              // false: one kind is held, and nothing is measured
    BlobShadowMode holdMode = BlobShadowMode::GroundFit;  // that one
    int blockFrames = 10;                                 // of each turn; at least 2
    float binMetres = 50;
    int minBinFrames = 8;  // of each kind, or nothing is said about a place

    static void BootstrapFromConfig();
    static bool IsStressAsked(std::string_view text);
    bool ApplySetting(const std::string& key, const std::string& value);  // false: the value makes no sense
    std::string BinKey(const Transform& camera) const;

    void OnEnable();
    void Update();
    void OnDisable();

private:
    struct Turn {
        int frames = 0;
        FrameCost cost;
        double blobs = 0;
    };

    void Gather(const Camera& camera, const FrameCost& cost, int blobs, int state);
    void FlushBin();
    void ResetBin() { bin = {}; }

    BlobShadowMode players{};  // before it began
    std::array<Turn, StateCount> bin;
    std::optional<std::string> binKey;
    std::string binTier;
    int frameCounter = 0, previousState = 0;
};
