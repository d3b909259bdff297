#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/physics/detail/ground_square.h"

// Finds what is near each other: one tree for what stands still, one for what moves. The library's own kind rearranges its
// tree by the addresses of its nodes, and so finds pairs in another order in every run; this one never does.
class Broadphase final : public btBroadphaseInterface {
public:
    enum Group { Still = 1, Moving = 2 };  // two things that stand still are never a pair

    ~Broadphase() override;
    btBroadphaseProxy* createProxy(const btVector3& low, const btVector3& high, int shapeType, void* object, int group, int mask,
                                   btDispatcher* dispatcher) override;
    void destroyProxy(btBroadphaseProxy* proxy, btDispatcher* dispatcher) override;
    void setAabb(btBroadphaseProxy* proxy, const btVector3& low, const btVector3& high, btDispatcher* dispatcher) override;
    void getAabb(btBroadphaseProxy* proxy, btVector3& low, btVector3& high) const override;
    void rayTest(const btVector3& from, const btVector3& to, btBroadphaseRayCallback& callback, const btVector3& low,
                 const btVector3& high) override;
    void aabbTest(const btVector3& low, const btVector3& high, btBroadphaseAabbCallback& callback) override;
    void calculateOverlappingPairs(btDispatcher* dispatcher) override;
    btHashedOverlappingPairCache* getOverlappingPairCache() override { return &pairs; }
    const btHashedOverlappingPairCache* getOverlappingPairCache() const override { return &pairs; }
    void getBroadphaseAabb(btVector3& low, btVector3& high) const override;
    void printStats() override {}

    // Calls `see(const btCollisionObject&)` for everything whose box encounters the given one, or the line.
    template <class See>
    void InBox(const btVector3& low, const btVector3& high, See see) const {
        Visitor<See> visitor(see);
        btDbvtVolume volume = btDbvtVolume::FromMM(low, high);
        for (const btDbvt* tree : {&still, &moving}) tree->collideTVNoStackAlloc(tree->m_root, volume, stack, visitor);
    }
    template <class See>
    void AlongLine(const btVector3& from, const btVector3& to, const btVector3& low, const btVector3& high, See see,
                   bool movingToo = true) const {
        btVector3 direction = to - from;
        float length = direction.length();
        if (length == 0) return;
        direction /= length;
        btVector3 inverse;
        unsigned signs[3];
        for (int i = 0; i < 3; ++i) {
            inverse[i] = direction[i] == 0 ? BT_LARGE_FLOAT : 1 / direction[i];
            signs[i] = inverse[i] < 0;
        }
        Visitor<See> visitor(see);
        if (const Standing* known = low.isZero() && high.isZero() ? StandingAlong(from, to) : nullptr) {
            btVector3 lowest = from, highest = from;
            lowest.setMin(to), highest.setMax(to);
            const btDbvtVolume line = btDbvtVolume::FromMM(lowest, highest);
            for (const btDbvtNode* leaf : std::span(known->leaves).first(known->count))
                if (Intersect(leaf->volume, line)) visitor.Process(leaf);
            if (movingToo) moving.collideTVNoStackAlloc(moving.m_root, line, stack, visitor);
            return;
        }
        still.rayTestInternal(still.m_root, from, to, inverse, signs, length, low, high, stack, visitor);
        if (movingToo) moving.rayTestInternal(moving.m_root, from, to, inverse, signs, length, low, high, stack, visitor);
    }

private:
    struct Proxy : btBroadphaseProxy {
        using btBroadphaseProxy::btBroadphaseProxy;
        btDbvtNode* leaf = nullptr;
        bool changed = false;
        btDbvt& Tree(Broadphase& in) const { return m_collisionFilterGroup == Moving ? in.moving : in.still; }
    };
    template <class See>
    struct Visitor : btDbvt::ICollide {
        explicit Visitor(See& see) : see(see) {}
        void Process(const btDbvtNode* leaf) {
            see(*static_cast<btCollisionObject*>(static_cast<Proxy*>(leaf->data)->m_clientObject));
        }
        See& see;
    };

    // What stands in a square of the ground.
    struct Standing {
        GroundSquare square;
        size_t count = 0;
        std::array<const btDbvtNode*, 24> leaves;
    };
    // Null when the tree must be asked.
    const Standing* StandingAlong(const btVector3& from, const btVector3& to) const;
    void ForgetStanding(const btDbvtVolume& around);
    void Balance();

    btDbvt still, moving;
    int planted = 0;  // since the last balancing
    mutable std::array<Standing, 256> standing;
    btHashedOverlappingPairCache pairs;
    std::vector<Proxy*> changed;
    int lastId = 0;
    mutable btAlignedObjectArray<const btDbvtNode*> stack;
};
