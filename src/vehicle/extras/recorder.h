#pragma once

#include "vehicle/core/component.h"
#include "vehicle/extras/recorded_clip.h"

// Records how a car is driven, and drives it the same way again: from the first pose on, with the recorded velocities.
class Torvex_Recorder : public Torvex_Component {
public:
    enum class RecorderMode { Neutral, Play, Record };
    Ref<RecordedClip> recorded;  // saved or played last
    RecorderMode mode = RecorderMode::Neutral;

    void Record();  // begins, or ends and keeps the clip
    void SaveRecord();
    void Play();  // the last clip; or stops
    void Play(const Ref<RecordedClip>& clip);
    void Stop();
    void OverrideVehicle(bool on);

    void FixedUpdate();
    void Reload() override { mode = RecorderMode::Neutral; }

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    void TakeSample();
    Routine Replay(Ref<RecordedClip> clip);
    void Drive(const VehicleInput& step);

    Ref<RecordedClip> samples = New<RecordedClip>();  // of the recording in progress
};
