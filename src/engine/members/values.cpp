/*
 * Writes values to JSON, reads them back, copies and compares them, and walks their references.
 * Lists and maps hand each element to the ValueType of their item; a reference hands its object to
 * the table of that object's own class, so one call can go down through nested things. The dialect
 * decides the form and how strict reading is, and by.replace whether a container is emptied first.
 * What cannot be read is thrown as a JsonError with its line, and containers then take back the
 * places they had added for it.
 */
#include "engine/members/values.h"

#include "engine/core/log.h"
#include "engine/members/describe.h"

void BoolValue::Write(const void* value, Writing& to) const { to.out.Bool(As(value)); }
void BoolValue::Read(void* value, const Json& from, Reading&) const { As(value) = from.AsBool(); }

void TextValue::Write(const void* value, Writing& to) const { to.out.String(As(value)); }
void TextValue::Read(void* value, const Json& from, Reading&) const { As(value) = from.AsText(); }

// JSON has no literal for these three values, so they stand as texts in exactly this spelling; any
// other text is an error, even "12".
double ReadNumber(const Json& from) {
    if (!from.IsText()) return from.AsNumber();
    const std::string& text = from.AsText();
    if (text == "NaN") return std::numeric_limits<double>::quiet_NaN();
    if (text == "Infinity") return std::numeric_limits<double>::infinity();
    if (text == "-Infinity") return -std::numeric_limits<double>::infinity();
    throw JsonError("a number was expected, not a text", from.Line());
}

int64_t ReadEnum(const Json& from, const std::type_info& type) {
    if (!from.IsText()) {
        int64_t number = from.AsInteger();
        // A number needs no name to be accepted, only to fit 32 bits: 2147483647 passes,
        // 2147483648 does not.
        if (!std::in_range<int32_t>(number)) throw JsonError("the number " + std::to_string(number) + " does not fit", from.Line());
        return number;
    }
    if (auto number = EnumTable::Of(type).NumberOf(from.AsText())) return *number;
    throw JsonError("\"" + from.AsText() + "\" is no " + TypeName(type), from.Line());
}

void WriteEnum(int64_t value, const std::type_info& type, Writing& to) {
    // Outside content the number stands, so renaming a value leaves saves readable, while
    // renumbering changes what they mean.
    if (to.dialect == Dialect::Content) to.out.String(EnumTable::Of(type).NameOf(value));
    else to.out.Integer(value);
}

void WriteLetters(const float* values, std::string_view letters, Writing& to) {
    to.out.BeginObject();
    for (size_t i = 0; i < letters.size(); ++i) {
        to.out.Key(letters.substr(i, 1));
        to.out.Number(values[i]);
    }
    to.out.EndObject();
}

// An array goes by position and must have the full length; an object goes by letter and changes
// only what it names. With the letters "xyz", {"y": 2} sets values[1] and leaves the other two.
void ReadLetters(float* values, std::string_view letters, const Json& from) {
    if (from.IsArray()) {
        const Json::Array& items = from.Items();
        // Three numbers for "rgba" set red, green and blue; values[3] keeps what it held.
        bool colorWithoutAlpha = letters == "rgba" && items.size() == 3;
        if (items.size() != letters.size() && !colorWithoutAlpha)
            throw JsonError(std::to_string(letters.size()) + " numbers were expected", from.Line());
        for (size_t i = 0; i < items.size(); ++i) values[i] = static_cast<float>(ReadNumber(items[i]));
        return;
    }
    for (const Json::Member& member : from.Members())
        if (member.name.size() == 1)
            if (size_t i = letters.find(member.name[0]); i != letters.npos) values[i] = static_cast<float>(ReadNumber(member.value));
}

// --- references ---

namespace {
const ClassTable& TableOf(const Object& object) { return ClassTable::Of(object); }
}  // namespace

void ReferenceValue::Write(const void* value, Writing& to) const {
    const Object* object = At(value).Any();
    // A record holds only things whose copying rule is Own; a reference to anything else is
    // written as null, just like an empty one.
    if (!object || (to.dialect == Dialect::Record && object->CopyingRule() != Object::Copying::Own)) return to.out.Null();
    TableOf(*object).Write(Whole(object), to);
}

// Set answers whether the object fits the type of the reference, and its refusal becomes an error
// here.
void ReferenceValue::Refer(void* value, Object* object, int line) const {
    if (!Set(value, object)) throw JsonError(object->DisplayName() + " is no " + TypeName(Target()), line);
}

void ReferenceValue::Read(void* value, const Json& from, Reading& by) const {
    if (from.IsNull()) {
        Set(value, nullptr);
        return;
    }
    const ClassTable* declared = Class();
    if (by.dialect == Dialect::Content) {
        if (from.IsText()) {
            const std::string& text = from.AsText();
            if (text.starts_with('#')) {
                std::vector<Object*> found = by.scope->ById(text.substr(1), from.Line());
                // An id stands for an object and its components, so the first one that fits the
                // reference is taken. When none fits, Refer fails on the first and its error names
                // that one.
                for (Object* object : found)
                    if (Set(value, object)) return;
                return Refer(value, found[0], from.Line());
            }
            if (text.starts_with('@')) {
                Ref<Object> asset = by.scope->Asset(text.substr(1), Target(), from.Line());
                return Refer(value, asset.Get(), from.Line());
            }
            throw JsonError("\"" + text + "\" refers to nothing: a reference begins with # or @", from.Line());
        }
        // A thing that others refer to may have been made before its own value is read; it must be
        // filled here and not made twice, or those references would point to another object.
        Ref<Object> object = by.scope->MadeFor(from);
        if (!object) {
            if (const Json* kind = from.Find("kind")) {
                declared = ClassTable::ByName(kind->AsText());
                if (!declared) throw JsonError("there is no class \"" + kind->AsText() + "\"", kind->Line());
            }
            if (declared->IsAbstract()) throw JsonError(declared->Name() + " is abstract: \"kind\" must name one of its kinds", from.Line());
            object = declared->Make();
        }
        // The reference is set before the members are read, so it already holds the object if one
        // of them throws.
        Refer(value, object.Get(), from.Line());
        return TableOf(*object).Read(Whole(object.Get()), from, by);
    }

    // Progress fills the object that is there, so that others keep their references to it.
    Kinds& kinds = Kinds::Of(Target());
    Ref<Object> object = At(value).Any();
    // An abstract class with known kinds lets the saved value choose the class, and a new object
    // then takes the place of the present one. Otherwise the present object is filled, and one is
    // made only where there is none.
    if (by.dialect == Dialect::Save && !kinds.Empty() && declared->IsAbstract()) object = kinds.Choose(from).Make();
    else if (!object && declared->IsAbstract()) throw JsonError(declared->Name() + " is abstract: none can be made", from.Line());
    else if (!object) object = declared->Make();
    // Here reading comes before referring: if it throws, the reference still holds what it held
    // before.
    TableOf(*object).Read(Whole(object.Get()), from, by);
    Refer(value, object.Get(), from.Line());
}

// Things whose rule is Own are copied once for each Copies, and later references to the same thing
// get that same copy. Everything else is shared: the new reference points to the original.
void ReferenceValue::Copy(void* to, const void* from, Copies& by) const {
    Object* object = At(from).Any();
    if (object) {
        auto known = by.of.find(object->Id());
        if (known != by.of.end()) {
            object = known->second;
        } else if (object->CopyingRule() == Object::Copying::Own) {
            const ClassTable& table = TableOf(*object);
            // What cannot be made from its table stays shared as well.
            if (!table.IsAbstract()) {
                Ref<Object> copy = table.Make();
                by.of[object->Id()] = copy.Get();
                by.made.push_back(copy);
                // The copy is noted in by.of before its members are copied, so that cycles end. If
                // A and B refer to each other, copying A makes a new A, then a new B, whose
                // reference back finds the new A.
                table.Copy(Whole(copy.Get()), Whole(object), by);
                object = copy.Get();
            }
        }
    }
    Set(to, object);
}

void ReferenceValue::Visit(const void* value, ReferenceVisitor& visitor) const { visitor.Visit(At(value)); }

bool ReferenceValue::IsAuthored(const void* value) const {
    // The declared class must allow omission at all; then the table of the object's own class
    // decides.
    const Object* object = At(value).Any();
    return object && Class()->CanBeOmitted() && TableOf(*object).IsOmitted(Whole(object));
}
bool ReferenceValue::IsOmitted(const void* value) const { return !At(value) || IsAuthored(value); }
// Compares identity, not content: a thing and its copy are unequal.
bool ReferenceValue::Equal(const void* a, const void* b) const { return At(a).Id() == At(b).Id(); }

// --- lists ---

void ListValue::Write(const void* value, Writing& to) const {
    to.out.BeginArray();
    const ValueType& item = Item();
    for (size_t i = 0; i < Size(value); ++i) {
        const void* at = At(value, i);
        // Places shift when items are left out: three items with an authored one in the middle
        // give an array of two. Merge therefore goes by id and not by place.
        if (to.dialect == Dialect::Save && item.IsAuthored(at)) continue;
        item.Write(at, to);
    }
    to.out.EndArray();
}

void ListValue::Read(void* value, const Json& from, Reading& by) const {
    const ValueType& item = Item();
    const ClassTable* itemClass = by.dialect == Dialect::Save ? item.Class() : nullptr;
    // Merging needs all three: a save, an item class with a matching, and a reading that does not
    // replace. Otherwise the items are replaced or appended.
    if (itemClass && itemClass->MatchedBy() && !by.replace) return Merge(value, from, by, *itemClass);
    const Json::Array& items = from.Items();
    bool replace = by.replace || !CanGrow();
    // When adding, two present items and three read ones give first = 2, a size of 5, and values
    // read into places 2 to 4. A list that cannot grow is filled from place 0 even then.
    size_t first = replace ? 0 : Size(value);
    if (replace) Resize(value, 0);
    Resize(value, first + items.size());  // first all places, then the values: so each keeps its place
    try {
        for (size_t i = 0; i < items.size(); ++i) {
            // In a save, null leaves a plain item as Resize made it; for a reference null is a
            // value of its own and is read.
            if (items[i].IsNull() && !item.IsReference() && by.dialect == Dialect::Save) continue;
            item.Read(At(value, first + i), items[i], by);
        }
    } catch (...) {
        // Items that were read before the failure go as well: an appended list returns to its
        // former length, a replaced one ends up empty.
        if (CanGrow()) Resize(value, first);  // what was not read is not there
        throw;
    }
}

// Saved catalogue items find their authored ones by id; those that no longer exist are dropped.
void ListValue::Merge(void* list, const Json& from, Reading& by, const ClassTable& declared) const {
    const ValueType& item = Item();
    const Matching& matching = *declared.MatchedBy();
    // Gives the table and address by which an item can be read: for a record the declared class,
    // for a reference the class of the object itself, and two nulls for an empty reference.
    auto whole = [&](size_t i) -> std::pair<const ClassTable*, void*> {
        void* at = At(list, i);
        if (!item.IsReference()) return {&declared, at};
        Object* object = static_cast<const RefBase*>(at)->Any();
        return object ? std::pair{&ClassTable::Of(*object), Whole(object)} : std::pair<const ClassTable*, void*>{nullptr, nullptr};
    };
    std::unordered_map<std::string, size_t> places;  // of the first item of each id
    auto index = [&](size_t i) {
        auto [table, object] = whole(i);
        // With emplace the first item of an id keeps its entry, so a duplicate further on is not
        // reached by the save.
        if (table) places.emplace(table->MatchedBy()->idOf(object), i);
    };
    for (size_t i = 0; i < Size(list); ++i) index(i);

    const ClassTable* added = nullptr;  // the class of new items, decided once
    for (const Json& element : from.Items()) {
        const std::string id = element[matching.key].AsText();
        auto found = places.find(id);
        if (found != places.end()) {
            auto [table, object] = whole(found->second);
            // Read in place, so the item keeps its position, its identity and the members that the
            // save does not mention.
            table->Read(object, element, by);
            continue;
        }
        // An unknown id is added only when the element itself carries a true dynamicKey.
        if (!element.Get(matching.dynamicKey, false)) continue;
        if (!added) {
            // New items take after the first item present, or the declared class if there is none;
            // an ItemType named by that class goes before both.
            added = Size(list) > 0 && whole(0).first ? whole(0).first : &declared;
            if (added->ItemType()) added = &ClassTable::Of(*added->ItemType());
        }
        size_t end = Size(list);
        // A referenced thing is read before the list grows, so a failed read leaves no empty place
        // behind.
        if (item.IsReference()) {
            Ref<Object> made = added->Make();
            added->Read(Whole(made.Get()), element, by);
            Resize(list, end + 1);
            static_cast<const ReferenceValue&>(item).Set(At(list, end), made.Get());
        } else {
            Resize(list, end + 1);
            declared.Read(At(list, end), element, by);
        }
        // Indexed at once, so that a later element with the same id fills this item and does not
        // add a second.
        index(end);
    }
}

void ListValue::Copy(void* to, const void* from, Copies& by) const {
    if (to == from) return;
    Resize(to, Size(from));
    for (size_t i = 0; i < Size(from); ++i) Item().Copy(At(to, i), At(from, i), by);
}

void ListValue::Visit(const void* value, ReferenceVisitor& visitor) const {
    for (size_t i = 0; i < Size(value); ++i) Item().Visit(At(value, i), visitor);
}

bool ListValue::Equal(const void* a, const void* b) const {
    if (Size(a) != Size(b)) return false;
    for (size_t i = 0; i < Size(a); ++i)
        if (!Item().Equal(At(a, i), At(b, i))) return false;
    return true;
}

// --- maps ---

std::string KeyText(int64_t key, const std::type_info& type, Dialect dialect) {
    // For a type without a described enumeration, NameOf falls back to the number, so plain
    // integer keys look the same in each dialect.
    return dialect == Dialect::Content ? EnumTable::Of(type).NameOf(key) : std::to_string(key);
}

int64_t KeyNumber(const std::string& key, const std::type_info& type, int line) {
    int64_t number = 0;
    auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), number);
    // The whole key must be a number to count as one: "12" gives 12, while "12a" is looked up as a
    // name.
    if (error == std::errc() && end == key.data() + key.size()) return number;
    if (auto named = EnumTable::Of(type).NumberOf(key)) return *named;
    throw JsonError("\"" + key + "\" is no " + TypeName(type), line);
}

void MapValue::Write(const void* value, Writing& to) const {
    to.out.BeginObject();
    const ValueType& item = Item();
    for (size_t i = 0; i < Size(value); ++i) {
        const void* at = At(value, i);
        if (to.dialect == Dialect::Save && item.IsAuthored(at)) continue;
        to.out.Key(KeyAt(value, i, to.dialect));
        item.Write(at, to);
    }
    to.out.EndObject();
}

void MapValue::Read(void* value, const Json& from, Reading& by) const {
    if (by.replace) Clear(value);
    if (by.dialect == Dialect::Content) Reserve(value, from);
    for (const Json::Member& member : from.Members()) {
        // A null in a save makes no entry, and leaves one that is already there unchanged.
        if (by.dialect == Dialect::Save && member.value.IsNull()) continue;
        const size_t known = Size(value);
        void* at = For(value, member.name, member.value.Line());
        try {
            Item().Read(at, member.value, by);
        } catch (...) {
            // Only an entry added for this member is removed: with two entries before, a failed
            // new key makes three and the last goes, while a failed known key stays.
            if (Size(value) > known) ForgetLast(value);  // it is not whole
            throw;
        }
    }
}

void MapValue::Copy(void* to, const void* from, Copies& by) const {
    // Clear would otherwise empty the source before anything is copied from it.
    if (to == from) return;
    Clear(to);
    for (size_t i = 0; i < Size(from); ++i) Item().Copy(ForKeyAt(to, from, i), At(from, i), by);
}

void MapValue::Visit(const void* value, ReferenceVisitor& visitor) const {
    for (size_t i = 0; i < Size(value); ++i) Item().Visit(At(value, i), visitor);
}

bool MapValue::Equal(const void* a, const void* b) const {
    if (Size(a) != Size(b)) return false;
    // Entries are compared place by place, so the same entries in another order count as unequal.
    for (size_t i = 0; i < Size(a); ++i)
        if (KeyAt(a, i, Dialect::Save) != KeyAt(b, i, Dialect::Save) || !Item().Equal(At(a, i), At(b, i))) return false;
    return true;
}
