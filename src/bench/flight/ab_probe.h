// What motion blur costs while one plays: it goes off and on in turns, and the log tells the difference.
#pragma once

#include "engine/core.h"

class CameraMotionBlurABProbe : public Component {
public:
    static bool Running() { return static_cast<bool>(instance); }
    static void SetRunning(bool run);

    void OnEnable();
    void Update();
    void OnDisable();

private:
    static constexpr int BlockFrames = 12, SettleFrames = 3;
    static constexpr double ReportInterval = 6;  // s

    struct Sum {
        double seconds = 0;
        int frames = 0;
        double Ms() const { return frames > 0 ? seconds / frames * 1000 : 0; }
    };
    void Reset();
    void SetArm(bool on);
    void Report();

    [[clang::no_destroy]] static inline Ref<CameraMotionBlurABProbe> instance;
    std::array<Sum, 2> window, total;  // without blur, with it
    int windowsPositive = 0, windows = 0;
    int frameInBlock = 0;
    bool blurOn = false;
    double nextReport = 0;
    int stateVersion = 0, qualityLevel = 0;  // of which the sums are
};
