#include "app/segments/static_event_unit.h"

#include "engine/scripting/machine.h"

using namespace Quenbrel;

DESCRIBE(EventMember) {
    Property("name", &EventMember::Name, &EventMember::SetName);
    Property("targetType", &EventMember::TargetType, &EventMember::SetTargetType);
}
DESCRIBE(StaticEventUnit) { FIELD(eventMember); }

void EventMember::Reflect() {
    event = nullptr;
    if (targetType.empty()) throw std::invalid_argument("Target type not found.");
    event = FindNamedEvent(targetType, name);
    if (!event) throw std::invalid_argument("No matching member found: '" + targetType + "." + name + "'");
}
const NamedEvent& EventMember::EventInfo() {
    if (!event) Reflect();
    return *event;
}

std::string StaticEventUnit::PortOf(const NamedEvent& event, size_t argument) {
    return event.ArgumentTypes()[argument] + " : arg " + std::to_string(argument);
}

void StaticEventUnit::Define(Ports& ports) {
    ports.ControlOutput("trigger");
    if (!eventMember.IsSet()) return;
    const NamedEvent& event = eventMember.EventInfo();
    for (size_t i = 0; i < event.ArgumentTypes().size(); ++i) ports.ValueOutput(PortOf(event, i));
}

void StaticEventUnit::Start(GraphRun& run) {
    if (!eventMember.IsSet()) return;
    const NamedEvent& event = eventMember.EventInfo();
    if (event.ArgumentTypes().size() > kMostArguments) return;
    auto hear = [this, &event, listening = run.weak_from_this()](const List<Json>& arguments) {
        const auto heard = listening.lock();
        if (!heard) return;
        for (size_t i = 0; i < arguments.size(); ++i) heard->SetOutput(*this, PortOf(event, i), arguments[i]);
        heard->Fire(*this, "trigger");
    };
    run.Data<OnOrvanEventData>(*this).stop = event.Hear(hear);
}

void StaticEventUnit::Stop(GraphRun& run) {
    if (const auto stop = std::exchange(run.Data<OnOrvanEventData>(*this).stop, nullptr)) stop();
}
