/*
 * Reads, writes, measures and changes UTF-8 texts character by character, with utf8proc for the
 * tables. NextCharacter and AddCharacter are the way in and out that nearly everything else is
 * built on, so broken bytes are treated alike there. Changes of case go through Upper and Lower,
 * which add the Turkish rules for the dotted and the dotless i.
 */
#include "engine/text/utf8.h"

#include <utf8proc.h>

namespace {

int UnitsOf(char32_t character) { return character > 0xFFFF ? 2 : 1; }

bool HasDottedI(const Culture& culture) { return culture.name.starts_with("tr"); }

char32_t Upper(char32_t letter, const Culture& culture) {
    if (letter == 'i' && HasDottedI(culture)) return U'İ';
    return static_cast<char32_t>(utf8proc_toupper(static_cast<utf8proc_int32_t>(letter)));
}
char32_t Lower(char32_t letter, const Culture& culture) {
    if (letter == 'I' && HasDottedI(culture)) return U'ı';
    // Holds in every culture, not only in Turkish.
    if (letter == U'İ') return 'i';
    return static_cast<char32_t>(utf8proc_tolower(static_cast<utf8proc_int32_t>(letter)));
}

// The result can be longer than the text: a Turkish "i" takes one byte, its capital "İ" two. The
// reserved size is only a start.
template <class Change>
std::string Changed(std::string_view text, Change change) {
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) AddCharacter(result, change(NextCharacter(text, at)));
    return result;
}

bool IsLetter(char32_t character) {
    auto category = utf8proc_category(static_cast<utf8proc_int32_t>(character));
    // Relies on the order of utf8proc's categories: from capital letters up to spacing marks.
    // Combining marks are among them, so an accent written as its own character does not split a
    // word.
    return category >= UTF8PROC_CATEGORY_LU && category <= UTF8PROC_CATEGORY_MC;
}

}  // namespace

// The position must lie before the end of the text, which the loops here check before each call.
char32_t NextCharacter(std::string_view text, size_t& at) {
    utf8proc_int32_t character;
    auto length = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()) + at, static_cast<utf8proc_ssize_t>(text.size() - at), &character);
    if (length <= 0) {
        // Moves on by one byte even on broken input; otherwise the loops of the callers would
        // never end.
        ++at;
        return 0xFFFD;
    }
    at += static_cast<size_t>(length);
    return static_cast<char32_t>(character);
}

void AddCharacter(std::string& text, char32_t character) {
    utf8proc_uint8_t bytes[4];
    // The length is 0 for a value beyond Unicode, and then nothing is added.
    auto length = utf8proc_encode_char(static_cast<utf8proc_int32_t>(character), bytes);
    text.append(reinterpret_cast<const char*>(bytes), static_cast<size_t>(length));
}

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    for (size_t at = 0; at < text.size();) characters += NextCharacter(text, at);
    return characters;
}

int Utf16Length(std::string_view text) {
    int units = 0;
    for (size_t at = 0; at < text.size();) units += UnitsOf(NextCharacter(text, at));
    return units;
}

// The end follows only after a character has fitted whole. With 2 units, "a😀" gives "a", since the
// second character needs two units and only one is left.
std::string_view Utf16Prefix(std::string_view text, int units) {
    size_t end = 0;
    for (size_t at = 0; at < text.size(); end = at)
        if ((units -= UnitsOf(NextCharacter(text, at))) < 0) break;
    return text.substr(0, end);
}

// Drops characters from the front until the surplus is gone. A character of two units on the
// border goes entirely, so the result can be one unit shorter than asked: "😀a" with 2 units gives
// "a".
std::string_view Utf16Suffix(std::string_view text, int units) {
    int surplus = Utf16Length(text) - units;
    size_t at = 0;
    while (surplus > 0 && at < text.size()) surplus -= UnitsOf(NextCharacter(text, at));
    return text.substr(at);
}

std::string FormC(std::string_view text) {
    utf8proc_uint8_t* made = nullptr;
    auto length = utf8proc_map(reinterpret_cast<const utf8proc_uint8_t*>(text.data()), static_cast<utf8proc_ssize_t>(text.size()), &made,
                               static_cast<utf8proc_option_t>(UTF8PROC_STABLE | UTF8PROC_COMPOSE));
    // utf8proc allocates the result with malloc, so it is freed with std::free, whichever way the
    // function returns. On failure the text comes back unchanged.
    std::unique_ptr<utf8proc_uint8_t, void (*)(void*)> owner(made, std::free);
    return length < 0 ? std::string(text) : std::string(reinterpret_cast<char*>(made), static_cast<size_t>(length));
}

std::string ToUpper(std::string_view text, const Culture& culture) {
    return Changed(text, [&](char32_t letter) { return Upper(letter, culture); });
}
std::string ToLower(std::string_view text, const Culture& culture) {
    return Changed(text, [&](char32_t letter) { return Lower(letter, culture); });
}

// A word is a run of letters, with apostrophes inside but not in front, so "don't" becomes "Don't"
// and not "Don'T". "NASA rOCKET" becomes "NASA Rocket".
std::string ToTitle(std::string_view text, const Culture& culture) {
    std::u32string letters = ToCharacters(text);
    std::string result;
    for (size_t i = 0; i < letters.size();) {
        size_t end = i;
        bool allCapitals = true;
        for (; end < letters.size() && (IsLetter(letters[end]) || (letters[end] == '\'' && end > i)); ++end)
            allCapitals &= Upper(letters[end], culture) == letters[end];
        // No word begins here; the character is copied as it is.
        if (end == i) {
            AddCharacter(result, letters[i++]);
            continue;
        }
        bool keep = allCapitals && end - i > 1;  // an abbreviation
        AddCharacter(result, Upper(letters[i++], culture));
        for (; i < end; ++i) AddCharacter(result, keep ? letters[i] : Lower(letters[i], culture));
    }
    return result;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    for (const char32_t character : ToCharacters(text)) {
        // Wraps around for characters below 0x10000, where it is not used. U+1F600 leaves 0xF600,
        // which splits into 0x3D and 0x200 and gives the pair D83D DE00.
        const char32_t beyond = character - 0x10000;
        if (character < 0x10000) units += static_cast<char16_t>(character);
        else units += {static_cast<char16_t>(0xD800 + (beyond >> 10)), static_cast<char16_t>(0xDC00 + (beyond & 0x3FF))};
    }
    return units;
}
