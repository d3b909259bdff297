/*
 * Fills a JSON template with named values. FillBlueprint descends through objects and arrays and
 * hands each text to FilledText, while array elements with "each" go to AddForEach, which calls
 * FillBlueprint again with the values extended. An unknown name throws with the line of the text
 * that asked for it.
 */
#include "cars/building/blueprint.h"

namespace {

const Json& ValueNamed(const std::string& name, const Json& values, int line) {
    if (const Json* value = values.Find(name)) return *value;
    throw JsonError("there is no value \"" + name + "\"", line);
}

Json FilledText(const Json& gap, const Json& values) {
    std::string text = gap.AsText();
    // A text that is just "$name" is replaced by the value itself, of whatever kind; "${name}"
    // within a longer text inserts the value as text.
    if (text.starts_with('$') && !text.starts_with("${")) return ValueNamed(text.substr(1), values, gap.Line());
    if (text.find("${") == text.npos) return gap;
    for (size_t begin; (begin = text.find("${")) != text.npos;) {
        const size_t length = text.find('}', begin) - begin;
        text.replace(begin, length + 1, ValueNamed(text.substr(begin + 2, length - 2), values, gap.Line()).AsText());
    }
    return text;
}

void AddForEach(Json::Array& to, Json element, const Json& values) {
    // Filled with the outer values first, so the list may itself be a "$name".
    const Json list = FillBlueprint(element["each"], values);
    element.Remove("each");
    for (const Json& own : list.Items()) {
        // A fresh copy for each item: its members override outer values of the same name and do
        // not leak into the next item.
        Json all = values;
        for (const Json::Member& member : own.Members()) all.Set(member.name, member.value);
        // If "is" is all that remains beside "each", its content is added without the object
        // around it, so a list can yield plain texts too.
        to.push_back(FillBlueprint(element.Members().size() == 1 && element.Has("is") ? element["is"] : element, all));
    }
}

}  // namespace

Json FillBlueprint(const Json& blueprint, const Json& values) {
    if (blueprint.IsText()) return FilledText(blueprint, values);
    Json filled = blueprint;  // with its line, for errors
    if (filled.IsObject())
        for (Json::Member& member : filled.Members()) member.value = FillBlueprint(member.value, values);
    if (!filled.IsArray()) return filled;
    // Rebuilt from nothing, since one "each" element can become several or, with an empty list,
    // none.
    filled.Items().clear();
    for (const Json& element : blueprint.Items()) {
        if (element.Has("each")) AddForEach(filled.Items(), element, values);
        else filled.Items().push_back(FillBlueprint(element, values));
    }
    return filled;
}
