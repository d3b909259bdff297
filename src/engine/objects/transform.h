#pragma once

#include "engine/math/matrix.h"
#include "engine/objects/component.h"

class Transform;

// Hears once that a transform's place may have changed. So what stands still need not be asked in every frame.
class PlaceWatcher {
public:
    void Watch(Transform& transform);
    void StopWatching();

protected:
    PlaceWatcher() = default;
    PlaceWatcher(const PlaceWatcher&) = delete;
    ~PlaceWatcher() { StopWatching(); }
    virtual void OnMoved() = 0;  // in the middle of the change: only take note of it

private:
    friend class Transform;
    Transform* watched = nullptr;
    PlaceWatcher* nextWatcher = nullptr;
};

// The place of an object: position, rotation and scale within its parent's. Every object has exactly one, from the
// beginning and as its first component.
class Transform : public Component {
public:
    ~Transform() override;

    Vector3 LocalPosition() const {
        if (unsettled) const_cast<Transform*>(this)->Settle();
        return localPosition;
    }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    Vector3 LocalAngles() const { return localRotation.EulerAngles(); }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);
    void SetLocalAngles(Vector3 angles) { SetLocalRotation(Quaternion::Euler(angles)); }

    // Most who ask for a position need no matrix of this place.
    Vector3 Position() const {
        return worldKnown ? world.Position() : parent ? parent->World().Point(LocalPosition()) : LocalPosition();
    }
    Quaternion Rotation() const {
        if (!rotationKnown) FindRotation();
        return rotation;
    }
    Vector3 Scale() const;  // as it comes out after all parents
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetPose(Vector3 position, Quaternion rotation);

    Vector3 Right() const { return Rotation() * Vector3::Right(); }
    Vector3 Up() const { return Rotation() * Vector3::Up(); }
    Vector3 Forward() const { return Rotation() * Vector3::Forward(); }

    // From this object's space to the world.
    const Matrix& World() const {
        if (!worldKnown) FindWorld();
        return world;
    }
    const Matrix& FromWorld() const {
        if (!fromWorldKnown) FindFromWorld();
        return fromWorld;
    }
    Matrix Local() const { return Matrix::Place(LocalPosition(), localRotation, localScale); }
    Vector3 ToWorld(Vector3 point) const { return World().Point(point); }
    Vector3 ToLocal(Vector3 point) const { return FromWorld().Point(point); }
    Vector3 DirectionToWorld(Vector3 direction) const { return Rotation() * direction; }
    Vector3 DirectionToLocal(Vector3 direction) const { return Rotation().Inverse() * direction; }
    // Turns towards a point.
    void LookAt(Vector3 point, Vector3 up = Vector3::Up());
    void Translate(Vector3 by) { SetPosition(Position() + DirectionToWorld(by)); }  // along its own axes
    void Rotate(Vector3 angles) { SetLocalRotation(localRotation * Quaternion::Euler(angles)); }

    // Differs from the last answer when the place in the world may have changed since.
    uint32_t Changes() const {
        AwaitChange();
        return changes;
    }
    // Of this and of those between it and one above it: differs when its place within that one may have changed.
    uint64_t LastMoveWithin(const Transform& above) const {
        uint64_t last = 0;
        for (const Transform* at = this; at && at != &above; at = at->parent) last = std::max(last, at->lastMove);
        return last;
    }

    Transform* Parent() const { return parent; }
    // Keeps the place in the world, or the numbers within the parent.
    void SetParent(Transform* parent, bool keepWorldPlace = true);
    const std::vector<Transform*>& Children() const { return children; }
    int ChildCount() const { return static_cast<int>(children.size()); }
    Transform* Child(int index) const;                // throws outside
    Transform* Find(std::string_view path) const;     // "Body/Door": by the names of children; null when there is none
    Transform* FindDeep(std::string_view name) const; // the first of that name below, in the order of the hierarchy
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling() { SetSiblingIndex(INT_MAX); }
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    Transform* Root() const;
    bool IsChildOf(const Transform* ancestor) const;  // also of itself

protected:
    virtual void ParentChanged() {}
    virtual void ChildrenChanged() {}
    void PlaceChanged();  // within its parent: so of everything below too

    // For places that follow from something else, as on the screen: they are worked out when somebody asks.
    bool unsettled = false;                                    // Settle must run before the position is read
    virtual void Settle() {}
    virtual void PositionSet() {}                              // somebody gave it another local position
    void Settled(Vector3 position) { localPosition = position, unsettled = false; }

private:
    friend class SceneObject;
    friend class Life;
    friend class PlaceWatcher;

    void FindWorld() const;
    void FindFromWorld() const;
    void FindRotation() const;
    void ForgetWorld();
    bool IsAskedFor() const { return worldKnown || rotationKnown || awaited; }  // then those above are too
    void AwaitChange() const {
        for (const Transform* at = this; at && !at->awaited; at = at->parent) at->awaited = true;
    }

    // First what a change of place looks at, in this and in all below.
    mutable bool worldKnown = false, fromWorldKnown = false, rotationKnown = false;
    mutable bool awaited = false;  // somebody wants to know of the next change of this place or of one below it
    uint32_t changes = 0;
    std::vector<Transform*> children;
    PlaceWatcher* watchers = nullptr;
    Transform* parent = nullptr;
    uint64_t lastMove = 0;         // within its parent; a running number for all

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale = Vector3::One();
    mutable Quaternion rotation;
    mutable Matrix world, fromWorld;
};
