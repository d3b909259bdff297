#include "app/segments/static_event_unit.h"

#include "engine/scripting/machine.h"

using namespace Quenbrel;

DESCRIBE(EventMember) {
    Property("name", &EventMember::Name, &EventMember::SetName);
    Property("targetType", &EventMember::TargetType, &EventMember::SetTargetType);
}
DESCRIBE(StaticEventUnit) { Field("eventMember", &StaticEventUnit::eventMember); }

namespace {
std::map<std::string, std::map<std::string, NamedEvent>>& Hubs() {
    static auto& hubs = *new std::map<std::string, std::map<std::string, NamedEvent>>;
    return hubs;
}
}  // namespace

NamedEvents::NamedEvents(std::string hub, std::vector<std::pair<std::string, NamedEvent>> events) {
    for (auto& [name, event] : events) Hubs()[hub].emplace(std::move(name), std::move(event));
}
const std::map<std::string, NamedEvent>* NamedEvents::Find(const std::string& hub) {
    const auto found = Hubs().find(hub);
    return found == Hubs().end() ? nullptr : &found->second;
}

void EventMember::Reflect() {
    event = nullptr;
    if (targetType.empty()) throw std::invalid_argument("Target type not found.");
    const auto* events = NamedEvents::Find(targetType);
    const auto found = events ? events->find(name) : decltype(events->end()){};
    if (!events || found == events->end())
        throw std::invalid_argument("No matching member found: '" + targetType + "." + name + "'");
    event = &found->second;
}
const NamedEvent& EventMember::EventInfo() {
    if (!event) Reflect();
    return *event;
}

std::string StaticEventUnit::PortOf(const NamedEvent& event, size_t argument) {
    return event.argumentTypes[argument] + " : arg " + std::to_string(argument);
}

void StaticEventUnit::Define(Ports& ports) {
    ports.ControlOutput("trigger");
    if (!eventMember.IsSet()) return;
    const NamedEvent& event = eventMember.EventInfo();
    for (size_t i = 0; i < event.argumentTypes.size(); ++i) ports.ValueOutput(PortOf(event, i));
}

void StaticEventUnit::Start(GraphRun& run) {
    if (!eventMember.IsSet()) return;
    const NamedEvent& event = eventMember.EventInfo();
    if (event.argumentTypes.size() > kMostArguments) return;
    auto hear = [this, &event, listening = run.weak_from_this()](const List<Json>& arguments) {
        const auto heard = listening.lock();
        if (!heard) return;
        for (size_t i = 0; i < arguments.size(); ++i) heard->SetOutput(*this, PortOf(event, i), arguments[i]);
        heard->Fire(*this, "trigger");
    };
    run.Data<OnOrvanEventData>(*this).stop = event.listen(hear);
}

void StaticEventUnit::Stop(GraphRun& run) {
    if (const auto stop = std::exchange(run.Data<OnOrvanEventData>(*this).stop, nullptr)) stop();
}
