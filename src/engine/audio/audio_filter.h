#pragma once

// Changes the sound of one source, on the audio thread: no allocation, no lock, no wait. What it shares with the main
// thread are atomics.
class AudioFilter {
public:
    virtual ~AudioFilter() = default;
    // The source's own output, after its volume, distance and place; samples of the channels side by side.
    virtual void Process(float* samples, int frames, int channels) = 0;
    virtual void Pass(int /*frames*/) {}  // in place of that while nobody listens, for a filter that keeps time
};
