#include "engine/objects/transform.h"

#include "engine/objects/life.h"

DESCRIBE(Transform) {
    Property("position", &Transform::LocalPosition, &Transform::SetLocalPosition);
    Property("rotation", &Transform::LocalRotation, &Transform::SetLocalRotation);
    Property("scale", &Transform::LocalScale, &Transform::SetLocalScale);
}

void PlaceWatcher::Watch(Transform& transform) {
    StopWatching();
    transform.AwaitChange();
    watched = &transform;
    nextWatcher = std::exchange(transform.watchers, this);
}

void PlaceWatcher::StopWatching() {
    if (!watched) return;
    PlaceWatcher** link = &std::exchange(watched, nullptr)->watchers;
    while (*link != this) link = &(*link)->nextWatcher;
    *link = nextWatcher;
}

Transform::~Transform() {
    while (watchers) watchers->StopWatching();
}

void Transform::PlaceChanged() {
    static uint64_t moves = 0;
    lastMove = ++moves;
    ForgetWorld();
}

void Transform::ForgetWorld() {
    ++changes;
    worldKnown = fromWorldKnown = rotationKnown = awaited = false;
    while (PlaceWatcher* watcher = watchers) {
        watcher->StopWatching();
        watcher->OnMoved();
    }
    for (Transform* child : children)
        if (child->IsAskedFor()) child->ForgetWorld();  // else that branch has nothing to forget
}

void Transform::SetLocalPosition(Vector3 position) {
    if (position == LocalPosition()) return;
    localPosition = position;
    PositionSet();
    PlaceChanged();
}
void Transform::SetLocalRotation(Quaternion rotation) {
    if (rotation == localRotation) return;
    localRotation = rotation.Normalized();
    PlaceChanged();
}
void Transform::SetLocalScale(Vector3 scale) {
    if (scale == localScale) return;
    localScale = scale;
    PlaceChanged();
}

void Transform::FindWorld() const {
    world = parent ? parent->World() * Local() : Local();
    worldKnown = true;
}

void Transform::FindFromWorld() const {
    fromWorld = World().Inverse();
    fromWorldKnown = true;
}

void Transform::FindRotation() const {
    rotation = parent ? parent->Rotation() * localRotation : localRotation;
    rotationKnown = true;
}

Vector3 Transform::Scale() const { return {World().Column(0).Length(), World().Column(1).Length(), World().Column(2).Length()}; }

void Transform::SetPosition(Vector3 position) { SetLocalPosition(parent ? parent->ToLocal(position) : position); }
void Transform::SetRotation(Quaternion rotation) { SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation); }

void Transform::SetPose(Vector3 position, Quaternion rotation) {
    Vector3 place = parent ? parent->ToLocal(position) : position;
    Quaternion turn = (parent ? parent->Rotation().Inverse() * rotation : rotation).Normalized();
    if (place == LocalPosition() && turn == localRotation) return;
    localPosition = place;
    localRotation = turn;
    PositionSet();
    PlaceChanged();
}

void Transform::LookAt(Vector3 point, Vector3 up) { SetRotation(Quaternion::LookRotation(point - Position(), up)); }

void Transform::SetParent(Transform* next, bool keepWorldPlace) {
    if (next == parent) return;
    if (next && next->IsChildOf(this)) throw std::logic_error(object->name + " cannot become a child of its own child");
    if (keepWorldPlace) {
        Vector3 position = Position(), scale = Scale();
        Quaternion rotation = Rotation();
        Life::Reparent(*this, next);
        Vector3 outer = parent ? parent->Scale() : Vector3::One();
        auto share = [](float whole, float part) { return part == 0 ? whole : whole / part; };
        localScale = {share(scale.x, outer.x), share(scale.y, outer.y), share(scale.z, outer.z)};
        SetPose(position, rotation);
    } else {
        Life::Reparent(*this, next);
    }
    PlaceChanged();
    ParentChanged();
}

Transform* Transform::Child(int index) const {
    if (index < 0 || index >= ChildCount()) ThrowOutOfRange(static_cast<size_t>(index), children.size());
    return children[static_cast<size_t>(index)];
}

Transform* Transform::Find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (Transform* child : children)
        if (child->object->name == first) {
            if (slash == path.npos) return child;
            if (Transform* found = child->Find(path.substr(slash + 1))) return found;
        }
    return nullptr;
}

Transform* Transform::FindDeep(std::string_view name) const {
    for (Transform* child : children) {
        if (child->object->name == name) return child;
        if (Transform* found = child->FindDeep(name)) return found;
    }
    return nullptr;
}

int Transform::SiblingIndex() const {
    if (parent) return static_cast<int>(std::find(parent->children.begin(), parent->children.end(), this) - parent->children.begin());
    if (!object->GetScene()) return 0;
    const auto& roots = object->GetScene()->Roots();
    return static_cast<int>(std::find(roots.begin(), roots.end(), object) - roots.begin());
}

void Transform::SetSiblingIndex(int index) {
    if (!parent) return;
    auto& row = parent->children;
    row.erase(std::find(row.begin(), row.end(), this));
    row.insert(row.begin() + Clamp(index, 0, static_cast<int>(row.size())), this);
    parent->ChildrenChanged();
}

Transform* Transform::Root() const {
    const Transform* at = this;
    while (at->parent) at = at->parent;
    return const_cast<Transform*>(at);
}

bool Transform::IsChildOf(const Transform* ancestor) const {
    for (const Transform* at = this; at; at = at->parent)
        if (at == ancestor) return true;
    return false;
}
