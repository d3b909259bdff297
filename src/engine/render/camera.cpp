#include "engine/render/camera.h"

#include "engine/app/loop.h"
#include "engine/core/scratch.h"
#include "engine/platform/window.h"
#include "engine/render/detail/scene_drawing.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"

DESCRIBE_ENUM(ClearMode, Sky, Color, Depth, Nothing);
DESCRIBE_ENUM(EdgeSmoothing, Off, Blur, TracedLow, TracedMedium, TracedHigh);
DESCRIBE_ENUM(CameraKind, Game, Reflection, Preview);
DESCRIBE_ENUM(DepthTextureOption, Off, On, UsePipelineSettings);
DESCRIBE(Camera) {
    Field("role", &Camera::kind);
    FIELD(fieldOfView);
    FIELD(near);
    FIELD(far);
    FIELD(orthographic);
    FIELD(orthographicSize);
    FIELD(clear);
    FIELD(background);
    FIELD(cullingMask);
    FIELD(order);
    FIELD(area);
    FIELD(postEffects);
    FIELD(antiAliasing);
    FIELD(hdr);
    FIELD(drawsShadows);
    FIELD(volumeMask);
    FIELD(depthTexture);
    FIELD(keepsLight);
    FIELD(usesReflectionProbes);
    FIELD(target).MayBeEmpty();
    FIELD(layerDistances);
    FIELD(layerDistancesAreSpherical);
}

Event<Camera&> Camera::OnBeforeRender;
Event<Camera&> Camera::OnAfterRender;

namespace {
auto& ActiveCameras() {
    static auto& active = *new std::vector<Camera*>;
    return active;
}
}  // namespace

const std::vector<Camera*>& Camera::All() { return ActiveCameras(); }
void Camera::OnEnable() { ActiveCameras().push_back(this); }
void Camera::OnDisable() { std::erase(ActiveCameras(), this); }

Ref<Camera> Camera::Main() {
    for (Camera* camera : ActiveCameras())
        if (camera->object->tag == "MainCamera") return camera;
    for (Camera* camera : ActiveCameras())
        if (!camera->target) return camera;
    return {};
}

Matrix Camera::View() const {
    return ownView ? *ownView : Matrix::Place(transform->Position(), transform->Rotation(), Vector3::One()).Inverse();
}

Vector2 Camera::TargetSize() const {
    const Vector2 whole = target ? Vector2{static_cast<float>(target->Width()), static_cast<float>(target->Height())}
                                 : Vector2{static_cast<float>(Window::Width()), static_cast<float>(Window::Height())};
    return {whole.x * area.width, whole.y * area.height};
}
float Camera::Aspect() const {
    const Vector2 size = TargetSize();
    return size.y > 0 ? size.x / size.y : 1;
}

Matrix Camera::Projection(float aspect) const {
    if (ownProjection) return *ownProjection;
    if (!orthographic) return Matrix::Perspective(fieldOfView, aspect, near, far);
    const float up = orthographicSize, right = up * aspect;
    return Matrix::Orthographic(-right, right, -up, up, near, far);
}

std::array<Plane, 6> Camera::Frustum() const { return FrustumPlanes(Projection() * View()); }

Vector3 Camera::ToScreen(Vector3 point) const {
    const Vector3 seen = View().Point(point);
    const Vector4 clip = Projection() * Vector4{seen.x, seen.y, seen.z, 1};
    const Vector2 size = TargetSize();
    const float w = clip.w == 0 ? 1 : clip.w;
    return {(clip.x / w / 2 + 0.5f + area.x / area.width) * size.x, (clip.y / w / 2 + 0.5f + area.y / area.height) * size.y,
            seen.z};
}

Ray Camera::FromScreen(Vector2 pixel) const {
    const Vector2 size = TargetSize();
    const float x = (pixel.x / size.x - area.x / area.width) * 2 - 1, y = (pixel.y / size.y - area.y / area.height) * 2 - 1;
    const Matrix back = (Projection() * View()).Inverse();
    auto at = [&](float depth) {
        const Vector4 point = back * Vector4{x, y, depth, 1};
        return Vector3{point.x, point.y, point.z} / point.w;
    };
    const Vector3 from = at(-1);
    return {from, (at(1) - from).Normalized()};
}

void Camera::Render() { Render(target ? *target : Screen::Target()); }

void Camera::Render(RenderTarget& into) {
    const Ref<RenderTarget> before = RenderTarget::Current();
    SceneDrawing::Draw(*this, into);
    if (before) before->Begin();
}

static void DrawAll() {
    if (!Screen::IsDrawn()) return;
    Screen::Target().Begin();
    Screen::Target().Clear(Color::Black());
    // Those with a target of their own first: the others may show what they have drawn.
    const auto turn = [](const Ref<Camera>& camera) { return std::pair(!camera->target, camera->order); };
    Scratch<Ref<Camera>> cameras;
    for (const Ref<Camera> camera : ActiveCameras())
        cameras.insert(std::ranges::upper_bound(cameras, turn(camera), {}, turn), camera);
    for (const Ref<Camera>& camera : cameras)
        if (camera && camera->IsActiveAndEnabled() && (camera->target || !(camera->isCovered || Screen::IsCovered())))
            camera->Render();
}
static const Loop::Part cameras(Phase::Picture, DrawAll, 0);
