// ./play --preview NAME: one template in daylight, turning before a camera; a turn takes eight seconds.
#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/objects/life.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/time/clock.h"

namespace {

Ref<Camera> turning;
std::vector<Ref<const Renderer>> shown;

Ref<SceneObject> Place(const char* name) {
    Ref<SceneObject> original = Assets::Load<SceneObject>(name);
    return original ? Clone(original) : nullptr;
}

// Steps in only when a preview is asked for, no main camera exists and something can be drawn.
void BeginPreview() {
    if (Program::GetOptions().preview.empty() || Camera::Main() || Renderer::All().empty()) return;
    if (!Light::Sun()) Place("Daylight");
    float floor = std::numeric_limits<float>::max();
    // The shapes are gathered before the ground is placed; otherwise the 200-fold plane would
    // count as shown and push the camera far away.
    for (Renderer* renderer : Renderer::All()) {
        if (!dynamic_cast<MeshRenderer*>(renderer)) continue;
        shown.push_back(renderer);
        floor = std::min(floor, renderer->GetBounds().Low().y);
    }
    // With no mesh the floor would still be the largest float.
    if (shown.empty()) floor = 0;
    if (Ref<SceneObject> ground = Place("Plane")) {
        ground->transform->SetPosition({0, floor, 0});
        ground->transform->SetLocalScale({200, 1, 200});
        ground->Get<Renderer>()->SetOwnColor(Color{0.42f, 0.42f, 0.41f, 1});
    }
    Ref<SceneObject> camera = Place("Camera");
    if (camera) turning = camera->Get<Camera>();
}

void Turn() {
    if (!turning) return;
    std::optional<Bounds> all;
    for (const Ref<const Renderer>& renderer : shown)
        if (renderer) all ? all->Include(renderer->GetBounds()) : void(all = renderer->GetBounds());
    if (!all) return;
    // The extents are half sizes, so their length is the radius of a ball around everything.
    // Divided by the sine of half the view angle it just fits; 0.8 goes closer. Radius 2 at 60
    // degrees: 2 / 0.5 * 0.8 = 3.2.
    const float distance = all->extents.Length() / std::sin(turning->fieldOfView / 2 * kToRadians) * 0.8f;
    const Quaternion side = Quaternion::Euler(16, 215 + static_cast<float>(Time::UnscaledNow()) * 45, 0);
    // Stepping back from the centre against the view direction keeps the shapes in the middle at
    // every angle.
    turning->transform->SetPose(all->center - side * Vector3::Forward() * distance, side);
}

const AtStart beginPreview(StartMoment::AfterFirstScene, BeginPreview, 1000);
const Loop::Part turn(Phase::Cameras, Turn, 1000);

}  // namespace
