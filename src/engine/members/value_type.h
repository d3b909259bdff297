// What the engine can do with a value whose C++ type it does not know: read it, write it, copy it, walk its references.
#pragma once

#include "engine/core/object.h"
#include "engine/json/json.h"

class ClassTable;

// The three forms in which members stand in JSON.
enum class Dialect {
    Content,  // written by people: members by name, enumerations by name, references to other things, unknown members are errors
    Save,     // progress: short keys, only what differs from its default, filled into the objects that are there
    Record,   // plain records: every member by its own name and in its order
};

// What the references of a content file stand for.
class ContentScope {
public:
    virtual ~ContentScope() = default;
    virtual std::vector<Object*> ById(const std::string& id, int line) = 0;  // "#id": an object, and its components
    virtual Ref<Object> Asset(const std::string& name, const std::type_info& wanted, int line) = 0;  // "@Name"
    virtual Object* MadeFor(const Json& value) = 0;  // the thing already made for a value that others refer to; or null
};

struct Writing {
    JsonWriter& out;
    Dialect dialect = Dialect::Record;
    int depth = 0;
};

struct Reading {
    Dialect dialect = Dialect::Record;
    ContentScope* scope = nullptr;  // only for content
    bool replace = true;            // a list is replaced by what is read; otherwise that is added to it
};

// One act of copying: what has been copied already, by identity.
struct Copies {
    std::unordered_map<uint64_t, Object*> of;
    std::vector<Ref<Object>> made;  // keeps new things until somebody refers to them
};

class ReferenceVisitor {
public:
    virtual ~ReferenceVisitor() = default;
    virtual void Visit(const RefBase& reference) = 0;
};

class ValueType {
public:
    virtual ~ValueType() = default;
    virtual void Write(const void* value, Writing& to) const = 0;
    virtual void Read(void* value, const Json& from, Reading& by) const = 0;  // throws JsonError
    virtual void Copy(void* to, const void* from, Copies& by) const = 0;
    virtual void Visit(const void* value, ReferenceVisitor& visitor) const = 0;
    // Whether a save leaves the value out: zero, false, null, or a thing that holds its authored state.
    virtual bool IsOmitted(const void* value) const = 0;
    // Whether it is a thing whose class can tell that it holds its authored state, and does.
    virtual bool IsAuthored(const void*) const { return false; }
    // The class of a reference's target or of a record; null for anything else.
    virtual const ClassTable* Class() const { return nullptr; }
    virtual bool Equal(const void* a, const void* b) const = 0;
    virtual const std::type_info& Type() const = 0;
    virtual void* Make() const = 0;
    virtual void Free(void* value) const = 0;
    virtual bool IsReference() const { return false; }
};

template <class V>
struct ValueTypeOf;

// The one description of the type V.
template <class V>
const ValueType& TypeOf() {
    static const typename ValueTypeOf<V>::Type type;
    return type;
}

// The parts that follow from the type alone.
template <class V>
class ValueTypeBase : public ValueType {
public:
    void Copy(void* to, const void* from, Copies&) const override { As(to) = As(from); }
    void Visit(const void*, ReferenceVisitor&) const override {}
    bool IsOmitted(const void* value) const override {
        if constexpr (std::equality_comparable<V> && std::is_default_constructible_v<V>)
            return std::is_scalar_v<V> && As(value) == V{};
        else return false;
    }
    bool Equal(const void* a, const void* b) const override {
        if constexpr (std::equality_comparable<V>) return As(a) == As(b);
        else return false;
    }
    const std::type_info& Type() const override { return typeid(V); }
    void* Make() const override { return new V{}; }
    void Free(void* value) const override { delete static_cast<V*>(value); }

protected:
    static V& As(void* value) { return *static_cast<V*>(value); }
    static const V& As(const void* value) { return *static_cast<const V*>(value); }
};
