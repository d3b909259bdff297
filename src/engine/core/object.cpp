#include "engine/core/object.h"

#include "engine/core/all_objects.h"
#include "engine/core/type_name.h"

namespace {

uint64_t lastId = 0;
size_t alive = 0;

struct Ended {
    Object* object;
    Identity* identity;
};

// Never destroyed: references in static variables end after everything else.
std::vector<Ended>& Graveyard() {
    static auto& ended = *new std::vector<Ended>;
    return ended;
}

}  // namespace

std::vector<Identity*>& CountedThings() {
    static auto& things = *new std::vector<Identity*>;
    return things;
}

// A thing that its references no longer keep.
static void StopCounting(Identity& identity) {
    auto& things = CountedThings();
    things.back()->slot = identity.slot;
    things[identity.slot] = things.back();
    things.pop_back();
    identity.counted = false;
}

Object::Object() : identity(new Identity{this, ++lastId}) { ++alive; }

Object::~Object() {
    --alive;
    identity->object = nullptr;
    if (identity->refs == 0) delete identity;
}

std::string Object::DisplayName() const { return TypeName(typeid(*this)); }

EmptyReference::EmptyReference(const std::type_info& type)
    : std::logic_error("an empty reference to " + TypeName(type) + " was used") {}

void RefBase::ThrowEmpty(const std::type_info& type) { throw EmptyReference(type); }

void RefBase::Release(Identity* held) {
    if (Object* object = held->object) {
        if (!held->counted) return;  // it lives on, and frees its identity itself
        StopCounting(*held);
        held->refs = 1;
        held->object = nullptr;
        delete object;
        if (--held->refs > 0) return;
    }
    delete held;
}

void Lifetimes::Register(Object* object) {
    auto& things = CountedThings();
    object->identity->slot = static_cast<uint32_t>(things.size());
    things.push_back(object->identity);
}

void ForEachCounted(const std::function<void(Object&)>& use) {
    for (const Identity* thing : CountedThings()) use(*thing->object);
}

void Lifetimes::End(Object* object) {
    Identity* identity = object->identity;
    if (!identity->object) return;
    if (identity->counted) StopCounting(*identity);
    identity->object = nullptr;
    ++identity->refs;
    Graveyard().push_back({object, identity});
}

void Lifetimes::Unpin(Identity* identity) {
    --identity->pins;
    RefBase::Drop(identity);
}

bool Lifetimes::AnyEnded() { return !Graveyard().empty(); }

void Lifetimes::ReturnMemory() {
    auto& graveyard = Graveyard();
    // A destructor may end further objects: they join the list behind those looked at.
    size_t kept = 0;
    for (size_t i = 0; i < graveyard.size(); ++i) {
        Ended ended = graveyard[i];
        if (ended.identity->pins > 0) {
            graveyard[kept++] = ended;
            continue;
        }
        delete ended.object;
        RefBase::Drop(ended.identity);
    }
    graveyard.resize(kept);
}

size_t Lifetimes::Alive() { return alive; }
