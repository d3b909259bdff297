#include "bench/loading/object_inventories.h"

#include <malloc.h>

#include "bench/camera_motion_blur_bench.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/all_objects.h"
#include "engine/objects/templates.h"
#include "engine/render/cube_texture.h"
#include "engine/render/loaded_textures.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/quality.h"
#include "engine/text/words.h"
#include "engine/ui/sprite.h"
#include "foundation/graphics/graphics_log.h"
#include "roads/scenery/road_view.h"

namespace {

constexpr size_t kTypeRows = 25, kObjectRows = 40, kTextureRows = 60;

template <class T>
struct Sized {
    int64_t bytes;
    T thing;
};
template <class T>
std::span<const Sized<T>> LargestFirst(std::vector<Sized<T>>& all, size_t most = SIZE_MAX) {
    std::ranges::stable_sort(all, std::greater(), &Sized<T>::bytes);
    return std::span(all).first(std::min(most, all.size()));
}
template <class T>
int64_t SumOf(const std::vector<Sized<T>>& all) {
    return std::accumulate(all.begin(), all.end(), int64_t(), [](int64_t sum, const Sized<T>& each) { return sum + each.bytes; });
}

double InMB(int64_t bytes) { return static_cast<double>(bytes) / (1 << 20); }

// What references keep, and all objects and components of scenes and templates.
void ForEachLoaded(const std::function<void(Object&)>& use) {
    ForEachCounted(use);
    for (const auto& all : {Scenes::FindAll<Transform>(true), Templates::FindAll<Transform>()})
        for (const Ref<Transform>& place : all) {
            use(*place->object);
            for (Component* component : place->object->Components()) use(*component);
        }
}

// As long as nobody has drawn with one, it takes nothing.
int64_t GraphicsBytesOf(const Texture& texture) { return texture.IsInGraphicsMemory() ? texture.Bytes() : 0; }

// In both memories.
int64_t BytesOf(Object& thing) {
    const auto own = static_cast<int64_t>(malloc_usable_size(dynamic_cast<void*>(&thing)));
    if (const auto texture = dynamic_cast<const Texture*>(&thing)) return own + GraphicsBytesOf(*texture);
    if (const auto mesh = dynamic_cast<const Mesh*>(&thing)) return own + mesh->Bytes();
    const auto clip = dynamic_cast<const AudioClip*>(&thing);
    return clip ? own + clip->BytesInMemory() : own;
}

std::string KindOf(const Object& thing) { return Replace(TypeName(typeid(thing)), "(anonymous namespace)::", ""); }

std::string NameOf(const Object& thing) {
    const auto component = dynamic_cast<const Component*>(&thing);
    return component ? component->object->name : thing.DisplayName();
}

std::vector<Sized<const Texture*>> PlainTextures() {
    std::vector<Sized<const Texture*>> textures;
    for (const Texture* texture : LoadedTextures())
        if (!dynamic_cast<const RenderTarget*>(texture)) textures.push_back({GraphicsBytesOf(*texture), texture});
    std::ranges::sort(textures, {}, [](const auto& each) { return each.thing->Id(); });
    return textures;
}

// Assets on their way in, or kept by who asked for them.
OrderedMap<std::string, std::string> LoadsByAddress() {
    OrderedMap<std::string, std::string> loads;
    ForEachCounted([&](Object& thing) {
        const auto load = dynamic_cast<const AssetLoad*>(&thing);
        if (!load) return;
        const std::string name = AsOneWord(load->Address());
        loads["null:" + name] = Format("op=AssetLoad name={0} ref={1}", name, Lifetimes::Of(load)->refs);
    });
    return loads;
}

void LogObjectCounts(int cycle, const std::string& kind) {
    int all = 0, sceneObjects = 0, meshes = 0;
    ForEachLoaded([&](Object& thing) {
        ++all;
        if (dynamic_cast<SceneObject*>(&thing)) ++sceneObjects;
        if (dynamic_cast<Mesh*>(&thing)) ++meshes;
    });
    List<std::string> tracks;  // whole roads, and the stretches that hold a copy of theirs
    for (const Ref<RoadView>& road : Templates::FindAll<RoadView>()) tracks.push_back(road->transform->Root()->object->name);
    BenchLog(
        "LOADINVMOBJ cycle={0} kind={1} objects={2} gameObjects={3} assetGameObjects={4} meshes={5} materials={6} "
        "trackAssets=[{7}]",
        cycle, kind, all, sceneObjects, Templates::FindAll<Transform>().Count(), meshes, Material::Loaded().size(),
        Join(tracks, ","));
}

}  // namespace

void ObjectInventories::TakeRaceBase() {
    raceBase.emplace();
    ForEachLoaded([this](const Object& thing) { raceBase->insert(thing.Id()); });
    for (const Texture* texture : LoadedTextures()) raceBase->insert(texture->Id());
}

void ObjectInventories::LogRace(int cycle, const std::string& arm) {
    const std::unordered_set<uint64_t> base = *std::exchange(raceBase, std::nullopt);
    std::vector<Sized<Object*>> objects;
    std::map<std::string, std::pair<int, int64_t>> types;  // how many, bytes
    ForEachLoaded([&](Object& thing) {
        if (base.contains(thing.Id())) return;
        const int64_t bytes = objects.emplace_back(BytesOf(thing), &thing).bytes;
        auto& [count, sum] = types[KindOf(thing)];
        ++count;
        sum += bytes;
    });
    BenchLog("LOADINV cycle={0} arm={1} newObjects={2} newMB={3:0.0} baseObjects={4} q={5}", cycle, arm, objects.size(),
             InMB(SumOf(objects)), base.size(), AsOneWord(Quality::Current().name));

    std::vector<Sized<std::string>> rows;
    for (const auto& [name, type] : types) rows.push_back({type.second, name});
    for (const auto& [bytes, name] : LargestFirst(rows, kTypeRows))
        BenchLog("LOADINVT type={0} n={1} MB={2:0.00}", name, types[name].first, InMB(bytes));
    for (const auto& [bytes, thing] : LargestFirst(objects, kObjectRows))
        BenchLog("LOADINVO MB={0:0.00} type={1} {2} name={3}", InMB(bytes), KindOf(*thing), Describe(*thing), NameOf(*thing));

    for (const Texture* texture : LoadedTextures()) {
        const auto target = dynamic_cast<const RenderTarget*>(texture);
        if (!target) continue;
        const RenderTarget::Options& options = target->GetOptions();
        BenchLog("LOADINVRT MB={0:0.00} new={1} {2}x{3}x1 dim=Tex2D fmt={4} depth={5} msaa={6} mips={7} created={8} name={9}",
                 InMB(GraphicsBytesOf(*target)), !base.contains(target->Id()), target->Width(), target->Height(),
                 target->Format(), options.depth ? "DepthStencil" : "None", options.samples, options.mips,
                 target->IsInGraphicsMemory(), target->name);
    }
}

void ObjectInventories::LogMenu(int cycle, const std::string& kind) {
    LogObjectCounts(cycle, kind);
    const OrderedMap<std::string, std::string> loads = LoadsByAddress();
    if (menuBase) return LogExtraTextures(cycle, kind, loads);

    const std::vector<Sized<const Texture*>> textures = PlainTextures();
    menuBase.emplace();
    for (const auto& [bytes, texture] : textures) menuBase->textures.insert(texture->Id());
    for (const auto& [key, text] : loads) menuBase->loads.insert(key);
    BenchLog("LOADINVM cycle={0} base textures={1} texMB={2:0.0} ops={3} bundles=0 []", cycle, textures.size(),
             InMB(SumOf(textures)), loads.Count());
}

void ObjectInventories::LogExtraTextures(int cycle, const std::string& kind,
                                         const OrderedMap<std::string, std::string>& loads) const {
    const std::vector<Sized<const Texture*>> textures = PlainTextures();
    const std::map<uint64_t, std::string> users = TextureUsers();
    std::vector<Sized<const Texture*>> extra, unused;
    for (const Sized<const Texture*>& each : textures) {
        if (menuBase->textures.contains(each.thing->Id())) continue;
        extra.push_back(each);
        if (!users.contains(each.thing->Id())) unused.push_back(each);
    }
    const size_t goneFromBase = menuBase->textures.size() - (textures.size() - extra.size());
    BenchLog(
        "LOADINVM cycle={0} kind={1} textures={2} texMB={3:0.0} extra={4} extraMB={5:0.0} goneFromBase={6} ops={7} bundles=0 "
        "newBundles=[]",
        cycle, kind, textures.size(), InMB(SumOf(textures)), extra.size(), InMB(SumOf(extra)), goneFromBase, loads.Count());
    BenchLog("LOADINVM cycle={0} extraWithoutLiveUser={1} MB={2:0.0}", cycle, unused.size(), InMB(SumOf(unused)));
    for (const auto& [bytes, texture] : LargestFirst(extra, kTextureRows)) {
        const auto user = users.find(texture->Id());
        BenchLog("LOADINVMT MB={0:0.00} {1} name={2} users={3}", InMB(bytes), Describe(*texture), AsOneWord(texture->name),
                 user == users.end() ? "-" : user->second);
    }
    for (const auto& [key, text] : loads)
        if (!menuBase->loads.contains(key)) BenchLog("LOADINVMOP {0} key={1}", text, key);
}

std::map<uint64_t, std::string> ObjectInventories::TextureUsers() {
    constexpr int kMostUsers = 3;
    std::map<uint64_t, std::string> users;
    const auto add = [&](const Ref<Texture>& texture, const std::string& user) {
        if (!texture) return;
        std::string& text = users[texture.Id()];
        if (text.empty()) text = user;
        else if (std::ranges::count(text, '|') < kMostUsers - 1 && !Contains(text, user)) text += "|" + user;
    };
    for (const Ref<Material>& material : Material::Loaded())
        for (const auto& [property, texture] : material->Textures()) add(texture, "mat:" + AsOneWord(material->name));
    ForEachCounted([&](Object& thing) {
        if (const auto sprite = dynamic_cast<const Sprite*>(&thing)) add(sprite->texture, "sprite:" + AsOneWord(sprite->name));
    });
    return users;
}

std::string ObjectInventories::Describe(const Object& thing) {
    if (const auto texture = dynamic_cast<const Texture*>(&thing))
        return Format("{0}x{1} fmt={2} mips={3}", texture->Width(), texture->Height(), texture->Format(), texture->MipCount());
    if (const auto mesh = dynamic_cast<const Mesh*>(&thing)) return Format("verts={0}", mesh->VertexCount());
    if (const auto clip = dynamic_cast<const AudioClip*>(&thing))
        return Format("len={0:0.0}s load={1}", clip->Seconds(), clip->IsDataLoaded() ? "Loaded" : "Unloaded");
    return {};
}
