/*
 * Converts between JSON and the variant that tutorials remember, by the JSON's own kind or, for
 * saved values, by the type of a sample.
 */
#include "ui/tutorial/graphs/tutorial_value.h"

TutorialValue TutorialValueFromJson(const Json& json) {
    switch (json.GetKind()) {
    case Json::Kind::Bool: return json.AsBool();
    case Json::Kind::Integer: return static_cast<int>(json.AsInteger());
    case Json::Kind::Number: return static_cast<float>(json.AsNumber());
    case Json::Kind::Text: return json.AsText();
    default: return {};
    }
}

Json TutorialValueToJson(const TutorialValue& value) {
    return std::visit(
        []<class T>(const T& held) -> Json {
            // Nothing and component references both become empty JSON, so a reference does not
            // survive a save.
            if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) return held;
            else return {};
        },
        value);
}

// The sample decides between the number types: with an int, a saved 2.6 becomes 3; with a float, 3
// becomes 3.0. For other samples the JSON's kind decides.
TutorialValue TutorialValueLike(const TutorialValue& like, const Json& json) {
    if (json.IsNumber() && std::holds_alternative<float>(like)) return static_cast<float>(json.AsNumber());
    if (json.IsNumber() && std::holds_alternative<int>(like)) return static_cast<int>(std::nearbyint(json.AsNumber()));
    return TutorialValueFromJson(json);
}
