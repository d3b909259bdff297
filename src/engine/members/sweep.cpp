// Counted things that only hold each other are never released by counting. The member tables tell which references
// stand inside described things; what is referred to more often than that is held from outside.
#include "engine/members/class_table.h"

std::vector<Identity*>& CountedThings();

size_t Lifetimes::SweepCycles() {
    std::vector<Identity*>& things = CountedThings();
    struct InnerCount : ReferenceVisitor {
        void Visit(const RefBase& reference) override {
            Object* target = reference.Any();
            if (target && Lifetimes::Of(target)->counted) ++counts[Lifetimes::Of(target)->slot];
        }
        std::vector<uint32_t> counts;
    } inner;
    inner.counts.resize(things.size());
    auto visit = [](Object* object, ReferenceVisitor& visitor) { ClassTable::Of(*object).Visit(Whole(object), visitor); };
    for (Identity* thing : things) visit(thing->object, inner);

    struct Reached : ReferenceVisitor {
        void Visit(const RefBase& reference) override {
            Object* target = reference.Any();
            if (!target || !Lifetimes::Of(target)->counted) return;
            uint32_t slot = Lifetimes::Of(target)->slot;
            if (!held[slot]) held[slot] = true, waiting.push_back(target);
        }
        std::vector<bool> held;
        std::vector<Object*> waiting;
    } reached;
    reached.held.resize(things.size());
    for (size_t i = 0; i < things.size(); ++i)
        if (things[i]->refs > inner.counts[i] && !reached.held[i]) reached.held[i] = true, reached.waiting.push_back(things[i]->object);
    while (!reached.waiting.empty()) {
        Object* object = reached.waiting.back();
        reached.waiting.pop_back();
        visit(object, reached);
    }

    std::vector<Identity*> kept, lost;
    for (size_t i = 0; i < things.size(); ++i) (reached.held[i] ? kept : lost).push_back(things[i]);
    for (size_t i = 0; i < kept.size(); ++i) kept[i]->slot = static_cast<uint32_t>(i);
    things = std::move(kept);
    for (Identity* thing : lost) {
        thing->counted = false;  // from now on it ends as a scene object does
        End(thing->object);
    }
    return lost.size();
}
