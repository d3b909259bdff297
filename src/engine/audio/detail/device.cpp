#include "engine/audio/detail/device.h"

#include <SDL.h>

#include "engine/app/program.h"
#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "engine/time/clock.h"

namespace audio {

Device& Device::Get() {
    static Device device;
    return device;
}

// Closing speakers that are suspended would wait until they go on.
Device::~Device() {
    if (speakers) SDL_PauseAudioDevice(speakers, 1);
}

void Device::Begin() {
    const Options& options = Program::GetOptions();
    if (!options.sound.empty()) WriteTo(options.sound);
    beganAt = Time::UnscaledNow() - static_cast<double>(Time::UnscaledDelta());
    if (!options.headless && !Clocks::DrivenByHand()) OpenSpeakers();
}

void Device::WriteTo(const std::string& path) {
    try {
        file = std::make_unique<WavWriter>(path, AudioOutput::kChannels, AudioOutput::kSampleRate);
    } catch (const std::runtime_error& error) {
        throw ContentError(error.what());  // ends the program
    }
}

void Device::OpenSpeakers() {
    SDL_AudioSpec wanted{};
    wanted.freq = AudioOutput::kSampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = AudioOutput::kChannels;
    wanted.samples = 2048;  // with fewer it crackles when the processor is busy
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* to, int bytes) {
        static_cast<Device*>(self)->Render(reinterpret_cast<float*>(to),
                                           bytes / static_cast<int>(sizeof(float)) / AudioOutput::kChannels);
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) speakers = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!speakers) return LogWarning(std::string("There is no sound device: ") + SDL_GetError());
    mixesHere = false;
    wait = 1;
    SDL_PauseAudioDevice(speakers, 0);
}

// The sound server has ended, or the only device was pulled out: whatever is there next is used.
void Device::ReplaceLostSpeakers() {
    if (wait == 0 || SDL_GetAudioDeviceStatus(speakers) != SDL_AUDIO_STOPPED || Time::Real() < nextTry) return;
    SDL_CloseAudioDevice(std::exchange(speakers, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    mixesHere = true;
    OpenSpeakers();
    if (!speakers) wait *= 2;
    nextTry = Time::Real() + wait;
}

void Device::LeaveMixingToCaller() {
    begun = true;
    mixesHere = false;
}

void Device::Run() {
    if (!std::exchange(begun, true)) Begin();
    ReplaceLostSpeakers();
    if (mixesHere) MixFrame();
    if (!file) return;
    sound.clear();
    for (Frame frame; recorded.Pop(frame);) sound.insert(sound.end(), {frame.left, frame.right});
    file->Add(sound.data(), sound.size());
}

// As much as the frame was long. After a long stop the sound does not catch up.
void Device::MixFrame() {
    int64_t due = std::llround((Time::UnscaledNow() - beganAt) * AudioOutput::kSampleRate) - mixed;
    mixed += due;
    due = Clamp(due, 0, AudioOutput::kSampleRate);
    if (!file) return Mixer::Get().Pass(static_cast<int>(due));
    sound.resize(static_cast<size_t>(due) * 2);
    Render(sound.data(), static_cast<int>(due));
}

void Device::Render(float* to, int frames) {
    Mixer::Get().Render(to, frames);
    if (file)
        for (int i = 0; i < frames; ++i) recorded.Push({to[i * 2], to[i * 2 + 1]});
}

}  // namespace audio
