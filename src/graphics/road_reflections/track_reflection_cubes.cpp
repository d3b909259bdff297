/*
 * Streams the cubes of a reflection set by address. Reset makes one slot per point, and Keep,
 * called regularly, starts loads, takes in finished ones and lets go of those unwanted for long
 * enough. Slots whose cube came with the set start as CubeInMemory, which Keep neither loads nor
 * releases.
 */
#include "graphics/road_reflections/track_reflection_cubes.h"

#include "engine/core/log.h"
#include "engine/render/cube_texture.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "graphics/road_reflections/track_reflection_set.h"

void TrackReflectionCubes::Reset(const Ref<TrackReflectionSet>& next) {
    for (Slot& slot : slots) Release(slot);
    slots.clear();
    source = next;
    if (!source) return;
    for (const TrackReflectionSet::Point& point : source->points)
        slots.push_back({point.memory ? CubeInMemory : CubeNone, point.memory});
}

void TrackReflectionCubes::Keep(const std::function<bool(int)>& isWanted, float delay, const CubeTexture* shown) {
    for (int index = 0; index < Count(); ++index) {
        Slot& slot = slots[index];
        // Comes first, so that a load finished since the last call counts as loaded below.
        if (slot.state == CubeLoading) TakeIfDone(index);
        if (isWanted(index)) {
            slot.leftAt.reset();
            if (slot.state == CubeNone) Load(index);
        } else if (slot.state == CubeLoading || slot.state == CubeLoaded) {
            if (!slot.leftAt) slot.leftAt = Time::UnscaledNow();
            // The time keeps running while the cube is shown, so it goes on the first call after
            // the probe has dropped it, if the delay is over. With a delay of 0 it goes in the
            // call that finds it unwanted.
            if (Time::UnscaledNow() - *slot.leftAt >= delay && (!slot.cube || slot.cube.Get() != shown)) Release(slot);
        }
    }
}

void TrackReflectionCubes::Load(int index) {
    const std::string& address = source->points[index].cube;
    if (!Assets::Exists(address)) {
        slots[index].state = CubeFailed;
        return LogWarning(Format("TRACKREFL cube P{0:000} has no valid key", index));
    }
    slots[index] = {.state = CubeLoading, .load = Assets::LoadByAddress<CubeTexture>(address)};
    ++Loads;
}

void TrackReflectionCubes::TakeIfDone(int index) {
    Slot& slot = slots[index];
    if (!slot.load->IsDone()) return;
    slot.cube = slot.load->Result<CubeTexture>();
    slot.state = slot.cube ? CubeLoaded : CubeFailed;
    // Follows the change of state, so that Held counts this cube too.
    MaxHeld = std::max(MaxHeld, Held());
    if (!slot.cube) LogWarning(Format("TRACKREFL cube P{0:000} failed: {1}", index, slot.load->Address() + " is no cube"));
}

// A load that is released on its way never arrives.
void TrackReflectionCubes::Release(Slot& slot) {
    if (slot.load) slot.load->Release();
    // A cube that came with the set is not discarded, since it was not loaded here.
    if (slot.state == CubeLoaded) {
        slot.cube->Discard();
        ++Releases;
    }
    slot = {};
}

void TrackReflectionCubes::Evict(int index) {
    if (index < 0 || index >= Count()) return;
    Release(slots[index]);
    // Release leaves CubeNone, which Keep would load again; CubeFailed holds the slot empty until
    // Reset.
    slots[index].state = CubeFailed;
}

void TrackReflectionCubes::DrawAhead() {
    const auto pending = std::ranges::find_if(slots, [](const Slot& slot) { return slot.cube && slot.cube->IsPending(); });
    if (pending != slots.end()) pending->cube->DrawNextFace();
}

int TrackReflectionCubes::Held() const { return static_cast<int>(std::ranges::count(slots, CubeLoaded, &Slot::state)); }

bool TrackReflectionCubes::Contains(const Ref<CubeTexture>& cube) const {
    // Without the first test an empty cube would match the slots that hold none.
    return cube && std::ranges::count(slots, cube, &Slot::cube) > 0;
}

int64_t TrackReflectionCubes::Bytes() const {
    int64_t bytes = 0;
    for (const Slot& slot : slots) bytes += slot.cube ? slot.cube->Bytes() : 0;
    return bytes;
}
