// How the player has moved the race cameras: sliders from 0 to 1, of which the middle changes nothing.
#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/races.h"
#include "foundation/types/settings.h"

class RaceCameraTuning {
public:
    static constexpr float Neutral = 0.5f;
    static constexpr int ParameterCount = 6;

    OrderedMap<RaceCameraMode, List<float>> ModeValues;  // by RaceCameraTuningParameter; what is missing is neutral

    float Get(RaceCameraMode mode, RaceCameraTuningParameter parameter) const;
    void Set(RaceCameraMode mode, RaceCameraTuningParameter parameter, float normalized);
    static List<float> CreateNeutralSet() { return List<float>(ParameterCount, Neutral); }
    void ResetParameter(RaceCameraMode mode, RaceCameraTuningParameter parameter) { Set(mode, parameter, Neutral); }
    void ResetMode(RaceCameraMode mode);
    void ResetAll() { ModeValues.Clear(); }
    bool IsNeutral(RaceCameraMode mode, RaceCameraTuningParameter parameter) const;
    bool IsDefault() const;
};

// What the sliders mean.
class RaceCameraTuningRanges_SO : public DataAsset {
public:
    struct ParameterRange {
        RaceCameraTuningParameter Parameter = RaceCameraTuningParameter::Height;
        RaceCameraTuningApplyMode ApplyMode = RaceCameraTuningApplyMode::Additive;
        float Min = -1, Max = 1;  // at both ends of the slider: an offset, or a factor
        std::string DisplayFormat = "0.00", Unit;
    };
    List<ParameterRange> ranges;

    RaceCameraTuningRanges_SO();
    const ParameterRange* GetRange(
        RaceCameraTuningParameter parameter) const;  // none, and an error in the log, for a missing one
    // A parameter without a range changes nothing.
    float Evaluate(RaceCameraTuningParameter parameter, float normalized) const;
    float Apply(RaceCameraTuningParameter parameter, float baseValue, float normalized) const;
    std::string Format(RaceCameraTuningParameter parameter, float baseValue, float normalized) const;  // "70.0 deg"
};
