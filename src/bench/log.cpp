#include "bench/camera_motion_blur_bench.h"

void CameraMotionBlurBench::Log(std::string_view text, std::string_view tag) {
    LogInfo(Format("{0} {1} t={2:0.0}", tag, text, Time::Real()));
}

std::string CameraMotionBlurBench::F(double number, std::string_view pattern) { return ToText(number, pattern); }

std::string CameraMotionBlurBench::SafeName(std::string_view text) {
    if (text.find_first_not_of('.') == text.npos) return std::string(text.size(), '_');  // "." and ".." lead elsewhere
    std::string name(text);
    std::ranges::replace_if(name, [](unsigned char letter) { return letter > 127 || (!std::isalnum(letter) && letter != '.'); }, '_');
    return name;
}
