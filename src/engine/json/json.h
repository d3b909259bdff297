// A JSON value, its reader and its writer.
#pragma once

#include "engine/standard.h"

class Json;

// A text that is no JSON, or a value that is not what was asked for.
class JsonError : public std::runtime_error {
public:
    JsonError(const std::string& message, int line) : std::runtime_error(message), line(line) {}
    int line;  // 1 for the first; 0 when the value was not read from a text
};

struct JsonRules {
    bool comments = false;             // allow // and /* */, as our own content does
    int depth = 100;                   // of objects and arrays in each other
    size_t size = size_t(1) << 30;     // of the text, in bytes
};

class Json {
public:
    enum class Kind : uint8_t { Null, Bool, Integer, Number, Text, Array, Object };
    struct Member;
    using Array = std::vector<Json>;
    using Object = std::vector<Member>;  // in the order of the text

    Json();
    Json(std::nullptr_t);
    Json(bool value);
    template <std::integral T>
    Json(T value);
    Json(double value);
    Json(float value);  // as its shortest text reads
    Json(const char* value);
    Json(std::string value);
    Json(std::string_view value);
    Json(Array value);
    Json(Object value);
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(const Json&);
    Json& operator=(Json&&) noexcept;
    ~Json();
    static Json MakeObject(std::initializer_list<Member> members);

    // Throws JsonError, which tells the line.
    static Json Parse(std::string_view text, const JsonRules& rules = {});

    Kind GetKind() const { return kind; }
    bool IsNull() const { return GetKind() == Kind::Null; }
    bool IsBool() const { return GetKind() == Kind::Bool; }
    bool IsNumber() const { return GetKind() == Kind::Integer || GetKind() == Kind::Number; }
    bool IsText() const { return GetKind() == Kind::Text; }
    bool IsArray() const { return GetKind() == Kind::Array; }
    bool IsObject() const { return GetKind() == Kind::Object; }
    int Line() const { return line; }

    // Each throws JsonError when the value is of another kind.
    bool AsBool() const;
    int64_t AsInteger() const;    // a number with a fraction loses it; one that does not fit is an error
    double AsNumber() const;
    const std::string& AsText() const;
    const Array& Items() const;
    const Object& Members() const;
    Array& Items();
    Object& Members();

    // The member of that name; null when this is no object or has none.
    const Json* Find(std::string_view name) const;
    Json* Find(std::string_view name) { return const_cast<Json*>(std::as_const(*this).Find(name)); }
    const Json& operator[](std::string_view name) const;  // an empty value when missing
    bool Has(std::string_view name) const { return Find(name); }
    // What stands under the name, or the given value when it is missing.
    int64_t Get(std::string_view name, int64_t otherwise) const;
    int Get(std::string_view name, int otherwise) const;
    double Get(std::string_view name, double otherwise) const;
    float Get(std::string_view name, float otherwise) const;
    bool Get(std::string_view name, bool otherwise) const;
    std::string Get(std::string_view name, const char* otherwise) const;

    void Set(std::string_view name, Json value);  // makes an object of an empty value
    bool Remove(std::string_view name);
    void Add(Json value);                         // makes an array of an empty value

    std::string Text(bool indented = false) const;

    bool operator==(const Json& other) const;

private:
    friend class JsonReader;
    [[noreturn]] void Expected(const char* what) const;

    void Free();

    // Small, so that large documents stay in the processor's cache; what does not fit stands elsewhere.
    union {
        bool truth;
        int64_t integer = 0;
        double number;
        std::string* text;
        Array* items;
        Object* members;
    };
    Kind kind = Kind::Null;
    int line = 0;
};

struct Json::Member {
    std::string name;
    Json value;
    bool operator==(const Member&) const = default;
};

inline Json::Json() = default;
inline Json::Json(Json&& other) noexcept : integer(other.integer), kind(std::exchange(other.kind, Kind::Null)), line(other.line) {}
inline Json& Json::operator=(Json&& other) noexcept {
    std::swap(integer, other.integer);
    std::swap(kind, other.kind);
    line = other.line;
    return *this;
}
inline Json& Json::operator=(const Json& other) { return *this = Json(other); }
inline Json::~Json() {
    if (kind >= Kind::Text) Free();
}
inline Json::Json(std::nullptr_t) {}
inline Json::Json(bool value) : truth(value), kind(Kind::Bool) {}
template <std::integral T>
Json::Json(T value) : integer(static_cast<int64_t>(value)), kind(Kind::Integer) {}
inline Json::Json(double value) : number(value), kind(Kind::Number) {}
inline Json::Json(const char* value) : Json(std::string(value)) {}
inline Json::Json(std::string value) : text(new std::string(std::move(value))), kind(Kind::Text) {}
inline Json::Json(std::string_view value) : Json(std::string(value)) {}
inline Json::Json(Array value) : items(new Array(std::move(value))), kind(Kind::Array) {}
inline Json::Json(Object value) : members(new Object(std::move(value))), kind(Kind::Object) {}

// Writes JSON straight into a text, without white space.
class JsonWriter {
public:
    void BeginObject() { Separate(), text += '{', first = true; }
    void EndObject() { text += '}', first = false; }
    void BeginArray() { Separate(), text += '[', first = true; }
    void EndArray() { text += ']', first = false; }
    void Key(std::string_view name);
    void Null() { Separate(), text += "null"; }
    void Bool(bool value) { Separate(), text += value ? "true" : "false"; }
    void Integer(int64_t value);
    void Number(float value);   // the shortest text that reads back as the same single-precision number
    void Number(double value);  // the same in double precision; both always with a point or an exponent
    void String(std::string_view value);
    void Value(const Json& value);

    std::string text;

private:
    void Separate() {
        if (!first) text += ',';
        first = false;
    }
    template <class T>
    void Shortest(T value);

    bool first = true;  // nothing yet stands before the next value in its object or array
};
