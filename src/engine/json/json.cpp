/*
 * Gives a JSON value its copying, checked access, member lookup and comparison, and turns it back
 * into text. The accessors check the kind and throw through Expected, while the Get overloads look
 * a member up first and pass through Read, which adds the member's name to an error. For output,
 * JsonWriter walks the value recursively and appends to one text, with its flag "first" deciding
 * where commas go. Json::Text takes that compact text and, if asked, spreads it over lines in a
 * second pass.
 */
#include "engine/json/json.h"

namespace {
template <class T>
std::string_view ShortestText(T value, char (&buffer)[40]) {
    // Expects a finite number, which both callers check beforehand. A whole number comes out bare,
    // so 2 gets ".0" and becomes "2.0"; otherwise the reader would bring it back as an Integer.
    // The four characters kept free of to_chars leave room for that. The result points into the
    // caller's buffer and lives no longer than it.
    char* last = std::to_chars(buffer, buffer + 36, value).ptr;
    if (std::find_if(buffer, last, [](char c) { return c == '.' || c == 'e'; }) == last) *last++ = '.', *last++ = '0';
    return {buffer, last};
}
}  // namespace

Json::Json(float value) : number(value), kind(Kind::Number) {
    // An infinity or NaN stays as the initializer widened it.
    if (!std::isfinite(value)) return;
    char buffer[40];
    std::string_view text = ShortestText(value, buffer);
    // Reading the short text as a double turns 0.1f into 0.1, where plain widening would give
    // 0.10000000149011612. A later Text() then writes "0.1".
    std::from_chars(text.data(), text.data() + text.size(), number);
}

// Copying "integer" carries over the shared eight bytes, which is enough for the kinds without
// heap data. For the others it is at first the other value's pointer, and it must be replaced by a
// deep copy, or both destructors would delete the same object.
Json::Json(const Json& other) : integer(other.integer), kind(other.kind), line(other.line) {
    if (kind == Kind::Text) text = new std::string(*other.text);
    else if (kind == Kind::Array) items = new Array(*other.items);
    else if (kind == Kind::Object) members = new Object(*other.members);
}

void Json::Free() {
    // The destructor calls this only for Text and the kinds after it, so the last branch can only
    // be an Object. For a number it would delete its bits as if they were a pointer.
    if (kind == Kind::Text) delete text;
    else if (kind == Kind::Array) delete items;
    else delete members;
}

Json Json::MakeObject(std::initializer_list<Member> members) { return Json(Object(members)); }

void Json::Expected(const char* what) const {
    // Stands in the order of Kind, which is the index; Integer and Number share a wording. A new
    // kind needs its entry at the same place.
    static const char* const names[] = {"null", "true or false", "a number", "a number", "a text", "an array", "an object"};
    throw JsonError(std::string(what) + " was expected, not " + names[static_cast<int>(kind)], line);
}

bool Json::AsBool() const {
    if (kind != Kind::Bool) Expected("true or false");
    return truth;
}

int64_t Json::AsInteger() const {
    if (kind == Kind::Integer) return integer;
    if (kind != Kind::Number) Expected("a whole number");
    // The cast is undefined outside the range of int64_t, whose upper bound is 2^63. Asking for
    // "inside" and negating it also turns NaN away, since its comparisons are false. What passes
    // is cut toward zero: -2.7 gives -2.
    if (!(number > -9.2233720368547758e18 && number < 9.2233720368547758e18))
        throw JsonError("a number is too large for a whole number", line);
    return static_cast<int64_t>(number);
}

double Json::AsNumber() const {
    if (kind == Kind::Number) return number;
    if (kind != Kind::Integer) Expected("a number");
    // Beyond 2^53 a double cannot hold each whole number, so large integers may be rounded here.
    return static_cast<double>(integer);
}

const std::string& Json::AsText() const {
    if (kind != Kind::Text) Expected("a text");
    return *text;
}

const Json::Array& Json::Items() const {
    if (kind != Kind::Array) Expected("an array");
    return *items;
}

const Json::Object& Json::Members() const {
    if (kind != Kind::Object) Expected("an object");
    return *members;
}

Json::Array& Json::Items() { return const_cast<Array&>(std::as_const(*this).Items()); }
Json::Object& Json::Members() { return const_cast<Object&>(std::as_const(*this).Members()); }

const Json* Json::Find(std::string_view name) const {
    // A linear search. The pointer it returns is good until the member list grows, shrinks or is
    // replaced.
    if (kind == Kind::Object)
        for (size_t i = members->size(); i-- > 0;)  // of equal names the last one counts
            if ((*members)[i].name == name) return &(*members)[i].value;
    return nullptr;
}

const Json& Json::operator[](std::string_view name) const {
    // One shared null stands for whatever is missing. Looking up a name in it gives it again, so a
    // chain such as value["a"]["b"] needs no checks between.
    static const Json nothing;
    const Json* found = Find(name);
    return found ? *found : nothing;
}

namespace {
// An error in the member tells its name.
template <class T>
T Read(std::string_view name, const Json* found, T otherwise, auto as) {
    // Only a missing member yields the given value; one that is there but null goes through the
    // accessor and throws. The message becomes, for example, "speed": a number was expected, not a
    // text. The line of the original error is kept.
    try {
        return found ? T((found->*as)()) : otherwise;
    } catch (const JsonError& error) {
        throw JsonError('"' + std::string(name) + "\": " + error.what(), error.line);
    }
}
}  // namespace

int64_t Json::Get(std::string_view name, int64_t otherwise) const { return Read(name, Find(name), otherwise, &Json::AsInteger); }
int Json::Get(std::string_view name, int otherwise) const { return static_cast<int>(Get(name, static_cast<int64_t>(otherwise))); }
double Json::Get(std::string_view name, double otherwise) const { return Read(name, Find(name), otherwise, &Json::AsNumber); }
float Json::Get(std::string_view name, float otherwise) const { return static_cast<float>(Get(name, static_cast<double>(otherwise))); }
bool Json::Get(std::string_view name, bool otherwise) const { return Read(name, Find(name), otherwise, &Json::AsBool); }
std::string Json::Get(std::string_view name, const char* otherwise) const {
    return Read(name, Find(name), std::string(otherwise), &Json::AsText);
}

void Json::Set(std::string_view name, Json value) {
    if (IsNull()) *this = Object();
    // Replaces the member that Find would return, at its old place in the order. For a value that
    // is neither null nor an object Find gives null, and Members() then throws.
    if (Json* found = Find(name)) *found = std::move(value);
    else Members().push_back({std::string(name), std::move(value)});
}

bool Json::Remove(std::string_view name) {
    // Removes all members of that name; if only the last went, an earlier duplicate would come to
    // light in Find.
    return IsObject() && std::erase_if(Members(), [&](const Member& member) { return member.name == name; }) > 0;
}

void Json::Add(Json value) {
    if (IsNull()) *this = Array();
    Items().push_back(std::move(value));
}

// The line does not count, but the kind does: integer 1 and number 1.0 differ. Objects compare as
// lists, so the same members in another order are unequal.
bool Json::operator==(const Json& other) const {
    if (kind != other.kind) return false;
    switch (kind) {
        case Kind::Null: return true;
        case Kind::Bool: return truth == other.truth;
        case Kind::Integer: return integer == other.integer;
        case Kind::Number: return number == other.number;
        case Kind::Text: return *text == *other.text;
        case Kind::Array: return *items == *other.items;
        case Kind::Object: return *members == *other.members;
    }
    return false;
}

std::string Json::Text(bool indented) const {
    JsonWriter writer;
    writer.Value(*this);
    // The text is a member of the writer, not a local variable, so it would be copied without the
    // move.
    if (!indented) return std::move(writer.text);

    // Lay the compact text out: one member or item a line.
    std::string text;
    size_t depth = 0;
    bool quoted = false;
    for (size_t i = 0; i < writer.text.size(); ++i) {
        char c = writer.text[i];
        if (quoted) {
            text += c;
            // The character after a backslash is taken along unseen, so that an escaped quote does
            // not end the text. Brackets and commas inside quotes thus never affect the layout.
            if (c == '\\') text += writer.text[++i];
            else quoted = c != '"';
            continue;
        }
        quoted = c == '"';
        bool opens = c == '{' || c == '[', closes = c == '}' || c == ']';
        // Looking one character ahead is within the text, because the writer closes whatever it
        // opens. An empty pair stays together as "{}" and leaves the depth alone.
        bool empty = opens && (writer.text[i + 1] == '}' || writer.text[i + 1] == ']');
        // The depth falls before the indent is made, so the closing bracket lines up with the line
        // that opened it: the items of [1,2] at the top stand two spaces in, the "]" at none.
        if (closes) text += '\n' + std::string(--depth * 2, ' ');
        text += c;
        if (empty) text += writer.text[++i];
        else if (opens) text += '\n' + std::string(++depth * 2, ' ');
        else if (c == ',') text += '\n' + std::string(depth * 2, ' ');
        else if (c == ':') text += ' ';
    }
    return text;
}

void JsonWriter::Key(std::string_view name) {
    // String puts the comma before a second key. The value that follows clears "first" again,
    // which gives the next key its comma.
    String(name);
    text += ':';
    first = true;  // the value belongs to the key, not to the row
}

void JsonWriter::Integer(int64_t value) {
    Separate();
    // The longest value, -9223372036854775808, takes 20 characters.
    char buffer[24];
    text.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}

template <class T>
void JsonWriter::Shortest(T value) {
    Separate();
    if (!std::isfinite(value)) {  // JSON has no other way to say it; reading gives the same value back
        text += std::isnan(value) ? "\"NaN\"" : value > 0 ? "\"Infinity\"" : "\"-Infinity\"";
        return;
    }
    char buffer[40];
    text += ShortestText(value, buffer);
}

void JsonWriter::Number(float value) { Shortest(value); }
void JsonWriter::Number(double value) { Shortest(value); }

void JsonWriter::String(std::string_view value) {
    Separate();
    text += '"';
    // Plain characters are copied in runs, and "done" marks where the uncopied part begins. In a"b
    // the quote at 1 appends "a", moves done to 2 and adds the escape; the append after the loop
    // brings "b".
    size_t done = 0;
    for (size_t i = 0; i < value.size(); ++i) {
        // Unsigned, because where char is signed the bytes of UTF-8 from 0x80 up would be
        // negative, fall below 0x20 and be escaped one by one.
        unsigned char c = static_cast<unsigned char>(value[i]);
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        text.append(value, done, i - done);
        done = i + 1;
        switch (c) {
            case '"': text += "\\\""; break;
            case '\\': text += "\\\\"; break;
            case '\b': text += "\\b"; break;
            case '\f': text += "\\f"; break;
            case '\n': text += "\\n"; break;
            case '\r': text += "\\r"; break;
            case '\t': text += "\\t"; break;
            default: {
                char escape[8];
                std::snprintf(escape, sizeof escape, "\\u%04x", c);
                text += escape;
            }
        }
    }
    text.append(value, done);
    text += '"';
}

// Calls itself for items and members, so the call stack grows with the nesting. Duplicate names
// are written as they stand.
void JsonWriter::Value(const Json& value) {
    switch (value.GetKind()) {
        case Json::Kind::Null: return Null();
        case Json::Kind::Bool: return Bool(value.AsBool());
        case Json::Kind::Integer: return Integer(value.AsInteger());
        case Json::Kind::Number: return Number(value.AsNumber());
        case Json::Kind::Text: return String(value.AsText());
        case Json::Kind::Array:
            BeginArray();
            for (const Json& item : value.Items()) Value(item);
            return EndArray();
        case Json::Kind::Object:
            BeginObject();
            for (const Json::Member& member : value.Members()) {
                Key(member.name);
                Value(member.value);
            }
            return EndObject();
    }
}
