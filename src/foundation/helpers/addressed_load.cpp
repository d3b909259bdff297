/*
 * Loads a template by its address, copies it and hands over the copy, in one go or spread over
 * frames. Run is the main path: load, clone, for Sliced a passage through Appear, and the callback
 * at the end. Appear sorts the sleeping copy into scenery and the rest, switches the scenery off,
 * wakes the copy and then switches the scenery on bit by bit. ReleaseInstance may come between two
 * frames; the shared flag released then tells both routines to stop.
 */
#include "foundation/helpers/addressed_load.h"

#include "engine/audio/audio_source.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "engine/objects/tree_copy.h"
#include "foundation/helpers/coroutine_helper.h"

using Spawn = AddressedInstantiateHelper::Spawn;
DESCRIBE_ENUM(Spawn, AssetSystem, Async, Sliced);

namespace {

// Taking the load by value keeps it alive over the wait. Its handlers go first, so nobody is
// called in the meantime.
Routine Release(Ref<AssetLoad> load) {
    load->OnSucceeded.Clear();
    co_await NextFrame();
    load->Release();
}

// Work that gives way to the next frame when its share of this one is spent.
class Slice {
public:
    explicit Slice(float budgetMs) : budgetMs(budgetMs) {}
    bool IsSpent() const { return AddressedInstantiateHelper::SliceSpent(began, budgetMs); }
    // Looks at the clock only now and then.
    bool IsSpentAt(size_t step) const { return step % 1024 == 0 && IsSpent(); }
    // Needed after a wait, or the time between the frames would count against the new share.
    void Begin() { began = Time::Real(); }

private:
    double began = Time::Real();
    float budgetMs;
};

// What can be switched off and on without anybody noticing.
bool IsScenery(const Component& component) {
    auto isA = [&]<class... T>(std::tuple<T...>*) { return (... || dynamic_cast<const T*>(&component)); };
    return isA(
        static_cast<std::tuple<Transform, Renderer, MeshFilter, LodGroup, Light, Collider, RigidBody, AudioSource>*>(nullptr));
}

// An object of the copy, behind its parent in the list.
struct Piece {
    SceneObject* object;
    size_t parent;
    bool isLocked;          // it stays as it is, with all below it
    bool isPure = true;     // scenery through and through
    bool isPassed = false;  // the only thing in its parent: its own children appear instead of it
};

}  // namespace

Ref<SceneLoad> AddressedLoadWrapper::LoadSceneAsync(std::string address, SceneMode mode, bool activateOnLoad) {
    Ref<SceneLoad> load = Scenes::Load(std::move(address), mode);
    load->allowActivation = activateOnLoad;
    return load;
}

void ReleaseInNextFrame(Ref<AssetLoad> load) { CoroutineHelper::StartOrRunNow(Release(std::move(load))); }

Ref<AddressedInstantiateHelper> AddressedInstantiateHelper::Begin(std::string address, const Transform* place,
                                                                  Handler<Ref<SceneObject>> callback, Spawn spawn, float sliceMs,
                                                                  Handler<> failed) {
    Ref<AddressedInstantiateHelper> helper = New<AddressedInstantiateHelper>();
    // The place is read now, so the transform may move or vanish while the template loads.
    StartRoutine(helper->Run(std::move(address), place ? place->Position() : Vector3(), place ? place->Rotation() : Quaternion(),
                             std::move(callback), spawn, sliceMs, std::move(failed)));
    return helper;
}

void AddressedInstantiateHelper::ReleaseInstance() {
    // Set first, so that a routine under way stops at its next look. The exchanges empty both
    // members, so a second call does not release the load twice.
    released = true;
    Destroy(std::exchange(instance, nullptr));
    if (load) ReleaseInNextFrame(std::exchange(load, nullptr));
}

Routine AddressedInstantiateHelper::Run(std::string address, Vector3 position, Quaternion rotation,
                                        Handler<Ref<SceneObject>> callback, Spawn spawn, float sliceMs, Handler<> failed) {
    // The routine holds on to its helper, whose members it uses after the waits, even if the
    // caller has let go of it.
    Ref<AddressedInstantiateHelper> keep = this;
    PhaseSink(address, -1, {});
    load = AddressedLoadWrapper::LoadAssetAsync<SceneObject>(address);
    co_await *load;
    // ReleaseInstance has emptied load in that case, so this has to come before load is used.
    if (released) co_return;
    Ref<SceneObject> original = load->Result<SceneObject>();
    if (!original) {
        if (failed != Handler<>()) failed();
        co_return;
    }
    PhaseSink(address, 0, original);

    if (spawn == Spawn::Sliced) {
        Ref<SceneObject> holder = SceneObject::Make("PrefabSpawnHolder", nullptr, false);
        // The lower limit matters for the default of 0, with which SliceSpent would be true at
        // every look.
        co_await CloneInSlices(original, position, rotation, holder->transform, std::max(sliceMs, 1.f), instance);  // it sleeps in there
        if (instance) PhaseSink(address, 1, instance);
        co_await Appear(holder, std::max(sliceMs, 1.f));
        DestroyNow(holder);
    } else {
        if (spawn == Spawn::Async) co_await NextFrame();
        if (released) co_return;
        const float budget = spawn == Spawn::Async ? std::max(sliceMs, 1.f) : INFINITY;
        co_await CloneInSlices(original, position, rotation, nullptr, budget, instance);
        if (instance) PhaseSink(address, 1, instance);
    }
    if (released || !instance) co_return;
    PhaseSink(address, 2, instance);
    callback(instance);
}

Routine AddressedInstantiateHelper::Appear(Ref<SceneObject> holder, float sliceMs) {
    // Asked after each wait, because pieces holds plain pointers that are worth nothing once the
    // copy is gone.
    const auto isGone = [this, &holder] { return released || !holder || !instance; };
    co_await NextFrame();
    if (isGone()) co_return;

    Slice slice(sliceMs);
    std::vector<Piece> pieces;
    std::vector<std::pair<SceneObject*, size_t>> open{{instance.Get(), 0}};
    while (!open.empty()) {
        const auto [object, parent] = open.back();
        open.pop_back();
        const auto& components = object->Components();
        // The root is exempt, as pieces is still empty then. Below it, a lock passes on to every
        // descendant.
        const bool isLocked = !pieces.empty() && (pieces[parent].isLocked || object->tag == "HiddenInLow" ||
                                                  !std::all_of(components.begin(), components.end(),
                                                               [](const Component* component) { return IsScenery(*component); }));
        // The object itself is added right after this, so pieces.size() is already its index: the
        // root's children get 0.
        for (Transform* child : object->transform->Children()) open.emplace_back(child->object, pieces.size());
        pieces.push_back({object, parent, isLocked});
        if (slice.IsSpentAt(pieces.size())) {
            co_await NextFrame();
            if (isGone()) co_return;
            slice.Begin();
        }
    }

    // Backwards, because children stand behind their parents: each piece has heard from all below
    // it before it tells its own parent. One locked leaf thus makes every ancestor impure.
    for (size_t i = pieces.size(); i-- > 1;) {
        pieces[i].isPure &= !pieces[i].isLocked;
        pieces[pieces[i].parent].isPure &= pieces[i].isPure;
    }
    // Goes down from a pure root for as long as there is just one child. If the root's only child
    // holds six objects, both are passed, and the six appear singly instead of all at once.
    for (size_t i = 0; i < pieces.size() && pieces[i].isPure; ++i) {
        pieces[i].isPassed = true;
        if (pieces[i].object->transform->ChildCount() != 1) break;
    }

    std::vector<Ref<SceneObject>> hidden;
    std::deque<SceneObject*> split;
    // An object with five active children is hidden and then split, which hides each child too and
    // makes six steps of waking. One with four stays a single step.
    const auto hide = [&](SceneObject& object) {
        object.SetActive(false);
        hidden.emplace_back(&object);
        if (object.transform->ChildCount() > SplitChildCount) split.push_back(&object);
    };
    for (size_t i = 1; i < pieces.size(); ++i) {
        const Piece &piece = pieces[i], &parent = pieces[piece.parent];
        // Only the topmost pure piece of a branch is hidden here, since what lies below sleeps
        // with it. A piece that is already switched off is left out, or the last loop would switch
        // it on.
        if (!piece.isPassed && piece.isPure && piece.object->IsActiveSelf() && (!parent.isPure || parent.isPassed))
            hide(*piece.object);
        if (slice.IsSpentAt(i)) {
            co_await NextFrame();
            if (isGone()) co_return;
            slice.Begin();
        }
    }
    while (!split.empty()) {
        SceneObject* object = split.front();
        split.pop_front();
        for (Transform* child : object->transform->Children())
            if (child->object->IsActiveSelf()) hide(*child->object);
        if (slice.IsSpent()) {
            co_await NextFrame();
            if (isGone()) co_return;
            slice.Begin();
        }
    }

    instance->transform->SetParent(nullptr);  // it wakes, but for what is hidden
    co_await NextFrame();
    slice.Begin();
    // Parents stand before their split children in this list, so each child appears under a parent
    // that is already switched on.
    for (const Ref<SceneObject>& object : hidden) {
        if (isGone()) co_return;
        if (object) object->SetActive(true);
        if (slice.IsSpent()) {
            co_await NextFrame();
            slice.Begin();
        }
    }
}
