// An event whose first listeners stand in the content: a button's click, a part's output. Code can add more at run time.
#pragma once

#include "engine/events/event.h"
#include "engine/members/describe.h"

// A listener as data: the target, and the name of an operation that its class describes.
struct StoredListener {
    Ref<Object> target;
    std::string operation;
    Json argument;  // given to the operation in place of the event's own arguments; empty for none
};

class StoredListeners {
public:
    List<StoredListener> stored;

protected:
    // Throws when the target's class describes no fitting operation of that name.
    void CallStored(const std::type_info& signature, void** arguments) const;
};

template <class... Arguments>
class StoredEvent : public Event<Arguments...>, public StoredListeners {
public:
    void operator()(Arguments... arguments) {
        void* places[] = {const_cast<void*>(static_cast<const void*>(std::addressof(arguments)))..., nullptr};
        if (!stored.empty()) CallStored(typeid(void(Arguments...)), places);
        Event<Arguments...>::operator()(arguments...);
    }
};

template <class... Arguments>
class StoredEventValue : public ValueTypeBase<StoredEvent<Arguments...>> {
    using E = StoredEvent<Arguments...>;
    static const ValueType& Stored() { return TypeOf<List<StoredListener>>(); }

public:
    void Write(const void* value, Writing& to) const override { Stored().Write(&this->As(value).stored, to); }
    void Read(void* value, const Json& from, Reading& by) const override { Stored().Read(&this->As(value).stored, from, by); }
    void Copy(void* to, const void* from, Copies& by) const override { Stored().Copy(&this->As(to).stored, &this->As(from).stored, by); }
    void Visit(const void* value, ReferenceVisitor& visitor) const override { Stored().Visit(&this->As(value).stored, visitor); }
    bool IsOmitted(const void*) const override { return true; }
};
template <class... Arguments>
struct ValueTypeOf<StoredEvent<Arguments...>> { using Type = StoredEventValue<Arguments...>; };
