#include "bench/probes/impacts/impact_figures.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/ranked.h"

ArmLabel ArmLabel::Parse(std::string_view text) {
    if (text.empty()) return {"all", 0};
    const size_t mark = text.find('#');
    const std::optional<int> block = mark == text.npos ? std::nullopt : CameraMotionBlurBench::TryInt(text.substr(mark + 1));
    return {std::string(text.substr(0, mark)), block.value_or(0)};
}

FrameSpread FrameSpread::Of(const List<float>& times) {
    if (times.empty()) return {};
    const Ranked ranked(times);
    const auto at = [&](double share) { return ranked.At(CeilToInt(times.Count() * share) - 1); };
    return {std::accumulate(times.begin(), times.end(), 0.0) / times.Count(), at(0.5), at(0.95), at(0.99), ranked.Most()};
}

std::string ImpactFigures::ToText() const {
    std::string text = Format("blocks={0} frames={1}", Blocks, Dt.Count());
    if (!Dt.empty()) {
        const FrameSpread frames = FrameSpread::Of(Dt), effects = FrameSpread::Of(Fx);
        text += Format(" dtMean={0:0.00} p50={1:0.00} p95={2:0.00} p99={3:0.00} max={4:0.0} over33={5} over50={6}", frames.mean,
                       frames.p50, frames.p95, frames.p99, frames.max, Over33, Over50);
        text += Format(" fxMean={0:0.000} fxP99={1:0.000} fxMax={2:0.00}", effects.mean, effects.p99, effects.max);
    }
    text += Format(" liveMax={0} live={1}/{2}/{3}/{4}/{5}/{6}", TotalLiveMax, LiveMax[0], LiveMax[1], LiveMax[2], LiveMax[3],
                   LiveMax[4], LiveMax[5]);
    text +=
        Format(" emitFrameMax={0} emitted={1} bursts={2} calls={3} rejected={4}", EmitFrameMax, Emitted, Bursts, Calls, Rejected);
    return text + Format(" pulses={0} pulseMs={1:0.00} pulseUs={2:0} gcBytes={3:0}", Pulses, PulseMs,
                         Pulses > 0 ? PulseMs * 1000 / Pulses : 0, GcBytes);
}
