/*
 * Calls the listeners that an event keeps as data: the operation's name is looked up by signature
 * in the class table of the target, then called through untyped pointers to its arguments. The
 * lookup happens at each call, so a name that fits nothing throws only when the event is raised.
 */
#include "engine/events/stored_event.h"

#include "engine/core/scratch.h"

DESCRIBE(StoredListener) {
    FIELD(target);
    Field("call", &StoredListener::operation);
    FIELD(argument);
}

namespace {

// The signature that the class describes decides how the JSON is read: for an operation that takes
// a float, 1 is read as a float. False means that no operation has this signature, and nothing was
// called.
template <class V>
bool CallWith(const ClassTable& table, const StoredListener& listener) {
    const Operation* operation = table.FindOperation(listener.operation, typeid(void(V)));
    if (!operation) return false;
    V value{};
    Reading by{Dialect::Record};
    TypeOf<V>().Read(&value, listener.argument, by);
    void* place = &value;
    operation->call(listener.target.Get(), &place);
    return true;
}

}  // namespace

void StoredListeners::CallStored(const std::type_info& signature, void** arguments) const {
    const Scratch<StoredListener> listeners(stored);  // one of them may change the list
    for (const StoredListener& listener : listeners) {
        if (!listener.target) continue;
        const ClassTable& table = ClassTable::Of(*listener.target);
        if (!listener.argument.IsNull()) {
            if (CallWith<std::string>(table, listener) || CallWith<int>(table, listener) || CallWith<float>(table, listener) ||
                CallWith<bool>(table, listener) || CallWith<Vector3>(table, listener) || CallWith<Color>(table, listener))
                continue;
        } else if (const Operation* own = table.FindOperation(listener.operation, signature)) {
            own->call(listener.target.Get(), arguments);
            continue;
        } else if (const Operation* plain = table.FindOperation(listener.operation, typeid(void()))) {
            plain->call(listener.target.Get(), nullptr);
            continue;
        }
        throw std::logic_error(table.Name() + " describes no operation \"" + listener.operation + "\" that fits its listener");
    }
}
