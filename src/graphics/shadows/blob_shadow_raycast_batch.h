// Casts the rays of all blobs without wheels together, before the frame's updates, and hands out the hits after them.
#pragma once

#include "engine/physics/raycast_command.h"

class BlobShadowGroundFit;

class BlobShadowRaycastBatch : public Component {
public:
    static constexpr size_t RaysPerClient = 2;

    static Ref<BlobShadowRaycastBatch> Instance();  // made on first use, but not while the program quits
    static Ref<BlobShadowRaycastBatch> Existing();

    void Register(BlobShadowGroundFit& shadow);
    void Unregister(BlobShadowGroundFit& shadow);  // it gets no hits of rays that are under way either

    void Schedule();
    void EnsureCompleted();
    void EnsureCapacity(size_t clientCount);
    void DisposeArrays();

    void Update() { Schedule(); }
    void LateUpdate() { EnsureCompleted(); }

private:
    List<Ref<BlobShadowGroundFit>> clients;
    List<Ref<BlobShadowGroundFit>> scheduled;  // whose hits wait in the results
    std::vector<RaycastCommand> commands;      // front and rear of each
    std::vector<RayHit> results;
};
