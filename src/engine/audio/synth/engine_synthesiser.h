// Makes an engine's sound the way an engine does: each cylinder puffs into a pipe at its moment, and the pipes ring. There
// are no loops to blend, so the pitch has no steps and nothing repeats.
#pragma once

#include <atomic>

#include "engine/audio/synth/dsp.h"
#include "engine/audio/synth/engine_model.h"

struct EngineSynthParameters {
    float Throttle = 0;  // 0 to 1
    float Rpm = 0;       // 0 at idle, 1 at the top
    int Gear = 1;
    float Velocity = 0;  // km/h
    float Volume = 1;
    float Pitch = 1;
    bool ShiftingEnabled = true;  // a change of gear takes the load away for a moment
};

class EngineSynthesiser {
public:
    static constexpr const char* kVersion = "1";
    static constexpr size_t kMostCylinders = 16;

    explicit EngineSynthesiser(EngineModel model);
    const EngineModel& Model() const { return model; }

    void Update(const EngineSynthParameters& parameters);  // on any thread; the sound glides there
    // On one thread. Samples of the model's channels side by side. The volume is reached at the end of each call.
    void Write(std::span<float> samples);

private:
    struct Cylinder {
        float at = 0;  // in the cycle of two turns, 0 to 1
        float strength = 1;
        size_t bank = 0;
    };
    struct Bank {
        float now = 0, next = 0;  // a puff that falls between two samples is shared by them
        dsp::Lag rise, fall, mean;
        dsp::Pipe pipe;
    };
    // Shares of dsp::Lag, for a sample.
    struct Shares {
        float rise = 0, fall = 0, mean = 0, level = 0, presence = 0;
    };

    void Steer();
    float NextSample();
    void Fire();
    float Combustion();
    float Machinery();

    const EngineModel model;
    const float rate;  // samples a second
    std::atomic<float> wantedThrottle = 0, wantedRpm = 0, wantedVelocity = 0, wantedVolume = 0, wantedPitch = 1;
    std::atomic<int> wantedGear = 1;
    std::atomic<bool> shifts = true;

    // What Steer follows
    int untilSteering = 0;  // samples
    bool hasBegun = false;
    float awake = 0;  // 0 to 1
    int gear = 1;
    float shiftLeft = 0;  // s
    dsp::Lag roughRevs, revs, load, boost, velocity, wander;
    float turnsPerSample = 0;  // of the crankshaft
    float volume = 0;
    Shares shares;

    std::array<Cylinder, kMostCylinders> cylinders;
    size_t nextCylinder = 0;
    float cycle = 0;
    std::array<Bank, 2> banks;
    dsp::Pipe tailPipe, airbox;
    dsp::Leveller strokeLevel, exhaustLevel, intakeLevel, wholeLevel;
    dsp::Resonator gasBand, intakeBand, turboBand, roadBand, muffler, floor;
    dsp::Lag body;
    dsp::Tone whine, whineOvertone, whistle, gears;
    dsp::Noise noise;
};
