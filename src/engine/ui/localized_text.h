#pragma once

#include "engine/core/ordered_map.h"
#include "engine/objects/scene_object.h"

// Gives the label beside it a text in the player's language, and follows when he chooses another one.
// Without a term, or where the language has no such text, the label keeps its own.
class LocalizedText : public Component {
public:
    const std::string& Term() const { return term; }      // the key
    void SetTerm(std::string next);
    const std::string& Suffix() const { return suffix; }  // behind the translated text, as it stands
    void SetSuffix(std::string next);
    void SetValue(const std::string& name, std::string value);  // of a place {[name]} in the text

    void OnEnable();
    void OnDisable();

private:
    void Show();

    std::string term, suffix;
    OrderedMap<std::string, std::string> values;
};
