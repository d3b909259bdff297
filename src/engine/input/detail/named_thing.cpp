#include "engine/input/detail/named_thing.h"

#include "engine/core/log.h"
#include "engine/input/detail/control_path.h"

static std::string_view Trimmed(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

static Json ReadValue(std::string_view text) {
    if (SameText(text, "true") || SameText(text, "false")) return SameText(text, "true");
    double number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return text;
    return number == std::floor(number) && std::abs(number) < 1e9 ? Json(static_cast<int64_t>(number)) : Json(number);
}

std::vector<NamedCall> ReadCalls(std::string_view text) {
    std::vector<NamedCall> calls;
    while (!(text = Trimmed(text)).empty()) {
        size_t end = std::min(text.find_first_of(",("), text.size());
        NamedCall call{std::string(Trimmed(text.substr(0, end))), Json(Json::Object())};
        if (end < text.size() && text[end] == '(') {
            size_t close = std::min(text.find(')', end), text.size());
            std::string_view inside = text.substr(end + 1, close - end - 1);
            while (!inside.empty()) {
                size_t comma = std::min(inside.find(','), inside.size()), equals = inside.find('=');
                if (equals < comma)
                    call.parameters.Set(Trimmed(inside.substr(0, equals)), ReadValue(Trimmed(inside.substr(equals + 1, comma - equals - 1))));
                inside.remove_prefix(std::min(comma + 1, inside.size()));
            }
            end = std::min(text.find(',', close), text.size());
        }
        if (!call.name.empty()) calls.push_back(std::move(call));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return calls;
}

Ref<Object> NamedClasses::Make(const NamedCall& call) const {
    for (const auto& [name, type] : classes) {
        if (!SameText(name, call.name)) continue;
        const ClassTable& table = ClassTable::Of(*type);
        Ref<Object> made = table.Make();
        Reading by{Dialect::Content};
        table.Read(Whole(made.Get()), call.parameters, by);
        return made;
    }
    LogWarning("Nobody has registered \"" + call.name + "\" for the bindings of the input");
    return {};
}
