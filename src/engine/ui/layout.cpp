/*
 * Keeps two queues, one of rectangles whose layout is due and one of those whose size may have
 * changed, and works them off in Update. Changed climbs to the outermost group that a change can
 * reach and queues only that. Rebuild then finishes the width of the whole tree before it starts
 * on the height, so heights can depend on widths. Within an axis, wanted sizes come up from the
 * children and real sizes go down to them. New sizes are told to listeners, who may queue more
 * work for the next round.
 */
#include "engine/ui/layout.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/core/scratch.h"

namespace {

// Rectangles whose layout is due, and those whose listeners may have to hear of a new size.
std::vector<Ref<RectTransform>>& Due() {
    static auto& due = *new std::vector<Ref<RectTransform>>;
    return due;
}
std::vector<Ref<RectTransform>>& Watched() {
    static auto& watched = *new std::vector<Ref<RectTransform>>;
    return watched;
}

constexpr int kMostRounds = 10;  // a layout that never comes to rest is left as it is until the next frame

// A part that is no Component cannot be switched off, so the null from the cast in IsOn counts as
// on.
bool Counts(const Component* component) { return !component || component->IsActiveAndEnabled(); }
template <class Part>
bool IsOn(const Part* part) {
    return Counts(dynamic_cast<const Component*>(part));
}

bool HasGroup(const RectTransform& rect) {
    for (LayoutController* controller : rect.GetParts().controllers)
        if (controller->ArrangesChildren() && IsOn(controller)) return true;
    return false;
}
bool HasController(const RectTransform& rect) {
    for (LayoutController* controller : rect.GetParts().controllers)
        if (IsOn(controller)) return true;
    return false;
}

template <class Use>
void ForEachChild(const RectTransform& rect, Use use) {
    for (size_t i = 0; i < rect.Children().size(); ++i)
        if (auto child = dynamic_cast<RectTransform*>(rect.Children()[i]); child && child->object->IsActive()) use(*child);
}

// Children come first because a group's Measure adds up what they ask for. An object with neither
// sources nor controllers ends the walk, and nothing below it is visited from here.
void MeasureTree(RectTransform& rect, Axis axis) {
    const RectTransform::Parts& parts = rect.GetParts();
    if (parts.sources.empty() && parts.controllers.empty()) return;
    ForEachChild(rect, [&](RectTransform& child) { MeasureTree(child, axis); });
    for (LayoutSource* source : parts.sources)
        if (IsOn(source)) source->Measure(axis);
}

void ArrangeTree(RectTransform& rect, Axis axis) {
    const RectTransform::Parts& parts = rect.GetParts();
    if (parts.controllers.empty() && parts.sources.empty()) return;
    for (bool children : {false, true})  // its own size first, then what is in it
        for (LayoutController* controller : parts.controllers)
            if (controller->ArrangesChildren() == children && IsOn(controller)) controller->Arrange(axis);
    ForEachChild(rect, [&](RectTransform& child) { ArrangeTree(child, axis); });
}

// The size that the sources of the highest priority ask for; the largest one among equals.
float Asked(const RectTransform& rect, Axis axis, float LayoutSize::*size) {
    // A negative value leaves the priority as it was, so a lower source can still decide. With 50
    // at priority 0 and 30 at priority 1 the result is 30, in whichever order they stand; with -1
    // at priority 1 it stays 50.
    float asked = 0;
    int priority = INT_MIN;
    for (const LayoutSource* source : rect.GetParts().sources) {
        int own = source->LayoutPriority();
        if (own < priority || !IsOn(source)) continue;
        float value = source->WantedSize(axis).*size;
        if (value < 0) continue;
        asked = own > priority ? value : std::max(asked, value);
        priority = own;
    }
    return asked;
}

const Loop::Part layOut(Phase::Cameras, &Layout::Update, 100);

}  // namespace

float Layout::MinimumSize(const RectTransform& rect, Axis axis) { return Asked(rect, axis, &LayoutSize::minimum); }
float Layout::PreferredSize(const RectTransform& rect, Axis axis) {
    // A minimum of 80 with a preferred size of 50 gives 80.
    return std::max(MinimumSize(rect, axis), Asked(rect, axis, &LayoutSize::preferred));
}
float Layout::FlexibleSize(const RectTransform& rect, Axis axis) { return Asked(rect, axis, &LayoutSize::flexible); }

void Layout::Changed(RectTransform& rect) {
    if (!rect.object->IsActive()) return;
    RectTransform* root = &rect;
    // The climb ends at the first parent without an active group, since nothing above that one
    // arranges this branch.
    for (RectTransform* parent = rect.ParentRect(); parent && HasGroup(*parent); parent = parent->ParentRect()) root = parent;
    // The flag keeps a root from being queued twice. A rectangle with no group above and no
    // controller of its own has nothing to arrange.
    if (root->layoutWaiting || (root == &rect && !HasController(rect))) return;
    root->layoutWaiting = true;
    Due().emplace_back(root);
}

void Layout::Rebuild(RectTransform& root) {
    for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        MeasureTree(root, axis);
        ArrangeTree(root, axis);
    }
}

void Layout::RebuildNow(RectTransform& rect) {
    Rebuild(rect);
    TellSizes();
}

void Layout::WatchSize(RectTransform& rect) {
    if (std::exchange(rect.sizeWatched, true)) return;
    Watched().emplace_back(&rect);
}

void Layout::TellSizes() {
    // The list is moved out first, because listeners may watch further sizes during the walk.
    for (const Ref<RectTransform>& rect : Scratch(std::move(Watched()))) {
        if (!rect) continue;
        rect->sizeWatched = false;
        // The current size is stored as the told one while it is compared, so a size that changed
        // and came back tells nobody.
        if (!rect->object->IsActive() || std::exchange(rect->toldSize, rect->Size()) == rect->Size()) continue;
        // A group within another has been arranged together with it.
        if (RectTransform* parent = rect->ParentRect(); HasController(*rect) && !(parent && HasGroup(*parent))) Changed(*rect);
        for (RectListener* listener : Scratch<RectListener*>(rect->GetParts().listeners)) listener->OnRectSizeChanged();
    }
}

void Layout::Update() {
    for (int round = 0; round < kMostRounds; ++round) {
        // Comes before the test for an empty queue, because hearing of a new size can make further
        // layouts due.
        TellSizes();
        if (Due().empty()) return;
        for (const Ref<RectTransform>& root : Scratch(std::move(Due()))) {
            if (!root) continue;
            // Cleared before the rebuild, so that a change during it can queue the same root for
            // the next round.
            root->layoutWaiting = false;
            if (root->object->IsActive()) Rebuild(*root);
        }
    }
}
