#pragma once

#include "vehicle/core/component.h"

// A drive that was recorded.
class RecordedClip : public Object {
public:
    std::string recordName = "New Record";
};

// Records how a car is driven, and drives it the same way again.
class Torvex_Recorder : public Torvex_Component {
public:
    enum class RecorderMode { Neutral, Play, Record };
    RecorderMode mode = RecorderMode::Neutral;

    virtual void Record() = 0;  // begins, or ends and keeps the clip
    virtual void Play() = 0;    // the last clip; or stops
    virtual void Play(const Ref<RecordedClip>& clip) = 0;
    virtual void Stop() = 0;

protected:
    bool JoinCar(Torvex_CarController& car) override;
};
