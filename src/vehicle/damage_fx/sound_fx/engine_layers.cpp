/*
 * Turns engine speed and load into volume and pitch for a set of looped recordings. The physics
 * step latches the load in UpdateEngineLoadSample, and Mix uses it each frame after creating
 * missing voices. ResolveBlendMode chooses the mix: with strictly climbing reference speeds a
 * neighbouring pair is crossfaded, otherwise each layer follows its own window. It works on sorted
 * copies, so it must run again after the layers or the mode change. Both mixes move their voices
 * through the same fade.
 */
#include "vehicle/damage_fx/sound_fx/engine_layers.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/sound_fx/audio.h"
#include "vehicle/drivetrain/engine.h"

DESCRIBE_ENUM(EngineBlendMode, Legacy, EqualPower);
DESCRIBE_ENUM(EngineLoadSource, Throttle, TorqueRatio);

DESCRIBE(EngineSound) {
    FIELD(audioClipOn).MayBeEmpty();
    FIELD(audioClipOff).MayBeEmpty();
    FIELD(localPosition);
    FIELD(minRPM);
    FIELD(maxRPM);
    FIELD(minPitch);
    FIELD(maxPitch);
    FIELD(minDistance);
    FIELD(maxDistance);
    FIELD(maxVolume);
    FIELD(referenceRPM);
}

DESCRIBE(EngineLayers) {
    FIELD(engineBlendMode);
    FIELD(engineLoadSource);
    FIELD(engineLoadBlend);
    FIELD(engineSounds);
}

namespace {

void LerpSource(const Ref<AudioSource>& voice, float volume, float pitch) {
    if (!voice || !voice->Clip()) return;
    voice->volume = FadeSoundValue(voice->volume, volume, 80);
    voice->pitch = FadeSoundValue(voice->pitch, pitch, 60);
}

// A loop that has faded is stopped, and goes on from there when it is wanted again.
void EnsurePlaying(const Ref<AudioSource>& voice, int64_t& stoppedAt, bool engaged) {
    // A voice that is no longer wanted keeps playing until its fade has reached 0, because
    // stopping it while audible would click. Until then this is called again each frame.
    if (!voice || !voice->Clip() || voice->IsPlaying() == engaged) return;
    if (engaged) {
        // The remainder keeps the saved position inside the clip, and the lower bound of 1 avoids
        // a division by zero for a clip without frames.
        voice->SetTimeSamples(stoppedAt % std::max<int64_t>(voice->Clip()->Frames(), 1));
        voice->Play();
    } else if (voice->volume <= 0) {
        stoppedAt = voice->TimeSamples();
        voice->Stop();
    }
}

void DestroyVoice(Ref<AudioSource>& voice) {
    if (voice) Destroy(voice->object);
    voice = nullptr;
}

// Multiplies four shares from 0 to 1, so one of them at 0 silences the overrun. With a 2000 rpm
// floor and a maximum of 8000, 5000 rpm gives 0.5; a half-lifted throttle, no clutch and a
// coefficient of 0.15 or more make it 0.25.
float Overrun(const Torvex_CarController& car, Torvex_Engine& engine) {
    constexpr float kUsualBraking = 0.15f;
    const float clutch = engine.GetEffectiveClutchInput();
    const bool isInGear = car.gearInput_V > 0 && std::abs(car.currentGearRatio) > 0;
    if (!engine.engineBraking || !engine.engineRunning || !isInGear || clutch >= 0.9f) return 0;
    const float cutoff = engine.engineBrakingThrottleCutoff, floor = engine.engineBrakingMinRPMFactor * engine.maxEngineRPM;
    // With no cutoff set, only a fully released throttle counts as lifted.
    const float lifted = cutoff > 0 ? Clamp01(1 - car.throttleInput_P / cutoff) : static_cast<float>(car.throttleInput_P <= 0);
    const float revs = engine.maxEngineRPM > floor ? InverseLerp(floor, engine.maxEngineRPM, engine.engineRPM) : 0;
    return lifted * revs * (1 - clutch) * Clamp01(engine.engineBrakingCoefficient / kUsualBraking);
}

}  // namespace

float FadeSoundValue(float value, float target, float rate) {
    if (target < Torvex_Audio::AUDIO_DEADZONE) target = 0;
    // The exponential step makes the fade independent of frame rate. At rate 80 and 60 frames a
    // second, about 74 % of the gap closes in one frame.
    const float next = rate > 0 ? Lerp(value, target, 1 - std::exp(-rate * Time::Delta())) : target;
    // An exponential approach would never quite arrive at 0. EnsurePlaying stops a voice only at
    // volume 0, so the rest is cut off here.
    return target == 0 && next < Torvex_Audio::AUDIO_DEADZONE ? 0 : next;
}

// --- one layer ---

float EngineSound::EvaluateLayerGain(float rpm, bool isHighest) const {
    if (rpm < minRPM) return 0;
    if (rpm > maxRPM) return isHighest ? maxVolume : 0;
    // Places the speed from -1 to 1 across the window, and the gain is a parabola over it. For
    // 2000 to 4000 rpm, 3000 gives the full maxVolume and 3500 gives 0.75 of it. The highest layer
    // stays full from its middle upwards, as no other layer takes over above it.
    const float fromMiddle = maxRPM > minRPM ? Remap(rpm, minRPM, maxRPM, -1, 1) : 0;
    return isHighest && fromMiddle >= 0 ? maxVolume : (1 - fromMiddle * fromMiddle) * maxVolume;
}

float EngineSound::EvaluateLayerPitch(float rpm) const {
    return rpm > maxRPM ? maxPitch : Remap(rpm, minRPM, maxRPM, minPitch, maxPitch);
}

float EngineSound::EvaluateProportionalPitch(float rpm) const {
    constexpr float kLowest = 0.05f, kHighest = 3;
    // Without a known recording speed there is no ratio to form, so the pitch comes from the
    // layer's window instead.
    if (referenceRPM <= 0) return EvaluateLayerPitch(rpm);
    // The window also bounds the ratio. A reference of 2000 with a window of 1008 to 4000 allows
    // 0.504 to 2, so 3000 rpm plays at 1.5 and 5000 rpm stays at 2.
    const float low = Clamp(minRPM / referenceRPM, kLowest, kHighest);
    const float high = maxRPM > 0 ? Clamp(maxRPM / referenceRPM, low, kHighest) : kHighest;
    return Clamp(rpm / referenceRPM, low, high);
}

// --- the ladder ---

void EngineLayers::ApplyDefaultEngineLayers(const Torvex_Settings* settings) {
    using S = Torvex_Settings;
    struct Row {
        float minRPM, maxRPM, referenceRPM, minPitch, maxPitch;
        Ref<AudioClip> S::*on, S::*off;
    };
    constexpr Row kRows[] = {{1008, 4000, 2000, 0.5f, 2, &S::engineLowClipOn, &S::engineLowClipOff},
                             {2000, 8731, 4000, 0.5f, 2.18f, &S::engineMedClipOn, &S::engineMedClipOff},
                             {4000, 9000, 8731, 0.46f, 1.03f, &S::engineHighClipOn, &S::engineHighClipOff},
                             {350, 2000, 1008, 0.35f, 1.98f, &S::engineIdleClipOn, &S::engineIdleClipOff}};
    // Ends the old voices before their layers are dropped. It also resolves the blend for an empty
    // list, so UsesProportionalBlend() stays false until ResolveBlendMode runs over the new
    // layers.
    DisableEngineSounds();
    for (const Row& row : kRows) {
        EngineSound& layer = *engineSounds.emplace_back(New<EngineSound>());
        layer.maxDistance = 120;
        layer.maxVolume = 0.7f;
        layer.minRPM = row.minRPM;
        layer.maxRPM = row.maxRPM;
        layer.referenceRPM = row.referenceRPM;
        layer.minPitch = row.minPitch;
        layer.maxPitch = row.maxPitch;
        layer.audioClipOn = settings ? settings->*row.on : nullptr;
        layer.audioClipOff = settings ? settings->*row.off : nullptr;
    }
    engineBlendMode = EngineBlendMode::EqualPower;
}

void EngineLayers::ResolveBlendMode() {
    sortedRefs.clear();
    sortedLayers = engineSounds;
    std::erase(sortedLayers, nullptr);
    std::ranges::sort(sortedLayers, {}, [](const Ref<EngineSound>& layer) { return layer->referenceRPM; });
    heldPairLo = 0;
    for (const Ref<EngineSound>& layer : sortedLayers) {
        // The first reference must lie above 1 and each later one above its predecessor, as
        // PairWeights divides by the logarithm of their ratio. Two layers at 2000 rpm, or one at
        // 0, clear sortedRefs, and that selects the legacy mix.
        const bool climbs = layer->referenceRPM > (sortedRefs.empty() ? 1 : sortedRefs.back());
        if (engineBlendMode != EngineBlendMode::EqualPower || !climbs) return sortedRefs.clear();
        sortedRefs.push_back(layer->referenceRPM);
        layer->savedTimeSamplesOn = layer->savedTimeSamplesOff = 0;
    }
}

void EngineLayers::DisableEngineSounds() {
    // The list is emptied first, so the ResolveBlendMode below sees no layers and clears the
    // sorted copies too.
    for (const Ref<EngineSound>& layer : std::exchange(engineSounds, {})) {
        if (!layer) continue;
        DestroyVoice(layer->audioSourceOn);
        DestroyVoice(layer->audioSourceOff);
    }
    ResolveBlendMode();
}

int EngineLayers::HighestLayerIndex(const List<Ref<EngineSound>>& layers) {
    int highest = -1;
    // Only a strictly greater maxRPM replaces the choice, so the earliest of equal layers wins.
    for (int i = 0; i < layers.Count(); ++i)
        if (layers[i] && (highest < 0 || layers[i]->maxRPM > layers[highest]->maxRPM)) highest = i;
    return highest;
}

int EngineLayers::PickPair(float rpm, const List<float>& refs, int& held) {
    const int last = std::max(refs.Count() - 2, 0);
    // The held index may come from a longer list, so it is brought into range before it is used.
    // The 2 % margins then stop flutter at a boundary: with references 1008, 2000 and 4000, index
    // 0 gives way to 1 above 2040 rpm, and 1 falls back below 1960.
    held = Clamp(held, 0, last);
    while (held < last && refs[held + 1] * 1.02f < rpm) ++held;
    while (held > 0 && refs[held] * 0.98f > rpm) --held;
    return held;
}

EngineLayers::Weights EngineLayers::PairWeights(float rpm, float refLo, float refHi) {
    const float low = std::max(refLo, 1.f), high = std::max(refHi, low * 1.0001f);
    // The share is logarithmic because pitch follows ratios of speed. Between 2000 and 4000 rpm
    // the middle is about 2828, where both weights are 0.707.
    const float angle = Clamp01(std::log(std::max(rpm, 1.f) / low) / std::log(high / low)) * kPi / 2;
    return {std::cos(angle), std::sin(angle)};
}

EngineLayers::Weights EngineLayers::LoadWeights(float load) { return {std::sqrt(Clamp01(load)), std::sqrt(1 - Clamp01(load))}; }

// --- load ---

void EngineLayers::UpdateEngineLoadSample(Torvex_CarController& car) {
    Torvex_Engine* engine = car.Engine().Get();
    hasPoweredAxles = !engine || !car.PoweredAxles().empty();
    // Cleared before the early return, so a car that has lost its engine does not keep its last
    // load.
    overrun = latchedTorqueLoad = 0;
    if (!engine) return;
    overrun = Overrun(car, *engine);
    const float torque = Clamp01(engine->producedTorqueAsNM / std::max(engine->maximumTorqueAsNM, 0.001f));
    // Fuel that only holds the idle is not load: with an idle input of 0.2, a fuel input of 0.6
    // counts as 0.5. The lower bounds here and above avoid divisions by zero.
    const float beyondIdle = std::max(engine->fuelInput - engine->idleInput, 0.f) / std::max(1 - engine->idleInput, 0.0001f);
    latchedTorqueLoad = Clamp01(Lerp(car.throttleInput_V, torque * beyondIdle, engineLoadBlend));
}

float EngineLayers::ResolveEngineLoad(const Torvex_CarController& car) const {
    if (engineLoadSource == EngineLoadSource::TorqueRatio) return latchedTorqueLoad;
    return hasPoweredAxles ? car.throttleInput_V : car.throttleInput_P;
}

// --- mixing ---

void EngineLayers::Mix(Torvex_Audio& audio, Torvex_CarController& car) {
    for (const Ref<EngineSound>& layer : engineSounds)
        if (layer) MakeVoices(audio, *layer);
    if (UsesProportionalBlend()) EngineProportional(car);
    else EngineLegacy(car);
}

void EngineLayers::MakeVoices(Torvex_Audio& audio, EngineSound& layer) const {
    const auto make = [&](Ref<AudioSource>& voice, const Ref<AudioClip>& clip) {
        // Makes a voice only where one is missing, which lets Mix call this every frame and pick
        // up layers added later.
        if (voice || !clip) return;
        voice =
            audio.NewVoice(layer.localPosition,
                           {.minDistance = layer.minDistance, .maxDistance = layer.maxDistance, .audioClip = clip, .loop = true});
    };
    make(layer.audioSourceOn, layer.audioClipOn);
    // One recording needs one voice, which EngineProportional then plays at the full layer volume.
    // A second voice would only double the same sound.
    if (UsesProportionalBlend() && layer.HasOneRecording()) DestroyVoice(layer.audioSourceOff);
    else make(layer.audioSourceOff, layer.audioClipOff);
}

void EngineLayers::EngineProportional(Torvex_CarController& car) {
    const Torvex_Engine& engine = *car.Engine();
    const float rpm = car.engineRPM;
    const int lo = PickPair(rpm, sortedRefs, heldPairLo);
    // A single layer has no upper neighbour to read, so it takes the whole weight.
    const Weights pair = sortedRefs.Count() > 1 ? PairWeights(rpm, sortedRefs[lo], sortedRefs[lo + 1]) : Weights{1, 0};
    const Weights load = LoadWeights(ResolveEngineLoad(car));
    // An engine that is not running fades with its revs: 400 rpm against a minimum of 800 gives
    // half the volume.
    const float ignition = engine.engineRunning ? 1 : Clamp01(engine.engineRPM / std::max(engine.minEngineRPM, 1.f));
    for (int k = 0; k < sortedLayers.Count(); ++k) {
        EngineSound& layer = *sortedLayers[k];
        const float weight = ignition * (k == lo ? pair.first : k == lo + 1 ? pair.second : 0);
        const float volume = weight * layer.maxVolume, pitch = layer.EvaluateProportionalPitch(rpm);
        EnsurePlaying(layer.audioSourceOn, layer.savedTimeSamplesOn, weight > 0.0001f);
        EnsurePlaying(layer.audioSourceOff, layer.savedTimeSamplesOff, weight > 0.0001f);
        LerpSource(layer.audioSourceOn, layer.HasOneRecording() ? volume : volume * load.first, pitch);
        LerpSource(layer.audioSourceOff, volume * load.second, pitch);
    }
}

void EngineLayers::EngineLegacy(const Torvex_CarController& car) {
    const int highest = HighestLayerIndex(engineSounds);
    const float load = ResolveEngineLoad(car);
    for (int i = 0; i < engineSounds.Count(); ++i) {
        if (!engineSounds[i]) continue;
        EngineSound& layer = *engineSounds[i];
        const float gain = layer.EvaluateLayerGain(car.engineRPM, i == highest), pitch = layer.EvaluateLayerPitch(car.engineRPM);
        // Here the loops keep running even at gain 0, so a layer is already in motion when the
        // speed enters its window.
        EnsurePlaying(layer.audioSourceOn, layer.savedTimeSamplesOn, true);
        EnsurePlaying(layer.audioSourceOff, layer.savedTimeSamplesOff, true);
        LerpSource(layer.audioSourceOn, load * gain, pitch);
        LerpSource(layer.audioSourceOff, (1 - load) * gain, pitch);
    }
}
