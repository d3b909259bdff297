// What the content holds: data assets, templates, textures, sounds and whatever else has a loader.
#pragma once

#include "engine/events/event.h"
#include "engine/members/describe.h"
#include "engine/routines/routine.h"

// Data with a name, from a content file or made at run time. The one of a name is the same for everybody, for as long as
// the program runs.
class DataAsset : public Object {
public:
    std::string name;
    std::string DisplayName() const override { return name.empty() ? Object::DisplayName() : name; }
    Copying CopyingRule() const override { return Copying::Shared; }
    virtual void OnLoaded() {}  // its members have been read
};

// One asset on its way in, or there. A load that fails never calls back; its status tells.
class AssetLoad : public Object {
public:
    enum class Status { Loading, Succeeded, Failed, Released };
    Status GetStatus() const { return status; }
    bool IsDone() const { return status != Status::Loading; }
    template <class T = Object>
    Ref<T> Result() const { return result.As<T>(); }
    const std::string& Address() const { return address; }
    void Release();  // it will not call back any more, and no longer keeps the asset
    Event<AssetLoad&> OnSucceeded;
    WaitAwaiter operator co_await() { return Until([self = Ref<AssetLoad>(this)] { return self->IsDone(); }); }

private:
    friend class Assets;
    std::string address;
    const std::type_info* wanted = nullptr;
    Status status = Status::Loading;
    Ref<Object> result;
    int readyInFrame = 0;
};

class Assets {
public:
    // The asset of that name, which is the name of its file; loaded on first use. Empty when there is none.
    template <class T>
    static Ref<T> Load(std::string_view name) {
        return Load(name, typeid(T)).template As<T>();
    }
    static Ref<Object> Load(std::string_view name, const std::type_info& wanted);

    // By address: the name, or a path within the content. It is there in a later frame.
    template <class T = Object>
    static Ref<AssetLoad> LoadByAddress(std::string address) {
        return Begin(std::move(address), typeid(T));
    }
    static bool Exists(std::string_view address);

    // Reads one kind of file, by its ending (".png").
    using Loader = std::function<Ref<Object>(const std::string& path)>;
    struct Registration {
        Registration(std::string ending, const std::type_info& makes, Loader loader);
    };

    // The folders that are searched, the first one first. Each file's name is looked up in all of them.
    static void SetFolders(std::vector<std::string> folders);
    static std::string FileOf(std::string_view name, std::string_view ending);  // empty when there is none
    static std::vector<std::string> Files(std::string_view ending);

    static void Keep(const Ref<Object>& asset, std::string name);  // makes an asset known that code has made
    static int ReleaseUnused();   // lets go of textures, sounds and the like that nobody refers to; answers how many
    static void Continue();       // the frame loop: moves loads on

    // For loaders: others may refer to the asset while it is still being filled.
    static void Announce(const std::string& path, const Ref<Object>& asset);

private:
    static Ref<Object> LoadFile(const std::string& path, const std::type_info& wanted);
    static Ref<AssetLoad> Begin(std::string address, const std::type_info& wanted);
};
