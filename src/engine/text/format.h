// Texts with places for values.
//
//     Format("{0:0.0} of {1} ({2,6:P0})", done, name, share)
//     Format(Culture::Device(), "{0:F2}", seconds)
//     ToText(speed, "0.##")
//
// A place is {index}, {index,width} (negative: filled up on the right) or {index:pattern}; {{ and }} are braces.
// Patterns of numbers: F2 N0 D3 X4 P1 E3 G, or drawn ones such as "0.##", "#,##0.00", "00", "+0.0;-0.0;none".
// Patterns of dates: d D t T f F g G o s, or drawn ones such as "yyyy-MM-dd HH:mm:ss.fff".
// Digits are those of the shortest text of the number; half a last digit rounds away from zero, as people expect of a text.
// Where a result must round halves to even, round it first (RoundHalfEven).
// Truth values read True and False, enumerations by their described names.
#pragma once

#include "engine/text/culture.h"

class DateTime;
class TimeSpan;

// One value on its way into a text. It only refers to the value.
class FormatValue {
public:
    enum class Kind : uint8_t { Bool, Character, Integer, Unsigned, Float, Double, Text, Enum, Date, Span, Other };

    template <std::integral T>
    FormatValue(T value) : integer(static_cast<int64_t>(value)), kind(std::is_unsigned_v<T> ? Kind::Unsigned : Kind::Integer), bytes(sizeof(T)) {}
    FormatValue(bool value) : integer(value), kind(Kind::Bool) {}
    FormatValue(char value) : integer(value), kind(Kind::Character) {}
    FormatValue(float value) : number(value), kind(Kind::Float) {}
    FormatValue(double value) : number(value), kind(Kind::Double) {}
    FormatValue(const char* value) : FormatValue(std::string_view(value ? value : "")) {}
    FormatValue(std::string_view value) : text(value), kind(Kind::Text) {}
    FormatValue(const std::string& value) : FormatValue(std::string_view(value)) {}
    FormatValue(const DateTime& value) : other(&value), kind(Kind::Date) {}
    FormatValue(const TimeSpan& value) : other(&value), kind(Kind::Span) {}
    template <class E>
        requires std::is_enum_v<E>
    FormatValue(E value) : integer(static_cast<int64_t>(value)), type(&typeid(E)), kind(Kind::Enum) {}
    template <class T>
        requires requires(const T& value) { { value.ToText() } -> std::convertible_to<std::string>; }
    FormatValue(const T& value)
        : other(&value), toText([](const void* at) -> std::string { return static_cast<const T*>(at)->ToText(); }), kind(Kind::Other) {}

    void AddTo(std::string& text, std::string_view pattern, const Culture& culture) const;

private:
    union {
        int64_t integer;
        double number;
        std::string_view text;
        const void* other;
    };
    union {
        const std::type_info* type = nullptr;
        std::string (*toText)(const void*);
    };
    Kind kind;
    uint8_t bytes = 0;
};

// Throws std::invalid_argument when the text has a broken place, or one for a value that is not there.
std::string FormatAll(const Culture& culture, std::string_view text, std::initializer_list<FormatValue> values);

template <class... Values>
std::string Format(std::string_view text, const Values&... values) {
    return FormatAll(Culture::Invariant(), text, {FormatValue(values)...});
}
template <class... Values>
std::string Format(const Culture& culture, std::string_view text, const Values&... values) {
    return FormatAll(culture, text, {FormatValue(values)...});
}
std::string ToText(const FormatValue& value, std::string_view pattern = {}, const Culture& culture = Culture::Invariant());
