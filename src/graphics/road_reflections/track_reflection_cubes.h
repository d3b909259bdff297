// The cubes of one set: those around the camera are loaded, the others let go of.
#pragma once

#include "engine/assets/asset.h"

class CubeTexture;
class TrackReflectionSet;

class TrackReflectionCubes {
public:
    enum State : uint8_t { CubeNone, CubeLoading, CubeLoaded, CubeFailed, CubeInMemory };  // a failed one is not tried again

    int MaxHeld = 0, Loads = 0, Releases = 0;

    const Ref<TrackReflectionSet>& Source() const { return source; }
    void Reset(const Ref<TrackReflectionSet>& next);  // lets go of all; next may be empty

    // One that is no longer wanted goes after `delay` seconds, but never while it is shown.
    void Keep(const std::function<bool(int index)>& isWanted, float delay, const CubeTexture* shown);
    void DrawAhead();  // a face of one that is still to be drawn
    void Evict(int index);

    int Count() const { return slots.Count(); }
    int Held() const;  // that were loaded by address
    const Ref<CubeTexture>& At(int index) const { return slots[index].cube; }
    bool Contains(const Ref<CubeTexture>& cube) const;
    int64_t Bytes() const;

private:
    struct Slot {
        State state = CubeNone;
        Ref<CubeTexture> cube;
        Ref<AssetLoad> load;
        std::optional<double> leftAt;  // s of unscaled time since which it is not wanted
    };
    void Load(int index);
    void TakeIfDone(int index);
    void Release(Slot& slot);

    Ref<TrackReflectionSet> source;
    List<Slot> slots;
};
