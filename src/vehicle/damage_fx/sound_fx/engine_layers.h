// An engine made of loops: a ladder of layers, each recorded at one engine speed, with and without throttle.
#pragma once

#include "engine/audio/audio_source.h"

class Torvex_Audio;
class Torvex_CarController;
class Torvex_Settings;

enum class EngineBlendMode {
    Legacy,      // all layers play, each loud within its window of speeds
    EqualPower,  // the two around the engine's speed play, pitched to it; needs a referenceRPM of its own for each
};
enum class EngineLoadSource { Throttle, TorqueRatio };

struct EngineSound : Object {
    Ref<AudioClip> audioClipOn, audioClipOff;
    Vector3 localPosition = {0, 0, 1.5f};
    float minRPM = 600, maxRPM = 8000;
    float minPitch = 0.1f, maxPitch = 1;        // at those, for Legacy
    float minDistance = 10, maxDistance = 200;  // m
    float maxVolume = 1;
    float referenceRPM = 0;  // at which it was recorded; 0: not known

    Ref<AudioSource> audioSourceOn, audioSourceOff;
    int64_t savedTimeSamplesOn = 0, savedTimeSamplesOff = 0;  // where they were stopped

    float EvaluateLayerGain(float rpm, bool isHighest) const;
    float EvaluateLayerPitch(float rpm) const;
    float EvaluateProportionalPitch(float rpm) const;
    bool HasOneRecording() const { return audioClipOn && audioClipOn == audioClipOff; }
};

class EngineLayers {
public:
    struct Weights {  // their squares sum to 1
        float first = 0, second = 0;
    };

    EngineBlendMode engineBlendMode = EngineBlendMode::Legacy;
    EngineLoadSource engineLoadSource = EngineLoadSource::Throttle;
    float engineLoadBlend = 1;            // how far the torque takes the pedal's place
    List<Ref<EngineSound>> engineSounds;  // gaps are passed over

    void ApplyDefaultEngineLayers(const Torvex_Settings* settings);  // that has the clips
    void ResolveBlendMode();                                         // anew after any change above
    void DisableEngineSounds();
    bool UsesProportionalBlend() const { return !sortedRefs.empty(); }

    void UpdateEngineLoadSample(Torvex_CarController& car);    // each physics step
    void Mix(Torvex_Audio& audio, Torvex_CarController& car);  // each frame
    float ResolveEngineLoad(const Torvex_CarController& car) const;
    float EngineOverrun01() const { return overrun; }  // how hard the wheels drag it along

    static int HighestLayerIndex(const List<Ref<EngineSound>>& layers);  // by maxRPM; -1 without any
    static int PickPair(float rpm, const List<float>& refs, int& held);  // the lower one; it changes 2 % late
    static Weights PairWeights(float rpm, float refLo, float refHi);
    static Weights LoadWeights(float load);  // with throttle, and without

private:
    void MakeVoices(Torvex_Audio& audio, EngineSound& layer) const;
    void EngineProportional(Torvex_CarController& car);
    void EngineLegacy(const Torvex_CarController& car);

    List<Ref<EngineSound>> sortedLayers;  // empty for Legacy
    List<float> sortedRefs;
    int heldPairLo = 0;
    float overrun = 0;
    float latchedTorqueLoad = 0;
    bool hasPoweredAxles = true;
};

// Moves a volume or a pitch at so much a second, or at once for 0. What is nearly 0 becomes it.
float FadeSoundValue(float value, float target, float rate);
