/*
 * Evaluates curves made of keys, shapes their tangents, and writes and reads them as JSON. At
 * brings the time into the range of the keys, finds the two around it by binary search and lets
 * Between blend them along a cubic Bézier. This rests on the keys being sorted by time, which
 * SetKeys and AddKey see to. Smoothen and Straighten take tangents from the neighbours, so they
 * must run when those are in place.
 */
#include "engine/math/curve.h"

#include "engine/math/numbers.h"
#include "engine/members/describe.h"

DESCRIBE_ENUM(Curve::Wrap, Default, Once, Loop, PingPong, ClampForever);

namespace {

// Two keys at the same time give 0 instead of a division by zero.
float Slope(const CurveKey& a, const CurveKey& b) { return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0; }

float Cubic(float a, float b, float c, float d, float t) {
    float rest = 1 - t;
    return rest * rest * rest * a + 3 * rest * rest * t * b + 3 * rest * t * t * c + t * t * t * d;
}

// Where on the way from handle to handle the time is reached. It only grows, so halving finds it.
float WayAt(float time, float first, float second) {
    // Each round halves the interval, so 24 leave about 6e-8, near the precision of a float just
    // below 1. Both handles must lie within 0 to 1 for the curve to keep growing; Between clamps
    // the weights for that.
    float low = 0, high = 1;
    for (int i = 0; i < 24; ++i) {
        float middle = (low + high) / 2;
        (Cubic(0, first, second, 1, middle) < time ? low : high) = middle;
    }
    return (low + high) / 2;
}

float Between(const CurveKey& a, const CurveKey& b, float time) {
    // An infinite tangent on either side makes a step: the value of the earlier key holds until
    // the later one is reached.
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;
    // At passes keys with a.time <= time < b.time, so the length is not zero.
    float length = b.time - a.time, t = (time - a.time) / length;
    bool outWeighted = a.weighted & CurveKey::Out, inWeighted = b.weighted & CurveKey::In;
    // The weight is the part of the length at which a handle stands. With a third on both sides
    // the time runs evenly along the curve, so t needs no search. Keys (0, 0) and (2, 4) with
    // tangents 2 get the handle values 4/3 and 8/3, and halfway the result is 2.
    float out = outWeighted ? Clamp01(a.outWeight) : 1 / 3.f, in = inWeighted ? Clamp01(b.inWeight) : 1 / 3.f;
    if (outWeighted || inWeighted) t = WayAt(t, out, 1 - in);
    return Cubic(a.value, a.value + out * length * a.outTangent, b.value - in * length * b.inTangent, b.value, t);
}

float Wrapped(float time, float first, float last, Curve::Wrap wrap) {
    if (wrap == Curve::Wrap::Loop && last > first) return first + Repeat(time - first, last - first);
    if (wrap == Curve::Wrap::PingPong && last > first) return first + PingPong(time - first, last - first);
    // Default, Once and ClampForever all hold the end value. So do Loop and PingPong when the keys
    // span no time, as there is nothing to repeat.
    return Clamp(time, first, last);
}

Curve Through(std::initializer_list<std::pair<float, float>> points, void (Curve::*shape)(int)) {
    List<CurveKey> keys;
    for (auto [time, value] : points) keys.push_back({time, value});
    Curve curve(std::move(keys));
    // Runs once all keys are in, since the shape of a key depends on both neighbours.
    for (int i = 0; i < curve.Keys().Count(); ++i) (curve.*shape)(i);
    return curve;
}

}  // namespace

// A single key: whatever the time, At ends up with its value.
Curve Curve::Constant(float value) { return Linear({{0, value}}); }
Curve Curve::Linear(std::initializer_list<std::pair<float, float>> points) { return Through(points, &Curve::Straighten); }
Curve Curve::Smooth(std::initializer_list<std::pair<float, float>> points) { return Through(points, &Curve::Smoothen); }
Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    return Curve({{fromTime, fromValue}, {toTime, toValue}});
}

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    const CurveKey &first = keys.front(), &last = keys.back();
    if (time < first.time) time = Wrapped(time, first.time, last.time, before);
    else if (time > last.time) time = Wrapped(time, first.time, last.time, after);
    // Finds the first key later than the time. Of several keys at one time the last therefore
    // counts from that time on: with (1, 0) and (1, 5), At(1) gives 5, which makes a clean jump.
    auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
    if (next == keys.begin()) return first.value;
    // Reached at the very last time, where no later key is left for Between.
    if (next == keys.end()) return last.value;
    return Between(next[-1], *next, time);
}

void Curve::SetKeys(List<CurveKey> list) {
    keys = std::move(list);
    // Stable, so that keys at the same time stay in the given order, which decides the value after
    // a jump.
    std::stable_sort(keys.begin(), keys.end(), [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

int Curve::AddKey(const CurveKey& key) {
    // Goes behind keys of the same time, as if it had been last in SetKeys. Indices from the
    // returned one on shift up by one.
    auto place = std::upper_bound(keys.begin(), keys.end(), key.time, [](float t, const CurveKey& other) { return t < other.time; });
    return static_cast<int>(keys.insert(place, key) - keys.begin());
}

int Curve::AddKey(float time, float value) {
    int at = AddKey(CurveKey{time, value});
    // Shapes the new key alone; its neighbours keep the tangents they had.
    Smoothen(at);
    return at;
}

int Curve::MoveKey(int index, const CurveKey& key) {
    // Taking the key out and adding it again keeps the order. Its index may change, and so may
    // those of the keys it passes, so callers must go on with the returned one.
    RemoveKey(index);
    return AddKey(key);
}

void Curve::Smoothen(int index) {
    size_t i = static_cast<size_t>(index);
    CurveKey& key = keys[i];
    float slope = 0;
    if (i > 0 && i + 1 < keys.size()) {
        float left = Slope(keys[i - 1], key), right = Slope(key, keys[i + 1]);
        float most = 3 * std::min(std::abs(left), std::abs(right));  // a steeper one would pass a neighbour's value
        // Slopes of 1 and 10 average 5.5 but are held to 3. When the sides have opposite signs or
        // one is flat, the tangent is 0 and a peak stays at its key.
        slope = left * right > 0 ? Clamp((left + right) / 2, -most, most) : 0;
    } else if (keys.size() > 1) {
        // An end key takes the slope to its one neighbour; a lone key stays flat.
        slope = i > 0 ? Slope(keys[i - 1], key) : Slope(key, keys[i + 1]);
    }
    key.inTangent = key.outTangent = slope;
}

void Curve::Straighten(int index) {
    size_t i = static_cast<size_t>(index);
    CurveKey& key = keys[i];
    // The order matters: both sides first take the slope to the next key, then the incoming one is
    // replaced if there is a key before. For (0, 0), (1, 2), (3, 2) the middle key gets 2 in and 0
    // out. The first key keeps the same slope on both sides, and the last copies its incoming one.
    if (i + 1 < keys.size()) key.inTangent = key.outTangent = Slope(key, keys[i + 1]);
    if (i > 0) key.inTangent = Slope(keys[i - 1], key);
    if (i + 1 == keys.size()) key.outTangent = key.inTangent;
}

// --- in JSON ---

void CurveValue::Write(const void* value, Writing& to) const {
    const Curve& curve = As(value);
    JsonWriter& out = to.out;
    out.BeginObject();
    out.Key("keys");
    out.BeginArray();
    for (const CurveKey& key : curve.Keys()) {
        out.BeginArray();
        for (float number : {key.time, key.value, key.inTangent, key.outTangent}) out.Number(number);
        const float none = std::numeric_limits<float>::quiet_NaN();
        // A key has four numbers, or six when a side is weighted. The unweighted side is then
        // written as NaN, so that Read can tell it from a real weight.
        if (key.weighted != CurveKey::None) {
            out.Number(key.weighted & CurveKey::In ? key.inWeight : none);
            out.Number(key.weighted & CurveKey::Out ? key.outWeight : none);
        }
        out.EndArray();
    }
    out.EndArray();
    out.Key("before");
    WriteEnum(static_cast<int64_t>(curve.before), typeid(Curve::Wrap), to);
    out.Key("after");
    WriteEnum(static_cast<int64_t>(curve.after), typeid(Curve::Wrap), to);
    out.EndObject();
}

void CurveValue::Read(void* value, const Json& from, Reading&) const {
    const bool smooth = from.Has("smooth");
    // Takes a bare array of keys, or an object with them under "keys" or "smooth". The two names
    // differ in how keys without tangents are shaped below.
    const Json& list = from.IsArray() ? from : from[smooth ? "smooth" : "keys"];
    std::vector<std::pair<CurveKey, bool>> read;  // and whether its tangents follow from its neighbours
    for (const Json& item : list.Items()) {
        std::vector<float> numbers;
        for (const Json& number : item.Items()) numbers.push_back(static_cast<float>(ReadNumber(number)));
        if (numbers.size() != 2 && numbers.size() != 4 && numbers.size() != 6) throw JsonError("a key has two, four or six numbers", item.Line());
        CurveKey key{numbers[0], numbers[1]};
        if (numbers.size() > 2) key.inTangent = numbers[2], key.outTangent = numbers[3];
        int weighted = CurveKey::None;
        if (numbers.size() > 4 && !std::isnan(numbers[4])) key.inWeight = numbers[4], weighted |= CurveKey::In;
        if (numbers.size() > 4 && !std::isnan(numbers[5])) key.outWeight = numbers[5], weighted |= CurveKey::Out;
        key.weighted = static_cast<CurveKey::Weighted>(weighted);
        read.emplace_back(key, numbers.size() == 2);
    }
    // Sorted here together with the flags, so that index i means the same key in "read" and in the
    // curve.
    std::stable_sort(read.begin(), read.end(), [](const auto& a, const auto& b) { return a.first.time < b.first.time; });
    Curve curve;
    List<CurveKey> keys;
    for (const auto& [key, open] : read) keys.push_back(key);
    curve.SetKeys(std::move(keys));
    for (size_t i = 0; i < read.size(); ++i)
        if (read[i].second) smooth ? curve.Smoothen(static_cast<int>(i)) : curve.Straighten(static_cast<int>(i));
    auto wrap = [&](const char* name) { return from.Has(name) ? static_cast<Curve::Wrap>(ReadEnum(from[name], typeid(Curve::Wrap))) : Curve::Wrap::Default; };
    curve.before = wrap("before");
    curve.after = wrap("after");
    // The curve is built aside and stored last, so an error on the way leaves the old value as it
    // was.
    As(value) = std::move(curve);
}
