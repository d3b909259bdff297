#pragma once

#include "engine/objects/component.h"

// What a tutorial can remember or refer to. The first is "nothing"; enumerations stand as their numbers.
using TutorialValue = std::variant<std::monostate, bool, int, float, std::string, Ref<Component>>;

TutorialValue TutorialValueFromJson(const Json& json);  // a whole number is an int; nothing for lists and objects
Json TutorialValueToJson(const TutorialValue& value);   // empty for a component
// A saved value as the same type as `like`: there, numbers convert.
TutorialValue TutorialValueLike(const TutorialValue& like, const Json& json);

// The value as it was stored, T's default for nothing. Throws std::invalid_argument when it is something else.
template <class T>
T TutorialValueAs(const TutorialValue& value) {
    if (std::holds_alternative<std::monostate>(value)) return T{};
    if (const T* held = std::get_if<T>(&value)) return *held;
    throw std::invalid_argument("A tutorial's value is no " + TypeName(typeid(T)));
}
