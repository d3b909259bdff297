/*
 * Trims, splits, replaces and compares UTF-8 texts. Trimming reads whole characters through
 * NextCharacter and returns views into the text it was given, so that text must outlive them;
 * comparing without case goes through the invariant ToUpper.
 */
#include "engine/text/words.h"

#include "engine/text/utf8.h"

namespace {
bool IsSpace(char32_t c) {
    return c == ' ' || (c >= 9 && c <= 13) || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 ||
           c == 0x202F || c == 0x205F || c == 0x3000;
}
}  // namespace

std::string_view TrimStart(std::string_view text) {
    for (size_t at = 0, next = 0; at < text.size(); at = next)
        if (!IsSpace(NextCharacter(text, next))) return text.substr(at);
    return {};
}

// Reads from the front, as characters can only be read forwards, and remembers the end of the last
// one that is no space.
std::string_view TrimEnd(std::string_view text) {
    size_t end = 0;
    for (size_t at = 0; at < text.size();)
        if (!IsSpace(NextCharacter(text, at))) end = at;
    return text.substr(0, end);
}

std::string_view Trim(std::string_view text) { return TrimEnd(TrimStart(text)); }

List<std::string> Split(std::string_view text, std::string_view separator) {
    List<std::string> pieces;
    // "a,,b" gives "a", "" and "b". An empty separator would be found everywhere without moving
    // on, so it skips the loop.
    for (size_t end; !separator.empty() && (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        pieces.emplace_back(text.substr(0, end));
    pieces.emplace_back(text);
    return pieces;
}

// What was put in is not searched again: "aaa" with "aa" replaced by "a" gives "aa".
std::string Replace(std::string_view text, std::string_view part, std::string_view by) {
    std::string result;
    for (size_t at; !part.empty() && (at = text.find(part)) != text.npos; text.remove_prefix(at + part.size())) result.append(text.substr(0, at)) += by;
    return result.append(text);
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) { return ToUpper(a) == ToUpper(b); }
bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }
bool ContainsIgnoringCase(std::string_view text, std::string_view part) { return Contains(ToUpper(text), ToUpper(part)); }
