/*
 * Runs an engine synthesiser on the audio thread and multiplies its output into the samples of the
 * source. The game thread loads a model, starts, pauses and releases it, and passes on the
 * parameters once a frame; the voice, shared with the source as its filter, makes the sound block
 * by block. An atomic state ties the two together: it is set only after the synthesiser exists,
 * and taken back before the synthesiser goes.
 */
#include "presentation/car_sound/engines/engine_synth_player.h"

#include "engine/audio/audio_source.h"

DESCRIBE(EngineSynthPlayer) {}

// What the audio thread works with. It touches the synthesiser only while the state says that there is one.
class EngineSynthPlayer::Voice : public AudioFilter {
public:
    std::atomic<eState> state = eState::UnInitialized;
    std::unique_ptr<EngineSynthesiser> synthesiser;
    std::vector<float> modelAudioBuffer;  // as long as a block of the output lasts, in the model's format

    void Process(float* samples, int frames, int channels) override {
        // Read once, so that the whole call acts on one state even if the game thread changes it
        // meanwhile.
        const eState now = state;
        // True for just the first call after running turned into a pause. That call still plays,
        // with the volume that PauseEngine set to 0; later ones give silence.
        const bool fadesOut = std::exchange(wasRunning, now == eState::Running) && now == eState::Paused;
        if (now != eState::Running && !fadesOut) return void(std::fill_n(samples, frames * channels, 0.f));
        // With a gain of 0 the product is 0 anyway, so the synthesiser is spared the work and does
        // not move on.
        if (std::all_of(samples, samples + frames * channels, [](float gain) { return gain == 0; })) return;  // muted
        for (int done = 0; done < frames; done += AudioOutput::kBlock)
            MultiplyBlock(samples + done * channels, std::min(frames - done, AudioOutput::kBlock), channels);
    }

private:
    void MultiplyBlock(float* out, int frames, int channels) {
        const EngineModel& model = synthesiser->Model();
        // As many model frames as last equally long: 512 output frames at 48000 Hz need 256 from a
        // model at 24000 Hz. At least one is made, so that there is something to read.
        const int made = std::max(frames * model.sampleRate / AudioOutput::kSampleRate, 1);
        synthesiser->Write(std::span(modelAudioBuffer).first(static_cast<size_t>(made * model.channels)));
        for (int channel = 0; channel < channels; ++channel) {
            const Track to = {out + channel, channels, frames};
            // Output channels take the model's in turn: a mono model feeds them all, a stereo one
            // feeds four as 0, 1, 0, 1.
            const Track from = {modelAudioBuffer.data() + channel % model.channels, model.channels, made};
            if (made == frames) Multiply(to, from);
            else MultiplyResampled(to, from);
        }
    }

    struct Track {  // one channel of a block
        float* first;
        int stride, frames;
    };
    static void Multiply(Track to, Track by) {
        for (int i = 0; i < to.frames; ++i) to.first[i * to.stride] *= by.first[i * by.stride];
    }
    // The first frames of both meet, and so do the last.
    static void MultiplyResampled(Track to, Track by) {
        // For 4 output frames from 2 made ones, the places are 0, 1/3, 2/3 and 1. The last is
        // taken outside the loop, so a single frame never leads to a division by zero.
        const int last = to.frames - 1, lastMade = by.frames - 1;
        for (int i = 0; i < last; ++i) {
            const double place = static_cast<double>(i) / last * lastMade;
            const int before = static_cast<int>(place), after = std::min(before + 1, lastMade);
            const auto between = static_cast<float>(place - before);
            to.first[i * to.stride] *= LerpUnclamped(by.first[before * by.stride], by.first[after * by.stride], between);
        }
        to.first[last * to.stride] *= by.first[lastMade * by.stride];
    }

    bool wasRunning = false;
};

EngineSynthPlayer::EngineSynthPlayer() : voice(std::make_shared<Voice>()) {}

EngineSynthPlayer::eState EngineSynthPlayer::State() const { return voice->state; }
const EngineSynthesiser* EngineSynthPlayer::Player() const { return voice->synthesiser.get(); }
AudioFilter& EngineSynthPlayer::Filter() const { return *voice; }

void EngineSynthPlayer::LoadModelFileData(std::string_view modelFileBytes) {
    if (State() != eState::UnInitialized) throw std::runtime_error("Engine is already initialized.");
    try {
        voice->synthesiser = std::make_unique<EngineSynthesiser>(EngineModel::Parse(modelFileBytes));
    } catch (const std::runtime_error& fault) {
        // The state is still UnInitialized here, so another model can be loaded after a failure.
        throw std::runtime_error(Format("Fixing up the model file failed: {0}", fault.what()));
    }
    const EngineModel& model = Player()->Model();
    const int rate = AudioOutput::kSampleRate;
    voice->modelAudioBuffer.assign(static_cast<size_t>(AudioOutput::kBlock * model.channels * model.sampleRate / rate), 0);
    // Must follow the synthesiser and the buffer, because from here on the audio thread may rely
    // on both.
    voice->state = eState::Initialized;
    if (const Ref<AudioSource> source = Get<AudioSource>()) source->SetFilter(voice);

    LogInfo(Format("Loading Engine: PlayerRate:{0} HWRate:{1} (synthesiser {2}, channels: {3})", model.sampleRate, rate,
                   EngineSynthesiser::kVersion, model.channels));
    if (model.sampleRate != rate)
        LogWarning(Format("The engine's sound is resampled from {0} to {1} Hz, which costs time.", model.sampleRate, rate));
}

void EngineSynthPlayer::StartEngine() {
    if (State() == eState::Initialized || State() == eState::Paused) voice->state = eState::Running;
}

// The audio thread makes one more block, in which the sound fades.
void EngineSynthPlayer::PauseEngine() {
    if (State() != eState::Initialized && State() != eState::Running) return;
    // A copy, so that updateParams keeps the real volume and the first Update after a restart
    // brings it back.
    EngineSynthParameters silent = updateParams;
    silent.Volume = 0;
    voice->synthesiser->Update(silent);
    voice->state = eState::Paused;
}

void EngineSynthPlayer::ReleaseModel() {
    if (State() == eState::UnInitialized) return;
    // The order matters: first no new block may begin, then the one in the making ends, and only
    // then are the synthesiser and the buffer freed.
    voice->state = eState::UnInitialized;
    if (const Ref<AudioSource> source = Get<AudioSource>()) source->SetEnabled(false);  // waits for a block in the making
    voice->synthesiser.reset();
    voice->modelAudioBuffer = {};
}

void EngineSynthPlayer::Update() {
    // Not while paused, or the real volume would replace the 0 that the last block fades to.
    if (State() == eState::Running) voice->synthesiser->Update(updateParams);
}
