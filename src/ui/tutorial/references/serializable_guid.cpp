/*
 * Converts an identity between its hyphenated text, its stored byte array and the sixteen bytes in
 * memory. Reading accepts both outer forms: a text goes to Parse, anything else is searched for
 * the array under "b". Bad text ends in an error, a bad array does not.
 */
#include "ui/tutorial/references/serializable_guid.h"

#include "engine/core/log.h"
#include "engine/text/format.h"

namespace {
constexpr size_t kTextLength = 36;
// Entry i is the place in guid of stored byte i, for reading and writing alike. A text that begins
// 0f8fad5b is stored beginning 5b, ad, 8f, 0f.
constexpr std::array<size_t, 16> kStoredOrder{3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};

bool FollowsHyphen(size_t byte) { return byte == 4 || byte == 6 || byte == 8 || byte == 10; }
bool IsByte(const Json& value) { return value.GetKind() == Json::Kind::Integer && std::in_range<uint8_t>(value.AsInteger()); }
}  // namespace

SerializableGuid SerializableGuid::Parse(std::string_view text) {
    SerializableGuid read;
    // Checked before the loop so that it cannot read past the end: 32 digits and 4 hyphens make
    // 36.
    bool isValid = text.size() == kTextLength;
    const char* at = text.data();
    for (size_t byte = 0; isValid && byte < read.guid.size(); ++byte, at += 2) {
        if (FollowsHyphen(byte)) isValid = *at++ == '-';
        // from_chars stops at the first character that is no hex digit, so ending at at + 2 proves
        // that both were digits.
        isValid = isValid && std::from_chars(at, at + 2, read.guid[byte], 16).ptr == at + 2;
    }
    if (!isValid) throw std::invalid_argument(Format("\"{0}\" is no GUID", text));
    return read;
}

std::string SerializableGuid::ToString() const {
    constexpr std::string_view kDigits = "0123456789abcdef";
    std::string text;
    for (size_t byte = 0; byte < guid.size(); ++byte) {
        if (FollowsHyphen(byte)) text += '-';
        text += {kDigits[guid[byte] / 16], kDigits[guid[byte] % 16]};
    }
    return text;
}

SerializableGuid SerializableGuid::FromBytes(const Json& b) {
    SerializableGuid read;
    if (!b.IsArray() || b.Items().size() != kStoredOrder.size() || !std::ranges::all_of(b.Items(), IsByte)) {
        LogWarning(Format("Attempted to parse invalid GUID string '{0}'. GUID will be set to the empty one", b.Text()));
        return read;
    }
    for (size_t i = 0; i < kStoredOrder.size(); ++i) read.guid[kStoredOrder[i]] = static_cast<uint8_t>(b.Items()[i].AsInteger());
    return read;
}

Json SerializableGuid::ToBytes() const {
    Json b;
    for (const size_t place : kStoredOrder) b.Add(guid[place]);
    return b;
}

void SerializableGuidValue::Write(const void* value, Writing& to) const {
    to.out.Value(Json::MakeObject({{"b", As(value).ToBytes()}}));
}

void SerializableGuidValue::Read(void* value, const Json& from, Reading&) const {
    try {
        As(value) = from.IsText() ? SerializableGuid::Parse(from.AsText()) : SerializableGuid::FromBytes(from["b"]);
    } catch (const std::invalid_argument& error) {
        // Rethrown as a JsonError so that the message comes with its line in the content.
        throw JsonError(error.what(), from.Line());
    }
}
