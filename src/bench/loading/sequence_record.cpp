#include "bench/loading/sequence_record.h"

void SequenceRecord::Begin() {
    *this = {};
    recording = true;
    begin = Time::Real();
    frames.reserve(2048);
}

void SequenceRecord::Mark(const std::string& name) {
    if (!recording) return;
    events.push_back({name, Now(), Time::Frame()});
    std::string& tags = frameTags[Time::Frame()];
    tags += (tags.empty() ? "" : "|") + name;
}

void SequenceRecord::AddFrame(int memoryMB) {
    const double now = Now();
    frames.push_back({Time::Frame(), now, static_cast<float>((now - std::exchange(lastFrame, now)) * 1000), memoryMB});
}

std::string SequenceRecord::Since(std::string_view name) const {
    const auto event = std::ranges::find(events, name, &Event::name);
    return event == events.end() ? "-" : ToText(event->at * 1000, "0");
}

std::string SequenceRecord::Tags(int frame) const {
    const auto tags = frameTags.find(frame);
    return tags == frameTags.end() ? "-" : tags->second;
}

SequenceRecord::Figures SequenceRecord::Measure(int memoryBefore) const {
    Figures figures{.memMax = memoryBefore};
    std::vector<float> sorted;
    for (const auto& [number, at, ms, memoryMB] : frames) {
        sorted.push_back(ms);
        if (ms >= FrameLineMs) ++figures.n25;
        if (ms >= 33.4f) {
            ++figures.n33;
            figures.over33Ms += ms - 33.3f;
        }
        if (ms >= 50) ++figures.n50;
        if (ms >= 100) ++figures.n100;
        if (ms > figures.maxMs) {
            figures.maxMs = ms;
            figures.maxFrame = number;
        }
        if (memoryMB > figures.memMax) {
            figures.memMax = memoryMB;
            figures.memMaxFrame = number - BaseFrame();
        }
        figures.memPost = memoryMB;
    }
    if (sorted.empty()) return figures;
    std::ranges::sort(sorted);
    figures.p50 = sorted[sorted.size() / 2];
    figures.p95 = sorted[std::min(sorted.size() - 1, static_cast<size_t>(static_cast<float>(sorted.size()) * 0.95f))];
    return figures;
}
