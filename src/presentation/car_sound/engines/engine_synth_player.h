#pragma once

#include "engine/audio/synth/engine_synthesiser.h"
#include "engine/objects/component.h"

class AudioFilter;

// Lets the source on its object sound like an engine. The source plays a clip of ones, so that its output is nothing but its
// gain by volume, distance and place; on the audio thread that is multiplied by what the synthesiser makes.
class EngineSynthPlayer : public Component {
public:
    enum class eState { UnInitialized, Initialized, Running, Paused };

    float VisualRpm = 0;  // kept for whoever shows it

    eState State() const;  // it is silent unless Running
    // Takes the text of an EngineModel. Throws std::runtime_error when that is faulty, or a model is loaded already.
    void LoadModelFileData(std::string_view modelFileBytes);
    void StartEngine();
    void PauseEngine();
    void ReleaseModel();                      // switches the source off
    const EngineSynthesiser* Player() const;  // none without a model
    AudioFilter& Filter() const;

    // They are handed over once a frame while it runs.
    void SetThrottle(float throttle) { updateParams.Throttle = Clamp01(throttle); }
    void SetRpm(float share) { updateParams.Rpm = Clamp01(share); }
    void SetGear(int gear) { updateParams.Gear = Clamp(gear, 1, 6); }
    void SetVelocity(float kmh) { updateParams.Velocity = std::max(kmh, 0.f); }
    void SetVolume(float volume) { updateParams.Volume = std::max(volume, 0.f); }
    void SetPitch(float pitch) { updateParams.Pitch = Clamp(pitch, 0.1f, 2); }
    const EngineSynthParameters& Parameters() const { return updateParams; }

    EngineSynthPlayer();
    void Update();
    void OnDestroy() { ReleaseModel(); }

private:
    class Voice;

    std::shared_ptr<Voice> voice;
    EngineSynthParameters updateParams;
};
