/*
 * Turns arrays into text that the preferences can hold, and back. SetArray puts the type's number
 * in a first byte, lets the PackArray for the element type add the data, and stores both as
 * Base64; texts follow in the clear behind a bar. GetArray undoes this through UnpackArray, and
 * its handler turns a CorruptArray into a log line and an empty array. A change to the packing or
 * to the order of ArrayType would make stored values unreadable or wrong.
 */
#include "vehicle/extras/preference_arrays.h"

#include "engine/storage/encoding.h"
#include "engine/storage/preferences.h"
#include "engine/text/utf8.h"

DESCRIBE_ENUM(Torvex_PreferenceArrays::ArrayType, Float, Int32, Bool, String, Vector2, Vector3, Quaternion, Color);

namespace {

using Arrays = Torvex_PreferenceArrays;
static_assert(std::endian::native == std::endian::little, "numbers are stored as they lie in the memory");

// The place of the one true entry is the enum's value, so the list must keep the order of
// ArrayType: Vector2 stands at 4 in both.
template <class T>
constexpr Arrays::ArrayType ArrayTypeOf() {
    constexpr bool kIs[] = {std::is_same_v<T, float>,       std::is_same_v<T, int>,     std::is_same_v<T, bool>,
                            std::is_same_v<T, std::string>, std::is_same_v<T, Vector2>, std::is_same_v<T, Vector3>,
                            std::is_same_v<T, Quaternion>,  std::is_same_v<T, Color>};
    return static_cast<Arrays::ArrayType>(std::ranges::find(kIs, true) - kIs);
}

struct CorruptArray : EncodingError {
    CorruptArray() : EncodingError("corrupt") {}
};

// Each packs what follows the type's byte, or reads it.
template <class T>
std::string PackArray(const std::vector<T>& values) {
    return {reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T)};
}
template <class T>
void UnpackArray(std::string_view bytes, std::string_view, std::vector<T>& values) {
    // Six bytes cannot be floats of four bytes each, so they are refused rather than cut.
    if (bytes.size() % sizeof(T) != 0) throw CorruptArray();
    values.resize(bytes.size() / sizeof(T));
    std::ranges::copy(bytes, reinterpret_cast<char*>(values.data()));
}

// Four bytes of count come first, then eight flags to a byte, lowest bit first. Ten flags take 4 +
// 2 bytes, and flag 9 is bit 1 of the last. Without the count, the unused bits of that byte would
// read as flags.
std::string PackArray(const std::vector<bool>& flags) {
    std::string packed((flags.size() + 7) / 8, 0);
    for (size_t i = 0; i < flags.size(); ++i) packed[i / 8] |= static_cast<char>(flags[i] << i % 8);
    return PackArray(std::vector{static_cast<int>(flags.size())}) + packed;
}
void UnpackArray(std::string_view bytes, std::string_view, std::vector<bool>& flags) {
    constexpr size_t kMostUnstored = 1 << 16;  // flags beyond the stored ones read as false, but not without end
    std::vector<uint32_t> count;
    UnpackArray(bytes.substr(0, 4), {}, count);
    // Once a count was read there are at least four bytes, so the subtraction cannot wrap. Six
    // bytes allow 16 + 65536 flags; the limit keeps a damaged count from filling the memory.
    if (count.empty() || count[0] > (bytes.size() - 4) * 8 + kMostUnstored) throw CorruptArray();
    for (size_t i = 0; i < count[0]; ++i) flags.push_back(4 + i / 8 < bytes.size() && bytes[4 + i / 8] >> i % 8 & 1);
}

// Only the lengths are packed, one byte for each text, in UTF-16 units. SetArray refuses texts
// above 255, whose length would not fit.
std::string PackArray(const std::vector<std::string>& texts) {
    std::string lengths;
    for (const std::string& text : texts) lengths += static_cast<char>(Utf16Length(text));
    return lengths;
}
void UnpackArray(std::string_view lengths, std::string_view joined, std::vector<std::string>& texts) {
    for (const unsigned char length : lengths) {
        texts.emplace_back(Utf16Prefix(joined, length));
        // A text that comes out at another length than the stored one shows that the joined texts
        // do not match their lengths.
        if (Utf16Length(texts.back()) != length) throw CorruptArray();
        joined.remove_prefix(texts.back().size());
    }
}

}  // namespace

bool Arrays::Has(Key key) { return Preferences::Has(key); }
void Arrays::SetBool(Key key, bool value) { Preferences::SetInt(key, value); }
bool Arrays::GetBool(Key key, bool otherwise) { return Preferences::GetInt(key, otherwise) == 1; }

std::pair<int32_t, int32_t> Arrays::SplitLong(int64_t value) {
    return {static_cast<int32_t>(value), static_cast<int32_t>(value >> 32)};
}
void Arrays::SetLong(Key key, int64_t value) {
    Preferences::SetInt(key + "_lowBits", SplitLong(value).first);
    Preferences::SetInt(key + "_highBits", SplitLong(value).second);
}
int64_t Arrays::GetLong(Key key, int64_t otherwise) {
    const auto [low, high] = SplitLong(otherwise);
    // The low half goes through uint32_t, or its sign would spread over the high half: 4294967295
    // is stored as low -1 and high 0, and would come back as -1. A half that is missing is taken
    // from the default.
    return int64_t{Preferences::GetInt(key + "_highBits", high)} << 32 |
           static_cast<uint32_t>(Preferences::GetInt(key + "_lowBits", low));
}

template <class T>
bool Arrays::SetArray(Key key, const std::vector<T>& values) {
    std::string stored = ToBase64(static_cast<char>(ArrayTypeOf<T>()) + PackArray(values));
    if constexpr (std::is_same_v<T, std::string>) {
        stored += '|';
        for (const std::string& text : values) {
            // Nothing has been stored at this point, so a refusal leaves the old value under the
            // key.
            if (Utf16Length(text) > 255)
                return LogError("Strings cannot be longer than 255 characters when setting " + key), false;
            stored += text;
        }
    }
    Preferences::SetText(key, stored);
    return true;
}

template <class T>
std::vector<T> Arrays::GetArray(Key key) try {
    if (!Has(key)) return {};
    constexpr ArrayType kType = ArrayTypeOf<T>();
    const std::string stored = Preferences::GetText(key);
    // Base64 has no bar, so the first one ends the lengths even when the texts themselves contain
    // bars.
    const size_t bar = kType == ArrayType::String ? stored.find('|') : stored.size();
    if (bar == stored.npos || bar < 4) throw CorruptArray();
    const std::string bytes = FromBase64(stored.substr(0, bar));
    if (bytes.empty()) throw CorruptArray();
    std::vector<T> values;
    // A wrong length is told before a wrong type; the lengths of texts mean something only in an array of texts.
    const bool isOfType = bytes[0] == static_cast<char>(kType);
    constexpr bool kIsNumeric = kType != ArrayType::Bool && kType != ArrayType::String;
    // The type's byte and the count make five bytes, the least that an array of flags can have.
    if (kType == ArrayType::Bool && bytes.size() <= 4) throw CorruptArray();
    // Numbers are unpacked even under a wrong type, just to have their length checked; the result
    // is then dropped.
    if (isOfType || kIsNumeric) UnpackArray(bytes.substr(1), stored.substr(std::min(bar + 1, stored.size())), values);
    if (isOfType) return values;
    LogError(key + " is not a " + (kIsNumeric ? EnumName(kType) : kType == ArrayType::Bool ? "boolean" : "string") + " array");
    return {};
} catch (const EncodingError&) {
    LogError("Corrupt preference file for " + key);
    return {};
}

void Arrays::ShowArrayType(Key key) try {
    const std::string stored = Preferences::GetText(key), bytes = FromBase64(stored.substr(0, stored.find('|')));
    if (!bytes.empty()) LogInfo(key + " is a " + EnumName(static_cast<ArrayType>(bytes[0])) + " array");
} catch (const EncodingError&) {
    LogError("Corrupt preference file for " + key);
}

// The bodies of these templates are in this file, so an element type without a line here would not
// link for callers elsewhere.
#define PREFERENCE_ARRAYS_OF(T)                                 \
    template bool Arrays::SetArray(Key, const std::vector<T>&); \
    template std::vector<T> Arrays::GetArray<T>(Key)
PREFERENCE_ARRAYS_OF(float);
PREFERENCE_ARRAYS_OF(int);
PREFERENCE_ARRAYS_OF(bool);
PREFERENCE_ARRAYS_OF(std::string);
PREFERENCE_ARRAYS_OF(Vector2);
PREFERENCE_ARRAYS_OF(Vector3);
PREFERENCE_ARRAYS_OF(Quaternion);
PREFERENCE_ARRAYS_OF(Color);
#undef PREFERENCE_ARRAYS_OF
