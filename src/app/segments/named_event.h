// An event that graphs can name; hub_events.cpp lists them all.
#pragma once

#include "engine/events/event.h"
#include "engine/members/describe.h"

class NamedEvent {
public:
    template <class... Arguments>
    constexpr NamedEvent(const char* name, Event<Arguments...>& event)
        : name(name), event(&event), argumentTypes(Names<Arguments...>), listen(Listen<Arguments...>) {}

    using Listener = std::function<void(const List<Json>& arguments)>;
    std::function<void()> Hear(Listener listener) const { return listen(event, std::move(listener)); }  // answers what ends it
    List<std::string> ArgumentTypes() const { return argumentTypes(); }
    std::string_view Name() const { return name; }

private:
    const char* name;
    void* event;
    List<std::string> (*argumentTypes)();
    std::function<void()> (*listen)(void* event, Listener listener);

    template <class... Arguments>
    static List<std::string> Names() {
        return {NameOf<Arguments>()...};
    }
    template <class... Arguments>
    static std::function<void()> Listen(void* any, Listener listener) {
        auto& event = *static_cast<Event<Arguments...>*>(any);
        const Handler<Arguments...> handler = [listener](Arguments... arguments) { listener({ValueOf(arguments)...}); };
        event += handler;
        return [&event, handler] { event -= handler; };
    }
    template <class T>
    static std::string NameOf() {
        if constexpr (std::is_same_v<T, std::string>) return "string";
        const std::string name = TypeName(typeid(T));
        return name.starts_with("Ref<") ? name.substr(4, name.size() - 5) : name;
    }
    // Things stand for themselves by their names.
    template <class T>
    static Json ValueOf(const Ref<T>& thing) {
        return thing ? Json(thing.Any()->DisplayName()) : Json();
    }
    template <class T>
    static Json ValueOf(const List<T>& things) {
        Json all = Json::Array();
        for (const T& thing : things) all.Add(ValueOf(thing));
        return all;
    }
    template <class T>
    static Json ValueOf(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            if (!EnumTable::Of<T>().Values().empty()) return EnumName(value);
            return static_cast<int64_t>(value);
        } else if constexpr (std::is_constructible_v<Json, T>) {
            return Json(value);
        } else {
            return DescriptionBase::Known(typeid(T)) ? Json::Parse(RecordToJson(value)) : Json();
        }
    }
};

struct NamedHub {
    std::string_view name;
    std::span<const NamedEvent> events;
};
// Null when there is no such hub, or it has no such event.
const NamedEvent* FindNamedEvent(std::string_view hub, std::string_view event);
