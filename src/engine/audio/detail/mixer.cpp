#include "engine/audio/detail/mixer.h"

#include <numbers>

namespace audio {

namespace {

constexpr uint64_t kOne = uint64_t(1) << 32;  // a frame, on a playback's cursor
constexpr float kQuiet = 1e-20f;              // keeps dying filters away from the slowest numbers of the processor

// A value of a clip, also before its beginning and behind its end.
float ValueAt(const Samples& clip, int64_t frames, int64_t frame, int channel, bool loop) {
    if (frame < 0 || frame >= frames) {
        if (!loop) return 0;
        frame = (frame % frames + frames) % frames;
    }
    const Piece piece = clip.At(frame);
    return piece.values ? piece.values[(frame - piece.begin) * clip.channels + channel] : 0;
}

// A smooth line through four values, between the middle two.
float Between(float a, float b, float c, float d, float t) {
    float slope = 0.5f * (c - a);
    float bend = a - 2.5f * b + 2 * c - 0.5f * d;
    float twist = 0.5f * (d - a) + 1.5f * (b - c);
    return ((twist * t + bend) * t + slope) * t + b;
}

// Adds frames of a clip to `to` while all that each needs lies inside one piece of it; answers how many.
template <int channels>
int AddInside(const Samples& clip, uint64_t& cursor, uint64_t step, int wanted, float& volume, float volumeStep, float* to) {
    const Piece piece = clip.At(static_cast<int64_t>(cursor >> 32));
    const int stride = clip.channels;
    int done = 0;
    for (; done < wanted; ++done) {
        int64_t frame = static_cast<int64_t>(cursor >> 32);
        if (frame <= piece.begin || frame + 2 >= piece.end) break;
        const float* at = piece.values + (frame - piece.begin) * stride;
        float t = static_cast<float>(cursor & (kOne - 1)) * (1.f / static_cast<float>(kOne));
        float left = Between(at[-stride], at[0], at[stride], at[2 * stride], t);
        float right = left;
        if constexpr (channels == 2) right = Between(at[1 - stride], at[1], at[1 + stride], at[1 + 2 * stride], t);
        to[done * 2] += left * volume;
        to[done * 2 + 1] += right * volume;
        volume += volumeStep;
        cursor += step;
    }
    return done;
}

// The same for one frame at an edge.
void AddEdge(const Samples& clip, int64_t frames, uint64_t cursor, bool loop, float volume, float* to) {
    int64_t frame = static_cast<int64_t>(cursor >> 32);
    float t = static_cast<float>(cursor & (kOne - 1)) * (1.f / static_cast<float>(kOne));
    for (int side = 0; side < 2; ++side) {
        int channel = std::min(side, clip.channels - 1);
        to[side] +=
            volume * Between(ValueAt(clip, frames, frame - 1, channel, loop), ValueAt(clip, frames, frame, channel, loop),
                             ValueAt(clip, frames, frame + 1, channel, loop), ValueAt(clip, frames, frame + 2, channel, loop), t);
    }
}

// Whether a sound can start there at full volume. Loops begin in the middle of a wave.
bool BeginsQuietly(const Samples& clip, int64_t frame) {
    constexpr float kQuietly = 0.01f;
    for (int channel = 0; channel < std::min(clip.channels, 2); ++channel)
        if (std::abs(ValueAt(clip, clip.Frames(), frame, channel, false)) > kQuietly) return false;
    return true;
}

// A filter whose memory stands for what is heard, so its shape may change at any time without a click.
void ShapeLowPass(Bus& bus, float cutoff, float resonance) {
    const float part = std::clamp(cutoff, 10.f, 0.45f * AudioOutput::kSampleRate) / AudioOutput::kSampleRate;
    const float g = std::tan(std::numbers::pi_v<float> * part), a = 1 / (1 + g * (g + 1 / std::max(resonance, 0.1f)));
    bus.shape = {a, g * a, g * g * a};
    bus.shapedCutoff = cutoff;
    bus.shapedResonance = resonance;
}

void LowPass(Bus& bus) {
    const auto [a, b, c] = bus.shape;
    for (size_t side = 0; side < 2; ++side) {
        auto [speed, level] = bus.memory[side];
        for (size_t i = side; i < bus.values.size(); i += 2) {
            const float away = bus.values[i] - level, nextSpeed = a * speed + b * away, nextLevel = level + b * speed + c * away;
            speed = 2 * nextSpeed - speed + kQuiet;
            level = 2 * nextLevel - level;
            bus.values[i] = nextLevel;
        }
        bus.memory[side] = {speed, level};
    }
}

}  // namespace

void Strip::Close(Gate how) {
    gate.store(how);
    while (inside.load()) std::this_thread::yield();
}

Mixer& Mixer::Get() {
    static Mixer& mixer = *new Mixer;
    return mixer;
}

bool Mixer::Start(Strip& strip, Playback& playback) { return starting.Push({&strip, &playback}); }

int Mixer::TakeBus(int into) {
    for (size_t i = static_cast<size_t>(into) + 1; i < buses.size(); ++i)
        if (!buses[i].taken) {
            buses[i].taken = true;
            buses[i].into.store(into);
            return static_cast<int>(i);
        }
    return -1;
}

void Mixer::GiveBusBack(int bus) { BusAt(bus).taken = false; }

void Mixer::Render(float* to, int frames) {
    while (frames > 0) {
        if (ready == 0) {
            MixBlock(true);
            ready = kBlock;
        }
        int now = std::min(ready, frames);
        const float* from = buses[kMaster].values.data() + (kBlock - ready) * 2;
        std::copy_n(from, now * 2, to);
        to += now * 2;
        ready -= now;
        frames -= now;
    }
}

void Mixer::Pass(int frames) {
    for (ready -= frames; ready < 0; ready += kBlock) MixBlock(false);
}

void Mixer::MixBlock(bool listened) {
    for (Bus& bus : buses)
        if (std::exchange(bus.used, false)) bus.values.fill(0);
    buses[kMaster].values.fill(0);
    TakeStarting();
    for (size_t i = 0; i < stripCount;) {
        Strip& strip = *strips[i];
        MixStrip(strip, listened);
        if (strip.first) {
            ++i;
        } else {
            strip.mixed = false;
            strips[i] = strips[--stripCount];
        }
    }
    // From here on the main thread may end them, and the strip with the last of them.
    while (ended) {
        Playback* playback = std::exchange(ended, ended->next);
        playback->over.store(true, std::memory_order_release);
    }
    for (size_t i = buses.size(); i-- > 1;)
        if (buses[i].used || buses[i].tail > 0) Finish(buses[i]);
    Filter(buses[kMaster]);
    Limit();
    mixedFrames.fetch_add(kBlock, std::memory_order_release);
}

void Mixer::TakeStarting() {
    Starting next;
    while (starting.Pop(next)) {
        auto [strip, playback] = next;
        if (!strip->mixed && stripCount == strips.size()) {  // nobody would tell one of so many from the rest
            playback->next = std::exchange(ended, playback);
            continue;
        }
        if (!strip->mixed) {
            strips[stripCount++] = strip;
            strip->mixed = true;
            strip->last = {};
            bool still = strip->paused.load() || !strip->heard.load();
            for (size_t i = 0; i < 4; ++i) strip->reached[i] = still ? 0 : strip->gains[i].load(std::memory_order_relaxed);
        }
        playback->next = std::exchange(strip->first, playback);
    }
}

void Mixer::MixStrip(Strip& strip, bool listened) {
    strip.inside.store(true);
    Strip::Gate gate = strip.gate.load();
    const float pitch = strip.pitch.load(std::memory_order_relaxed);
    const bool paused = strip.paused.load(std::memory_order_relaxed), heard = strip.heard.load(std::memory_order_relaxed);

    std::array<float, 4> target{};
    if (!paused && heard && pitch > 0)
        for (size_t i = 0; i < 4; ++i) target[i] = strip.gains[i].load(std::memory_order_relaxed);
    const std::array<float, 4> from = std::exchange(strip.reached, target);
    const bool silent = from == std::array<float, 4>{} && target == from;
    const bool filters = gate == Strip::Gate::Open && strip.filter && (heard || !silent);
    const bool stands = paused && silent;
    const bool sounds = (!silent || filters) && !stands && gate != Strip::Gate::Shut;

    if (sounds && listened) scratch.fill(0);
    bool any = false;
    for (Playback** at = &strip.first; *at;) {
        Playback& playback = **at;
        bool goesOn = stands ? !playback.stop.load(std::memory_order_relaxed)
                             : Play(playback, pitch, sounds && listened, gate == Strip::Gate::Shut);
        any |= playback.begun;
        if (goesOn) {
            at = &playback.next;
        } else {
            *at = playback.next;
            playback.next = std::exchange(ended, &playback);
        }
    }
    if (!listened) {
        if (sounds && any && filters) strip.filter->Pass(kBlock);
    } else if (sounds && any) {
        std::array<float, 4> gain = from, step;
        for (size_t i = 0; i < 4; ++i) step[i] = (target[i] - from[i]) / kBlock;
        for (size_t i = 0; i < scratch.size(); i += 2) {
            float left = scratch[i], right = scratch[i + 1];
            for (size_t k = 0; k < 4; ++k) gain[k] += step[k];
            scratch[i] = left * gain[0] + right * gain[1];
            scratch[i + 1] = left * gain[2] + right * gain[3];
        }
        if (filters) strip.filter->Process(scratch.data(), kBlock, AudioOutput::kChannels);
        Bus& bus = BusAt(strip.bus.load(std::memory_order_relaxed));
        bus.used = true;
        for (size_t i = 0; i < scratch.size(); ++i) bus.values[i] += scratch[i];
        strip.last = {scratch[kBlockValues - 2], scratch[kBlockValues - 1]};
    } else if (std::array<float, 2> left = std::exchange(strip.last, {}); left != strip.last) {
        // It was shut in the middle of a sound: from where that was it goes to silence without a click.
        Bus& bus = BusAt(strip.bus.load(std::memory_order_relaxed));
        bus.used = true;
        for (size_t i = 0; i < scratch.size(); ++i)
            bus.values[i] += left[i % 2] * (1 - static_cast<float>(i / 2 + 1) / kBlock);
    }
    strip.inside.store(false);
}

bool Mixer::Play(Playback& playback, float pitch, bool heard, bool cut) {
    const Samples& clip = *playback.data;
    const int64_t frames = clip.Frames();
    const bool stop = playback.stop.load(std::memory_order_relaxed);
    if (stop && (cut || !playback.begun)) return false;

    int begin = 0;
    const bool begins = !playback.begun;
    if (begins) {
        int64_t wait = playback.startAt.load(std::memory_order_relaxed) - mixedFrames.load(std::memory_order_relaxed);
        if (wait >= kBlock) return true;
        begin = static_cast<int>(std::max<int64_t>(wait, 0));
        playback.begun = true;
    }
    const auto step =
        static_cast<uint64_t>(static_cast<double>(pitch) * clip.frequency / AudioOutput::kSampleRate * static_cast<double>(kOne));
    uint64_t before = playback.cursor;
    bool jumps = false;
    // The new place is told before the wish is taken back, so that the main thread always reads one of them.
    for (int64_t wish = playback.seek.load(std::memory_order_acquire); wish >= 0;) {
        playback.cursor = static_cast<uint64_t>(std::min(wish, frames)) << 32;
        playback.position.store(wish, std::memory_order_release);
        jumps = true;
        if (playback.seek.compare_exchange_strong(wish, -1)) break;
    }

    // Where a sound is cut it fades for one block, so that it does not click.
    const float volume = heard ? playback.volume : 0;
    if (jumps && !begins && heard) Sound(playback, before, step, 0, volume, 0);
    const bool fadesIn = (jumps || begins) && !BeginsQuietly(clip, static_cast<int64_t>(playback.cursor >> 32));
    const bool goesOn = Sound(playback, playback.cursor, step, begin, fadesIn ? 0 : volume, stop ? 0 : volume);
    playback.position.store(goesOn ? static_cast<int64_t>(playback.cursor >> 32) : 0, std::memory_order_release);
    return goesOn && !stop;
}

bool Mixer::Sound(Playback& playback, uint64_t& cursor, uint64_t step, int begin, float from, float to) {
    const Samples& clip = *playback.data;
    const int64_t frames = clip.Frames();
    const uint64_t length = static_cast<uint64_t>(frames) << 32;
    const bool loop = playback.loop.load(std::memory_order_relaxed) && length > 0;
    const float volumeStep = (to - from) / static_cast<float>(kBlock - begin);
    float volume = from + volumeStep;
    for (int frame = begin; frame < kBlock;) {
        if (cursor >= length) {
            if (!loop) return false;
            cursor %= length;
        }
        if (from == 0 && to == 0) {
            cursor += step * static_cast<uint64_t>(kBlock - frame);
            break;
        }
        float* at = scratch.data() + frame * 2;
        int done = clip.channels == 1 ? AddInside<1>(clip, cursor, step, kBlock - frame, volume, volumeStep, at)
                                      : AddInside<2>(clip, cursor, step, kBlock - frame, volume, volumeStep, at);
        if (done == 0) {
            AddEdge(clip, frames, cursor, loop, volume, at);
            volume += volumeStep;
            cursor += step;
            done = 1;
        }
        frame += done;
    }
    if (cursor >= length && loop) cursor %= length;
    return cursor < length;
}

// Switches the filter on or off within one block.
void Mixer::FadeLowPass(Bus& bus, bool on) {
    scratch = bus.values;
    if (on)  // as if the sound had stood still before
        for (size_t side = 0; side < 2; ++side) bus.memory[side] = {0, scratch[side]};
    LowPass(bus);
    for (size_t i = 0; i < scratch.size(); ++i) {
        const float share = static_cast<float>(i / 2 + 1) / kBlock;
        bus.values[i] = scratch[i] + (bus.values[i] - scratch[i]) * (on ? share : 1 - share);
    }
}

void Mixer::Filter(Bus& bus) {
    float cutoff = bus.cutoff.load(std::memory_order_relaxed);
    const float resonance = bus.resonance.load(std::memory_order_relaxed);
    const bool filters = cutoff > 0;
    if (bus.filtered) cutoff = std::clamp(cutoff, bus.shapedCutoff / 2, bus.shapedCutoff * 2);  // an octave in each block
    if (filters && (cutoff != bus.shapedCutoff || resonance != bus.shapedResonance)) ShapeLowPass(bus, cutoff, resonance);
    if (filters && bus.filtered) LowPass(bus);
    else if (filters || bus.filtered) FadeLowPass(bus, filters);
    bus.filtered = filters;
}

void Mixer::Finish(Bus& bus) {
    const bool fed = bus.used, sounded = bus.tail > 0;
    bus.used = true;  // to be cleared before the next block
    bus.tail = fed ? 8 : bus.tail - 1;

    Filter(bus);
    float reverbGain = bus.reverbGain.load(std::memory_order_relaxed);
    if (Reverb* reverb = bus.reverb.load(std::memory_order_acquire)) {
        float decay = bus.reverbDecay.load(std::memory_order_relaxed);
        if (reverbGain > 0 || bus.reachedReverb > 0) {
            reverb->Add(bus.values.data(), kBlock, bus.reachedReverb, reverbGain, decay);
            if (fed) bus.tail = static_cast<int>(decay * 1.2f * AudioOutput::kSampleRate / kBlock) + 8;
            if (reverbGain == 0) reverb->Clear();
        }
        bus.reachedReverb = reverbGain;
    }

    Bus& into = BusAt(bus.into.load(std::memory_order_relaxed));
    into.used = true;
    const float target = bus.gain.load(std::memory_order_relaxed);
    float gain = sounded ? bus.reachedGain : target, step = (target - gain) / kBlock;
    for (size_t i = 0; i < bus.values.size(); i += 2) {
        gain += step;
        into.values[i] += bus.values[i] * gain;
        into.values[i + 1] += bus.values[i + 1] * gain;
    }
    bus.reachedGain = target;
}

// Takes the whole sound back while it would be louder than the speakers can be, and lets it rise again slowly.
void Mixer::Limit() {
    auto& values = buses[kMaster].values;
    float peak = 0;
    for (float value : values) peak = std::max(peak, std::abs(value));
    float wanted = peak > 1 ? 1 / peak : 1;
    float next = std::min(wanted, limiter + 0.02f);
    if (next == 1 && limiter == 1) return;
    float gain = limiter, step = (next - limiter) / kBlock;
    for (size_t i = 0; i < values.size(); ++i) {  // so steeply that each peak finds it low enough
        const float size = std::abs(values[i]);
        if (size * limiter > 1) step = std::min(step, (1 / size - limiter) / static_cast<float>(i / 2 + 1));
    }
    for (size_t i = 0; i < values.size(); i += 2) {
        gain = std::max(gain + step, std::min(next, limiter));
        values[i] = std::clamp(values[i] * gain, -1.f, 1.f);
        values[i + 1] = std::clamp(values[i + 1] * gain, -1.f, 1.f);
    }
    limiter = next;
}

}  // namespace audio
