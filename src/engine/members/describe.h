// How a class tells the engine about its members, once, in its source file:
//
//     DESCRIBE(CarUpgrade) {
//         Order(-7);                                               // components: their place in the order of hooks
//         FIELD(level).Saved("l");
//         Field("ends", &Self::endsAt).Saved("ut").ReplaceOnRead();  // under another name than its own
//         Property("Name", &Self::Name, &Self::SetName);
//         Operation("ReceiveOutput", &Self::ReceiveOutput);        // callable by name
//     }
//     DESCRIBE_ENUM(CarClass, D, C, B, A, S);
//
// Members of described bases come first by themselves. A class template describes itself in its header:
//
//     template <class T> struct DescriptionOf<Shelf<T>> : Description<Shelf<T>> { void Members() override { ... } };
//
// and each class that derives from one of its kinds says Base<Shelf<Car>>().
#pragma once

#include "engine/members/class_table.h"
#include "engine/members/values.h"

class Component;
template <class T>
const HookSet* HooksOf();  // defined in component.h, which every component includes

class DescriptionBase {
public:
    virtual ~DescriptionBase() = default;
    virtual void Members() = 0;

    struct Class {
        const char* name = nullptr;  // without one, that of the type
        const std::type_info* type = nullptr;
        Object* (*make)() = nullptr;
        const HookSet* hooks = nullptr;
        DescriptionBase* (*description)() = nullptr;  // makes one
    };
    static void Register(const Class& known);
    static const Class* Known(const std::type_info& type);
    static std::vector<const std::type_info*> AllKnown();

protected:
    friend struct ClassBuilder;

    // Refines a member.
    class Options {
    public:
        Options(ClassTable& table, size_t at) : table(table), at(at) {}
        Options& Saved(const char* key = nullptr);  // without a key: under its own name
        Options& AlwaysSaved();                 // also when it holds its default
        Options& ReplaceOnRead();
        Options& MayBeEmpty();
        Options& SavedAs(const ValueType& type);

    protected:
        Member& It();
        ClassTable& table;
        size_t at;
    };
    template <class V>
    class ValueOptions : public Options {
    public:
        using Options::Options;
        // What a save leaves out in place of zero.
        ValueOptions& Default(V value) {
            It().byDefault = std::make_shared<V>(std::move(value));
            return *this;
        }
        ValueOptions& Saved(const char* key = nullptr) { return Options::Saved(key), *this; }
    };

    void Order(int number);
    void Contract();  // saves hold only members marked as saved, even when none is
    size_t Add(const char* name, const ValueType& type, ptrdiff_t offset, const Member::Accessor* accessor = nullptr);
    void Add(Operation operation);
    void OmittedWhile(std::function<bool(const void*)> function);
    void MatchedBy(Matching matching);
    void ItemType(const std::type_info& type);

    ClassTable* table = nullptr;
};

template <class T>
struct DescriptionOf;  // specialised by class templates

template <class T>
DescriptionBase::Class ClassOf(const char* name) {
    DescriptionBase::Class known;
    known.name = name;
    known.type = &typeid(T);
    if constexpr (std::is_base_of_v<Object, T>) {
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) known.make = []() -> Object* { return new T; };
        if constexpr (std::is_base_of_v<Component, T>) known.hooks = HooksOf<T>();
    }
    return known;
}

template <class T, class V, class Getter, class Setter>
struct PropertyAccessor : Member::Accessor {
    PropertyAccessor(Getter get, Setter set) : get(get), set(set) {}
    void Get(const void* object, void* value) const override {
        *static_cast<V*>(value) = std::invoke(get, *static_cast<const T*>(object));
    }
    void Set(void* object, const void* value) const override {
        if constexpr (!std::is_null_pointer_v<Setter>) std::invoke(set, *static_cast<T*>(object), *static_cast<const V*>(value));
    }
    Getter get;
    Setter set;
};

template <class T>
class Description : public DescriptionBase {
protected:
    using Self = T;
    using DescriptionBase::Add;

    template <class V, class Owner>
    ValueOptions<V> Field(const char* name, V Owner::*field) {
        // The place of a field, found without an object: nothing is read or written here.
        constexpr uintptr_t kNowhere = 4096;
        V T::*own = field;
        auto at = reinterpret_cast<uintptr_t>(std::addressof(reinterpret_cast<T*>(kNowhere)->*own));
        return ValueOptions<V>(*table, Add(name, TypeOf<V>(), static_cast<ptrdiff_t>(at - kNowhere)));
    }

    template <class Getter, class Setter>
    auto Property(const char* name, Getter get, Setter set) {
        using V = std::remove_cvref_t<std::invoke_result_t<Getter, const T&>>;
        return ValueOptions<V>(*table, Add(name, TypeOf<V>(), 0, new PropertyAccessor<T, V, Getter, Setter>(get, set)));
    }
    template <class Getter>
    auto Property(const char* name, Getter get) {
        return Property(name, get, nullptr);
    }

    template <class Owner, class Result, class... Arguments>
    void Operation(const char* name, Result (Owner::*function)(Arguments...)) {
        AddOperation<Arguments...>(name, function, std::index_sequence_for<Arguments...>());
    }

    // The described kind of a class template from which T derives.
    template <class Kind>
    void Base() {
        (void)&kKnownFromTheStart<Kind>;
    }

    // Saves leave things of this class out while the function says so.
    void OmittedWhile(bool (T::*function)() const) {
        DescriptionBase::OmittedWhile([function](const void* object) { return (static_cast<const T*>(object)->*function)(); });
    }
    // Saved lists of this class are merged item by item, by what the function answers.
    template <class Id>
    void MatchedBy(std::string key, Id (T::*function)() const, std::string dynamicKey) {
        DescriptionBase::MatchedBy({std::move(key), std::move(dynamicKey),
                                    [function](const void* object) { return std::string((static_cast<const T*>(object)->*function)()); }});
    }

    // What a saved list of this class makes when it adds an item.
    template <class Item>
    void ItemType() {
        DescriptionBase::ItemType(typeid(Item));
    }

private:
    template <class... Arguments, class Function, size_t... I>
    void AddOperation(const char* name, Function function, std::index_sequence<I...>) {
        Add({name, &typeid(void(Arguments...)), [function](Object* target, void** arguments) {
                 (void)arguments;
                 (dynamic_cast<T&>(*target).*function)(*static_cast<std::remove_reference_t<Arguments>*>(arguments[I])...);
             }});
    }
    template <class Kind>
    static bool RegisterTemplate() {
        Class known = ClassOf<Kind>(nullptr);
        known.description = []() -> DescriptionBase* { return new DescriptionOf<Kind>; };
        Register(known);
        return true;
    }
    // Since the tables of bases are built before those of the classes that name them.
    template <class Kind>
    static inline const bool kKnownFromTheStart = RegisterTemplate<Kind>();
};

template <class T, class D>
struct ClassRegistration {
    explicit ClassRegistration(const char* name) {
        DescriptionBase::Class known = ClassOf<T>(name);
        known.description = []() -> DescriptionBase* { return new D; };
        DescriptionBase::Register(known);
    }
};

// The names of an enumeration's values.
class EnumTable {
public:
    struct Value {
        const char* name;
        int64_t number;
    };
    static const EnumTable& Of(const std::type_info& type);  // empty when nobody described it
    template <class E>
    static const EnumTable& Of() {
        static const EnumTable& table = Of(typeid(E));
        return table;
    }
    const std::vector<Value>& Values() const { return values; }
    std::string NameOf(int64_t number) const;  // the number itself when it has no name
    std::optional<int64_t> NumberOf(std::string_view name) const;

    struct Registration {
        Registration(const std::type_info& type, std::initializer_list<Value> values);
    };

private:
    std::vector<Value> values;
};

template <class E>
std::string EnumName(E value) {
    return EnumTable::Of<E>().NameOf(static_cast<int64_t>(value));
}
template <class E>
std::optional<E> EnumValue(std::string_view name) {
    auto number = EnumTable::Of<E>().NumberOf(name);
    return number ? std::optional(static_cast<E>(*number)) : std::nullopt;
}
template <class E>
std::vector<E> EnumValues() {
    std::vector<E> all;
    for (const EnumTable::Value& value : EnumTable::Of<E>().Values()) all.push_back(static_cast<E>(value.number));
    return all;
}

#define FIELD(name) Field(#name, &Self::name)

#define DESCRIBE_JOIN_(a, b) a##b
#define DESCRIBE_JOIN(a, b) DESCRIBE_JOIN_(a, b)
#define DESCRIBE(Class) DESCRIBE_AS(Class, DESCRIBE_JOIN(Described, __COUNTER__))
#define DESCRIBE_AS(Class, Name) DESCRIBE_AS_(Class, Name)
#define DESCRIBE_AS_(Class, Name)                                 \
    namespace {                                                   \
    struct Name : Description<Class> {                            \
        void Members() override;                                  \
    };                                                            \
    const ClassRegistration<Class, Name> registered##Name(#Class); \
    }                                                             \
    void Name::Members()

#define DESCRIBE_PARENS ()
#define DESCRIBE_EXPAND(...) DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(__VA_ARGS__))))
#define DESCRIBE_EXPAND4(...) DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(__VA_ARGS__))))
#define DESCRIBE_EXPAND3(...) DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(__VA_ARGS__))))
#define DESCRIBE_EXPAND2(...) DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(__VA_ARGS__))))
#define DESCRIBE_EXPAND1(...) __VA_ARGS__
#define DESCRIBE_VALUES(E, first, ...) \
    {#first, static_cast<int64_t>(E::first)}, __VA_OPT__(DESCRIBE_VALUES_AGAIN DESCRIBE_PARENS(E, __VA_ARGS__))
#define DESCRIBE_VALUES_AGAIN() DESCRIBE_VALUES
#define DESCRIBE_ENUM(E, ...)                                                               \
    static const EnumTable::Registration DESCRIBE_JOIN(registeredEnum, __COUNTER__)(typeid(E), \
                                                                                   {DESCRIBE_EXPAND(DESCRIBE_VALUES(E, __VA_ARGS__))})
