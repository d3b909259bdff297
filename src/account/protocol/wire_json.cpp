/*
 * Reads and writes the backend's JSON. A text must pass the test of its length, the parser and a
 * walk that looks for repeated names; the As functions then turn single values into optionals. The
 * writer leaves its object open, and ToString closes a copy, so members can still be added
 * afterwards.
 */
#include "account/protocol/wire_json.h"

#include "engine/text/utf8.h"

namespace {

// The root has depth 0, so a value at depth 32 passes and one at 33 does not. Each object has its
// own set of names: the same name may occur again in a nested object.
bool IsStrict(const Json& value, int depth) {
    if (depth > JsonParser::kDeepestValue) return false;
    if (value.IsArray())
        return std::ranges::all_of(value.Items(), [depth](const Json& item) { return IsStrict(item, depth + 1); });
    if (!value.IsObject()) return true;
    std::set<std::string_view> names;
    return std::ranges::all_of(value.Members(), [&](const Json::Member& member) {
        return names.insert(member.name).second && IsStrict(member.value, depth + 1);
    });
}

}  // namespace

std::optional<Json> JsonParser::TryParse(std::string_view text) {
    if (Utf16Length(text) > kLongestText) return std::nullopt;
    try {
        Json value = Json::Parse(text, {.depth = kDeepestValue + 1});
        return IsStrict(value, 0) ? std::optional(std::move(value)) : std::nullopt;
    } catch (const JsonError&) {
        return std::nullopt;
    }
}

std::optional<int64_t> AsInt64(const Json& value) {
    return value.GetKind() == Json::Kind::Integer ? std::optional(value.AsInteger()) : std::nullopt;
}

std::optional<bool> AsBoolean(const Json& value) { return value.IsBool() ? std::optional(value.AsBool()) : std::nullopt; }

OptionalText AsString(const Json& value) { return value.IsText() ? OptionalText(value.AsText()) : std::nullopt; }

OptionalText AsFilledString(const Json& value) { return value == Json("") ? std::nullopt : AsString(value); }

JsonObjectWriter& JsonObjectWriter::Add(std::string_view name, const OptionalText& value) {
    // Leaves before the key is written, since a key without a value would spoil the object.
    if (!value) return *this;
    writer.Key(name);
    writer.String(*value);
    return *this;
}

JsonObjectWriter& JsonObjectWriter::AddBoolean(std::string_view name, std::optional<bool> value) {
    if (!value) return *this;
    writer.Key(name);
    writer.Bool(*value);
    return *this;
}

JsonObjectWriter& JsonObjectWriter::AddInteger(std::string_view name, std::optional<int64_t> value) {
    if (!value) return *this;
    writer.Key(name);
    writer.Integer(*value);
    return *this;
}

JsonObjectWriter& JsonObjectWriter::AddUnsigned(std::string_view name, uint64_t value) {
    AddInteger(name, 0);  // the writer knows only signed numbers: this one's digits take the place of the 0
    // The 0 is the last character, because the closing brace is not written yet: "id":0 becomes
    // "id":18446744073709551615.
    writer.text.replace(writer.text.size() - 1, 1, std::to_string(value));
    return *this;
}
