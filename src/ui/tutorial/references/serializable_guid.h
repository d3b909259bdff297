#pragma once

#include "engine/members/values.h"

// An identity of 128 bits. Content writes its text, "0f8fad5b-d9cb-469f-a165-70867728950e"; it is stored as { "b": [16 bytes] }.
struct SerializableGuid {
    std::array<uint8_t, 16> guid{};  // in the order of the text

    static SerializableGuid Parse(std::string_view text);  // throws std::invalid_argument
    std::string ToString() const;
    // Stored, the first three groups have their lowest byte first.
    static SerializableGuid FromBytes(const Json& b);  // what is no GUID gives the empty one, and a warning
    Json ToBytes() const;

    auto operator<=>(const SerializableGuid&) const = default;
};

class SerializableGuidValue : public ValueTypeBase<SerializableGuid> {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
};
template <>
struct ValueTypeOf<SerializableGuid> { using Type = SerializableGuidValue; };
