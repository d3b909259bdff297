/*
 * Finds content by name, loads each file with a loader that suits the wanted class and remembers
 * the result. SetFolders builds the index and has to run before files can be found. Load looks
 * among things made by code first, then takes the indexed files through LoadFile, and As turns
 * what it gets into the wanted class. Loads by address wait in a queue that Begin fills and
 * Continue works off in a later frame.
 */
#include "engine/assets/asset.h"

#include <filesystem>

#include "engine/assets/content.h"
#include "engine/assets/recipe.h"
#include "engine/core/log.h"
#include "engine/time/clock.h"

namespace fs = std::filesystem;

DESCRIBE(DataAsset) {}

namespace {

struct KnownLoader {
    std::string ending;
    const std::type_info* makes;
    Assets::Loader load;
};
std::vector<KnownLoader>& Loaders() {
    // Made on first use, so that a static Registration in another source file can run before this
    // file's statics exist. It is never deleted, so the order of destruction at exit does not
    // matter.
    static auto& loaders = *new std::vector<KnownLoader>;
    return loaders;
}

std::vector<std::string> folders;
// A file ui/Coin.png below a content folder stands here twice, as "Coin" and as "ui/Coin". Equal
// keys keep the order of entry, which makes an earlier folder win.
std::multimap<std::string, std::string, std::less<>> files;  // by name without ending, and by path within the content

// What has been loaded, by its file; and what code has made, by its name.
auto& LoadedFrom() {
    static auto& loaded = *new std::map<std::string, Ref<Object>, std::less<>>;
    return loaded;
}
auto& Made() {
    static auto& made = *new std::map<std::string, Ref<Object>, std::less<>>;
    return made;
}
std::vector<Ref<AssetLoad>>& Loads() {
    static auto& loads = *new std::vector<Ref<AssetLoad>>;
    return loads;
}

bool IsOf(const Object& asset, const std::type_info& wanted) {
    return wanted == typeid(Object) || ClassTable::Of(asset).IsA(wanted);
}

// Whether a thing made as one class may turn out to be of the other.
bool IsOfOneLine(const std::type_info& made, const std::type_info& wanted) {
    return wanted == typeid(Object) || ClassTable::Of(made).IsA(wanted) || ClassTable::Of(wanted).IsA(made);
}

// A template is asked for as an object or as one of its root's components.
Ref<Object> As(const Ref<Object>& asset, const std::type_info& wanted) {
    const Ref<Recipe> recipe = asset.As<Recipe>();
    // A recipe stands for its product unless the recipe's own class is asked for; a request for
    // plain Object gets the product too.
    if (recipe && (wanted == typeid(Object) || !IsOf(*recipe, wanted))) return As(recipe->Product(), wanted);
    if (IsOf(*asset, wanted)) return asset;
    if (Ref<SceneObject> root = asset.As<SceneObject>())
        for (Component* component : root->Components())
            if (IsOf(*component, wanted)) return component;
    return {};
}

}  // namespace

Assets::Registration::Registration(std::string ending, const std::type_info& makes, Loader loader) {
    Loaders().push_back({std::move(ending), &makes, std::move(loader)});
}

static const Assets::Registration json(".json", typeid(Object), LoadContentFile);

void Assets::SetFolders(std::vector<std::string> next) {
    folders = std::move(next);
    files.clear();
    for (const std::string& folder : folders) {
        std::error_code error;
        std::vector<fs::path> found;
        for (auto& entry : fs::recursive_directory_iterator(folder, error))
            if (entry.is_regular_file()) found.push_back(entry.path());
        // Directories are listed in no fixed order; sorting settles which of several files with
        // one stem is tried first.
        std::sort(found.begin(), found.end());
        // Names with their endings must be unique within one folder: Coin.png and Coin.json may
        // stand together, two Coin.png in different subfolders may not. The map starts anew for
        // each folder, so a later folder may repeat a name.
        std::map<fs::path, const fs::path*> byName;
        for (const fs::path& path : found) {
            if (auto [first, isNew] = byName.emplace(path.filename(), &path); !isNew)
                throw ContentError(path.string() + " has the same name as " + first->second->string());
            files.emplace(path.stem().string(), path.string());
            files.emplace(path.lexically_relative(folder).replace_extension().generic_string(), path.string());
        }
    }
}

std::string Assets::FileOf(std::string_view name, std::string_view ending) {
    for (auto [at, end] = files.equal_range(name); at != end; ++at)
        if (at->second.ends_with(ending)) return at->second;
    return {};
}

std::vector<std::string> Assets::Files(std::string_view ending) {
    // A set, since each file is indexed under two keys and would otherwise be listed twice.
    std::set<std::string> all;
    for (const auto& [name, path] : files)
        if (path.ends_with(ending)) all.insert(path);
    return {all.begin(), all.end()};
}

bool Assets::Exists(std::string_view address) {
    return files.contains(address) || Made().contains(address);
}

// Candidates are tried in index order until one yields the wanted class, so with Coin.png and
// Coin.json the class decides. A thing made by code hides files only when it suits that class.
Ref<Object> Assets::Load(std::string_view name, const std::type_info& wanted) {
    if (auto made = Made().find(name); made != Made().end())
        if (Ref<Object> asset = As(made->second, wanted)) return asset;
    for (auto [at, end] = files.equal_range(name); at != end; ++at) {
        Ref<Object> asset = LoadFile(at->second, wanted);
        if (asset)
            if (Ref<Object> found = As(asset, wanted)) return found;
    }
    return {};
}

Ref<Object> Assets::LoadFile(const std::string& path, const std::type_info& wanted) {
    // Returned whatever class is wanted; Load sorts that out with As. The asset may be merely
    // announced and still being filled, which is what ends the recursion when assets refer to each
    // other in a circle.
    if (auto known = LoadedFrom().find(path); known != LoadedFrom().end() && known->second) return known->second;
    for (const KnownLoader& loader : Loaders()) {
        bool fits = *loader.makes == typeid(Object) || IsOfOneLine(*loader.makes, wanted);
        if (!fits || !path.ends_with(loader.ending)) continue;
        Ref<Object> asset;
        try {
            asset = loader.load(path);
        } catch (...) {
            // Otherwise a later request would be given the half-filled asset instead of a new
            // attempt.
            LoadedFrom().erase(path);  // it may have been announced
            throw;
        }
        if (!asset) continue;
        LoadedFrom()[path] = asset;
        try {
            if (auto data = asset.As<DataAsset>()) data->OnLoaded();
        } catch (const std::invalid_argument& error) {
            throw ContentError(path + ": " + error.what());
        }
        return asset;
    }
    return {};
}

void Assets::Announce(const std::string& path, const Ref<Object>& asset) {
    Ref<Object>& known = LoadedFrom()[path];
    if (!known || asset->CopyingRule() != Object::Copying::Tree) known = asset;  // a template ends only by hand
}
void Assets::Keep(const Ref<Object>& asset, std::string name) { Made()[std::move(name)] = asset; }

int Assets::ReleaseUnused() {
    return static_cast<int>(std::erase_if(LoadedFrom(), [](const auto& loaded) {
        const auto& [path, asset] = loaded;
        if (path.ends_with(".json")) return false;  // data assets hold state, and templates are quickly wanted again
        // The one reference is the map's own.
        return !asset || Lifetimes::Of(asset.Get())->refs == 1;
    }));
}

// --- by address ---

void AssetLoad::Release() {
    status = Status::Released;
    OnSucceeded.Clear();
    result = nullptr;
}

Ref<AssetLoad> Assets::Begin(std::string address, const std::type_info& wanted) {
    Ref<AssetLoad> load = New<AssetLoad>();
    load->address = std::move(address);
    load->wanted = &wanted;
    // Not ready in the frame it was begun, so the caller can still add a listener to OnSucceeded.
    load->readyInFrame = Time::Frame() + 1;
    Loads().push_back(load);
    return load;
}

void Assets::Continue() {
    // The list is taken out first: a load begun by a listener goes into the new list and does not
    // disturb this loop.
    auto due = std::exchange(Loads(), {});
    for (const Ref<AssetLoad>& load : due) {
        if (load->status != AssetLoad::Status::Loading) continue;
        if (Time::Frame() < load->readyInFrame) {
            Loads().push_back(load);
            continue;
        }
        load->result = Load(load->address, *load->wanted);
        load->status = load->result ? AssetLoad::Status::Succeeded : AssetLoad::Status::Failed;
        if (!load->result) {
            LogWarning("There is no asset \"" + load->address + "\"");
            continue;
        }
        try {
            load->OnSucceeded(*load);
        } catch (const std::exception& error) {
            LogError("A listener for the asset " + load->address + " failed: " + error.what());
        }
    }
}
