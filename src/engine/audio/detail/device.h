#pragma once

#include "engine/audio/detail/mixer.h"

namespace audio {

// Who asks the mixer for sound: the speakers, or without them the frame loop. And the file of --sound.
class Device {
public:
    static Device& Get();
    void Run();                             // each frame
    void WriteTo(const std::string& path);  // while the mixing is done here
    void LeaveMixingToCaller();             // somebody else calls Mixer::Render from now on
    bool IsHeard() const { return !begun || !mixesHere || file; }  // by people, or by a file

    ~Device();

private:
    struct Frame {
        float left, right;
    };
    void Begin();
    void OpenSpeakers();
    void ReplaceLostSpeakers();
    void MixFrame();
    void Render(float* to, int frames);

    bool begun = false;
    bool mixesHere = true;  // on the main thread
    uint32_t speakers = 0;
    double wait = 0, nextTry = 0;  // s, once there were speakers
    int64_t mixed = 0;   // frames, on the main thread
    double beganAt = 0;  // seconds of unscaled time
    std::vector<float> sound;
    std::unique_ptr<WavWriter> file;
    Queue<Frame, 1 << 17> recorded;  // on its way to the file
};

}  // namespace audio
