// Whatever a hook or routine does to any object, itself included, the others go on and nothing is left behind.
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/routines/task.h"
#include "engine/tween/shorthands.h"
#include "support/engine_test.h"

namespace {

List<Ref<SceneObject>> objects;
int depth = 0;

struct Meddler : Component {
    int awakes = 0, starts = 0, enables = 0, disables = 0, ends = 0;
    Ref<SceneObject> friendly;

    void Awake() { EXPECT_EQ(++awakes, 1), Meddle(); }
    void OnEnable() { EXPECT_EQ(++enables, disables + 1), Meddle(); }
    void Start() { EXPECT_EQ(++starts, 1), Meddle(); }
    void FixedUpdate() { Runs(); }
    void Update() { Runs(); }
    void LateUpdate() { Runs(); }
    void OnDisable() { EXPECT_EQ(++disables, enables), Meddle(); }
    void OnDestroy() {
        EXPECT_EQ(++ends, 1);
        EXPECT_EQ(awakes, 1);
        EXPECT_EQ(enables, disables);
        Meddle();
    }
    void OnCollisionEnter(const Collision&) { Meddle(); }
    void OnCollisionStay(const Collision&) { Meddle(); }
    void OnCollisionExit(const Collision&) { Meddle(); }
    void OnTriggerEnter(Collider&) { Meddle(); }
    void OnTriggerExit(Collider&) { Meddle(); }
    void Runs() {
        EXPECT_TRUE(starts == 1 && enables == disables + 1 && ends == 0);
        Meddle();
    }
    Routine Wander() {
        Ref<SceneObject> held = object;
        for (int i = 0; i < 5; ++i) {
            if (Random::Chance(0.5f)) co_await NextFrame();
            else co_await Think();
            Meddle();
        }
    }
    Task<int> Think() {
        for (int i = 0; i < 3; ++i) co_await EndOfFrame();
        // The object may have ended long ago; asking it does no harm.
        if (object->IsActive()) Meddle();
        co_return object->GetAll<Component>().Count() + static_cast<int>(transform->Position().x) + transform->ChildCount();
    }
    void Meddle();
};
DESCRIBE(Meddler) { Field("friendly", &Meddler::friendly); }
struct EarlyMeddler : Meddler {};
DESCRIBE(EarlyMeddler) { Order(-3); }

Ref<SceneObject> Any() { return objects.empty() ? nullptr : objects[static_cast<size_t>(Random::Range(0, objects.Count()))]; }

void Meddler::Meddle() {
    if (depth > 3 || !Random::Chance(0.2f)) return;
    struct Deeper {
        Deeper() { ++depth; }
        ~Deeper() { --depth; }
    } deeper;
    Ref<SceneObject> one = Any(), other = Any();
    if (!one) return;
    Ref<Meddler> part = one->Get<Meddler>();
    switch (Random::Range(0, 18)) {
        case 0: return DestroyNow(one);
        case 1: return DestroyNow(part);
        case 2: return Destroy(one);
        case 3: return DestroyNow(object);
        case 4:
        case 5: return one->SetActive(!one->IsActiveSelf());
        case 6: return part ? part->SetEnabled(!part->IsEnabled()) : void();
        case 7: return one->transform->SetParent(other ? other->transform : nullptr, Random::Chance(0.5f));  // may be refused
        case 8:
            if (objects.size() < 60) objects.push_back(Clone(one, other && Random::Chance(0.5f) ? other->transform : nullptr));
            return;
        case 9: (Random::Chance(0.5f) ? one.Get() : object)->Add<EarlyMeddler>(); return;
        case 10: {
            if (!part || !part->IsObjectActive()) return;
            RunningRoutine routine = part->StartRoutine(part->Wander());
            if (Random::Chance(0.2f)) routine.Stop();
            return;
        }
        case 11: return part ? part->StopAllRoutines() : void();
        case 12: throw std::runtime_error("meddling");
        case 13:
            if (Random::Chance(0.1f)) Scenes::Unload(one->GetScene());
            else if (Random::Chance(0.1f))
                Scenes::LoadNow("Empty", Random::Chance(0.5f) ? SceneMode::Single : SceneMode::Additive);
            else if (Random::Chance(0.1f)) Scenes::KeepAcrossScenes(*object);
            return;
        case 14: return transform->SetParent(other ? other->transform : nullptr);
        case 15: objects.push_back(SceneObject::Make("Child", transform)); return;
        case 16: {
            auto tween = TweenPosition(one->transform, Random::InSphere(), Random::Range(0.f, 0.2f));
            tween->OnComplete += Bind<&Meddler::Meddle>(this);
            return;
        }
        case 17:
            if (Ref<Collider> collider = one->Get<Collider>()) collider->SetTrigger(!collider->IsTrigger());
            else one->Add<BoxCollider>();
            return;
    }
}

struct AnyTimeTest : EngineTest {};

TEST_F(AnyTimeTest, HooksAndRoutinesMayDoAnythingToAnybody) {
    LogCapture log;
    size_t alive = 0;
    for (int seed = 0; seed < 150; ++seed) {
        Random::Seed(seed);
        Scenes::SetActive(Scenes::Create("Meddling"));
        for (int frame = 0; frame < 40; ++frame) {
            std::erase_if(objects, [](const auto& object) { return !object; });
            while (objects.size() < 12) {
                Ref<SceneObject> made = SceneObject::Make("M", nullptr, Random::Chance(0.7f));
                objects.push_back(made);
                if (!made) continue;
                made->transform->SetPosition(Random::InSphere() * 2);
                if (Random::Chance(0.7f)) made->Add<BoxCollider>();
                if (Random::Chance(0.7f)) made->Add<RigidBody>();
                made->Add<Meddler>();
            }
            RunFrames(1);
            for (const Ref<SceneObject>& object : objects)
                if (object) {
                    const Transform* parent = object->transform->Parent();
                    EXPECT_EQ(object->IsActive(), object->IsActiveSelf() && (!parent || parent->object->IsActive()));
                }
        }
        depth = 10;  // from here on nobody meddles
        for (const Ref<SceneObject>& object : std::exchange(objects, {})) DestroyNow(object);
        while (Scenes::Count() > 0) Scenes::Unload(Scenes::At(0));
        Scenes::SetActive(scene = Scenes::Create("Test"));
        RunFrames(8);
        depth = 0;
        ASSERT_EQ(Routines::Count(), 0) << seed;
        if (seed == 0) alive = Lifetimes::Alive();
        ASSERT_LE(Lifetimes::Alive(), alive) << seed;
    }
    for (const std::string& message : log.messages)
        if (message.find("meddling") == message.npos && message.find("its own child") == message.npos &&
            message.find("has ended") == message.npos)
            ADD_FAILURE() << message;
}

}  // namespace
