// The frames of one stretch of time, and what happened in them.
#pragma once

#include "engine/core.h"

class SequenceRecord {
public:
    static constexpr double FrameLineMs = 25;

    struct Event {
        std::string name;
        double at;  // s since the record began, like all times here
        int frame;
    };
    struct Frame {
        int number;
        double at;
        float ms;
        int memoryMB;
    };
    struct Figures {
        float p50 = 0, p95 = 0;  // ms
        int n25 = 0, n33 = 0, n50 = 0, n100 = 0;
        float over33Ms = 0;  // ms, of what long frames take more than one of 30 a second
        float maxMs = 0;
        int maxFrame = 0;
        int memMax = 0, memMaxFrame = 0, memPost = -1;  // MB
    };

    void Begin();
    void End() { recording = false; }
    bool IsRecording() const { return recording; }
    double Now() const { return Time::Real() - begin; }
    void Mark(const std::string& name);  // nothing while it does not record
    void AddFrame(int memoryMB);
    void AddFrame(const Frame& frame) { frames.push_back(frame); }

    std::string Since(std::string_view name) const;  // ms to the first such event; "-" when there was none
    std::string Tags(int frame) const;               // the events of a frame: "covered|released"
    int BaseFrame() const { return frames.empty() ? Time::Frame() : frames.front().number - 1; }
    Figures Measure(int memoryBefore) const;
    const List<Event>& Events() const { return events; }
    const List<Frame>& Frames() const { return frames; }

private:
    bool recording = false;
    double begin = 0, lastFrame = 0;
    List<Event> events;
    std::map<int, std::string> frameTags;
    List<Frame> frames;
};
