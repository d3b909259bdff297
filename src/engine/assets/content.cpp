/*
 * Turns JSON files into data assets, templates or the objects of a scene. A ContentFile first
 * makes everything the file describes, noting ids and which JSON belongs to which component, and
 * then FillAll or the class table reads the members. While members are read, the reader gets at
 * other things through ById, Asset and MadeFor, and Asset may start a nested ContentFile for
 * another file. The layer functions at the end answer from the content file "layers".
 */
#include "engine/assets/content.h"

#include <fstream>
#include <sstream>

#include "engine/assets/asset.h"
#include "engine/core/log.h"

namespace {

std::string NameOfFile(const std::string& path) {
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, the start of the path. For
    // "ui/Shop.json" begin is 3 and the dot is at 7, which leaves the four letters "Shop".
    size_t begin = path.rfind('/') + 1;
    return path.substr(begin, path.rfind('.') - begin);
}

// Members of an object that are not its components'.
constexpr std::string_view kObjectMembers[] = {"name", "id", "active", "tag", "layer", "position", "rotation", "scale",
                                               "rect", "components", "children", "template", "within", "set"};

// Templates on their way in: those whose objects are being made, and then those whose members are being read.
std::vector<std::string> beingMade;
// Both lists are shared by all ContentFiles, because reading one template can load another, and
// the inner one has to see what is under way further out.
std::vector<const Object*> beingFilled;

// Takes its entry off again when the scope is left, also by an exception, so a failed file does
// not stay listed as under way.
template <class Things, class Thing>
struct Among {
    Among(Things& things, Thing thing) : things(things) { things.push_back(std::move(thing)); }
    ~Among() { things.pop_back(); }
    Things& things;
};

// One file. Everything in it is made first and filled then, so that references can point anywhere in it.
class ContentFile : public ContentScope {
public:
    explicit ContentFile(const std::string& path) : path(path), json(ReadContentJson(path)) {}
    ContentFile(const std::string& name, Json json) : path(name + ".json"), json(std::move(json)), isFile(false) {}

    Ref<Object> Load() {
        return Checked([&]() -> Ref<Object> {
            if (json.Has("kind") && !json.Has("components") && !json.Has("children")) return LoadAsset();
            SceneObject* root = MakeTemplate();
            if (root->name.empty()) root->name = NameOfFile(path);
            if (isFile) Assets::Announce(path, root);  // templates may refer to each other in a circle
            Among filling(beingFilled, static_cast<const Object*>(root));
            FillAll();
            return root;
        });
    }

    std::vector<SceneObject*> LoadObjects(Scene& scene) {
        return Checked([&] {
            for (const Json& object : json["objects"].Items()) Make(object, nullptr, &scene);
            FillAll();
            return roots;
        });
    }

    // An id that matches as a whole wins, even with a slash in it. Otherwise "shop/Buy/Label"
    // means the object "Buy/Label" below the one with the id "shop". An unknown id is an error,
    // but a path that leads nowhere gives an empty list. An object is listed before its
    // components, so that the caller can choose the one that suits the reference.
    std::vector<Object*> ById(const std::string& id, int line) override {
        const size_t slash = byId.contains(id) ? id.npos : id.find('/');
        auto found = byId.find(id.substr(0, slash));
        if (found == byId.end()) throw JsonError("nothing in this file has the id \"" + id + "\"", line);
        Ref<Object> thing = found->second;
        if (slash != id.npos) {
            const Transform* below = thing.As<SceneObject>() ? thing.As<SceneObject>()->transform->Find(id.substr(slash + 1)) : nullptr;
            if (!below) return {};
            thing = below->object;
        }
        std::vector<Object*> all = {thing.Get()};
        if (auto object = thing.As<SceneObject>())
            for (Component* component : object->Components()) all.push_back(component);
        return all;
    }

    Ref<Object> Asset(const std::string& name, const std::type_info& wanted, int line) override {
        if (Ref<Object> asset = Assets::Load(name, wanted)) return asset;
        throw JsonError("there is no asset \"" + name + "\" of the class " + ClassTable::Of(wanted).Name(), line);
    }

    // Found by the address of the JSON value, not by its content. Null means that nothing was made
    // for it beforehand.
    Object* MadeFor(const Json& value) override {
        auto found = made.find(&value);
        return found == made.end() ? nullptr : found->second.Get();
    }

private:
    struct Filling {
        Component* component;
        const Json* from;
    };
    struct Override {
        SceneObject* root;
        const Json::Member* member;
    };

    // Runs a load and ends the roots made so far if it fails. A JsonError is caught ahead of the
    // general case because it knows its line, giving "path:12: problem". A FatalError goes on
    // unchanged, so the message still names the file that was at fault.
    template <class Load>
    auto Checked(Load load) -> decltype(load()) {
        try {
            return load();
        } catch (const JsonError& error) {
            Break(":" + std::to_string(error.line) + ": " + error.what());
        } catch (const std::exception& error) {
            Break(std::string(": ") + error.what());
        } catch (const FatalError&) {  // in a file that this one needs
            EndRoots();
            throw;
        }
    }
    [[noreturn]] void Break(const std::string& problem) {
        EndRoots();
        throw ContentError(path + problem);
    }
    void EndRoots() {
        for (SceneObject* root : roots) Life::End(*root);
    }

    Ref<Object> LoadAsset() {
        const ClassTable& table = ClassNamed(json["kind"]);
        Ref<Object> asset = table.Make();
        // Has to come before the members are read and before others can see the asset through
        // Announce.
        if (auto data = asset.As<DataAsset>()) data->name = NameOfFile(path);
        if (isFile) Assets::Announce(path, asset);  // assets may refer to each other in a circle
        MakeThings(json);
        Reading by{Dialect::Content, this};
        table.Read(Whole(asset.Get()), json, by);
        return asset;
    }

    static const ClassTable& ClassNamed(const Json& kind) {
        const ClassTable* table = ClassTable::ByName(kind.AsText());
        if (!table) throw JsonError("there is no class \"" + kind.AsText() + "\"", kind.Line());
        if (table->IsAbstract()) throw JsonError(table->Name() + " is abstract", kind.Line());
        return *table;
    }

    void Remember(const Json& from, Object* thing) {
        // Of two equal ids the first one made counts, since emplace leaves an existing entry
        // alone. An id that is not text is not noted.
        if (const Json* id = from.Find("id"))
            if (id->IsText()) byId.emplace(id->AsText(), thing);
    }

    // Plain things that others may refer to stand inside members, with an id and the name of their class.
    void MakeThings(const Json& within) {
        if (within.IsArray())
            for (const Json& item : within.Items()) MakeThings(item);
        if (!within.IsObject()) return;
        for (const Json::Member& member : within.Members()) {
            if (member.value.IsObject() && member.value.Has("id") && member.value.Has("kind")) MakeThing(member.value);
            if (member.value.IsArray())
                for (const Json& item : member.value.Items())
                    if (item.IsObject() && item.Has("id") && item.Has("kind")) MakeThing(item);
            MakeThings(member.value);
        }
    }
    void MakeThing(const Json& from) {
        const ClassTable& table = ClassNamed(from["kind"]);
        // Components need an object to sit on, so they are made by Make and not here.
        if (table.IsA(typeid(Component))) return;
        Ref<Object> thing = table.Make();
        // Kept under its JSON value for MadeFor and under its id for ById, so that both lead to
        // the same object.
        made[&from] = thing;
        Remember(from, thing.Get());
    }

    // Catches templates that place each other. If A places B and B places A, A is not announced
    // yet, so it is loaded a second time and its path is found in beingMade. The entry goes before
    // filling starts: from then on, references back to A are allowed.
    SceneObject* MakeTemplate() {
        if (std::find(beingMade.begin(), beingMade.end(), path) != beingMade.end())
            throw JsonError("the template contains itself", json.Line());
        Among making(beingMade, path);
        return Make(json, nullptr, nullptr);
    }

    SceneObject* Make(const Json& from, Transform* parent, Scene* scene) {
        for (const Json::Member& member : from.Members())
            if (std::find(std::begin(kObjectMembers), std::end(kObjectMembers), member.name) == std::end(kObjectMembers))
                throw JsonError('"' + member.name + "\": an object has no such member", member.value.Line());

        SceneObject* object;
        if (const Json* name = from.Find("template")) {
            Ref<SceneObject> original = Assets::Load<SceneObject>(name->AsText());
            if (!original) throw JsonError("there is no template \"" + name->AsText() + "\"", name->Line());
            // Such an original is announced, but its members are still being read further up the
            // call chain; a copy taken now would lack them.
            if (std::find(beingFilled.begin(), beingFilled.end(), original.Get()) != beingFilled.end())
                throw JsonError("the template \"" + name->AsText() + "\" refers to this one, which contains it", name->Line());
            Copies by;
            object = Life::Copy(*original, parent, scene, by);
        } else {
            object = Life::Begin("", parent, scene, from.Has("rect") ? ClassTable::ByName("RectTransform") : nullptr);
        }
        if (!parent) roots.push_back(object);
        // Without an entry in the file, the name and tag that a copy brought from its template
        // stay.
        object->name = from.Get("name", object->name.c_str());
        object->tag = from.Get("tag", object->tag.c_str());
        if (const Json* active = from.Find("active")) Life::SetActiveSelf(*object, active->AsBool());
        if (const Json* layer = from.Find("layer")) object->layer = LayerFrom(*layer);
        Remember(from, object);
        if (const Json* rect = from.Find("rect")) {
            fillings.push_back({object->transform, rect});
            Remember(*rect, object->transform);
        }
        ReadPlace(*object->transform, from);

        if (const Json* components = from.Find("components"))
            for (const Json& component : components->Items()) {
                const Json* kind = component.Find("kind");
                if (!kind) throw JsonError("a component needs a \"kind\"", component.Line());
                const ClassTable& table = ClassNamed(*kind);
                if (!table.IsA(typeid(Component))) throw JsonError(table.Name() + " is no component", kind->Line());
                // A placed template's own component of that class is changed, not doubled.
                Component* there = nullptr;
                // Only exactly the same class counts, not a derived one, and the last match is
                // taken.
                if (from.Has("template"))
                    for (Component* own : object->Components())
                        if (&own->Table() == &table) there = own;
                fillings.push_back({there ? there : Add(*object, table, component.Line()), &component});
                Remember(component, fillings.back().component);
                MakeThings(component);
            }
        // The parent is looked up just before each child is made, so "within" can name an object
        // inside the placed template or a child listed earlier.
        if (const Json* children = from.Find("children"))
            for (const Json& child : children->Items()) Make(child, ParentOf(child, *object->transform), scene);
        // Noted after the children's own sets, so in FillAll an outer object's entry is applied
        // later and wins over an inner one.
        if (const Json* set = from.Find("set"))
            for (const Json::Member& member : set->Members()) overrides.push_back({object, &member});
        return object;
    }

    static Component* Add(SceneObject& object, const ClassTable& table, int line) {
        try {
            return Life::AddSleeping(object, table);
        } catch (const std::logic_error& error) {  // the object does not suit it
            throw JsonError(error.what(), line);
        }
    }

    static Transform* ParentOf(const Json& child, Transform& above) {
        const Json* within = child.Find("within");
        Transform* parent = within ? above.Find(within->AsText()) : &above;
        if (!parent) throw JsonError('"' + within->AsText() + "\": there is no such object to be within", within->Line());
        return parent;
    }

    static int LayerFrom(const Json& layer) {
        if (!layer.IsText()) return static_cast<int>(layer.AsInteger());
        // LayerNamed answers 0 both for layer 0 and for an unknown name. With {"ground": 0,
        // "water": 4}, "water" gives 4, "ground" gives 0 and passes because it is the name of
        // layer 0, and "watr" also gives 0 but is refused.
        int number = LayerNamed(layer.AsText());
        if (number == 0 && layer.AsText() != LayerName(0)) throw JsonError("there is no layer \"" + layer.AsText() + "\"", layer.Line());
        return number;
    }

    void ReadPlace(Transform& transform, const Json& from) {
        Reading by{Dialect::Content, this};
        for (const char* name : {"position", "rotation", "scale"})
            if (const Json* value = from.Find(name)) {
                // A single number scales all three axes alike: 2 becomes (2, 2, 2). Of the three
                // names only "scale" begins with an s.
                if (name[0] == 's' && value->IsNumber()) transform.SetLocalScale(Vector3::One() * static_cast<float>(value->AsNumber()));
                else transform.Table().ReadMember(Whole(&transform), *transform.Table().Find(name), *value, by);
            }
    }

    // The order matters. Members come first, then the overrides, which therefore win over them,
    // and last the search for children, which only fills references that are still empty.
    void FillAll() {
        Reading by{Dialect::Content, this};
        for (const Filling& filling : fillings) {
            if (const Json* enabled = filling.from->Find("enabled")) filling.component->SetEnabled(enabled->AsBool());
            filling.component->Table().Read(Whole(filling.component), *filling.from, by);
        }
        for (const Override& override : overrides) Apply(override, by);
        for (const Filling& filling : fillings) TakeChildren(*filling.component, *filling.from);
    }

    // "Buy/Label.text": the object below, and the member of whichever of its components has it.
    void Apply(const Override& override, Reading& by) {
        const std::string& path = override.member->name;
        const Json& value = override.member->value;
        // The last dot divides, so "Buy/Label.text" is the member "text" of "Buy/Label", and a
        // plain "text" belongs to the placed object itself.
        size_t dot = path.rfind('.');
        std::string member = dot == path.npos ? path : path.substr(dot + 1);
        std::string below = dot == path.npos ? "" : path.substr(0, dot);
        Transform* at = below.empty() ? override.root->transform : override.root->transform->Find(below);
        if (!at) throw JsonError('"' + path + "\": the template has no such object", value.Line());
        SceneObject& object = *at->object;
        // These four belong to the object and are taken first, so a component's member of the same
        // name cannot be reached from here.
        if (member == "active") return Life::SetActiveSelf(object, value.AsBool());
        if (member == "name") return void(object.name = value.AsText());
        if (member == "tag") return void(object.tag = value.AsText());
        if (member == "layer") return void(object.layer = LayerFrom(value));
        for (size_t i = object.Components().size(); i-- > 0;) {  // the transform last
            Component* component = object.Components()[i];
            if (const Member* found = component->Table().Find(member))
                return component->Table().ReadMember(Whole(component), *found, value, by);
        }
        throw JsonError('"' + path + "\": the object has no component with such a member", value.Line());
    }

    // Only the first letter may differ in case: the member "label" finds the child "Label" but not
    // "LABEL". The size check comes first so that there is a letter to look at.
    static bool SameName(std::string_view member, std::string_view child) {
        return member.size() == child.size() && !member.empty() &&
               std::tolower(static_cast<unsigned char>(member[0])) == std::tolower(static_cast<unsigned char>(child[0])) &&
               member.substr(1) == child.substr(1);
    }
    // Direct children go before deeper ones. After that each branch is searched to its end before
    // the next, so a deep match in the first branch beats a nearer one in the second.
    static Transform* ChildNamed(const Transform& within, std::string_view name) {
        for (Transform* child : within.Children())
            if (SameName(name, child->object->name)) return child;
        for (Transform* child : within.Children())
            if (Transform* found = ChildNamed(*child, name)) return found;
        return nullptr;
    }

    static void TakeChildren(Component& component, const Json& from) {
        for (const Member& member : component.Table().Members()) {
            auto reference = dynamic_cast<const ReferenceValue*>(member.type);
            // A member that the file mentions is left as it is, even when it was given as empty on
            // purpose. One with an accessor is not handled by its offset.
            if (!reference || member.accessor || from.Has(member.name)) continue;
            void* place = static_cast<char*>(Whole(&component)) + member.offset;
            // Already set, by an override or by the template it was copied from.
            if (*static_cast<const RefBase*>(place)) continue;
            const Transform* child = ChildNamed(*component.transform, member.name);
            // Set answers whether the thing suits the reference. The child object is tried first,
            // then its components in order.
            if (!child || reference->Set(place, child->object)) continue;
            for (Component* candidate : child->object->Components())
                if (reference->Set(place, candidate)) break;
        }
    }

    std::string path;
    // Must stay unchanged while the file is loaded: made, fillings and overrides hold pointers
    // into it.
    Json json;
    bool isFile = true;
    std::vector<SceneObject*> roots;
    std::map<std::string, Ref<Object>> byId;
    std::unordered_map<const Json*, Ref<Object>> made;
    std::vector<Filling> fillings;
    std::vector<Override> overrides;
};

}  // namespace

Json ReadContentJson(const std::string& path) {
    // 64 << 20 is 67,108,864 bytes. Reading goes on in blocks of 65,536 until the text exceeds
    // this, so at most one block too many is held.
    constexpr size_t kMostBytes = 64 << 20;  // a device such as /dev/zero has no end
    std::ifstream file(path, std::ios::binary);
    std::string text;
    for (char block[1 << 16]; text.size() <= kMostBytes && (file.read(block, sizeof block) || file.gcount() > 0);)
        text.append(block, static_cast<size_t>(file.gcount()));
    // The end of the file also sets the fail state, so only bad() tells a real reading error. An
    // empty file is refused just like a missing one.
    if (text.empty() || file.bad()) throw ContentError(path + " cannot be read");
    if (text.size() > kMostBytes) throw ContentError(path + " is too large");
    // Parsing runs while a ContentFile is being constructed, before Checked can help, so path and
    // line are added here.
    try {
        return Json::Parse(text, {.comments = true});
    } catch (const JsonError& error) {
        throw ContentError(path + ":" + std::to_string(error.line) + ": " + error.what());
    }
}

Ref<Object> LoadContentFile(const std::string& path) { return ContentFile(path).Load(); }

Ref<Object> MakeContent(Json json, const std::string& name) {
    Ref<Object> made = ContentFile(name, std::move(json)).Load();
    // For files Assets::LoadFile does this; content made from memory does not pass through there.
    if (auto data = made.As<DataAsset>()) data->OnLoaded();
    return made;
}

std::vector<SceneObject*> LoadSceneFile(const std::string& path, Scene& scene) { return ContentFile(path).LoadObjects(scene); }

std::vector<EmptyReferenceIn> EmptyReferences(const SceneObject& root) {
    std::vector<EmptyReferenceIn> all;
    for (const Ref<Component>& component : root.GetAllInChildren<Component>(true))
        for (const Member& member : component->Table().Members()) {
            // Only references that must not be empty are reported, and only those stored directly
            // in the component.
            if (!member.type->IsReference() || member.mayBeEmpty || member.accessor) continue;
            auto place = static_cast<const char*>(Whole(component.Get())) + member.offset;
            if (!*reinterpret_cast<const RefBase*>(place)) all.push_back({component->DisplayName(), member.name});
        }
    return all;
}

namespace {
// Read once, on first use, and then kept for the whole run. The content folders must be set before
// that, or the layers stay empty.
const Json& Layers() {
    static const Json layers = [] {
        std::string path = Assets::FileOf("layers", ".json");
        return path.empty() ? Json(Json::Object()) : ReadContentJson(path);
    }();
    return layers;
}
}  // namespace

int LayerNamed(std::string_view name) { return Layers().Get(name, 0); }

std::string LayerName(int layer) {
    for (const Json::Member& member : Layers().Members())
        if (member.value.AsInteger() == layer) return member.name;
    return {};
}

// With "ground" as 0 and "water" as 4 the mask is 1 + 16 = 17. Unknown names add nothing. Layer
// numbers must lie between 0 and 31 for the shift.
uint32_t LayerMask(std::initializer_list<std::string_view> names) {
    uint32_t mask = 0;
    for (std::string_view name : names)
        if (const Json* layer = Layers().Find(name)) mask |= 1u << layer->AsInteger();
    return mask;
}
