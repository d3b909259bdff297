#include "engine/audio/synth/engine_synthesiser.h"

namespace {

constexpr int kSteerEvery = 16;        // samples
constexpr float kShiftSeconds = 0.1f;  // without load
constexpr float kLoudness = 0.3f;      // of the whole; leaves room for the sharpest puff
constexpr float kWakeSeconds = 0.2f;   // while the levellers find their level
constexpr float kFastKmh = 300;
constexpr float kUnrest = 0.12f;  // of the turning

}  // namespace

EngineSynthesiser::EngineSynthesiser(EngineModel built) : model(std::move(built)), rate(static_cast<float>(model.sampleRate)) {
    noise.state = static_cast<uint32_t>(model.seed) * 2654435761u | 1;
    // Each cylinder fires a little late, and weaker or stronger than the others: that is an engine's face.
    const auto count = static_cast<float>(model.firing.size());
    for (size_t i = 0; i < model.firing.size(); ++i)
        cylinders[i] = {.at = (static_cast<float>(i) + 0.5f + 0.12f * model.roughness * noise.Next()) / count,
                        .strength = 1 + 0.45f * model.roughness * noise.Next(),
                        .bank = model.firing[i] == 'R'};
    banks[0].pipe.Cut(model.leftPipe, 0.6f, 2200, rate);
    banks[1].pipe.Cut(model.rightPipe, 0.6f, 2200, rate);
    tailPipe.Cut(0.37f * model.leftPipe, 0.4f, 3500, rate);
    airbox.Cut(0.42f, 0.65f, 3000, rate);
    gasBand.Tune(1700, 0.6f, rate);
    floor.Tune(40, 0.7f, rate);
    shares.mean = dsp::CutoffShare(25, rate);
    shares.level = dsp::LagShare(0.07f, rate);
    shares.presence = dsp::CutoffShare(900, rate);
}

void EngineSynthesiser::Update(const EngineSynthParameters& parameters) {
    wantedThrottle = parameters.Throttle;
    wantedRpm = parameters.Rpm;
    wantedGear = parameters.Gear;
    wantedVelocity = parameters.Velocity;
    wantedVolume = parameters.Volume;
    wantedPitch = parameters.Pitch;
    shifts = parameters.ShiftingEnabled;
}

void EngineSynthesiser::Write(std::span<float> samples) {
    const auto channels = static_cast<size_t>(model.channels);
    const size_t frames = samples.size() / channels;
    const float from = std::exchange(volume, wantedVolume.load());
    for (size_t i = 0; i < frames; ++i) {
        const float gain = LerpUnclamped(from, volume, static_cast<float>(i + 1) / static_cast<float>(frames));
        std::fill_n(&samples[i * channels], channels, NextSample() * gain);
    }
}

float EngineSynthesiser::NextSample() {
    if (--untilSteering <= 0) Steer();
    const float sound = (model.firing.empty() ? 0 : Combustion()) + Machinery();
    return dsp::Saturate(kLoudness * awake * awake * sound);
}

// Follows the wishes, which come in steps, and tunes what depends on them.
void EngineSynthesiser::Steer() {
    untilSteering = kSteerEvery;
    const float steps = rate / kSteerEvery;
    const bool begins = !std::exchange(hasBegun, true);
    const auto within = [&](float seconds) { return begins ? 1 : std::min(1 / (seconds * steps), 1.f); };

    awake = std::min(awake + 1 / (kWakeSeconds * steps), 1.f);
    const int before = std::exchange(gear, wantedGear.load());
    if (gear > before && shifts && !begins) shiftLeft = kShiftSeconds;
    shiftLeft = std::max(shiftLeft - 1 / steps, 0.f);
    const float throttle = shiftLeft > 0 ? 0 : wantedThrottle.load();
    load.Low(throttle, within(throttle > load.value ? 0.04f : 0.03f));
    revs.Low(roughRevs.Low(wantedRpm, within(0.018f)), within(0.018f));
    velocity.Low(std::min(wantedVelocity / kFastKmh, 1.5f), within(0.1f));
    const float pressure = load.value * Clamp01(2 * revs.value);
    boost.Low(pressure, within(pressure > boost.value ? 0.5f : 0.22f));
    // Neither the road nor the burning is quite even: a tone that stands perfectly still is an organ's.
    const float unrest = kUnrest * Lerp(2, 1, load.value) * wander.Low(noise.Next(), within(0.06f));
    turnsPerSample = LerpUnclamped(model.idleRpm, model.topRpm, revs.value) * (1 + unrest) * wantedPitch / 60 / rate;

    // A puff rises quickly and falls slowly; the harder and faster the engine works, the sharper both are.
    const float fall = Lerp(0.0030f, 0.0017f, load.value) * Lerp(1.3f, 0.6f, revs.value);
    shares.fall = dsp::LagShare(fall, rate);
    shares.rise = dsp::LagShare(fall / Lerp(8, 16, load.value), rate);
    muffler.Tune(model.muffler * Lerp(0.4f, 1, load.value) * Lerp(0.6f, 1, revs.value), 0.6f, rate);
    intakeBand.Tune(Lerp(380, 900, revs.value), 0.8f, rate);
    turboBand.Tune(Lerp(2200, 5200, boost.value), 2.5f, rate);
    roadBand.Tune(Lerp(250, 800, velocity.value), 0.7f, rate);
}

void EngineSynthesiser::Fire() {
    const float step = turnsPerSample / 2;
    cycle += step;
    const Cylinder& due = cylinders[nextCylinder];
    if (cycle < due.at) return;
    const float ago = Clamp01((cycle - due.at) / step);                 // samples
    const float ragged = Lerp(0.4f, 0.25f, load.value) * noise.Next();  // without load it burns more unevenly
    const float puff = due.strength * (1 + ragged);
    banks[due.bank].now += puff * ago;
    banks[due.bank].next += puff * (1 - ago);
    if (++nextCylinder < model.firing.size()) return;
    nextCylinder = 0;
    cycle -= 1;
}

float EngineSynthesiser::Combustion() {
    Fire();
    const float rush = gasBand.Pass(noise.Next()).band * model.rasp * Lerp(1, 1.5f, load.value);
    float strokes = 0, piped = 0, share = 1;
    for (Bank& bank : banks) {
        const float puff = std::exchange(bank.now, std::exchange(bank.next, 0));
        const float stroke = bank.mean.High(bank.fall.Low(bank.rise.Low(puff, shares.rise), shares.fall), shares.mean);
        strokes += stroke;
        piped += share * bank.pipe.Pass(stroke + rush * std::max(stroke, 0.f));
        share = 0.7f;  // the far pipe; were both heard alike, one could not tell the order of firing
    }
    // Driven unevenly, it gets the even overtones too.
    const float drive = Lerp(0.45f, 0.7f + 1.3f * model.rasp, load.value);
    const float pressed = exhaustLevel.Pass(tailPipe.Pass(piped), shares.level) * drive + 0.25f * load.value;
    const float exhaust = dsp::Saturate(pressed) / dsp::Saturate(drive);

    const float beat = strokeLevel.Pass(strokes, shares.level);
    const float drawn = intakeBand.Pass(airbox.Pass(beat + 0.3f * noise.Next() * std::max(beat, 0.f))).band;
    const float intake = intakeLevel.Pass(drawn, shares.level) * model.intake * Lerp(0.2f, 0.9f, load.value);

    const float whole = floor.Pass(exhaust + intake).high;
    const float present = whole + body.High(whole, shares.presence) * Lerp(0.3f, 1.1f, load.value);
    return wholeLevel.Pass(muffler.Pass(present).low, shares.level) * Lerp(0.42f, 0.95f, load.value) * Lerp(0.55f, 1, revs.value);
}

// All that turns, and the tyres on the road.
float EngineSynthesiser::Machinery() {
    const float hiss = noise.Next();
    float sound = roadBand.Pass(hiss).band * 1.2f * velocity.value;
    sound += gears.Next(velocity.value * 2600 / rate) * 0.12f * model.gearWhine * velocity.value;
    if (model.whine > 0) {
        const float tone = turnsPerSample * model.whineOrder;
        const float strength = model.whine * Lerp(0.15f, 0.45f, load.value) * std::sqrt(revs.value);
        sound += (whine.Next(tone) + 0.35f * whineOvertone.Next(std::min(2 * tone, 0.5f))) * strength;
    }
    if (model.turbo > 0) {
        const float sigh = std::max(boost.value - load.value, 0.f);
        const float whistled = 0.05f * whistle.Next(Lerp(2200, 5200, boost.value) / rate) * boost.value;
        sound += model.turbo * (whistled + turboBand.Pass(hiss).band * (0.25f * boost.value + 1.6f * sigh));
    }
    return sound;
}
