#include "bench/loading/sequence_record.h"

#include "bench/ranked.h"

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
    List<float> times;
    for (const auto& [number, at, ms, memoryMB] : frames) {
        times.push_back(ms);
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
    const Ranked ranked(times);
    figures.p50 = ranked.Median();
    figures.p95 = ranked.Above(0.95f);
    return figures;
}
