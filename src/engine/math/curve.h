// A line through keys, as people draw it: tangents and weights on both sides of each key.
//
// In content: [[0, 1], [100, 0.2]] is made of straight lines, {"smooth": [[0, 0], [0.5, 1], [1, 0]]} bends through its keys,
// and a key of four or six numbers has its own tangents: [time, value, in, out, inWeight, outWeight].
// {"keys": [...], "before": "Loop", "after": "PingPong"} tells also how it goes on outside.
#pragma once

#include "engine/core/list.h"
#include "engine/members/value_type.h"

struct CurveKey {
    enum Weighted { None = 0, In = 1, Out = 2, Both = 3 };

    float time = 0, value = 0;
    float inTangent = 0, outTangent = 0;           // slopes; an infinite one makes a step
    float inWeight = 1 / 3.f, outWeight = 1 / 3.f;  // how far the handles reach, in parts of the way to the next key
    Weighted weighted = None;                      // which of the weights count

    bool operator==(const CurveKey&) const = default;
};

class Curve {
public:
    enum class Wrap { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };  // all but two hold the end values

    Curve() = default;
    explicit Curve(List<CurveKey> keys) { SetKeys(std::move(keys)); }
    static Curve Constant(float value);
    static Curve Linear(std::initializer_list<std::pair<float, float>> points);
    static Curve Smooth(std::initializer_list<std::pair<float, float>> points);
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);  // level at both ends

    float At(float time) const;                    // 0 without keys

    const List<CurveKey>& Keys() const { return keys; }
    void SetKeys(List<CurveKey> list);             // in any order
    int AddKey(const CurveKey& key);               // answers where it stands now
    int AddKey(float time, float value);           // with a smooth tangent
    int MoveKey(int index, const CurveKey& key);
    void RemoveKey(int index) { keys.RemoveAt(static_cast<size_t>(index)); }
    void Smoothen(int index);                      // a tangent that follows the neighbours and never passes them
    void Straighten(int index);                    // tangents that point at the neighbours

    Wrap before = Wrap::Default, after = Wrap::Default;

    bool operator==(const Curve&) const = default;

private:
    List<CurveKey> keys;                           // by time
};

class CurveValue : public ValueTypeBase<Curve> {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
};
template <>
struct ValueTypeOf<Curve> { using Type = CurveValue; };
