// Texts are UTF-8. Lengths that a rule states in 16-bit units are counted so, and no character is ever cut.
#pragma once

#include "engine/text/culture.h"

// Reads the character that begins at `at` and moves on behind it. Bytes that are no UTF-8 read as U+FFFD, one by one.
char32_t NextCharacter(std::string_view text, size_t& at);
void AddCharacter(std::string& text, char32_t character);
std::u32string ToCharacters(std::string_view text);

std::u16string ToUtf16(std::string_view text);
int Utf16Length(std::string_view text);
// The longest beginning of at most so many 16-bit units.
std::string_view Utf16Prefix(std::string_view text, int units);
std::string_view Utf16Suffix(std::string_view text, int units);

std::string FormC(std::string_view text);         // composed: one code for each letter with its marks
std::string ToUpper(std::string_view text, const Culture& culture = Culture::Invariant());
std::string ToLower(std::string_view text, const Culture& culture = Culture::Invariant());
std::string ToTitle(std::string_view text, const Culture& culture = Culture::Invariant());  // words in capitals stay
