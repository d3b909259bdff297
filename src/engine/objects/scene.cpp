#include "engine/objects/scene.h"

#include "engine/assets/asset.h"
#include "engine/assets/content.h"
#include "engine/core/log.h"
#include "engine/objects/component_index.h"

namespace {
std::vector<Ref<Scene>>& Open() {
    static auto& open = *new std::vector<Ref<Scene>>;
    return open;
}
Ref<Scene>& ActiveOne() {
    static auto& active = *new Ref<Scene>;
    return active;
}
std::vector<Ref<SceneLoad>>& Loads() {
    static auto& loads = *new std::vector<Ref<SceneLoad>>;
    return loads;
}

// Hooks that run meanwhile may make new objects here, but not for ever.
void EndRoots(const Scene& scene) {
    for (int round = 0; round < 20 && !scene.Roots().empty(); ++round)
        for (const Ref<SceneObject>& root : std::vector<Ref<SceneObject>>(scene.Roots().begin(), scene.Roots().end()))
            DestroyNow(root);
    if (!scene.Roots().empty()) LogError("Objects of the scene " + scene.name + " make each other anew whenever they end");
}

// A listener that fails must not leave a scene half begun.
template <class Notice, class... Arguments>
void Tell(Notice& notice, Arguments&... arguments) {
    try {
        notice(arguments...);
    } catch (const std::exception& error) {
        LogError(std::string("A listener to the scenes failed: ") + error.what());
    }
}

std::string FileOf(const std::string& name) { return Assets::FileOf(name, ".scene"); }
}  // namespace

Event<const Ref<Scene>&, SceneMode> Scenes::OnLoaded;
Event<const Ref<Scene>&> Scenes::OnUnloaded;
Event<const Ref<Scene>&, const Ref<Scene>&> Scenes::OnActiveChanged;

const Ref<Scene>& Scenes::Persistent() {
    static const auto& persistent = *new Ref<Scene>([] {
        Ref<Scene> scene = New<Scene>();
        scene->name = "Persistent";
        scene->loaded = true;
        return scene;
    }());
    return persistent;
}

int Scenes::Count() { return static_cast<int>(Open().size()); }
Ref<Scene> Scenes::At(int index) { return index >= 0 && index < Count() ? Open()[static_cast<size_t>(index)] : nullptr; }
Ref<Scene> Scenes::Find(const std::string& name) {
    for (const Ref<Scene>& scene : Open())
        if (scene->name == name) return scene;
    return {};
}

Ref<Scene> Scenes::Active() { return ActiveOne(); }

void Scenes::SetActive(const Ref<Scene>& scene) {
    if (scene == ActiveOne()) return;
    Ref<Scene> old = std::exchange(ActiveOne(), scene);
    Tell(OnActiveChanged, old, scene);
}

Ref<Scene> Scenes::Create(std::string name) {
    Ref<Scene> scene = New<Scene>();
    scene->name = std::move(name);
    scene->loaded = true;
    Open().push_back(scene);
    if (!ActiveOne()) SetActive(scene);
    return scene;
}

bool Scenes::Exists(const std::string& name) { return !FileOf(name).empty(); }

std::string Scenes::NameOf(int index) {
    std::string path = Assets::FileOf("scenes", ".json");
    if (path.empty()) return {};
    const Json list = ReadContentJson(path);
    return index >= 0 && static_cast<size_t>(index) < list.Items().size() ? list.Items()[static_cast<size_t>(index)].AsText() : "";
}

Ref<SceneLoad> Scenes::Load(std::string name, SceneMode mode) {
    Ref<SceneLoad> load = New<SceneLoad>();
    load->name = std::move(name);
    load->mode = mode;
    load->failed = !Exists(load->name);
    if (load->failed) LogError("There is no scene \"" + load->name + "\"");
    else Loads().push_back(load);
    return load;
}
Ref<SceneLoad> Scenes::Load(int index, SceneMode mode) { return Load(NameOf(index), mode); }

Ref<Scene> Scenes::LoadNow(const std::string& name, SceneMode mode) {
    SceneLoad load;
    load.name = name;
    load.mode = mode;
    if (!Exists(name)) throw ContentError("there is no scene \"" + name + "\"");
    Activate(load);
    return load.scene;
}

void Scenes::Continue() {
    auto due = Loads();
    for (const Ref<SceneLoad>& load : due) {
        if (load->progress < 0.9f) load->progress = 0.9f;
        else if (load->allowActivation) Activate(*load);
    }
    std::erase_if(Loads(), [](const Ref<SceneLoad>& load) { return load->done || load->failed; });
}

void Scenes::Activate(SceneLoad& load) {
    Ref<Scene> scene = New<Scene>();
    scene->name = load.name;
    std::vector<SceneObject*> roots = LoadSceneFile(FileOf(load.name), *scene);
    std::vector<Ref<Scene>> old = Open();
    if (load.mode == SceneMode::Single)
        for (const Ref<Scene>& each : old) Unload(each);
    // Who heard of their end may have made objects, while no scene was there for them.
    for (const Ref<Scene>& each : old)
        if (!each->loaded)
            for (SceneObject* root : std::vector(each->roots)) MoveTo(*root, scene);
    scene->loaded = true;
    Open().push_back(scene);
    if (load.mode == SceneMode::Single || !ActiveOne()) SetActive(scene);
    Life::Activate(roots);
    load.scene = scene;
    load.progress = 1;
    load.done = true;
    Tell(OnLoaded, scene, load.mode);
    Tell(load.OnDone, load);
}

bool Scenes::Unload(const std::string& name) {
    Ref<Scene> scene = Find(name);
    Unload(scene);
    return static_cast<bool>(scene);
}

void Scenes::Unload(const Ref<Scene>& scene) {
    if (!scene || !scene->loaded || scene == Persistent()) return;
    Ref<Scene> keep = scene;
    EndRoots(*keep);
    keep->loaded = false;
    std::erase(Open(), keep);
    Tell(OnUnloaded, keep);
    if (ActiveOne() == keep && !Open().empty()) SetActive(Open().front());
    Lifetimes::SweepCycles();
}

void Scenes::KeepAcrossScenes(SceneObject& object) { MoveTo(*object.transform->Root()->object, Persistent()); }

void Scenes::MoveTo(SceneObject& root, const Ref<Scene>& scene) {
    if (root.transform->Parent()) throw std::logic_error(root.name + " has a parent: only whole trees move to another scene");
    if (root.GetScene() == scene.Get()) return;
    if (Scene* old = root.GetScene()) std::erase(old->roots, &root);
    scene->roots.push_back(&root);
    Life::SetScene(root, scene);
}

void Scenes::ForEachRoot(const std::function<void(SceneObject&)>& use) {
    auto scenes = Open();
    scenes.push_back(Persistent());
    for (const Ref<Scene>& scene : scenes)
        for (SceneObject* root : std::vector(scene->roots)) use(*root);
}

std::vector<Component*> Scenes::FindComponents(bool (*isWanted)(Component&), bool inactiveToo) {
    auto scenes = Open();
    scenes.push_back(Persistent());
    std::vector<Component*> found = ComponentIndex::Find(isWanted);
    std::erase_if(found, [&](const Component* component) {
        const SceneObject& object = *component->object;
        return (!inactiveToo && !object.IsActive()) || std::ranges::count(scenes, object.GetScene(), &Ref<Scene>::Get) == 0;
    });
    if (found.size() > 1) ComponentIndex::SortByHierarchy(found, scenes);
    return found;
}

namespace {
void ForEachActive(SceneObject& root, const std::function<void(SceneObject&)>& use) {
    if (!root.IsActive()) return;
    use(root);
    for (Transform* child : root.transform->Children()) ForEachActive(*child->object, use);
}
}  // namespace

Ref<SceneObject> Scenes::FindObject(std::string_view name) {
    Ref<SceneObject> found;
    ForEachRoot([&](SceneObject& root) {
        ForEachActive(root, [&](SceneObject& object) {
            if (!found && object.name == name) found = &object;
        });
    });
    return found;
}

List<Ref<SceneObject>> Scenes::FindAllWithTag(std::string_view tag) {
    List<Ref<SceneObject>> all;
    ForEachRoot([&](SceneObject& root) {
        ForEachActive(root, [&](SceneObject& object) {
            if (object.tag == tag) all.emplace_back(&object);
        });
    });
    return all;
}

Ref<SceneObject> Scenes::FindWithTag(std::string_view tag) {
    List<Ref<SceneObject>> all = FindAllWithTag(tag);
    return all.empty() ? nullptr : all.front();
}

void Scenes::EndAll() {
    Loads().clear();
    for (const Ref<Scene>& scene : std::vector(Open())) Unload(scene);
    ActiveOne() = nullptr;
    EndRoots(*Persistent());
}
