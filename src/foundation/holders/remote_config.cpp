/*
 * Lists the members that assets of remote values are read from, and turns arriving text into typed
 * values. Loading the holder runs Init, which builds the index by key and gives each value its
 * default. After that a value is found by its key and SetValue replaces what GetValue hands out.
 * Only the default is described as a member, so the runtime value does not come from the asset.
 */
#include "foundation/holders/remote_config.h"

#include "engine/text/parse.h"
#include "engine/text/words.h"
#include "foundation/helpers/json_converters.h"

DESCRIBE(RemoteConfig_Base_SO) { FIELD(key); }
DESCRIBE(RemoteConfig_Bool_SO) { Base<RemoteConfig_SO<bool>>(); }
DESCRIBE(RemoteConfig_int_SO) { Base<RemoteConfig_SO<int>>(); }
DESCRIBE(RemoteConfig_float_SO) { Base<RemoteConfig_SO<float>>(); }
DESCRIBE(RemoteConfig_string_SO) { Base<RemoteConfig_SO<std::string>>(); }
DESCRIBE(RemoteConfig_DateTime_SO) { Base<RemoteConfig_Class_SO<DateTime>>(); }
DESCRIBE(RemoteConfig_AnimationCurve_SO) { Base<RemoteConfig_Class_SO<Curve>>(); }
DESCRIBE(RemoteConfigHolder_SO) { FIELD(remoteConfigVariables); }

void RemoteConfig_Bool_SO::SetValue(const std::string& text) {
    std::string_view word = text;
    // Takes off one line end at most: "on\n" is true and "\n" alone is false, but "on\n\n" matches
    // nothing and keeps the old value.
    if (word.ends_with('\n')) word.remove_suffix(1);
    auto isOneOf = [&](std::initializer_list<std::string_view> words) {
        return std::any_of(words.begin(), words.end(), [&](std::string_view each) { return EqualIgnoringCase(word, each); });
    };
    if (isOneOf({"1", "true", "t", "yes", "y", "on"})) runtimeValue = true;
    else if (isOneOf({"0", "false", "f", "no", "n", "off", ""})) runtimeValue = false;
}

void RemoteConfig_int_SO::SetValue(const std::string& text) {
    const auto number = ParseInteger<int>(text);
    if (!number) throw std::invalid_argument("\"" + text + "\" is no whole number that fits");
    runtimeValue = *number;
}

void RemoteConfig_float_SO::SetValue(const std::string& text) {
    const auto number = ParseNumber(text);
    if (!number) throw std::invalid_argument("\"" + text + "\" is no number");
    const float single = static_cast<float>(*number);
    // A text such as 1e39 is a number, but beyond the largest float of about 3.4e38, so it is
    // refused before the old value is touched.
    if (!std::isfinite(single)) throw std::out_of_range(text + " is too large");
    runtimeValue = single;
}

// Replaces the curve as a whole, whatever usePopulate says. A throw while reading leaves the old
// curve.
void RemoteConfig_AnimationCurve_SO::SetValue(const std::string& text) {
    runtimeValue = AnimationCurveJsonConverter::Read(Json::Parse(text));
}
std::string RemoteConfig_AnimationCurve_SO::RuntimeValueJson() const {
    return AnimationCurveJsonConverter::Write(runtimeValue).Text();
}

void RemoteConfigHolder_SO::Init() {
    fastRuntimeData.Clear();
    for (const auto& variable : remoteConfigVariables) {
        if (!variable || variable->key.empty()) throw std::invalid_argument(DisplayName() + " holds a value without a key");
        // Of two variables with the same key, the later one in the list is found.
        fastRuntimeData[variable->key] = variable;
        variable->SetToDefaultValue();
    }
}

Ref<RemoteConfig_Base_SO> RemoteConfigHolder_SO::TryGetByKey(const std::string& key) const {
    const auto* found = fastRuntimeData.Find(key);
    return found ? *found : nullptr;
}
