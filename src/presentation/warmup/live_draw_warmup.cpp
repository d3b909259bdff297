#include "career/active_race/active_race_variables_holder.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh_filter.h"
#include "foundation/events/subscriptions.h"
#include "presentation/impacts/impact_fx_system.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/snapshots/photo_booth.h"
#include "presentation/warmup/race_draw_warmup.h"

namespace {

constexpr const char* kQuadName = "RaceDrawWarmup";
constexpr int kPosesAround = 4;

// Seen from both sides, with every part that a vertex can have.
Ref<Mesh> MakeQuad() {
    const Ref<Mesh> quad = New<Mesh>();
    quad->name = kQuadName;
    quad->SetPositions({{-0.5f, -0.5f, 0}, {0.5f, -0.5f, 0}, {0.5f, 0.5f, 0}, {-0.5f, 0.5f, 0}});
    quad->SetNormals(std::vector(4, Vector3{0, 0, -1}));
    quad->SetTangents(std::vector(4, Vector4{1, 0, 0, 1}));
    quad->SetColors(std::vector(4, Color::White()));
    for (const int channel : {0, 1}) quad->SetUvs(channel, {{0, 0, 0, 0}, {1, 0, 0, 0}, {1, 1, 0, 0}, {0, 1, 0, 0}});
    quad->SetPart(0, {0, 2, 1, 0, 3, 2, 0, 1, 2, 0, 2, 3});
    return quad;
}

struct CameraPose {
    Vector3 position;
    Quaternion rotation;
};

// Around the car, and last into the sun.
List<CameraPose> PosesAround(Vector3 target, Vector3 forward) {
    List<CameraPose> poses;
    for (int i = 0; i < kPosesAround; ++i) {
        const Vector3 away = Quaternion::AngleAxis(static_cast<float>(i) * 90 + 45, Vector3::Up()) * forward;
        const Vector3 position = target + away * RaceDrawWarmup::PoseRadius + Vector3::Up() * 0.6f;
        poses.push_back({position, Quaternion::LookRotation(target - position)});
    }
    if (const Light* sun = Light::Sun())
        poses.push_back({target + Vector3::Up(), Quaternion::LookRotation(-sun->transform->Forward())});
    return poses;
}

}  // namespace

// However it ends, the squares and sparks are gone and the camera stands where it stood.
class RaceDrawWarmup::Live {
public:
    explicit Live(WarmupProgress progress) : progress(std::move(progress)) {}
    ~Live() { CleanUp(); }

    bool Collect() {
        try {
            cars = collection.CollectCars();
            listed = collection.CollectList();
        } catch (const std::exception& error) {
            Tell("DRAWWARM live fail at=collect error={0} msg={1}", TypeName(typeid(error)), AsOneWord(error.what()));
            return false;
        }
        collectMs = watch.Elapsed();
        for (int i = 0; i < items.Count(); ++i)
            Tell("DRAWWARM live item i={0} src={1} mat={2} kw={3} layer={4} near={5}", i, items[i].source,
                 AsOneWord(items[i].material->name), MaterialKeywords(*items[i].material), items[i].layer, int{items[i].nearCar});
        return true;
    }

    Routine DrawChunks() {
        for (int first = 0; first < items.Count(); first += perFrame) {
            const int count = std::min(perFrame, items.Count() - first);
            for (int index = first; index < first + count; ++index) Spawn(index);
            RenderCube();
            const WarmupWatch frame;
            co_await NextFrame();
            maxFrameMs = std::max(maxFrameMs, frame.Elapsed());
            Tell("DRAWWARM live chunk={0} items={1} frameMs={2:0.0} first={3}", chunks, count, frame.Elapsed(),
                 items[first].source);
            ClearQuads();
            Report(++chunks);
        }
    }

    Routine ShowPoses() {
        if (!LivePoses || !camera || !car) co_return;
        const Vector3 target = car->Position() + Vector3::Up();
        Attempt("impactFx",
                [&] { fx = ImpactFxSystem::Instance ? ImpactFxSystem::Instance->WarmupEmit(target, car->Right()) : 0; });
        for (const CameraPose& pose : PosesAround(target, car->Forward())) {
            const WarmupWatch held;
            poseHook.Add(Camera::OnBeforeRender, [this, pose](Camera& drawing) {
                if (camera == &drawing) drawing.transform->SetPose(pose.position, pose.rotation);
            });
            for (int frame = 0; frame < PoseFrames; ++frame) co_await NextFrame();
            poseHook.Clear();
            maxFrameMs = std::max(maxFrameMs, held.Elapsed());
            Report(chunks + ++poses);
        }
        if (fx > 0 && ImpactFxSystem::Instance) Tell("DRAWWARM live fx{0}", ImpactFxSystem::Instance->WarmupState());
        CleanUp();
    }

    Routine ShootCard() {
        if (!LiveBooth) co_return;
        const std::function<void()> failed = [this] { ++failures; };
        co_await PhotoBoothWarmup::Run(car, Sink, failed);
        Report(chunks + poses + 1);
    }

    void Finish() {
        RenderCube();
        CleanUp();
        if (progress) progress(1);
        Tell(
            "DRAWWARM live done items={0} cars={1} list={2} instances={3} chunks={4} poses={5} "
            "prefabCars={6} ms={7:0.0} collectMs={8:0.0} maxFrameMs={9:0.0} refl={10} "
            "cam={11} car={12} fx={13} fail={14} per={15} list={16}",
            items.Count(), cars, listed, instances, chunks, poses, collection.prefabCars, watch.Elapsed(), collectMs, maxFrameMs,
            reflection ? 1 : 0, camera ? 1 : 0, car ? 1 : 0, fx, failures, LivePerFrame, AsOneWord(LiveList));
    }

private:
    // Those of one frame stand side by side.
    void Spawn(int index) {
        const Item& item = items[index];
        const float x = static_cast<float>(index % 5 - 2) * 0.3f;
        const int before = spawned.Count();
        Attempt("spawn src=" + item.source, [&] {
            if (camera) MakeInstance(item, *camera->transform, {x, 0, FrontDistance});
            if (item.nearCar && car) MakeInstance(item, *car, {NearCarDistance, x + 1, 0});
            instances += spawned.Count() - before;
        });
    }

    void MakeInstance(const Item& item, Transform& parent, Vector3 position) {
        const Ref<SceneObject> square = spawned.emplace_back(SceneObject::Make(kQuadName, &parent));
        Destroy(square, QuadLifetimeSeconds);
        square->layer = item.layer;
        square->transform->SetLocalPosition(position);
        square->Add<MeshFilter>()->SetSharedMesh(quad);
        const Ref<MeshRenderer> renderer = square->Add<MeshRenderer>();
        renderer->SetSharedMaterials({item.material});
        renderer->renderingLayers = item.renderingLayers;
        renderer->shadowCasting = item.shadows;
        if (!item.crossFade) return;
        const Ref<LodGroup> group = square->Add<LodGroup>();
        group->crossFade = true;
        group->SetLevels({{0.0001f, {renderer}}});
    }

    void RenderCube() {
        if (reflection) Attempt("cube", [this] { reflection->RenderFullCube(); });
    }

    void Attempt(const std::string& what, const std::function<void()>& work) {
        try {
            work();
        } catch (const std::exception& error) {
            ++failures;
            Tell("DRAWWARM live fail at={0} error={1}", what, TypeName(typeid(error)));
        }
    }

    void Report(int stepsDone) const {
        const int steps = (items.Count() + perFrame - 1) / perFrame + (LivePoses ? kPosesAround + 1 : 0) + LiveBooth;
        if (progress) progress(static_cast<float>(stepsDone) / static_cast<float>(steps));
    }

    void ClearQuads() {
        for (const Ref<SceneObject>& square : std::exchange(spawned, {})) DestroyNow(square);
    }

    void ClearSparks() {
        try {
            if (ImpactFxSystem::Instance) ImpactFxSystem::Instance->WarmupClear();
        } catch (const std::exception&) {
            ++failures;
        }
    }

    void CleanUp() {
        poseHook.Clear();
        ClearQuads();
        ClearSparks();
        if (camera) camera->transform->SetPose(cameraWas.position, cameraWas.rotation);
    }

    const WarmupProgress progress;
    const WarmupWatch watch;
    const Ref<Camera> camera = Camera::Main();
    const CameraPose cameraWas = camera ? CameraPose{camera->transform->Position(), camera->transform->Rotation()} : CameraPose();
    const Ref<Transform> car = ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform();
    const Ref<CarRealtimeReflection> reflection = CarRealtimeReflectionSettings::Active;
    const Ref<Mesh> quad = MakeQuad();
    const int perFrame = std::max(LivePerFrame, 1);

    Collection collection;
    const List<Item>& items = collection.items;
    List<Ref<SceneObject>> spawned;
    Subscriptions poseHook{nullptr};  // whoever moves the camera in the frame, the pose holds for its picture

    int cars = 0, listed = 0, chunks = 0, instances = 0, poses = 0, fx = 0, failures = 0;
    double collectMs = 0, maxFrameMs = 0;
};

Routine RaceDrawWarmup::RunLive(WarmupProgress progress, std::function<void(bool)> done) {
    Live live(std::move(progress));
    if (live.Collect()) {
        co_await live.DrawChunks();
        co_await live.ShowPoses();
        co_await live.ShootCard();
        co_await NextFrame();
        live.Finish();
    }
    if (done) done(true);
}
