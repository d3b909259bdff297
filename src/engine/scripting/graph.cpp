/*
 * Writes script graphs as JSON and reads them back. A unit's object starts with its kind, by which
 * reading finds the class to make before it fills the members. A GraphConverter, while one exists,
 * may alter each written unit and takes over graphs held by reference.
 */
#include "engine/scripting/graph.h"

DESCRIBE(GraphUnit) {
    FIELD(name);
    FIELD(values);
    FIELD(from);
    FIELD(to);
    FIELD(position);
    FIELD(guid);
}
DESCRIBE(ScriptGraph) { FIELD(units); }

void UnitValue::Write(const void* value, Writing& to) const {
    const Ref<GraphUnit>& unit = *static_cast<const Ref<GraphUnit>*>(value);
    if (!unit) return to.out.Null();
    Json json = Json::MakeObject({{"kind", ClassTable::Of(*unit).Name()}});
    const Json members = Json::Parse(ToJson(*unit, to.dialect));
    for (const Json::Member& member : members.Members()) json.Members().push_back(member);
    if (GraphConverter* converter = GraphConverter::Current()) converter->Written(json);
    to.out.Value(json);
}

void UnitValue::Read(void* value, const Json& from, Reading& by) const {
    const std::string kind = from.Get("kind", "");
    const ClassTable* table = ClassTable::ByName(kind);
    // An unknown kind, a class that is no unit and an abstract one end in the same error, before
    // anything is made.
    if (!table || !table->IsA(typeid(GraphUnit)) || table->IsAbstract())
        throw JsonError("there is no unit \"" + kind + "\"", from.Line());
    const Ref<Object> unit = table->Make();
    table->Read(Whole(unit.Get()), from, by);
    Set(value, unit.Get());
}

void GraphValue::Write(const void* value, Writing& to) const {
    const Ref<ScriptGraph>& graph = *static_cast<const Ref<ScriptGraph>*>(value);
    if (GraphConverter* converter = GraphConverter::Current(); converter && graph) to.out.Value(converter->Write(graph));
    else ReferenceTo::Write(value, to);
}

void GraphValue::Read(void* value, const Json& from, Reading& by) const {
    // Only a number goes to the converter; the rest is read as an ordinary reference, even while a
    // converter exists.
    if (GraphConverter* converter = GraphConverter::Current(); converter && from.IsNumber())
        Set(value, converter->Read(from).Get());
    else ReferenceTo::Read(value, from, by);
}
