#include "engine/members/class_table.h"

#include <cxxabi.h>

#include <typeindex>

#include "engine/core/log.h"
#include "engine/members/describe.h"
#include "engine/members/skipped_members.h"

namespace {

std::unordered_map<std::type_index, DescriptionBase::Class>& KnownClasses() {
    static auto& known = *new std::unordered_map<std::type_index, DescriptionBase::Class>;
    return known;
}

std::unordered_map<std::type_index, std::unique_ptr<ClassTable>>& Tables() {
    static auto& tables = *new std::unordered_map<std::type_index, std::unique_ptr<ClassTable>>;
    return tables;
}

std::string WithoutNamespaces(std::string name) {
    size_t end = name.find('<');
    size_t colons = name.rfind("::", end);
    return colons == std::string::npos ? name : name.substr(colons + 2);
}

// As the tables, for good. A class that describes a member anew lets go of the one before.
const Member::Accessor* Kept(const Member::Accessor* accessor) {
    static auto& all = *new std::vector<const Member::Accessor*>;
    return all.emplace_back(accessor);
}

std::string NameOf(const std::type_info& type) {
    const DescriptionBase::Class* known = DescriptionBase::Known(type);
    return WithoutNamespaces(known && known->name ? known->name : TypeName(type));
}

// Calls use(base, offset) for each direct public base, which the compiler's type information tells.
template <class Use>
void ForEachBase(const std::type_info& type, Use use) {
    if (auto single = dynamic_cast<const abi::__si_class_type_info*>(&type)) return use(*single->__base_type, ptrdiff_t(0));
    auto several = dynamic_cast<const abi::__vmi_class_type_info*>(&type);
    if (!several) return;
    for (unsigned i = 0; i < several->__base_count; ++i) {
        const abi::__base_class_type_info& base = several->__base_info[i];
        if (!base.__is_public_p()) continue;
        if (base.__is_virtual_p()) throw std::logic_error(TypeName(type) + " has a virtual base: its members have no fixed place");
        use(*base.__base_type, base.__offset());
    }
}

}  // namespace

void DescriptionBase::Register(const Class& known) { KnownClasses().insert_or_assign(*known.type, known); }

const DescriptionBase::Class* DescriptionBase::Known(const std::type_info& type) {
    auto found = KnownClasses().find(type);
    return found == KnownClasses().end() ? nullptr : &found->second;
}

std::vector<const std::type_info*> DescriptionBase::AllKnown() {
    std::vector<const std::type_info*> types;
    for (const auto& [type, known] : KnownClasses()) types.push_back(known.type);
    return types;
}

struct ClassBuilder {
    static std::unique_ptr<ClassTable> Build(const std::type_info& type) {
        auto table = std::make_unique<ClassTable>();
        static size_t count = 0;
        table->type = &type;
        table->number = count++;
        ForEachBase(type, [&](const std::type_info& base, ptrdiff_t offset) { table->Inherit(ClassTable::Of(base), offset); });
        table->name = NameOf(type);
        const DescriptionBase::Class* known = DescriptionBase::Known(type);
        if (!known) return table;
        table->make = known->make;
        table->hooks = known->hooks;
        if (known->description) {
            const std::unique_ptr<DescriptionBase> description(known->description());
            description->table = table.get();
            description->Members();
        }
        return table;
    }
};

const ClassTable& ClassTable::Of(const std::type_info& type) {
    auto found = Tables().find(type);
    if (found != Tables().end()) return *found->second;
    auto built = ClassBuilder::Build(type);  // may build the tables of its bases
    return *Tables().emplace(type, std::move(built)).first->second;
}

std::vector<const ClassTable*> ClassTable::All() {
    std::vector<const ClassTable*> all;
    for (const std::type_info* type : DescriptionBase::AllKnown()) all.push_back(&Of(*type));
    std::sort(all.begin(), all.end(), [](auto a, auto b) { return a->name < b->name; });
    return all;
}

const ClassTable* ClassTable::ByName(std::string_view name) {
    static auto& byName = *new std::unordered_map<std::string, const std::type_info*>;
    static size_t classes = 0;
    if (classes != KnownClasses().size()) {
        byName.clear();
        for (const auto& [type, known] : KnownClasses()) {
            const std::string itsName = NameOf(*known.type);
            if (!byName.emplace(itsName, known.type).second && known.make) byName[itsName] = known.type;
        }
        classes = KnownClasses().size();
    }
    auto found = byName.find(std::string(name));
    return found == byName.end() ? nullptr : &Of(*found->second);
}

void ClassTable::Inherit(const ClassTable& base, ptrdiff_t offset) {
    for (Member member : base.members) {
        if (member.accessor) {
            struct Moved : Member::Accessor {
                Moved(const Accessor* inner, ptrdiff_t by) : inner(inner), by(by) {}
                void Get(const void* object, void* value) const override { inner->Get(static_cast<const char*>(object) + by, value); }
                void Set(void* object, const void* value) const override { inner->Set(static_cast<char*>(object) + by, value); }
                const Accessor* inner;
                ptrdiff_t by;
            };
            if (offset != 0) member.accessor = Kept(new Moved(member.accessor, offset));
        } else {
            member.offset += offset;
        }
        if (!Find(member.name)) members.push_back(std::move(member));
    }
    operations.insert(operations.end(), base.operations.begin(), base.operations.end());
    bases.emplace_back(base.type, offset);
    for (auto [type, inner] : base.bases) bases.emplace_back(type, inner + offset);
    if (base.ordered && !ordered) order = base.order, ordered = true;
    contract |= base.contract;
    if (base.omitted)
        omitted = [inner = base.omitted, offset](const void* object) { return inner(static_cast<const char*>(object) + offset); };
    if (base.matching) {
        matching = base.matching;
        matching->idOf = [inner = base.matching->idOf, offset](const void* object) { return inner(static_cast<const char*>(object) + offset); };
    }
    if (base.itemType) itemType = base.itemType;
}

const Member* ClassTable::Find(std::string_view wanted) const {
    for (const Member& member : members)
        if (member.name == wanted) return &member;
    return nullptr;
}

const Operation* ClassTable::FindOperation(std::string_view wanted, const std::type_info& signature) const {
    for (size_t i = operations.size(); i-- > 0;)  // a derived class may have its own of that name
        if (operations[i].name == wanted && *operations[i].signature == signature) return &operations[i];
    return nullptr;
}

bool ClassTable::IsA(const std::type_info& base) const {
    return *type == base || std::any_of(bases.begin(), bases.end(), [&](const auto& entry) { return *entry.first == base; });
}

Ref<Object> ClassTable::Make() const {
    if (!make) throw std::logic_error(name + " is abstract or not described: none can be made");
    return Lifetimes::Counted(make());
}

// --- describing ---

size_t DescriptionBase::Add(const char* name, const ValueType& type, ptrdiff_t offset, const Member::Accessor* accessor) {
    Member member;
    member.name = name;
    member.type = &type;
    member.offset = offset;
    member.accessor = Kept(accessor);
    for (size_t i = 0; i < table->members.size(); ++i)
        if (table->members[i].name == member.name) {  // a class may describe an inherited member anew
            table->members[i] = std::move(member);
            return i;
        }
    table->members.push_back(std::move(member));
    return table->members.size() - 1;
}

void DescriptionBase::Add(Operation operation) { table->operations.push_back(std::move(operation)); }
void DescriptionBase::Order(int number) { table->order = number, table->ordered = true; }
void DescriptionBase::Contract() { table->contract = true; }
void DescriptionBase::OmittedWhile(std::function<bool(const void*)> function) { table->omitted = std::move(function); }
void DescriptionBase::MatchedBy(Matching matching) { table->matching = std::move(matching); }
void DescriptionBase::ItemType(const std::type_info& type) { table->itemType = &type; }

Member& DescriptionBase::Options::It() { return table.members[at]; }

DescriptionBase::Options& DescriptionBase::Options::Saved(const char* key) {
    It().key = key ? key : It().name;
    table.contract = true;
    return *this;
}
DescriptionBase::Options& DescriptionBase::Options::AlwaysSaved() { return It().alwaysSaved = true, *this; }
DescriptionBase::Options& DescriptionBase::Options::ReplaceOnRead() { return It().replaceOnRead = true, *this; }
DescriptionBase::Options& DescriptionBase::Options::MayBeEmpty() { return It().mayBeEmpty = true, *this; }
DescriptionBase::Options& DescriptionBase::Options::SavedAs(const ValueType& type) { return It().savedAs = &type, *this; }

// --- writing ---

namespace {
constexpr int kDeepest = 60;  // objects in each other; more can only be a circle
}

void ClassTable::Write(const void* object, Writing& to) const {
    if (++to.depth > kDeepest) throw std::logic_error("things that hold each other in a circle cannot be written, as " + name);
    to.out.BeginObject();
    if (to.dialect == Dialect::Save && contract) {
        WriteSaved(object, to);
    } else {
        for (const Member& member : members) {
            member.Look(object, [&](const void* value) {
                if (to.dialect == Dialect::Save && member.type->IsOmitted(value)) return;
                to.out.Key(member.name);
                member.type->Write(value, to);
            });
        }
    }
    to.out.EndObject();
    --to.depth;
}

void ClassTable::WriteSaved(const void* object, Writing& to) const {
    for (const Member& member : members) {
        if (member.key.empty()) continue;
        member.Look(object, [&](const void* value) {
            bool omitted = member.byDefault ? member.type->Equal(value, member.byDefault.get()) : member.type->IsOmitted(value);
            if (omitted && !member.alwaysSaved) return;
            to.out.Key(member.key);
            (member.savedAs ? member.savedAs : member.type)->Write(value, to);
        });
    }
}

// --- reading ---

// Members mostly come in the order in which they were written, so the search begins behind the last one found.
const Member* ClassTable::ByKey(std::string_view key, size_t& next) const {
    for (size_t i = 0; i < members.size(); ++i, ++next) {
        if (next >= members.size()) next = 0;
        if (!key.empty() && members[next].key == key) return &members[next++];
    }
    return nullptr;
}

void ClassTable::ReadMember(void* object, const Member& member, const Json& from, Reading& by) const {
    Reading inner = by;
    inner.replace = by.dialect != Dialect::Save || member.replaceOnRead;
    const ValueType& type = by.dialect == Dialect::Save && member.savedAs ? *member.savedAs : *member.type;
    try {
        member.Change(object, [&](void* value) { type.Read(value, from, inner); });
    } catch (const JsonError& error) {
        // The innermost member names itself; each outer one joins in front.
        std::string_view message = error.what();
        bool named = message.starts_with('"');
        std::string text = '"' + member.name + (named ? "." + std::string(message.substr(1)) : "\": " + std::string(message));
        throw JsonError(text, error.line ? error.line : from.Line());
    } catch (const std::exception& error) {  // the class refuses the value
        throw JsonError('"' + member.name + "\": " + error.what(), from.Line());
    }
}

namespace {
// What content says of a thing beside its members.
bool IsAboutTheThing(std::string_view name) { return name == "kind" || name == "id" || name == "enabled"; }

void ReadSaved(const ClassTable& table, void* object, const Member& member, const Json& from, Reading& by) {
    SkippedMembers* skipped = SkippedMembers::Current();
    if (from.IsNull() && !member.mayBeEmpty) {  // null empties only what may be empty
        member.Look(object, [&](const void* value) {
            if (skipped && !member.type->IsOmitted(value)) skipped->problems.push_back('"' + member.name + "\" is null");
        });
        return;
    }
    try {
        table.ReadMember(object, member, from, by);
    } catch (const JsonError& error) {
        if (!skipped) throw;
        skipped->problems.push_back(error.what());
    }
}
}  // namespace

void ClassTable::Read(void* object, const Json& from, Reading& by) const {
    bool saved = by.dialect == Dialect::Save && contract;
    size_t next = 0;
    for (const Json::Member& written : from.Members()) {
        const Member* member = saved ? ByKey(written.name, next) : Find(written.name);
        if (!member) {
            if (by.dialect == Dialect::Content && !IsAboutTheThing(written.name))
                throw JsonError('"' + written.name + "\": " + name + " has no such member", written.value.Line());
            continue;
        }
        if (by.dialect == Dialect::Save) ReadSaved(*this, object, *member, written.value, by);
        else ReadMember(object, *member, written.value, by);
    }
}

void ClassTable::Copy(void* to, const void* from, Copies& by) const {
    for (const Member& member : members)
        member.Look(from, [&](const void* source) { member.Change(to, [&](void* target) { member.type->Copy(target, source, by); }); });
}

void ClassTable::Visit(const void* object, ReferenceVisitor& visitor) const {
    for (const Member& member : members)
        if (!member.accessor) member.type->Visit(static_cast<const char*>(object) + member.offset, visitor);
}

// --- kinds ---

Kinds& Kinds::Of(const std::type_info& base) {
    static auto& all = *new std::unordered_map<std::type_index, Kinds>;
    Kinds& kinds = all[base];
    if (kinds.baseName.empty()) kinds.baseName = WithoutNamespaces(TypeName(base));
    return kinds;
}

Kinds& Kinds::By(std::vector<std::string> members) {
    keys = std::move(members);
    return *this;
}

Kinds& Kinds::Add(std::vector<int> numbers, const std::type_info& type) {
    kinds.emplace(std::move(numbers), &type);  // a number once given keeps its meaning
    return *this;
}

const ClassTable& Kinds::Choose(const Json& from) const {
    std::vector<int> numbers;
    for (const std::string& key : keys) {
        const Json* number = from.Find(key);
        if (!number && !from.IsObject()) break;
        numbers.push_back(number ? static_cast<int>(number->AsInteger()) : 0);  // a writer may leave out what is 0
        auto found = kinds.find(numbers);
        if (found != kinds.end()) return ClassTable::Of(*found->second);
    }
    std::string text;
    for (int number : numbers) text += " " + std::to_string(number);
    const bool isTold = !keys.empty() && from.Find(keys[0]);
    throw JsonError(!isTold ? baseName + " lacks the number of its kind" : baseName + " has no kind" + text, from.Line());
}

// --- whole objects ---

std::string ToJson(const Object& object, Dialect dialect) {
    JsonWriter writer;
    Writing to{writer, dialect};
    ClassTable::Of(object).Write(Whole(&object), to);
    return std::move(writer.text);
}

void FromJson(Object& object, const Json& from, Dialect dialect) {
    Reading by{dialect};
    ClassTable::Of(object).Read(Whole(&object), from, by);
}

Ref<Object> CloneObject(const Object& object) {
    const ClassTable& table = ClassTable::Of(object);
    Copies by;
    Ref<Object> copy = table.Make();
    by.of[object.Id()] = copy.Get();
    table.Copy(Whole(copy.Get()), Whole(&object), by);
    return copy;
}
