// The described members of a class, its bases' first.
#pragma once

#include "engine/members/value_type.h"

struct HookSet;

struct Member {
    // Reads and writes a value that the class keeps behind functions.
    struct Accessor {
        virtual ~Accessor() = default;
        virtual void Get(const void* object, void* value) const = 0;
        virtual void Set(void* object, const void* value) const = 0;
    };

    std::string name;
    const ValueType* type = nullptr;
    ptrdiff_t offset = 0;                        // from the start of the whole object
    const Accessor* accessor = nullptr;    // in place of a field
    std::string key;                             // its name in saves; empty when it is not saved
    bool alwaysSaved = false;
    bool replaceOnRead = false;                  // a saved list replaces the one in memory
    bool mayBeEmpty = false;                     // content may leave the reference out
    std::shared_ptr<const void> byDefault;       // the declared default, where it is not zero
    const ValueType* savedAs = nullptr;          // another form for saves

    // Calls use(value) with the member's value, and stores it again when it may have changed.
    template <class Use>
    void Change(void* object, Use use) const {
        void* at = static_cast<char*>(object) + offset;
        if (!accessor) return use(at);
        std::unique_ptr<void, std::function<void(void*)>> value(type->Make(), [this](void* made) { type->Free(made); });
        accessor->Get(at, value.get());
        use(value.get());
        accessor->Set(at, value.get());
    }
    template <class Use>
    auto Look(const void* object, Use use) const {
        const void* at = static_cast<const char*>(object) + offset;
        if (!accessor) return use(at);
        std::unique_ptr<void, std::function<void(void*)>> value(type->Make(), [this](void* made) { type->Free(made); });
        accessor->Get(at, value.get());
        return use(static_cast<const void*>(value.get()));
    }
};

// Something that can be called by its name: a stored listener is a target and the name of an operation.
struct Operation {
    std::string name;
    const std::type_info* signature = nullptr;                // of the function type, void(float) for one
    std::function<void(Object*, void** arguments)> call;      // arguments: where each stands
};

// How saved lists of a class find the item that a saved element belongs to.
struct Matching {
    std::string key;                                      // the member with the identity
    std::string dynamicKey;                               // marks an element that was made at run time, and is added
    std::function<std::string(const void*)> idOf;         // of the whole object
};

class ClassTable {
public:
    static const ClassTable& Of(const std::type_info& type);
    template <class T>
    static const ClassTable& Of() {
        static const ClassTable& table = Of(typeid(T));
        return table;
    }
    static const ClassTable& Of(const Object& object) { return Of(typeid(object)); }
    static const ClassTable* ByName(std::string_view name);
    static std::vector<const ClassTable*> All();

    const std::string& Name() const { return name; }
    const std::type_info& Type() const { return *type; }
    size_t Number() const { return number; }  // of the class, from 0 on
    int Order() const { return order; }
    const std::vector<Member>& Members() const { return members; }
    const Member* Find(std::string_view name) const;
    const Operation* FindOperation(std::string_view name, const std::type_info& signature) const;
    bool IsAbstract() const { return !make; }
    bool IsA(const std::type_info& base) const;
    Ref<Object> Make() const;               // a plain thing or an asset; throws when the class is abstract
    Object* (*Maker() const)() { return make; }
    const HookSet* Hooks() const { return hooks; }
    const Matching* MatchedBy() const { return matching ? &*matching : nullptr; }
    const std::type_info* ItemType() const { return itemType; }
    bool CanBeOmitted() const { return static_cast<bool>(omitted); }
    bool IsOmitted(const void* object) const { return omitted && omitted(object); }

    // Each works on a whole object (the start of its most derived class).
    void Write(const void* object, Writing& to) const;
    void Read(void* object, const Json& from, Reading& by) const;
    void ReadMember(void* object, const Member& member, const Json& from, Reading& by) const;
    void Copy(void* to, const void* from, Copies& by) const;
    void Visit(const void* object, ReferenceVisitor& visitor) const;

private:
    friend class DescriptionBase;
    friend struct ClassBuilder;

    void Inherit(const ClassTable& base, ptrdiff_t offset);
    void WriteSaved(const void* object, Writing& to) const;
    const Member* ByKey(std::string_view key, size_t& next) const;

    std::string name;
    const std::type_info* type = nullptr;
    size_t number = 0;
    int order = 0;
    bool ordered = false;                                  // the class has its own order number
    bool contract = false;                                 // saves hold only what is marked as saved
    std::vector<Member> members;
    std::vector<Operation> operations;
    std::vector<std::pair<const std::type_info*, ptrdiff_t>> bases;  // all of them
    Object* (*make)() = nullptr;
    const HookSet* hooks = nullptr;
    std::function<bool(const void*)> omitted;
    std::optional<Matching> matching;
    const std::type_info* itemType = nullptr;              // what a saved list makes when it adds an item of this class
};

// The start of the whole object, which the tables count from.
inline void* Whole(Object* object) { return dynamic_cast<void*>(object); }
inline const void* Whole(const Object* object) { return dynamic_cast<const void*>(object); }

// The concrete classes behind an abstract one, by the numbers that its saved form holds.
class Kinds {
public:
    template <class Base>
    static Kinds& Of() { return Of(typeid(Base)); }
    static Kinds& Of(const std::type_info& base);

    Kinds& By(std::vector<std::string> keys);              // the members with the numbers: "l", and "l2" where "l" is not enough
    template <class T>
    Kinds& Add(std::vector<int> numbers) { return Add(std::move(numbers), typeid(T)); }
    Kinds& Add(std::vector<int> numbers, const std::type_info& type);
    bool Empty() const { return kinds.empty(); }
    const ClassTable& Choose(const Json& from) const;      // throws JsonError when no kind fits

private:
    std::string baseName;
    std::vector<std::string> keys;
    std::map<std::vector<int>, const std::type_info*> kinds;
};

// Shorthands for whole objects.
std::string ToJson(const Object& object, Dialect dialect);
void FromJson(Object& object, const Json& from, Dialect dialect);
template <class T>
std::string RecordToJson(const T& record) {
    JsonWriter writer;
    Writing to{writer, Dialect::Record};
    TypeOf<T>().Write(&record, to);
    return std::move(writer.text);
}
template <class T>
void RecordFromJson(T& record, std::string_view text) {
    Reading by{Dialect::Record};
    TypeOf<T>().Read(&record, Json::Parse(text), by);
}

// A copy: plain things in it are copied too, once each; assets in it stay shared.
Ref<Object> CloneObject(const Object& object);
template <class T>
Ref<T> Clone(const Ref<T>& thing) {
    return CloneObject(*thing).template As<T>();
}
