#include "engine/physics/detail/encounters.h"

#include "engine/core/scratch.h"
#include "engine/objects/life.h"
#include "engine/physics/detail/world.h"

namespace {
constexpr float kLetGo = 0.01f;  // m; things that touch do so until they are this far apart

Vector3 VelocityBefore(const ColliderShape& shape, Vector3 point) {
    if (!shape.body) return {};
    const BodyCore& core = BodyCore::Of(*shape.body);
    return core.velocityBefore + Cross(core.angularVelocityBefore, point - FromBullet(core.body.getCenterOfMassPosition()));
}
}  // namespace

void Encounters::Gather(PhysicsWorld& world) {
    for (int m = 0; m < world.dispatcher.getNumManifolds(); ++m) {
        btPersistentManifold& manifold = *world.dispatcher.getManifoldByIndexInternal(m);
        const btCollisionObject &first = *manifold.getBody0(), &second = *manifold.getBody1();
        bool asleep = !first.isActive() && !second.isActive();
        for (int p = 0; p < manifold.getNumContacts(); ++p) {
            const btManifoldPoint& point = manifold.getContactPoint(p);
            if (point.getDistance() > kLetGo) continue;
            Collider* a = PhysicsWorld::ColliderOf(first, point.m_index0);
            Collider* b = PhysicsWorld::ColliderOf(second, point.m_index1);
            if (!a || !b) continue;
            Vector3 normal = FromBullet(point.m_normalWorldOnB), at = FromBullet(point.getPositionWorldOnB());
            Vector3 impulse = normal * point.m_appliedImpulse +
                              FromBullet(point.m_lateralFrictionDir1) * point.m_appliedImpulseLateral1 +
                              FromBullet(point.m_lateralFrictionDir2) * point.m_appliedImpulseLateral2;
            if (a->Id() > b->Id()) {
                std::swap(a, b);
                normal = -normal;
                impulse = -impulse;
            }
            Vector3 relative = VelocityBefore(ColliderShape::Of(*b), at) - VelocityBefore(ColliderShape::Of(*a), at);
            found.push_back({a, b, {at, normal, point.getDistance()}, impulse, relative, asleep, found.size()});
        }
    }
}

void Encounters::AddCrossing(Collider& a, Collider& b) {
    const bool inOrder = a.Id() < b.Id();
    found.push_back({inOrder ? &a : &b, inOrder ? &b : &a, {}, {}, {}, false, found.size()});
}

void Encounters::Sort() {
    std::ranges::sort(found, {}, [](const Found& one) { return std::tuple(one.a->Id(), one.b->Id(), one.number); });

    std::swap(now, before);
    now.clear();
    contacts.clear();
    for (size_t i = 0; i < found.size();) {
        Touch touch{found[i].a,
                    found[i].b,
                    found[i].a->IsTrigger() || found[i].b->IsTrigger(),
                    found[i].asleep,
                    static_cast<int>(contacts.size()),
                    0,
                    {},
                    found[i].relativeVelocity};
        float nearest = INFINITY;
        for (; i < found.size() && found[i].a == touch.a.Raw() && found[i].b == touch.b.Raw(); ++i) {
            contacts.push_back(found[i].contact);
            ++touch.contacts;
            touch.impulse += found[i].impulse;
            nearest = std::min(nearest, found[i].contact.separation);
        }
        // What only comes near does not touch yet.
        bool touched = std::binary_search(before.begin(), before.end(), touch,
                                          [](const Touch& x, const Touch& y) { return x.Key() < y.Key(); });
        if (touched || nearest <= 0 || touch.impulse != Vector3::Zero()) now.push_back(std::move(touch));
        else contacts.resize(static_cast<size_t>(touch.firstContact));
    }
    found.clear();
    turned = contacts;
    for (ContactPoint& contact : turned) contact.normal = -contact.normal;
}

void Encounters::Tell() {
    // Both lists are in the order of creation: new encounters and lasting ones first, then those that ended.
    size_t old = 0;
    Scratch<const Touch*> ended;
    for (const Touch& touch : now) {
        while (old < before.size() && before[old].Key() < touch.Key()) ended.push_back(&before[old++]);
        bool lasts = old < before.size() && before[old].Key() == touch.Key() && before[old].trigger == touch.trigger;
        if (old < before.size() && before[old].Key() == touch.Key()) {
            if (!lasts) ended.push_back(&before[old]);
            ++old;
        }
        if (!lasts) Tell(touch, Moment::Enter);
        else if (!touch.asleep) Tell(touch, Moment::Stay);
    }
    while (old < before.size()) ended.push_back(&before[old++]);
    for (const Touch* touch : ended) Tell(*touch, Moment::Exit);
}

void Encounters::Tell(const Touch& touch, Moment moment) const {
    for (bool first : {true, false}) {
        if (!touch.a || !touch.b) return;  // one of them was ended by who heard of it
        if (touch.trigger) TellTrigger(touch, moment, first);
        else TellCollision(touch, moment, first);
    }
}

namespace {
// Calls the hook of the components on the body's object, then of those on the collider's own; in each by their order number.
template <class Hook, class Argument>
void Call(Hook hook, Argument& argument, const Ref<Collider>& own, const Ref<Collider>& other) {
    Scratch<Ref<Component>> listeners;
    auto add = [&](const SceneObject& object) {
        const ptrdiff_t from = std::ssize(listeners);
        for (Component* component : object.Components()) {
            if (!(component->Table().Hooks()->*hook)) continue;
            const auto isLater = [&](const Ref<Component>& listener) { return listener->Order() > component->Order(); };
            listeners.emplace(std::find_if(listeners.begin() + from, listeners.end(), isLater), component);
        }
    };
    RigidBody* body = own->AttachedBody();
    if (body) add(*body->object);
    if (!body || body->object != own->object) add(*own->object);
    for (const Ref<Component>& listener : listeners) {
        if (!own || !other) return;  // one of them was ended by who heard of it
        if (listener && listener->IsObjectActive())
            Guarded(*listener, [&] { (listener->Table().Hooks()->*hook)(*listener, argument); });
    }
}
}  // namespace

void Encounters::TellCollision(const Touch& touch, Moment moment, bool first) const {
    static constexpr std::array hooks{&HookSet::onCollisionEnter, &HookSet::onCollisionStay, &HookSet::onCollisionExit};
    const Ref<Collider>&own = first ? touch.a : touch.b, &other = first ? touch.b : touch.a;
    RigidBody* body = other->AttachedBody();
    const auto& points = first ? contacts : turned;
    Collision collision{own.Get(),
                        other.Get(),
                        body,
                        body ? body->object : other->object,
                        first ? touch.impulse : -touch.impulse,
                        first ? touch.relativeVelocity : -touch.relativeVelocity,
                        {}};
    if (moment != Moment::Exit) collision.contacts = {points.data() + touch.firstContact, static_cast<size_t>(touch.contacts)};
    Call(hooks[static_cast<size_t>(moment)], collision, own, other);
}

void Encounters::TellTrigger(const Touch& touch, Moment moment, bool first) {
    static constexpr std::array hooks{&HookSet::onTriggerEnter, &HookSet::onTriggerStay, &HookSet::onTriggerExit};
    const Ref<Collider>&own = first ? touch.a : touch.b, &other = first ? touch.b : touch.a;
    Call(hooks[static_cast<size_t>(moment)], *other, own, other);
}
