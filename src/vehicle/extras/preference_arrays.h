// Values for which the preferences have no kind of their own. What cannot be read is logged, and reads as empty.
#pragma once

#include "engine/math/shapes.h"

class Torvex_PreferenceArrays {
public:
    enum class ArrayType { Float, Int32, Bool, String, Vector2, Vector3, Quaternion, Color };  // the first stored byte
    using Key = const std::string&;

    static void SetBool(Key key, bool value);
    static bool GetBool(Key key, bool otherwise = false);
    static void SetLong(Key key, int64_t value);  // in two halves
    static int64_t GetLong(Key key, int64_t otherwise = 0);
    static std::pair<int32_t, int32_t> SplitLong(int64_t value);  // low and high

    // Of Vector2, Vector3, Quaternion and Color, as an array of floats. Too few of them read as zeros, or as no rotation.
    template <class T>
    static void Set(Key key, T value) {
        const auto floats = std::bit_cast<std::array<float, sizeof(T) / sizeof(float)>>(value);
        SetArray(key, std::vector<float>(floats.begin(), floats.end()));
    }
    template <class T>
    static T Get(Key key, T otherwise = Nothing<T>()) {
        if (!Has(key)) return otherwise;
        const std::vector<float> floats = GetArray<float>(key);
        std::array<float, sizeof(T) / sizeof(float)> first{};
        if (floats.size() < first.size()) return Nothing<T>();
        std::copy_n(floats.begin(), first.size(), first.begin());
        return std::bit_cast<T>(first);
    }

    // Of the kinds of ArrayType. False: a text is too long, and nothing is stored.
    template <class T>
    static bool SetArray(Key key, const std::vector<T>& values);
    template <class T>
    static std::vector<T> GetArray(Key key);
    template <class T>
    static std::vector<T> GetArray(Key key, const T& otherwise, size_t size) {
        return Has(key) ? GetArray<T>(key) : std::vector<T>(size, otherwise);
    }
    static void ShowArrayType(Key key);  // in the log

    // The same by the kind's name: SetVector2 and GetVector2, SetIntArray and GetIntArray, and so on.
#define NAMED_VALUE(T)                                        \
    static void Set##T(Key key, T value) { Set(key, value); } \
    static T Get##T(Key key, T otherwise = Nothing<T>()) { return Get(key, otherwise); }
#define NAMED_ARRAY(Name, T)                                                                              \
    static bool Set##Name##Array(Key key, const std::vector<T>& values) { return SetArray(key, values); } \
    static std::vector<T> Get##Name##Array(Key key, const T& otherwise = {}, size_t size = 0) {           \
        return GetArray(key, otherwise, size);                                                            \
    }
    NAMED_VALUE(Vector2)
    NAMED_VALUE(Vector3)
    NAMED_VALUE(Quaternion)
    NAMED_VALUE(Color)
    NAMED_ARRAY(Float, float)
    NAMED_ARRAY(Int, int32_t)
    NAMED_ARRAY(Bool, bool)
    NAMED_ARRAY(String, std::string)
    NAMED_ARRAY(Vector2, Vector2)
    NAMED_ARRAY(Vector3, Vector3)
    NAMED_ARRAY(Quaternion, Quaternion)
    NAMED_ARRAY(Color, Color)
#undef NAMED_VALUE
#undef NAMED_ARRAY

private:
    static bool Has(Key key);
    template <class T>
    static T Nothing() {
        if constexpr (std::is_same_v<T, Color>) return Color::Clear();
        else return {};
    }
};
