/*
 * Turns a text into a Json tree in a single pass. Parse makes a reader for the one call, and Whole
 * reads one value and insists that nothing but space follows it. Value picks the method by the
 * first character, and objects and arrays call Value again for what they hold. The methods share
 * the position "at", which moves back only after half a surrogate pair, and the line count.
 * Trouble is thrown through Fail with the line reached so far.
 */
#include "engine/json/json.h"

// Recursive descent over the whole text in memory.
class JsonReader {
public:
    // "end" is computed from "at", so "at" must stay declared before it. The rules are kept by
    // reference and must outlive the reader.
    JsonReader(std::string_view text, const JsonRules& rules) : at(text.data()), end(at + text.size()), rules(rules) {
        if (text.size() > rules.size) Fail("the text is too long");
    }

    Json Whole() {
        // Skips the UTF-8 byte order mark that some editors put in front.
        if (end - at >= 3 && std::memcmp(at, "\xEF\xBB\xBF", 3) == 0) at += 3;
        Json value;
        Value(value, 0);
        Space();
        if (at != end) Fail("something follows the end of the value");
        return value;
    }

private:
    [[noreturn]] void Fail(const std::string& message) const { throw JsonError(message, line); }

    // Comment stops on its last character, so the loop's own step moves past it. After a //
    // comment that step lands on the line end, which is then counted here. Without the comments
    // rule a '/' simply ends the space, and the caller rejects it.
    void Space() {
        for (; at != end; ++at) {
            if (*at == '\n') ++line;
            else if (*at == '/' && rules.comments) Comment();
            else if (*at != ' ' && *at != '\t' && *at != '\r') return;
        }
    }

    // Stops at the comment's last character.
    void Comment() {
        if (end - at > 1 && at[1] == '/') {
            while (at + 1 != end && at[1] != '\n') ++at;
            return;
        }
        if (end - at > 1 && at[1] == '*') {
            for (at += 2; end - at > 1; ++at) {
                if (*at == '\n') ++line;
                if (at[0] == '*' && at[1] == '/') {
                    ++at;
                    return;
                }
            }
            Fail("a comment has no end");
        }
        Fail("a '/' begins no comment");
    }

    // Skips space and shows the next character without consuming it; the caller moves on. It also
    // spares callers their own check for the end of the text.
    char Next(const char* expected) {
        Space();
        if (at == end) Fail(std::string("the text ends where ") + expected + " should stand");
        return *at;
    }

    void Value(Json& value, int depth) {
        char c = Next("a value");
        // Expects a fresh, null value: for "null" nothing else is set. For the other kinds Become
        // sets the line anew.
        value.line = line;
        switch (c) {
            // The empty container is put in place first and filled there, so that nothing is moved
            // once read. It also records the line of the opening bracket rather than the closing
            // one.
            case '{': Become(value, Json::Object()); return ObjectAt(*value.members, depth);
            case '[': Become(value, Json::Array()); return ArrayAt(*value.items, depth);
            case '"': Become(value, std::string()); return TextAt(*value.text);
            case 't': Word("true"); return Become(value, true);
            case 'f': Word("false"); return Become(value, false);
            case 'n': Word("null"); return;
            default: NumberAt(value);
        }
    }

    void Become(Json& value, Json read) const {
        // Move assignment takes over the line of its right side, so it must be set on the value
        // that is moved in.
        read.line = line;
        value = std::move(read);
    }

    void Word(std::string_view word) {
        // Checks no further than the word. In "truex" the x is caught by the caller, which expects
        // a comma, a bracket or the end.
        if (static_cast<size_t>(end - at) < word.size() || std::string_view(at, word.size()) != word) Fail("a value cannot begin so");
        at += word.size();
    }

    void Deeper(int depth) {
        // Each level costs stack frames, so the limit keeps a deeply nested text from exhausting
        // the stack. The outermost container has depth 0: with a limit of 100, a hundred may nest
        // and the next one fails.
        if (depth >= rules.depth) Fail("objects and arrays are nested too deeply");
        ++at;
    }

    void ObjectAt(Json::Object& members, int depth) {
        Deeper(depth);
        if (Next("a member or '}'") == '}') {
            ++at;
            return;
        }
        members.reserve(4);
        while (true) {
            // After a comma a name must follow, so the trailing comma in {"a":1,} is an error.
            if (Next("a member's name") != '"') Fail("a member's name must stand in quotes");
            // The reference holds for this round only, as the next emplace_back may move the
            // members. Equal names are all kept here; Find settles which one counts.
            Json::Member& member = members.emplace_back();
            TextAt(member.name);
            if (Next("':'") != ':') Fail("':' is missing after \"" + member.name + "\"");
            ++at;
            Value(member.value, depth + 1);
            char c = Next("',' or '}'");
            ++at;
            if (c == '}') return;
            if (c != ',') Fail("',' or '}' is missing after \"" + member.name + "\"");
        }
    }

    void ArrayAt(Json::Array& items, int depth) {
        Deeper(depth);
        if (Next("a value or ']'") == ']') {
            ++at;
            return;
        }
        items.reserve(4);
        while (true) {
            // After a trailing comma Value meets the ']' and fails, since no value begins with it.
            Value(items.emplace_back(), depth + 1);
            char c = Next("',' or ']'");
            ++at;
            if (c == ']') return;
            if (c != ',') Fail("',' or ']' is missing in an array");
        }
    }

    // Also gets whatever character no other case of Value took, hence the general message. The
    // syntax is checked by hand, because from_chars alone would accept forms that JSON forbids,
    // such as 01.
    void NumberAt(Json& value) {
        const char* start = at;
        if (*at == '-') ++at;
        if (at == end || *at < '0' || *at > '9') Fail("a value cannot begin so");
        bool zero = *at == '0';
        while (at != end && *at >= '0' && *at <= '9') ++at;
        // "0" and "-0" may be one and two characters long; "01" and "-01" are longer and fail.
        if (zero && at - start > (*start == '-' ? 2 : 1)) Fail("a number begins with a needless 0");
        bool whole = true;
        if (at != end && *at == '.') {
            whole = false;
            if (++at == end || *at < '0' || *at > '9') Fail("a digit must follow the point of a number");
            while (at != end && *at >= '0' && *at <= '9') ++at;
        }
        if (at != end && (*at == 'e' || *at == 'E')) {
            whole = false;
            if (++at != end && (*at == '+' || *at == '-')) ++at;
            if (at == end || *at < '0' || *at > '9') Fail("a digit must follow the exponent sign");
            while (at != end && *at >= '0' && *at <= '9') ++at;
        }
        if (whole) {
            int64_t integer = 0;
            // A whole number beyond int64_t falls through and is read as a double:
            // 9223372036854775808 becomes a Number, while one less stays an Integer.
            if (std::from_chars(start, at, integer).ec == std::errc()) return Become(value, integer);
        }
        double number = 0;
        // Too large becomes infinite and too small zero, as from_chars alone does not tell.
        if (std::from_chars(start, at, number).ec == std::errc::result_out_of_range) number = std::strtod(std::string(start, at).c_str(), nullptr);
        Become(value, number);
    }

    void TextAt(std::string& text) {
        // Stands on the opening quote. The run up to the first quote, backslash or control
        // character is copied at once, which covers a text without escapes; the loop below takes
        // the rest one by one.
        const char* start = ++at;
        while (at != end && *at != '"' && *at != '\\' && static_cast<unsigned char>(*at) >= 0x20) ++at;
        text.assign(start, at);
        while (true) {
            if (at == end) Fail("a text has no end");
            char c = *at++;
            if (c == '"') return;
            if (c == '\\') Escape(text);
            else if (static_cast<unsigned char>(c) < 0x20) Fail("a text holds a bare control character or line end");
            else text += c;
        }
    }

    void Escape(std::string& text) {
        if (at == end) Fail("a text has no end");
        switch (char c = *at++) {
            case '"': case '\\': case '/': text += c; return;
            case 'b': text += '\b'; return;
            case 'f': text += '\f'; return;
            case 'n': text += '\n'; return;
            case 'r': text += '\r'; return;
            case 't': text += '\t'; return;
            case 'u': break;
            default: Fail("a text holds an unknown escape");
        }
        uint32_t code = Unit();
        if (code >= 0xD800 && code < 0xDC00 && end - at >= 6 && at[0] == '\\' && at[1] == 'u') {
            const char* back = at;
            at += 2;
            uint32_t low = Unit();
            if (low >= 0xDC00 && low < 0xE000) code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
            else at = back;
        }
        if (code >= 0xD800 && code < 0xE000) code = 0xFFFD;  // half a pair stands for no character
        // Encodes the code as UTF-8 in one to four bytes: 0xE9 becomes C3 A9, and 0x1F600 becomes
        // F0 9F 98 80.
        if (code < 0x80) text += static_cast<char>(code);
        else if (code < 0x800) text += {static_cast<char>(0xC0 | code >> 6), static_cast<char>(0x80 | (code & 0x3F))};
        else if (code < 0x10000)
            text += {static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 0x3F)), static_cast<char>(0x80 | (code & 0x3F))};
        else
            text += {static_cast<char>(0xF0 | code >> 18), static_cast<char>(0x80 | (code >> 12 & 0x3F)),
                     static_cast<char>(0x80 | (code >> 6 & 0x3F)), static_cast<char>(0x80 | (code & 0x3F))};
    }

    uint32_t Unit() {
        uint32_t code = 0;
        // from_chars stops at the first character that is no digit, so comparing its end demands
        // all four. Into an unsigned number it takes no sign either.
        if (end - at < 4 || std::from_chars(at, at + 4, code, 16).ptr != at + 4) Fail("four hexadecimal digits must follow \\u");
        at += 4;
        return code;
    }

    const char* at;
    const char* end;
    const JsonRules& rules;
    int line = 1;
};

Json Json::Parse(std::string_view text, const JsonRules& rules) { return JsonReader(text, rules).Whole(); }
