// For whoever works on a road: a step of the scripted player that shows a place on a stretch, without a race.
//
//     { "tour": "GullwashShort0", "at": 1200 }      metres from the grid, as the player's camera would see it
//     "up": 80, "across": -20, "turn": 30, "tilt": 25      moves the eye (m) and its view (degrees)
//     "detail": 512      as a quality that shows details only so far (m)
#include "engine/render/camera.h"
#include "engine/scripted_player/script.h"
#include "graphics/quality/resolved_graphics_settings.h"
#include "graphics/scenery/vista_applier.h"
#include "models/template_parts.h"
#include "roads/course/stretch.h"

namespace {

Ref<Camera> ShowStretch(const Stretch& stretch) {
    if (!Scenes::Find(stretch.name)) {
        while (Scenes::Count() > 0) Scenes::Unload(Scenes::At(0));
        Scenes::SetActive(Scenes::Create(stretch.name));
        Clone(NamedAsset<SceneObject>(stretch.additiveScene));
        Clone(NamedAsset<SceneObject>("Camera"));
    }
    return Camera::Main();
}

Routine Tour(ScriptStep& step) {
    const Ref<Stretch> stretch = NamedAsset<Stretch>(step.Text());
    const Json& json = step.json;
    const RoadCourse::Place place = stretch->At(json.Get("at", 0.f));
    const Vector3 eye = place.Beside(Road::LaneOffset(Stretch::kRaceLane) + json.Get("across", 0.f), json.Get("up", 2.2f));
    const Ref<Camera> camera = ShowStretch(*stretch);
    camera->transform->SetPose(eye, place.Rotation() * Quaternion::Euler(json.Get("tilt", 2.f), json.Get("turn", 0.f), 0));
    VistaApplier::Apply(camera, {.detailDistance = json.Get("detail", 0.f), .vistaEnabled = true});
    co_await NextFrame();
}

const ScriptStep::Kind tour("tour", &Tour, {"at", "up", "across", "turn", "tilt", "detail"});

}  // namespace
