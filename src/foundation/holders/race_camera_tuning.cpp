/*
 * Keeps the player's camera settings as normalized numbers per mode, and turns them into real
 * values by a table of ranges. RaceCameraTuning stores and checks the numbers;
 * RaceCameraTuningRanges_SO interpolates within a parameter's range, then adds the result to the
 * camera's base value or multiplies by it. The enum value of a parameter is its place in a mode's
 * list, so reordering the enum would change the meaning of saved lists.
 */
#include "foundation/holders/race_camera_tuning.h"

#include "engine/core/log.h"
#include "engine/math/numbers.h"
#include "engine/text/format.h"

DESCRIBE(RaceCameraTuning) { FIELD(ModeValues).Saved("m").ReplaceOnRead(); }
DESCRIBE(RaceCameraTuningRanges_SO::ParameterRange) {
    FIELD(Parameter);
    FIELD(ApplyMode);
    FIELD(Min);
    FIELD(Max);
    FIELD(DisplayFormat);
    FIELD(Unit);
}
DESCRIBE(RaceCameraTuningRanges_SO) { FIELD(ranges); }

float RaceCameraTuning::Get(RaceCameraMode mode, RaceCameraTuningParameter parameter) const {
    const List<float>* values = ModeValues.Find(mode);
    const int at = static_cast<int>(parameter);
    // A mode without a list, or a list too short for the parameter, reads as Neutral.
    return values && at >= 0 && at < values->Count() ? (*values)[static_cast<size_t>(at)] : Neutral;
}

void RaceCameraTuning::Set(RaceCameraMode mode, RaceCameraTuningParameter parameter, float normalized) {
    List<float>& values = ModeValues[mode];
    // Catches a list just created empty as well as one of another length; the whole list is
    // replaced, so its old values go.
    if (values.Count() != ParameterCount) values = CreateNeutralSet();
    const int at = static_cast<int>(parameter);
    if (at >= 0 && at < ParameterCount) values[static_cast<size_t>(at)] = Clamp01(normalized);
}

void RaceCameraTuning::ResetMode(RaceCameraMode mode) {
    // With nothing stored, Get answers Neutral anyway, so no entry is made.
    if (!ModeValues.Empty()) ModeValues[mode] = CreateNeutralSet();
}

bool RaceCameraTuning::IsNeutral(RaceCameraMode mode, RaceCameraTuningParameter parameter) const {
    return Approximately(Get(mode, parameter), Neutral);
}

bool RaceCameraTuning::IsDefault() const {
    // Nothing stored counts as default too.
    for (const auto& [mode, values] : ModeValues)
        for (float value : values)
            if (!Approximately(value, Neutral)) return false;
    return true;
}

RaceCameraTuningRanges_SO::RaceCameraTuningRanges_SO() {
    using enum RaceCameraTuningParameter;
    using enum RaceCameraTuningApplyMode;
    // The middle of each range changes nothing: an addition of 0 or a factor of 1. Distance runs
    // downwards on purpose of its sign: a setting of 1 takes 2.5 m off.
    ranges = {{Height, Additive, -0.8f, 0.8f, "0.00", " m"}, {Distance, Additive, 2.5f, -2.5f, "0.00", " m"},
              {Pitch, Additive, -0.15f, 0.15f, "0.00", ""},  {Shake, Multiplier, 0, 2, "0.00", "x"},
              {Fov, Additive, -10, 10, "0.0", " deg"},       {Damping, Multiplier, 0, 2, "0.00", "x"}};
}

const RaceCameraTuningRanges_SO::ParameterRange* RaceCameraTuningRanges_SO::GetRange(RaceCameraTuningParameter parameter) const {
    // The first match counts. The pointer leads into the list, so it holds only until the list
    // changes.
    for (const ParameterRange& range : ranges)
        if (range.Parameter == parameter) return &range;
    LogError(::Format("{0}: {1} icin aralik tanimlanmamis.", name, parameter));
    return nullptr;
}

float RaceCameraTuningRanges_SO::Evaluate(RaceCameraTuningParameter parameter, float normalized) const {
    const ParameterRange* range = GetRange(parameter);
    // A parameter without a range gives 0, which as a factor would wipe out the base value; Apply
    // returns the base unchanged instead.
    return range ? Lerp(range->Min, range->Max, normalized) : 0;
}

float RaceCameraTuningRanges_SO::Apply(RaceCameraTuningParameter parameter, float baseValue, float normalized) const {
    const ParameterRange* range = GetRange(parameter);
    if (!range) return baseValue;
    const float value = Lerp(range->Min, range->Max, normalized);
    // At 0.75 a Shake range of 0 to 2 gives a factor of 1.5, while Fov from -10 to 10 adds 5, so
    // 60 becomes 65.
    return range->ApplyMode == RaceCameraTuningApplyMode::Multiplier ? baseValue * value : baseValue + value;
}

std::string RaceCameraTuningRanges_SO::Format(RaceCameraTuningParameter parameter, float baseValue, float normalized) const {
    const ParameterRange* range = GetRange(parameter);
    if (!range) return {};
    const float value = Lerp(range->Min, range->Max, normalized);
    const bool isFactor = range->ApplyMode == RaceCameraTuningApplyMode::Multiplier;
    // A factor is shown by itself and an addition as the resulting value: 0.75 reads as 1.50x for
    // Shake and, from a base of 60, as 65.0 deg for Fov. The device's culture may write the
    // decimal sign differently.
    return ToText(isFactor ? value : baseValue + value, range->DisplayFormat, Culture::Device()) + range->Unit;
}
