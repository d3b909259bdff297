// One event of the schema, on its way out.
//
//     analytics->Log(AnalyticsEvent(AnalyticsSchema::Progress).Set("kind", "boss").Set("value", chapter));
//
// The type of the value chooses the setter: a Number parameter wants a float or a double, an Integer one a whole number or a
// flag. Each throws std::invalid_argument for an unknown name, another type, a second value and a text that is too long.
#pragma once

#include <variant>

#include "services/analytics/analytics_schema.h"

class Json;

class AnalyticsEvent {
public:
    using Value = std::variant<std::string, int64_t, double>;
    using Parameter = std::pair<std::string_view, Value>;

    explicit AnalyticsEvent(const AnalyticsEventDef& definition) : definition(&definition) {}

    AnalyticsEvent& Set(std::string_view name, std::string_view text);  // an empty one is left out
    AnalyticsEvent& Set(std::string_view name, double number);          // one that is not finite is left out
    AnalyticsEvent& Set(std::string_view name, std::integral auto whole) { return SetInteger(name, static_cast<int64_t>(whole)); }

    const AnalyticsEventDef& Definition() const { return *definition; }
    std::string_view Name() const { return definition->Name; }
    const std::vector<Parameter>& Parameters() const { return parameters; }  // in the order in which they were set
    const Value* TryGet(std::string_view name) const;                        // null when it was not set
    std::string_view TextOf(std::string_view name) const;                    // empty when it is no text
    Json ToJson() const;                                                     // the parameters
    std::string ToLogLine() const;

private:
    AnalyticsEvent& SetInteger(std::string_view name, int64_t whole);
    const AnalyticsParamDef& Require(std::string_view name, AnalyticsParamType type) const;

    const AnalyticsEventDef* definition;
    std::vector<Parameter> parameters;
};
