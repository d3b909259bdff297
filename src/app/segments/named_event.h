// Events that graphs can name. Each hub is listed once:
//
//     const NamedEvents common("Quenbrel.Common.EventManager", {{"OnPlayerLevelUp", NamedEvent::Of(EventManager::OnPlayerLevelUp)}});
#pragma once

#include "engine/events/event.h"
#include "engine/members/describe.h"

struct NamedEvent {
    using Listener = std::function<void(const List<Json>& arguments)>;
    List<std::string> argumentTypes;
    std::function<std::function<void()>(Listener)> listen;  // answers what ends it

    template <class... Arguments>
    static NamedEvent Of(Event<Arguments...>& event) {
        return {{NameOf<Arguments>()...}, [&event](Listener listener) -> std::function<void()> {
                    const Handler<Arguments...> handler = [listener](Arguments... arguments) {
                        listener({ValueOf(arguments)...});
                    };
                    event += handler;
                    return [&event, handler] { event -= handler; };
                }};
    }

private:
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

class NamedEvents {
public:
    NamedEvents(std::string hub, std::vector<std::pair<std::string, NamedEvent>> events);
    static const std::map<std::string, NamedEvent>* Find(const std::string& hub);  // null when there is no such hub
};
