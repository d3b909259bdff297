// A unit that hears an event of a hub: each time it goes on with "trigger", and offers the event's arguments.
#pragma once

#include "app/segments/named_event.h"
#include "engine/scripting/graph.h"

namespace Quenbrel {

// Names an event of a class.
class EventMember {
public:
    const std::string& Name() const { return name; }
    void SetName(const std::string& next) { Change(name, next); }
    const std::string& TargetType() const { return targetType; }
    void SetTargetType(const std::string& next) { Change(targetType, next); }

    void Reflect();  // finds it; throws when there is none
    const NamedEvent& EventInfo();
    bool IsReflected() const { return event; }
    bool IsSet() const { return !name.empty() || !targetType.empty(); }

private:
    void Change(std::string& member, const std::string& next) {
        if (std::exchange(member, next) != next) event = nullptr;
    }
    std::string name, targetType;
    const NamedEvent* event = nullptr;
};

class StaticEventUnit : public GraphUnit {
public:
    EventMember eventMember;

    void Define(Ports& ports) override;
    void Start(GraphRun& run) override;
    void Stop(GraphRun& run) override;

private:
    static constexpr size_t kMostArguments = 5;  // an event with more is not heard
    struct OnOrvanEventData {
        std::function<void()> stop;  // takes its listener off again
    };
    static std::string PortOf(const NamedEvent& event, size_t argument);
};

}  // namespace Quenbrel
