// The value types that members can have: numbers, texts, enumerations, vectors, references, lists, maps, optional values,
// described records, and whatever has ToText and FromText.
#pragma once

#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/core/type_name.h"
#include "engine/math/shapes.h"
#include "engine/members/class_table.h"

// A field is handled through a bare void*, which As turns back into its C++ type. The pointer
// carries no type, so the caller must have picked the value type that belongs to the field.
class BoolValue : public ValueTypeBase<bool> {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
};
// bool is an integral type too. This full specialisation wins over the one for std::integral
// below, so a truth value does not end up as the number 0 or 1.
template <>
struct ValueTypeOf<bool> { using Type = BoolValue; };

template <class V>
class IntegerValue : public ValueTypeBase<V> {
public:
    // Every width goes out as int64_t. A uint64_t beyond the signed range turns negative on the
    // way: 18446744073709551615 is written as -1.
    void Write(const void* value, Writing& to) const override { to.out.Integer(static_cast<int64_t>(this->As(value))); }
    void Read(void* value, const Json& from, Reading&) const override {
        int64_t number = from.AsInteger();
        // For uint8_t, 255 passes, while 256 and -1 throw instead of wrapping round. uint64_t is
        // let through because Write gives its upper half as negative numbers; the cast below turns
        // -1 back into 18446744073709551615.
        if (!std::in_range<V>(number) && !std::is_same_v<V, uint64_t>) throw JsonError("the number " + std::to_string(number) + " does not fit", from.Line());
        this->As(value) = static_cast<V>(number);
    }
};
template <std::integral V>
struct ValueTypeOf<V> { using Type = IntegerValue<V>; };

double ReadNumber(const Json& from);  // also the texts "NaN", "Infinity" and "-Infinity"

template <class V>
class FloatingValue : public ValueTypeBase<V> {
public:
    void Write(const void* value, Writing& to) const override { to.out.Number(this->As(value)); }
    void Read(void* value, const Json& from, Reading&) const override { this->As(value) = static_cast<V>(ReadNumber(from)); }
};
template <std::floating_point V>
struct ValueTypeOf<V> { using Type = FloatingValue<V>; };

class TextValue : public ValueTypeBase<std::string> {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
};
template <>
struct ValueTypeOf<std::string> { using Type = TextValue; };

class JsonValue : public ValueTypeBase<Json> {
public:
    void Write(const void* value, Writing& to) const override { to.out.Value(As(value)); }
    // Takes the whole tree over by assignment, so what the member held before is replaced and not
    // merged.
    void Read(void* value, const Json& from, Reading&) const override { As(value) = from; }
};
template <>
struct ValueTypeOf<Json> { using Type = JsonValue; };

// Enumerations cross here as int64_t together with their typeid, so EnumMemberValue<E> only has to
// cast and the real work needs no template.
int64_t ReadEnum(const Json& from, const std::type_info& type);
void WriteEnum(int64_t value, const std::type_info& type, Writing& to);

template <class E>
class EnumMemberValue : public ValueTypeBase<E> {
public:
    void Write(const void* value, Writing& to) const override { WriteEnum(static_cast<int64_t>(this->As(value)), typeid(E), to); }
    void Read(void* value, const Json& from, Reading&) const override { this->As(value) = static_cast<E>(ReadEnum(from, typeid(E))); }
};
template <class E>
    requires std::is_enum_v<E>
struct ValueTypeOf<E> { using Type = EnumMemberValue<E>; };

// Vectors and the like: an object of its letters, or in content a plain array. The letters stand in the order of the fields.
void WriteLetters(const float* values, std::string_view letters, Writing& to);
// There must be room for one float per letter, in a row: "xyz" fills three.
void ReadLetters(float* values, std::string_view letters, const Json& from);

// Treats V as a plain run of floats. V must hold one float per letter, in that order and from its
// first byte on, because its address is reinterpreted as a float pointer. A field moved or put in
// front would mix up the numbers without any error.
template <class V, char... letters>
class LettersValue : public ValueTypeBase<V> {
public:
    void Write(const void* value, Writing& to) const override { WriteLetters(reinterpret_cast<const float*>(value), kLetters, to); }
    void Read(void* value, const Json& from, Reading&) const override {
        // The constexpr test keeps the hex form out of the other types, where assigning a Color
        // need not even compile. A colour that is not a text falls through to the letters.
        if constexpr (std::is_same_v<V, Color>)
            if (from.IsText()) {
                auto color = Color::FromHex(from.AsText());
                if (!color) throw JsonError("\"" + from.AsText() + "\" is no colour", from.Line());
                this->As(value) = *color;
                return;
            }
        // The count decides the meaning: [0, 90, 0] is three angles for Quaternion::Euler, while
        // an array of four goes on to ReadLetters as x, y, z, w. Write puts out the four numbers,
        // so the form with angles is for reading only.
        if constexpr (std::is_same_v<V, Quaternion>)
            if (from.IsArray() && from.Items().size() == 3) {  // angles read better than the four numbers
                Vector3 angles;
                ReadLetters(&angles.x, "xyz", from);
                this->As(value) = Quaternion::Euler(angles);
                return;
            }
        ReadLetters(reinterpret_cast<float*>(value), kLetters, from);
    }

private:
    static constexpr char kText[] = {letters...};
    // kText has no closing zero, so the length must be given; otherwise the view would look for
    // one beyond the end of the array.
    static constexpr std::string_view kLetters{kText, sizeof...(letters)};
};
template <>
struct ValueTypeOf<Vector2> { using Type = LettersValue<Vector2, 'x', 'y'>; };
template <>
struct ValueTypeOf<Vector3> { using Type = LettersValue<Vector3, 'x', 'y', 'z'>; };
template <>
struct ValueTypeOf<Vector4> { using Type = LettersValue<Vector4, 'x', 'y', 'z', 'w'>; };
template <>
struct ValueTypeOf<Quaternion> { using Type = LettersValue<Quaternion, 'x', 'y', 'z', 'w'>; };
template <>
struct ValueTypeOf<Color> { using Type = LettersValue<Color, 'r', 'g', 'b', 'a'>; };
template <>
struct ValueTypeOf<Rect> { using Type = LettersValue<Rect, 'x', 'y', 'w', 'h'>; };

// A type with `std::string ToText() const` and `static std::optional<V> FromText(std::string_view)`.
template <class V>
concept HasText = requires(const V& value) {
    { value.ToText() } -> std::convertible_to<std::string>;
    { V::FromText(std::string_view()) } -> std::same_as<std::optional<V>>;
};
// One text stands for the whole value, so FromText must accept whatever ToText gives, or a written
// value cannot be read back.
template <class V>
class ByTextValue : public ValueTypeBase<V> {
public:
    void Write(const void* value, Writing& to) const override { to.out.String(this->As(value).ToText()); }
    void Read(void* value, const Json& from, Reading&) const override {
        auto read = V::FromText(from.AsText());
        // Thrown before the member is touched, so a bad text leaves the old value in place.
        if (!read) throw JsonError("\"" + from.AsText() + "\" is no " + TypeName(typeid(V)), from.Line());
        this->As(value) = *read;
    }
};

// A described class without identity.
template <class V>
class RecordValue : public ValueTypeBase<V> {
public:
    void Write(const void* value, Writing& to) const override { Table().Write(value, to); }
    void Read(void* value, const Json& from, Reading& by) const override { Table().Read(value, from, by); }
    void Copy(void* to, const void* from, Copies& by) const override { Table().Copy(to, from, by); }
    void Visit(const void* value, ReferenceVisitor& visitor) const override { Table().Visit(value, visitor); }
    // Both questions get the same answer, that of the table's IsOmitted for the whole record.
    bool IsOmitted(const void* value) const override { return IsAuthored(value); }
    bool IsAuthored(const void* value) const override { return Table().IsOmitted(value); }
    const ClassTable* Class() const override { return &Table(); }

private:
    // Asked for at each use, so that making this value type does not need the table yet.
    static const ClassTable& Table() { return ClassTable::Of<V>(); }
};

// The fallback for types without a specialisation of their own. Text goes first: a described class
// that also has ToText and FromText is stored as a text, not field by field. V must be complete
// here, or HasText finds no methods. The candidate that is not chosen is only named, never
// instantiated.
template <class V>
struct ValueTypeOf { using Type = std::conditional_t<HasText<V>, ByTextValue<V>, RecordValue<V>>; };

// References. What holds for all of them stands in the source file; the rest only knows T.
class ReferenceValue : public ValueType {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
    void Copy(void* to, const void* from, Copies& by) const override;
    void Visit(const void* value, ReferenceVisitor& visitor) const override;
    bool IsOmitted(const void* value) const override;
    bool Equal(const void* a, const void* b) const override;
    bool IsReference() const override { return true; }
    bool IsAuthored(const void* value) const override;
    const ClassTable* Class() const override { return &ClassTable::Of(Target()); }

    // The class that is referred to; Type gives that of the Ref around it.
    virtual const std::type_info& Target() const = 0;
    virtual bool Set(void* value, Object* object) const = 0;  // false when the object is of another type

private:
    // This class does not know T, so it sees the value as a RefBase. A cast from void* adjusts
    // nothing, so the RefBase must lie at the very start of every Ref<T>.
    static const RefBase& At(const void* value) { return *static_cast<const RefBase*>(value); }
    void Refer(void* value, Object* object, int line) const;
};
template <class T>
class ReferenceTo : public ReferenceValue {
public:
    const std::type_info& Target() const override { return typeid(T); }
    bool Set(void* value, Object* object) const override {
        // The cast gives null for a null object as well as for one of another class, and the next
        // line tells them apart. A null object empties the reference and succeeds; a wrong one
        // returns false and leaves the old target.
        T* target = dynamic_cast<T*>(object);
        if (object && !target) return false;
        *static_cast<Ref<T>*>(value) = target;
        return true;
    }
    const std::type_info& Type() const override { return typeid(Ref<T>); }
    void* Make() const override { return new Ref<T>; }
    void Free(void* value) const override { delete static_cast<Ref<T>*>(value); }
};
template <class T>
struct ValueTypeOf<Ref<T>> { using Type = ReferenceTo<T>; };

// Lists.
class ListValue : public ValueType {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
    void Copy(void* to, const void* from, Copies& by) const override;
    void Visit(const void* value, ReferenceVisitor& visitor) const override;
    // False for an empty list too, unlike an empty optional, which does count as omitted.
    bool IsOmitted(const void*) const override { return false; }
    bool Equal(const void* a, const void* b) const override;

    virtual const ValueType& Item() const = 0;
    virtual size_t Size(const void* list) const = 0;
    // Points into the list itself. Resize may move the items of a vector, so such a pointer must
    // not be kept across it.
    virtual void* At(void* list, size_t index) const = 0;
    virtual void Resize(void* list, size_t size) const = 0;  // throws JsonError when it cannot have that size
    virtual bool CanGrow() const { return true; }            // what cannot is replaced by what is read
    // Spares the derived classes a second override. The result is const again, so the cast does
    // not open the list for writing. Their own At hides this overload, so it has to be called
    // through a ListValue.
    const void* At(const void* list, size_t index) const { return At(const_cast<void*>(list), index); }

private:
    void Merge(void* list, const Json& from, Reading& by, const ClassTable& declared) const;
};
// L can be whatever offers size, data and resize over items that lie side by side.
template <class L, class V>
class VectorValue : public ListValue {
public:
    const ValueType& Item() const override { return TypeOf<V>(); }
    size_t Size(const void* list) const override { return static_cast<const L*>(list)->size(); }
    void* At(void* list, size_t index) const override { return static_cast<L*>(list)->data() + index; }
    void Resize(void* list, size_t size) const override { static_cast<L*>(list)->resize(size); }
    const std::type_info& Type() const override { return typeid(L); }
    void* Make() const override { return new L; }
    void Free(void* value) const override { delete static_cast<L*>(value); }
};
template <class V>
struct ValueTypeOf<std::vector<V>> { using Type = VectorValue<std::vector<V>, V>; };
template <class V>
struct ValueTypeOf<List<V>> { using Type = VectorValue<List<V>, V>; };
template <class V, size_t N>
class ArrayValue : public ListValue {
public:
    using A = std::array<V, N>;
    const ValueType& Item() const override { return TypeOf<V>(); }
    size_t Size(const void*) const override { return N; }
    bool CanGrow() const override { return false; }
    void* At(void* list, size_t index) const override { return static_cast<A*>(list)->data() + index; }
    // Changes nothing, it only judges the size. With N = 3, the sizes 3 and 0 pass and 2 or 4
    // throw; after 0 all three items still stand as they were. The line is 0 because no JSON is at
    // hand here.
    void Resize(void*, size_t size) const override {
        if (size != N && size != 0) throw JsonError("an array of " + std::to_string(N) + " was expected", 0);
    }
    const std::type_info& Type() const override { return typeid(A); }
    // The braces set plain numbers to zero; without them they would start out undefined.
    void* Make() const override { return new A{}; }
    void Free(void* value) const override { delete static_cast<A*>(value); }
};
template <class V, size_t N>
struct ValueTypeOf<std::array<V, N>> { using Type = ArrayValue<V, N>; };

// Truth values stand side by side as bits, which have no place of their own.
template <class L>
class BoolListValue : public ValueTypeBase<L> {
public:
    // A bit has no address that ListValue::At could return, so this class goes through the items
    // by value and is no ListValue.
    void Write(const void* value, Writing& to) const override {
        to.out.BeginArray();
        for (bool item : this->As(value)) to.out.Bool(item);
        to.out.EndArray();
    }
    void Read(void* value, const Json& from, Reading& by) const override {
        L& list = this->As(value);
        // Without replace, the new items go behind the old ones: [true] read into a list that
        // holds false gives false, true.
        if (by.replace) list.clear();
        for (const Json& item : from.Items()) list.push_back(item.AsBool());
    }
};
// Wins over the specialisation for std::vector<V>, whose VectorValue could not work here:
// std::vector<bool> has no data().
template <>
struct ValueTypeOf<std::vector<bool>> { using Type = BoolListValue<std::vector<bool>>; };
template <>
struct ValueTypeOf<List<bool>> { using Type = BoolListValue<List<bool>>; };

// Maps, as objects whose names are the keys: numbers in decimal, enumerations by their number, read also by their name.
class MapValue : public ValueType {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
    void Copy(void* to, const void* from, Copies& by) const override;
    void Visit(const void* value, ReferenceVisitor& visitor) const override;
    bool IsOmitted(const void*) const override { return false; }
    bool Equal(const void* a, const void* b) const override;

    virtual const ValueType& Item() const = 0;
    virtual size_t Size(const void* map) const = 0;
    // The index must be below Size, here as in At and ForKeyAt.
    virtual std::string KeyAt(const void* map, size_t index, Dialect dialect) const = 0;
    virtual const void* At(const void* map, size_t index) const = 0;
    virtual void* For(void* map, const std::string& key, int line) const = 0;  // made when it is new
    // Finds or makes the entry under the key that the other map has at this index. The key is
    // passed on as it is, without becoming a text and back, so both maps must be of the same type.
    virtual void* ForKeyAt(void* map, const void* other, size_t index) const = 0;
    virtual void Clear(void* map) const = 0;
    virtual void ForgetLast(void* map) const = 0;
    virtual void Reserve(void* map, const Json& from) const = 0;  // makes all keys, so that values keep their place
};

std::string KeyText(int64_t key, const std::type_info& type, Dialect dialect);
int64_t KeyNumber(const std::string& key, const std::type_info& type, int line);

template <class K, class V>
class OrderedMapValue : public MapValue {
public:
    using M = OrderedMap<K, V>;
    const ValueType& Item() const override { return TypeOf<V>(); }
    size_t Size(const void* map) const override { return static_cast<size_t>(As(map).Count()); }
    std::string KeyAt(const void* map, size_t index, Dialect dialect) const override {
        // Entries are asked for by position, so the iterators of the map must allow jumps.
        const K& key = (As(map).begin() + static_cast<ptrdiff_t>(index))->first;
        if constexpr (std::is_same_v<K, std::string>) return key;
        else return KeyText(static_cast<int64_t>(key), typeid(K), dialect);
    }
    const void* At(const void* map, size_t index) const override { return &(As(map).begin() + static_cast<ptrdiff_t>(index))->second; }
    void* For(void* map, const std::string& key, int line) const override { return &As(map)[ToKey(key, line)]; }
    void* ForKeyAt(void* map, const void* other, size_t index) const override {
        return &As(map)[(As(other).begin() + static_cast<ptrdiff_t>(index))->first];
    }
    void Clear(void* map) const override { As(map).Clear(); }
    // Needs at least one entry, since an empty map has nothing before its end.
    void ForgetLast(void* map) const override { As(map).Remove(std::prev(As(map).end())->first); }
    void Reserve(void* map, const Json& from) const override {
        // Indexing is enough to make an entry. A name that comes twice meets the same entry again,
        // and the line goes along for the error about a bad key.
        for (const Json::Member& member : from.Members()) As(map)[ToKey(member.name, member.value.Line())];
    }
    const std::type_info& Type() const override { return typeid(M); }
    void* Make() const override { return new M; }
    void Free(void* value) const override { delete static_cast<M*>(value); }

private:
    // The way back from KeyAt: texts are keys as they stand, everything else goes through its
    // number.
    static K ToKey(const std::string& key, int line) {
        if constexpr (std::is_same_v<K, std::string>) return key;
        else return static_cast<K>(KeyNumber(key, typeid(K), line));
    }
    static M& As(void* map) { return *static_cast<M*>(map); }
    static const M& As(const void* map) { return *static_cast<const M*>(map); }
};
template <class K, class V>
struct ValueTypeOf<OrderedMap<K, V>> { using Type = OrderedMapValue<K, V>; };

// Null stands for no value; everything else is left to the value type of V.
template <class V>
class OptionalValue : public ValueTypeBase<std::optional<V>> {
public:
    void Write(const void* value, Writing& to) const override {
        const auto& held = this->As(value);
        if (held) TypeOf<V>().Write(&*held, to);
        else to.out.Null();
    }
    void Read(void* value, const Json& from, Reading& by) const override {
        auto& held = this->As(value);
        if (from.IsNull()) return held.reset();
        // Only an empty optional starts from the default. A value already held is read into, so
        // whatever V's Read does not touch stays.
        if (!held) held.emplace();
        TypeOf<V>().Read(&*held, from, by);
    }
    void Copy(void* to, const void* from, Copies& by) const override {
        // After the assignment both sides agree on whether there is a value, so the next line may
        // dereference both. V's own Copy then goes over the contents, because the assignment knows
        // nothing of the Copies at work.
        this->As(to) = this->As(from);
        if (this->As(from)) TypeOf<V>().Copy(&*this->As(to), &*this->As(from), by);
    }
    void Visit(const void* value, ReferenceVisitor& visitor) const override {
        if (this->As(value)) TypeOf<V>().Visit(&*this->As(value), visitor);
    }
    // Asks whether there is a value, not what it is: an optional that holds 0 or false is not
    // omitted.
    bool IsOmitted(const void* value) const override { return !this->As(value); }
};
template <class V>
struct ValueTypeOf<std::optional<V>> { using Type = OptionalValue<V>; };
