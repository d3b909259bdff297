// Everything that has an identity, and the references that notice when it has ended.
#pragma once

#include "engine/standard.h"

class Object;

// What references look at. It outlives its object, so that they can tell that it has ended.
struct Identity {
    Object* object;      // null once the object has ended
    uint64_t id;         // never used again
    uint32_t refs = 0;   // references that exist
    uint32_t pins = 0;   // routines and tasks that still run inside the object: its memory must stay
    uint32_t slot = 0;   // where a counted thing stands in the list that is searched for cycles
    bool counted = false;  // ends with its last reference; otherwise by Destroy alone
};

// The base of scene objects, components, data assets and plain things with kinds.
class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    uint64_t Id() const { return identity->id; }

    // How logs and errors call it.
    virtual std::string DisplayName() const;

    // How a copy of a tree or of an asset treats a reference to this thing.
    enum class Copying {
        Own,     // a plain record: each copy gets its own
        Shared,  // an asset: all copies refer to the same
        Tree,    // part of a scene: copies refer to the copy where it was copied too
    };
    virtual Copying CopyingRule() const { return Copying::Own; }

private:
    Identity* const identity;
    friend class RefBase;
    friend class Lifetimes;
};

// An empty reference was used as if it held something.
class EmptyReference : public std::logic_error {
public:
    explicit EmptyReference(const std::type_info& type);
};

class RefBase {
public:
    explicit operator bool() const { return identity && identity->object; }
    // An identity stays the same after its object has ended, and is never used again; 0 for none.
    uint64_t Id() const { return identity ? identity->id : 0; }
    Object* Any() const { return identity ? identity->object : nullptr; }

protected:
    RefBase() = default;
    explicit RefBase(Identity* held) : identity(held) {
        if (identity) ++identity->refs;
    }
    ~RefBase() { Drop(identity); }
    void Hold(Identity* next) {
        if (next) ++next->refs;
        Drop(std::exchange(identity, next));
    }
    void Steal(RefBase& other) {
        if (this != &other) Drop(std::exchange(identity, std::exchange(other.identity, nullptr)));
    }
    friend class Lifetimes;
    static void Drop(Identity* held) {
        if (held && --held->refs == 0) Release(held);
    }
    template <class T>
    static Identity* IdentityOf(T* thing) {
        if (!thing) return nullptr;
        if constexpr (std::is_base_of_v<Object, std::remove_const_t<T>>) return static_cast<const Object*>(thing)->identity;
        else return dynamic_cast<const Object*>(thing)->identity;  // an interface of some object
    }
    [[noreturn]] static void ThrowEmpty(const std::type_info& type);

    Identity* identity = nullptr;

private:
    static void Release(Identity* held);
};

// A reference to a T, which may be an interface, and may be only declared where the reference stands.
// It reads as empty once the thing has ended, and throws when it is used then.
template <class T>
class Ref : public RefBase {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) : RefBase(IdentityOf(thing)), pointer(thing) {}
    Ref(const Ref& other) : RefBase(other.identity), pointer(other.pointer) {}
    Ref(Ref&& other) noexcept : pointer(other.pointer) { Steal(other); }
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : RefBase(other.Held()), pointer(other.Raw()) {}
    Ref& operator=(const Ref& other) {
        pointer = other.pointer;
        Hold(other.identity);
        return *this;
    }
    Ref& operator=(Ref&& other) noexcept {
        pointer = other.pointer;
        Steal(other);
        return *this;
    }

    T* Get() const { return *this ? pointer : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!*this) [[unlikely]] {
            if constexpr (requires { sizeof(T); }) ThrowEmpty(typeid(T));
            else ThrowEmpty(typeid(T*));
        }
        return *pointer;
    }

    // The same thing as another type; empty when it is none.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Any()));
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.identity == b.identity; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend auto operator<=>(const Ref& a, const Ref& b) { return a.Id() <=> b.Id(); }

    Identity* Held() const { return identity; }
    T* Raw() const { return pointer; }

private:
    T* pointer = nullptr;
};

template <class T>
struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const { return std::hash<uint64_t>()(ref.Id()); }
};

// Where the life of objects is decided. The scene code and New use it; nobody else needs to.
class Lifetimes {
public:
    template <class T>
    static Ref<T> Counted(T* thing) {
        Object* object = thing;
        object->identity->counted = true;
        Register(object);
        return Ref<T>(thing);
    }

    // Empties every reference to the object now, and returns its memory at the end of the frame,
    // or later, as long as a routine or task runs inside it.
    static void End(Object* object);
    static bool HasEnded(const Object* object) { return !object->identity->object; }

    static void Pin(Identity* identity) { ++identity->refs, ++identity->pins; }
    static void Unpin(Identity* identity);
    static Identity* Of(const Object* object) { return object->identity; }

    static bool AnyEnded();         // whose memory has not been returned
    static void ReturnMemory();     // at the end of each frame
    static size_t SweepCycles();    // ends groups of counted things that only hold each other; answers how many ended
    static size_t Alive();          // objects that exist

private:
    static void Register(Object* object);
};

// Makes a plain thing or an asset, which lives as long as somebody refers to it.
template <class T, class... Arguments>
Ref<T> New(Arguments&&... arguments) {
    return Lifetimes::Counted(new T(std::forward<Arguments>(arguments)...));
}
