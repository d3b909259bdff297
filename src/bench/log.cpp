#include "bench/camera_motion_blur_bench.h"

void CameraMotionBlurBench::Log(std::string_view text, std::string_view tag) {
    LogInfo(Format("{0} {1} t={2:0.0}", tag, text, Time::Real()));
}

std::string CameraMotionBlurBench::F(double number, std::string_view pattern) { return ToText(number, pattern); }
