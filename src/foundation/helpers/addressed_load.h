// Assets by address, in later frames.
//
//     picture = AddressedLoadToMemoryHelper<Sprite>(address, Bind<&CarCard::ShowPicture>(this));      // ShowPicture(AssetLoad&)
//     picture.ReleaseInstance();                                                                      // it calls no more
//
//     car = AddressedInstantiateHelper::Begin(address, place, Bind<&Garage::OnCarSpawned>(this));     // OnCarSpawned(Ref<SceneObject>)
#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"

// Where all loads by address begin.
class AddressedLoadWrapper {
public:
    // Hears of loads that come from afar. All content lies beside the program, so there are none.
    [[clang::no_destroy]] static inline constinit Event<Ref<AssetLoad>> OnRemoteOperation;
    static bool IsOperationRemote(const AssetLoad&) { return false; }

    template <class T>
    static Ref<AssetLoad> LoadAssetAsync(std::string address) {
        Ref<AssetLoad> load = Assets::LoadByAddress<T>(std::move(address));
        if (IsOperationRemote(*load)) OnRemoteOperation(load);
        return load;
    }
    static Ref<SceneLoad> LoadSceneAsync(std::string address, SceneMode mode, bool activateOnLoad = true);
};

// One asset, for as long as somebody wants it. A load that fails calls nobody.
template <class T>
class AddressedLoadToMemoryHelper {
public:
    AddressedLoadToMemoryHelper() = default;
    AddressedLoadToMemoryHelper(std::string address, Handler<AssetLoad&> callback)
        : handle(AddressedLoadWrapper::LoadAssetAsync<T>(std::move(address))) {
        handle->OnSucceeded += std::move(callback);
    }
    void ReleaseInstance();

private:
    Ref<AssetLoad> handle;
};
void ReleaseInNextFrame(Ref<AssetLoad> load);  // calls nobody from now on
template <class T>
void AddressedLoadToMemoryHelper<T>::ReleaseInstance() {
    if (handle) ReleaseInNextFrame(std::exchange(handle, nullptr));
}

// One copy of a template. A large one can appear over several frames, so that none of them takes long.
class AddressedInstantiateHelper : public Object {
public:
    enum class Spawn {
        AssetSystem,  // in one piece
        Async,        // copied over several frames, then woken in one
        Sliced        // its scenery piece by piece; what has logic of its own comes first
    };
    static constexpr int SplitChildCount = 4;  // scenery with more children than this appears child by child

    // Hears of every copy: its address, how far it is, and the template or the copy.
    // -1: asked for, 0: the template is there, 1: the copy is made, 2: it is complete
    [[clang::no_destroy]] static inline constinit Event<const std::string&, int, const Ref<SceneObject>&> PhaseSink;

    // Copies to where the transform is now, or to the origin. Calls `failed` when there is no such template.
    static Ref<AddressedInstantiateHelper> Begin(std::string address, const Transform* place, Handler<Ref<SceneObject>> callback,
                                                 Spawn spawn = Spawn::AssetSystem, float sliceMs = 0, Handler<> failed = {});
    void ReleaseInstance();  // ends the copy, also one that is still on its way: it calls nobody any more

    static bool SliceSpent(double began, float budgetMs) { return (Time::Real() - began) * 1000 >= budgetMs; }

private:
    Routine Run(std::string address, Vector3 position, Quaternion rotation, Handler<Ref<SceneObject>> callback, Spawn spawn,
                float sliceMs, Handler<> failed);
    Routine Appear(Ref<SceneObject> holder, float sliceMs);  // of the instance, which it takes out of the holder

    Ref<AssetLoad> load;
    Ref<SceneObject> instance;
    bool released = false;
};
