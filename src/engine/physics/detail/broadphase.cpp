#include "engine/physics/detail/broadphase.h"

namespace {
constexpr float kMargin = 0.1f;  // m; boxes in the tree are this much larger, so that slow things seldom move in it
constexpr float kEnd = 1e6f;     // m; endless ground ends here
constexpr int kUnbalanced = 32;  // standing things that may join the tree before it is built anew

btDbvtVolume VolumeOf(btVector3 low, btVector3 high) {
    low.setMax({-kEnd, -kEnd, -kEnd});
    high.setMin({kEnd, kEnd, kEnd});
    return btDbvtVolume::FromMM(low, high);
}
}  // namespace

Broadphase::~Broadphase() = default;

const Broadphase::Standing* Broadphase::StandingAlong(const btVector3& from, const btVector3& to) const {
    if (!GroundSquare::IsWithinReach(from)) return nullptr;
    const GroundSquare square = GroundSquare::Below(from);
    if (!square.Holds(to)) return nullptr;
    Standing& known = standing[square.Number() % standing.size()];
    if (known.square != square) {
        known.square = square;
        known.count = 0;
        struct Finder : btDbvt::ICollide {
            explicit Finder(Standing& known) : known(known) {}
            void Process(const btDbvtNode* leaf) {
                if (known.count++ < known.leaves.size()) known.leaves[known.count - 1] = leaf;
            }
            Standing& known;
        } finder(known);
        still.collideTVNoStackAlloc(still.m_root, btDbvtVolume::FromMM(square.Low(), square.High()), stack, finder);
    }
    return known.count <= known.leaves.size() ? &known : nullptr;
}

void Broadphase::ForgetStanding(const btDbvtVolume& around) {
    for (Standing& known : standing)
        if (Intersect(btDbvtVolume::FromMM(known.square.Low(), known.square.High()), around)) known.square = {};
}

btBroadphaseProxy* Broadphase::createProxy(const btVector3& low, const btVector3& high, int, void* object, int group, int mask,
                                           btDispatcher*) {
    auto* proxy = new Proxy(low, high, object, group, mask);
    proxy->m_uniqueId = ++lastId;
    btDbvtVolume volume = VolumeOf(low, high);
    if (group == Moving) volume.Expand({kMargin, kMargin, kMargin});
    proxy->leaf = proxy->Tree(*this).insert(volume, proxy);
    if (group == Still) ForgetStanding(volume);
    proxy->changed = true;
    changed.push_back(proxy);
    if (group == Still && ++planted > kUnbalanced + still.m_leaves / 8) Balance();
    return proxy;
}

// A tree that is filled along a road grows into a chain.
void Broadphase::Balance() {
    still.optimizeTopDown(4);
    planted = 0;
    standing.fill({});
}

void Broadphase::destroyProxy(btBroadphaseProxy* plain, btDispatcher* dispatcher) {
    auto* proxy = static_cast<Proxy*>(plain);
    pairs.removeOverlappingPairsContainingProxy(proxy, dispatcher);
    if (proxy->changed) std::erase(changed, proxy);
    if (proxy->m_collisionFilterGroup == Still) ForgetStanding(proxy->leaf->volume);
    proxy->Tree(*this).remove(proxy->leaf);
    delete proxy;
}

void Broadphase::setAabb(btBroadphaseProxy* plain, const btVector3& low, const btVector3& high, btDispatcher*) {
    auto* proxy = static_cast<Proxy*>(plain);
    btVector3 moved = low - proxy->m_aabbMin;
    proxy->m_aabbMin = low;
    proxy->m_aabbMax = high;
    btDbvtVolume volume = VolumeOf(low, high);
    if (proxy->leaf->volume.Contain(volume)) return;
    btDbvt& tree = proxy->Tree(*this);
    if (proxy->m_collisionFilterGroup == Moving) {
        volume.Expand({kMargin, kMargin, kMargin});
        volume.SignedExpand(moved * 2);
    } else {
        ForgetStanding(proxy->leaf->volume);
        ForgetStanding(volume);
    }
    tree.update(proxy->leaf, volume);
    if (!std::exchange(proxy->changed, true)) changed.push_back(proxy);
}

void Broadphase::getAabb(btBroadphaseProxy* proxy, btVector3& low, btVector3& high) const {
    low = proxy->m_aabbMin;
    high = proxy->m_aabbMax;
}

void Broadphase::rayTest(const btVector3& from, const btVector3& to, btBroadphaseRayCallback& callback, const btVector3& low,
                         const btVector3& high) {
    AlongLine(from, to, low, high, [&](btCollisionObject& object) { callback.process(object.getBroadphaseHandle()); });
}

void Broadphase::aabbTest(const btVector3& low, const btVector3& high, btBroadphaseAabbCallback& callback) {
    InBox(low, high, [&](btCollisionObject& object) { callback.process(object.getBroadphaseHandle()); });
}

void Broadphase::calculateOverlappingPairs(btDispatcher* dispatcher) {
    if (planted > kUnbalanced) Balance();
    for (Proxy* proxy : changed) {
        proxy->changed = false;
        struct Finder : btDbvt::ICollide {
            void Process(const btDbvtNode* leaf) {
                auto* other = static_cast<Proxy*>(leaf->data);
                if (other != proxy) pairs->addOverlappingPair(proxy, other);
            }
            Proxy* proxy;
            btHashedOverlappingPairCache* pairs;
        } finder;
        finder.proxy = proxy;
        finder.pairs = &pairs;
        moving.collideTVNoStackAlloc(moving.m_root, proxy->leaf->volume, stack, finder);
        if (proxy->m_collisionFilterGroup == Moving)
            still.collideTVNoStackAlloc(still.m_root, proxy->leaf->volume, stack, finder);
    }
    changed.clear();

    auto& all = pairs.getOverlappingPairArray();
    for (int i = all.size(); i-- > 0;) {
        auto* a = static_cast<Proxy*>(all[i].m_pProxy0);
        auto* b = static_cast<Proxy*>(all[i].m_pProxy1);
        if (!Intersect(a->leaf->volume, b->leaf->volume)) pairs.removeOverlappingPair(a, b, dispatcher);
    }
}

void Broadphase::getBroadphaseAabb(btVector3& low, btVector3& high) const {
    low = {-BT_LARGE_FLOAT, -BT_LARGE_FLOAT, -BT_LARGE_FLOAT};
    high = -low;
}
