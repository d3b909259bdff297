/*
 * Checks each parameter against the event's definition as it is set, then gives the accepted ones
 * out as JSON or as a line of log. Every setter passes through Require, so the list holds at most
 * one value for a name.
 */
#include "services/analytics/analytics_event.h"

#include "engine/members/describe.h"
#include "engine/text/format.h"
#include "engine/text/utf8.h"

DESCRIBE_ENUM(AnalyticsParamType, Text, Integer, Number);

const AnalyticsParamDef& AnalyticsEvent::Require(std::string_view name, AnalyticsParamType type) const {
    const AnalyticsParamDef& param = definition->GetParam(name);
    if (param.Type != type)
        throw std::invalid_argument(Format("[Analytics] {0}.{1} tipi {2}, {3} verildi.", Name(), name, param.Type, type));
    // Looks only at stored values: after an empty text or a number that is not finite, the same
    // name may be set again.
    if (TryGet(name)) throw std::invalid_argument(Format("[Analytics] {0}.{1} iki kez verildi.", Name(), name));
    return param;
}

AnalyticsEvent& AnalyticsEvent::Set(std::string_view name, std::string_view text) {
    const AnalyticsParamDef& param = Require(name, AnalyticsParamType::Text);
    // Counted in UTF-16 units, not bytes: "ş" takes two bytes in UTF-8 but counts as 1.
    if (const int length = Utf16Length(text); length > AnalyticsSchema::MaxTextLength)
        throw std::invalid_argument(Format("[Analytics] {0}.{1} {2} karakter (sınır {3}): {4}", Name(), name, length,
                                           AnalyticsSchema::MaxTextLength, text));
    // Stores the definition's name and not the argument, because the list keeps only a view and
    // the caller's text may be gone sooner.
    if (!text.empty()) parameters.emplace_back(param.Name, std::string(text));
    return *this;
}

AnalyticsEvent& AnalyticsEvent::Set(std::string_view name, double number) {
    const AnalyticsParamDef& param = Require(name, AnalyticsParamType::Number);
    if (std::isfinite(number)) parameters.emplace_back(param.Name, number);
    return *this;
}

AnalyticsEvent& AnalyticsEvent::SetInteger(std::string_view name, int64_t whole) {
    parameters.emplace_back(Require(name, AnalyticsParamType::Integer).Name, whole);
    return *this;
}

const AnalyticsEvent::Value* AnalyticsEvent::TryGet(std::string_view name) const {
    for (const Parameter& parameter : parameters)
        if (parameter.first == name) return &parameter.second;
    return nullptr;
}

std::string_view AnalyticsEvent::TextOf(std::string_view name) const {
    // std::get_if gives null for a null pointer as for another type, so one test covers both. The
    // view returned points into this event and must not outlive it.
    const std::string* text = std::get_if<std::string>(TryGet(name));
    return text ? std::string_view(*text) : std::string_view();
}

Json AnalyticsEvent::ToJson() const {
    Json all = Json::Object();
    for (const Parameter& parameter : parameters)
        all.Set(parameter.first, std::visit([](const auto& value) { return Json(value); }, parameter.second));
    return all;
}

std::string AnalyticsEvent::ToLogLine() const {
    std::string line(Name());
    for (const Parameter& parameter : parameters) {
        // The pattern is for doubles alone; texts and whole numbers get an empty one.
        const std::string_view pattern = std::holds_alternative<double>(parameter.second) ? "0.###" : "";
        line += Format(" {0}=", parameter.first);
        line += std::visit([&](const auto& value) { return ToText(value, pattern); }, parameter.second);
    }
    return line;
}
