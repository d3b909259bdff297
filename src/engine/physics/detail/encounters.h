#pragma once

#include "engine/core/scratch.h"
#include "engine/physics/collision.h"

class btPersistentManifold;
class PhysicsWorld;

// Which colliders touch each other, and who is told. What the components do when they are told cannot harm the solver: it
// has finished its step by then, and everything here refers to colliders by references that notice their end.
class Encounters {
public:
    void Gather(PhysicsWorld& world);  // after each part of a step
    void AddCrossing(Collider& a, Collider& b);  // one of them is a trigger
    void Sort();                       // when it is over
    void Tell();

private:
    struct Touch {
        Ref<Collider> a, b;  // a began first
        bool trigger = false;
        bool asleep = false;
        int firstContact = 0, contacts = 0;
        Vector3 impulse, relativeVelocity;  // on a; of b as seen from a
        auto Key() const { return std::pair(a.Id(), b.Id()); }
    };
    enum class Moment { Enter, Stay, Exit };
    void Tell(const Touch& touch, Moment moment) const;
    void TellCollision(const Touch& touch, Moment moment, bool first) const;
    static void TellTrigger(const Touch& touch, Moment moment, bool first);

    struct Found {
        Collider *a, *b;
        ContactPoint contact;
        Vector3 impulse, relativeVelocity;
        bool asleep;
        size_t number;  // in the order of finding
    };
    static constexpr size_t kRoom = 256;
    std::vector<Found> found = WithRoom<Found>(kRoom);
    std::vector<Touch> now = WithRoom<Touch>(kRoom), before = WithRoom<Touch>(kRoom);
    std::vector<ContactPoint> contacts = WithRoom<ContactPoint>(kRoom);  // normals towards a
    std::vector<ContactPoint> turned = WithRoom<ContactPoint>(kRoom);    // towards b
};
