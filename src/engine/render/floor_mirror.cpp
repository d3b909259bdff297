#include "engine/render/floor_mirror.h"

#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"

DESCRIBE(FloorMirror) {
    Field("eye", &FloorMirror::eye);
    Field("floor", &FloorMirror::floor);
    Field("size", &FloorMirror::size);
}

void FloorMirror::OnEnable() { Camera::OnBeforeRender += Bind<&FloorMirror::Draw>(this); }
void FloorMirror::OnDisable() { Camera::OnBeforeRender -= Bind<&FloorMirror::Draw>(this); }

void FloorMirror::Draw(Camera& camera) {
    if (&camera == eye.Get() || camera.target || Quality::Current().plainShading) return;
    const Vector2 screen = camera.TargetSize() * size;
    const int width = std::max(1, RoundToInt(screen.x)), height = std::max(1, RoundToInt(screen.y));
    if (!picture) {
        picture = New<RenderTarget>(width, height, RenderTarget::Options{.depth = false, .mips = true});
        picture->SetWrap(Wrap::Clamp);
        PropertyValues values = floor->Values();
        values.SetTexture("_Mirrored", picture);
        floor->SetValues(std::move(values));
    }
    if (picture->Width() != width || picture->Height() != height) picture->Resize(width, height);

    // Upright it would be a picture in a mirror, which no camera takes. Upside down it is one from below the floor.
    const auto mirrored = [](Vector3 v) { return Vector3{v.x, -v.y, v.z}; };
    const Transform& from = *camera.transform;
    const Vector3 place = mirrored(from.Position()) + Vector3::Up() * (2 * floor->transform->Position().y);
    eye->transform->SetPose(place, Quaternion::LookRotation(mirrored(from.Forward()), -mirrored(from.Up())));
    eye->fieldOfView = camera.fieldOfView;
    eye->target = picture;

    floor->forcedOff = true;
    eye->Render();
    floor->forcedOff = false;
    picture->Resolve();
}
