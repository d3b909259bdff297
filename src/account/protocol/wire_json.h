// JSON as the backend speaks it: stricter than our content, and a member of the wrong kind is simply absent.
#pragma once

#include "engine/json/json.h"

using OptionalText = std::optional<std::string>;

class JsonParser {
public:
    static constexpr int kLongestText = 1 << 20;  // 16-bit units
    static constexpr int kDeepestValue = 32;
    // Nothing for a text that is malformed, too long or too deep, or that names a member twice.
    static std::optional<Json> TryParse(std::string_view text);
};

std::optional<int64_t> AsInt64(const Json& value);  // whole as it was written: neither 1.0 nor 1e3
std::optional<bool> AsBoolean(const Json& value);
OptionalText AsString(const Json& value);
OptionalText AsFilledString(const Json& value);  // an empty one is absent too

// One object without white space. What is absent is left out.
class JsonObjectWriter {
public:
    JsonObjectWriter() { writer.BeginObject(); }
    JsonObjectWriter& Add(std::string_view name, const OptionalText& value);
    JsonObjectWriter& AddBoolean(std::string_view name, std::optional<bool> value);
    JsonObjectWriter& AddInteger(std::string_view name, std::optional<int64_t> value);
    JsonObjectWriter& AddUnsigned(std::string_view name, uint64_t value);
    std::string ToString() const { return writer.text + "}"; }

private:
    JsonWriter writer;
};
