/*
 * Collects two downward rays from each registered blob that wants them and casts them in one call.
 * Update schedules and LateUpdate delivers; the low order puts both ahead of the blobs' own
 * LateUpdate. Results are matched to blobs by position alone.
 */
#include "graphics/shadows/blob_shadow_raycast_batch.h"

#include "engine/app/loop.h"
#include "engine/objects/scene.h"
#include "graphics/shadows/blob_shadow_ground_fit.h"

using RayBatch = BlobShadowRaycastBatch;

DESCRIBE(BlobShadowRaycastBatch) { Order(-100); }

namespace {
[[clang::no_destroy]] Ref<RayBatch> rayBatch;
}

Ref<RayBatch> RayBatch::Existing() { return rayBatch; }

Ref<RayBatch> RayBatch::Instance() {
    if (!rayBatch && !Loop::IsQuitting()) {
        rayBatch = SceneObject::Make("BlobShadowRaycastBatch")->Add<RayBatch>();
        Scenes::KeepAcrossScenes(*rayBatch->object);
    }
    return rayBatch;
}

void RayBatch::Register(BlobShadowGroundFit& shadow) {
    if (!clients.Contains(&shadow)) clients.push_back(&shadow);
}

void RayBatch::Unregister(BlobShadowGroundFit& shadow) {
    const Ref<BlobShadowGroundFit> leaving = &shadow;
    std::erase(clients, leaving);
    // Emptied, not erased: removing an entry would shift later blobs onto the wrong hits.
    std::ranges::replace(scheduled, leaving, Ref<BlobShadowGroundFit>());
}

void RayBatch::Schedule() {
    // Hands out waiting hits before the buffers are refilled.
    EnsureCompleted();
    if (clients.empty()) return;
    EnsureCapacity(clients.size());
    size_t count = 0;
    for (const Ref<BlobShadowGroundFit>& shadow : clients) {
        if (!shadow || !shadow->WantsRaycastSample()) continue;
        shadow->BuildRayCommands(commands[count], commands[count + 1]);
        scheduled.push_back(shadow);
        // Moves on only for blobs that take part, so scheduled[k] owns rays 2k and 2k + 1.
        count += RaysPerClient;
    }
    RaycastCommand::CastAll(std::span(commands).first(count), results);
}

void RayBatch::EnsureCompleted() {
    for (size_t i = 0; i < scheduled.size(); ++i)
        if (scheduled[i]) scheduled[i]->ApplyRaycastResults(results[i * RaysPerClient], results[i * RaysPerClient + 1]);
    scheduled.clear();
}

void RayBatch::EnsureCapacity(size_t clientCount) {
    constexpr size_t kLeast = 16;
    // Nine blobs need 18 rays and get room for 32.
    const size_t size = std::bit_ceil(std::max(kLeast, clientCount * RaysPerClient));
    if (commands.size() >= size) return;
    commands.resize(size);
    results.resize(size);
}

void RayBatch::DisposeArrays() {
    // Delivers first, since it reads the results freed below.
    EnsureCompleted();
    commands = std::vector<RaycastCommand>();
    results = std::vector<RayHit>();
}
