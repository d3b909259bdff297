/*
 * Works out the size and place of an object on the screen from anchors, pivot, anchored position
 * and size delta. Setters store a value and call Changed, which marks this rect and those below it
 * as unsettled; asking for the size settles it again through Settle, parents first, since the
 * result rests on the parent's size. PositionSet goes the other way, from a position to the
 * anchored one. The rest finds canvases and cached components and passes changes of the tree on to
 * Layout, Canvas and the listeners.
 */
#include "engine/ui/rect_transform.h"

#include "engine/objects/life.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/mask.h"

DESCRIBE_ENUM(RectAt, Custom, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, TopEdge, BottomEdge,
              LeftEdge, RightEdge, MiddleRow, MiddleColumn, Fill);

DESCRIBE(ScreenComponent) {}
DESCRIBE(RectTransform) {
    // Only content writes these two: they stand for others.
    Property("at", [](const RectTransform&) { return std::optional<RectAt>(); },
             [](RectTransform& rect, std::optional<RectAt> at) { if (at) rect.SetAt(*at); });
    Property("insets", [](const RectTransform&) { return std::optional<Edges>(); },
             [](RectTransform& rect, std::optional<Edges> insets) { if (insets) rect.SetInsets(*insets); });
    Property("position", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition);
    Property("depth", &RectTransform::Depth, &RectTransform::SetDepth);
    Property("anchorMin", &RectTransform::AnchorMin, &RectTransform::SetAnchorMin);
    Property("anchorMax", &RectTransform::AnchorMax, &RectTransform::SetAnchorMax);
    Property("pivot", &RectTransform::Pivot, &RectTransform::SetPivot);
    Property("size", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta);
}

Ref<RectTransform> RectTransform::Make(std::string name, Transform* parent, bool active) {
    Scene* scene = parent ? parent->object->GetScene() : Scenes::Active().Get();
    SceneObject* object = Life::Begin(std::move(name), parent, scene, &TableOfComponent<RectTransform>());
    // Set before Activate, so that an object made inactive is not switched on first.
    Life::SetActiveSelf(*object, active);
    Life::Activate({object});
    return static_cast<RectTransform*>(object->transform);
}

ScreenComponent::ScreenComponent() {
    if (!dynamic_cast<RectTransform*>(transform)) throw std::logic_error(Component::DisplayName() + " needs a \"rect\"");
}

// --- what it is made of ---

void RectTransform::SetAnchorMin(Vector2 anchor) {
    // The exchange gives back the old value, so setting the same one again unsettles nothing.
    if (std::exchange(anchorMin, anchor) != anchor) Changed();
}
void RectTransform::SetAnchorMax(Vector2 anchor) {
    if (std::exchange(anchorMax, anchor) != anchor) Changed();
}
void RectTransform::SetPivot(Vector2 next) {
    if (std::exchange(pivot, next) != next) Changed();
}
void RectTransform::SetAnchoredPosition(Vector2 position) {
    if (std::exchange(anchoredPosition, position) != position) Changed();
}
void RectTransform::SetSizeDelta(Vector2 delta) {
    if (std::exchange(sizeDelta, delta) != delta) Changed();
}
void RectTransform::SetDepth(float next) {
    if (std::exchange(depth, next) != next) Changed();
}

void RectTransform::SetAt(RectAt at) {
    struct Anchors {
        Vector2 min, max, pivot;
    };
    // The pivot is the anchor itself, so the anchored position counts from the matching corner,
    // side or middle: at TopRight, {-10, -10} leaves 10 free to the right and above.
    auto point = [](float x, float y) { return Anchors{{x, y}, {x, y}, {x, y}}; };
    auto anchors = [&]() -> Anchors {
        switch (at) {
            case RectAt::Custom: return {anchorMin, anchorMax, pivot};
            case RectAt::TopLeft: return point(0, 1);
            case RectAt::Top: return point(0.5f, 1);
            case RectAt::TopRight: return point(1, 1);
            case RectAt::Left: return point(0, 0.5f);
            case RectAt::Center: return point(0.5f, 0.5f);
            case RectAt::Right: return point(1, 0.5f);
            case RectAt::BottomLeft: return point(0, 0);
            case RectAt::Bottom: return point(0.5f, 0);
            case RectAt::BottomRight: return point(1, 0);
            case RectAt::TopEdge: return {{0, 1}, {1, 1}, {0.5f, 1}};
            case RectAt::BottomEdge: return {{0, 0}, {1, 0}, {0.5f, 0}};
            case RectAt::LeftEdge: return {{0, 0}, {0, 1}, {0, 0.5f}};
            case RectAt::RightEdge: return {{1, 0}, {1, 1}, {1, 0.5f}};
            case RectAt::MiddleRow: return {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}};
            case RectAt::MiddleColumn: return {{0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}};
            case RectAt::Fill: return {{0, 0}, {1, 1}, {0.5f, 0.5f}};
        }
        return {};
    }();
    SetAnchors(anchors.min, anchors.max);
    SetPivot(anchors.pivot);
    // An edge or a whole parent is filled until a size or insets say otherwise.
    if (anchors.min.x != anchors.max.x) SetSizeDelta({0, sizeDelta.y});
    if (anchors.min.y != anchors.max.y) SetSizeDelta({sizeDelta.x, 0});
}

// The lower left corner moves and the upper right one stays. With the pivot at 0.5, moving it by
// 10 takes 10 from the size and shifts the position by 5, which leaves the right side where it
// was.
void RectTransform::SetOffsetMin(Vector2 offset) {
    Vector2 by = offset - OffsetMin();
    SetSizeDelta(sizeDelta - by);
    SetAnchoredPosition(anchoredPosition + by * (Vector2{1, 1} - pivot));
}
// The reverse: the lower left corner stays, so the position follows by the pivot's share of the
// growth.
void RectTransform::SetOffsetMax(Vector2 offset) {
    Vector2 by = offset - OffsetMax();
    SetSizeDelta(sizeDelta + by);
    SetAnchoredPosition(anchoredPosition + by * pivot);
}
void RectTransform::SetInsets(Edges insets) {
    SetOffsetMin({insets.left, insets.bottom});
    // Insets count inwards but offsets to the right and up, hence the signs. Insets of 10 in a
    // filled parent 100 wide give a size delta of -20 and a width of 80.
    SetOffsetMax({-insets.right, -insets.top});
}

void RectTransform::SetSize(Axis axis, float length) {
    Vector2 delta = sizeDelta;
    // Solves the sum in Settle for the delta: in a parent 200 wide with anchors at 0.25 and 0.75,
    // a length of 120 needs 20. With anchors apart, the length changes again when the parent's
    // size does.
    SetAlong(delta, axis, length - Along(ParentSize(), axis) * (Along(anchorMax, axis) - Along(anchorMin, axis)));
    SetSizeDelta(delta);
}
void RectTransform::SetSize(Vector2 next) {
    SetSize(Axis::Horizontal, next.x);
    SetSize(Axis::Vertical, next.y);
}

void RectTransform::SetFromTopLeft(Axis axis, float distance, float length) {
    bool down = axis == Axis::Vertical;
    Vector2 min = anchorMin, max = anchorMax, position = anchoredPosition, delta = sizeDelta;
    SetAlong(min, axis, down ? 1 : 0);
    SetAlong(max, axis, down ? 1 : 0);
    SetAlong(delta, axis, length);
    float toPivot = length * Along(pivot, axis);
    // The position is that of the pivot, and y runs up: 10 from the top, 30 long and a pivot of
    // 0.5 give -10 - 30 + 15 = -25, with the upper side at -10.
    SetAlong(position, axis, down ? -distance - length + toPivot : distance + toPivot);
    SetAnchors(min, max);
    SetSizeDelta(delta);
    SetAnchoredPosition(position);
}

// --- where that puts it ---

Vector2 RectTransform::ParentSize() const {
    const RectTransform* parent = ParentRect();
    return parent ? parent->Size() : Vector2();
}

Vector2 RectTransform::AnchorPoint() const {
    const RectTransform* parent = ParentRect();
    if (!parent) return {};
    Vector2 between = anchorMin + (anchorMax - anchorMin) * pivot;
    // Counts from the parent's pivot: in a parent 200 wide with its pivot at 0.5, an anchor at 0
    // gives -100.
    return parent->Size() * (between - parent->pivot);
}

void RectTransform::Settle() {
    size = ParentSize() * (anchorMax - anchorMin) + sizeDelta;
    Vector2 place = AnchorPoint() + anchoredPosition;
    Settled({place.x, place.y, depth});
}

void RectTransform::PositionSet() {
    Vector3 position = LocalPosition();
    // Solves the sum in Settle for the anchored position, so that the next settling gives the same
    // place.
    anchoredPosition = Vector2{position.x, position.y} - AnchorPoint();
    depth = position.z;
}

void RectTransform::Changed() {
    PlaceChanged();
    Unsettle();
}

// One that is unsettled has nothing settled below it.
void RectTransform::Unsettle() {
    // The rects below are unsettled already, so several setters in a row, with no reading between
    // them, walk the tree once.
    if (unsettled) return;
    unsettled = true;
    // Inactive ones are left out here; OnEnable has them watched.
    if (object->IsActive()) Layout::WatchSize(*this);
    for (Transform* child : Children())
        if (auto rect = dynamic_cast<RectTransform*>(child)) rect->Unsettle();
}

Vector2 RectTransform::Size() const {
    LocalPosition();  // settles it
    return size;
}
Rect RectTransform::GetRect() const {
    Vector2 now = Size();
    // The origin is the pivot: 100 by 40 with the pivot at {0.5, 0} gives {-50, 0, 100, 40}.
    return {-now.x * pivot.x, -now.y * pivot.y, now.x, now.y};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    Rect rect = GetRect();
    const Matrix& world = World();
    // In this order: lower left, upper left, upper right, lower right.
    return {world.Point({rect.x, rect.y, 0}), world.Point({rect.x, rect.Top(), 0}), world.Point({rect.Right(), rect.Top(), 0}),
            world.Point({rect.Right(), rect.y, 0})};
}

Vector2 RectTransform::FromScreen(Vector2 pixels) const {
    // Takes the pixels as x and y in the world, with its own z as the depth.
    Vector3 local = ToLocal({pixels.x, pixels.y, Position().z});
    return {local.x, local.y};
}

// --- what it belongs to ---

Canvas* RectTransform::NearestCanvas() const {
    for (const RectTransform* at = this; at; at = at->ParentRect())
        if (Canvas* canvas = at->GetParts().canvas) return canvas;
    return nullptr;
}
Canvas* RectTransform::RootCanvas() const {
    Canvas* root = nullptr;
    for (const RectTransform* at = this; at; at = at->ParentRect())
        if (Canvas* canvas = at->GetParts().canvas) root = canvas;
    return root;
}

const RectTransform::Parts& RectTransform::GetParts() const {
    const auto& components = object->Components();
    // The number of components and the id of the last one stand for the whole list; the casts
    // below run again when either differs.
    std::pair<size_t, uint64_t> now{components.size(), components.back()->Id()};
    if (now == partsOf) return parts;
    partsOf = now;
    parts = {};
    auto take = [](auto*& first, Component* component) {
        if (!first) first = dynamic_cast<std::remove_reference_t<decltype(first)>>(component);
    };
    auto collect = [](auto& all, Component* component) {
        if (auto part = dynamic_cast<typename std::remove_reference_t<decltype(all)>::value_type>(component)) all.push_back(part);
    };
    for (Component* component : components) {
        take(parts.canvas, component);
        take(parts.group, component);
        take(parts.mask, component);
        take(parts.graphic, component);
        collect(parts.sources, component);
        collect(parts.controllers, component);
        collect(parts.listeners, component);
        collect(parts.effects, component);
    }
    return parts;
}

void RectTransform::OnEnable() {
    Layout::WatchSize(*this);
    Canvas::TreeChanged(*this);
    if (RectTransform* parent = ParentRect()) Layout::Changed(*parent);
}

void RectTransform::OnDisable() {
    Canvas::TreeChanged(*this);
    if (RectTransform* parent = ParentRect()) Layout::Changed(*parent);
}

void RectTransform::ParentChanged() {
    // Done for an inactive object too, since its place depends on the new parent; the notices
    // further down are for active ones.
    Changed();
    if (Canvas* canvas = GetParts().canvas) canvas->FitParent();
    if (!object->IsActive()) return;
    Canvas::TreeChanged(*this);
    for (RectListener* listener : GetParts().listeners) listener->OnParentChanged();
}

void RectTransform::ChildrenChanged() {
    if (!object->IsActive()) return;
    Canvas::TreeChanged(*this);
    Layout::Changed(*this);
}

void RectListener::TellBelow(RectTransform& rect, void (RectListener::*notice)()) {
    if (!rect.object->IsActive()) return;
    // A copy, because a listener may add or remove components, and GetParts would then rebuild the
    // list being walked. The children are read anew by index for a similar reason.
    for (RectListener* listener : std::vector<RectListener*>(rect.GetParts().listeners)) (listener->*notice)();
    for (size_t i = 0; i < rect.Children().size(); ++i)
        if (auto child = dynamic_cast<RectTransform*>(rect.Children()[i])) TellBelow(*child, notice);
}
