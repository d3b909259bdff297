/*
 * Covers reading numbers and truth values from text, cutting and joining strings, and handling
 * UTF-8 by whole characters. The parsers return an empty result unless the whole text fits, apart
 * from blanks around it. Lengths and cuts are given in UTF-16 units although the strings hold
 * UTF-8, and changes of case can follow a culture.
 */
#include <gmock/gmock.h>

#include "engine/text/parse.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"

namespace {

using testing::ElementsAre;

TEST(Parse, ReadsWholeNumbersAndNumbers) {
    EXPECT_EQ(ParseInteger(" +12\t"), 12);
    // The lowest int has no positive counterpart, so it can't be read as a positive int and then
    // negated.
    EXPECT_EQ(ParseInteger<int>("-2147483648"), INT_MIN);
    for (const char* text : {"", "+", "+-1", "1.0", "1 2", "0x1", "99999999999999999999"}) EXPECT_FALSE(ParseInteger(text)) << text;
    EXPECT_FALSE(ParseInteger<int>("2147483648"));

    EXPECT_EQ(ParseNumber(" -1,234.5e1 "), -12345);
    EXPECT_EQ(ParseNumber(".5"), 0.5);
    EXPECT_EQ(ParseNumber("1.234,5", Culture::Named("tr")), 1234.5);
    // With group marks refused, a decimal comma is not silently read as 15.
    EXPECT_EQ(ParseNumber("1,5", Culture::Invariant(), GroupMarks::Refused), std::nullopt);
    // Too large a number becomes infinity, whereas a whole number that doesn't fit is refused.
    EXPECT_EQ(ParseNumber("1e999"), std::numeric_limits<double>::infinity());
    for (const char* text : {"", "-", "1e", "1.2.3", "--1", "1-", "x", ",1"}) EXPECT_FALSE(ParseNumber(text)) << text;
    EXPECT_EQ(ParseBool(" tRue"), true);
    EXPECT_FALSE(ParseBool("1"));
}

TEST(Words, AreCutAndJoined) {
    // The ideographic space and the no-break space take several bytes and count as blanks too.
    EXPECT_EQ(Trim("\u3000 a b\u00A0\n"), "a b");
    EXPECT_EQ(Trim(" \t"), "");
    // Empty pieces are kept, even after the last comma, so joining them again gives back the text.
    EXPECT_THAT(Split("a,,b,", ","), ElementsAre("a", "", "b", ""));
    EXPECT_EQ(Join(Split("a|b|c", "|"), ", "), "a, b, c");
    EXPECT_EQ(Replace("aXbXX", "X", "--"), "a--b----");
    EXPECT_TRUE(ContainsIgnoringCase("Große STRASSE ÄÖ", "strasse äö"));
}

TEST(Utf8, NeverCutsACharacter) {
    std::string text = "aé😀b";
    // The emoji takes two UTF-16 units and the others one each: 1 + 1 + 2 + 1 = 5.
    EXPECT_EQ(Utf16Length(text), 5);
    // A cut at 3 would halve the emoji, so the prefix stops at 2.
    EXPECT_EQ(Utf16Prefix(text, 3), "aé");
    EXPECT_EQ(Utf16Prefix(text, 99), text);
    EXPECT_EQ(Utf16Suffix(text, 2), "b");
    EXPECT_EQ(Utf16Suffix(text, 3), "😀b");
    // Bytes that form no character count as one each.
    EXPECT_EQ(ToCharacters("a\xff\xc3").size(), 3u);
    EXPECT_EQ(FormC("e\u0301\xff"), "e\u0301\xff");  // what is no text stays as it is
    EXPECT_EQ(FormC("e\u0301"), "é");
}

TEST(Utf8, ChangesCaseByCulture) {
    const Culture& turkish = Culture::Named("tr");
    EXPECT_EQ(ToUpper("istanbul ığ"), "ISTANBUL IĞ");
    // Turkish pairs i with İ and ı with I, so the same word differs from the line above.
    EXPECT_EQ(ToUpper("istanbul", turkish), "İSTANBUL");
    EXPECT_EQ(ToLower("ISI İZ", turkish), "ısı iz");
    // A hyphen begins a new word but an apostrophe doesn't, and a word wholly in capitals keeps
    // them.
    EXPECT_EQ(ToTitle("the nEW driver's USA-tour"), "The New Driver's USA-Tour");
}

}  // namespace
