/*
 * Draws the scene a second time, mirrored at a level plane, just before a game camera draws, and
 * hands the picture to materials. For each such camera the target and the mirror camera are made
 * ready, then ShouldRedraw decides whether the old picture still serves, and Publish gives it out
 * in either case. hasRendered, lastPosition and lastRotation describe the picture in the target,
 * so whatever replaces the target has to clear hasRendered. The flag in MirrorPass is shared by
 * all instances and keeps one pass from starting another.
 */
#include "graphics/scenery/planar_reflection.h"

#include "cars/paint/car_material_name.h"
#include "engine/render/camera.h"
#include "engine/render/drawing.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"
#include "engine/time/clock.h"

DESCRIBE(PlanarReflection) {
    FIELD(planeHeight);
    FIELD(clipPlaneOffset);
    FIELD(reflectedLayers);
    FIELD(renderShadows);
    FIELD(resolutionDivisor);
    FIELD(framesBetweenUpdates);
    FIELD(lodOffset);
    FIELD(lodBiasScale);
    FIELD(idlePositionThreshold);
    FIELD(idleRotationThreshold);
    FIELD(contentChangeRedrawSeconds);
    FIELD(targetMaterials);
}

namespace {

constexpr int kSmallestMirror = 16;  // pixels

// While it exists, pictures are drawn coarser and with their triangles turned round; also a failure ends that.
class MirrorPass {
public:
    // Shared by all instances, so that a camera drawn within a pass starts no mirror of its own.
    static inline bool inFlight = false;

    MirrorPass(int lodOffset, float lodBiasScale) {
        // Only ever coarser: a negative offset counts as 0, and a bias scale above 1 as 1.
        quality.maximumLod += std::max(lodOffset, 0);
        quality.lodBias *= std::min(lodBiasScale, 1.f);
        // Mirroring turns the winding of triangles round; without this their front sides would be
        // culled instead of the back ones.
        Drawing::SetCullingInverted(true);
        inFlight = true;
    }
    ~MirrorPass() {
        inFlight = false;
        Drawing::SetCullingInverted(wasInverted);
        quality.maximumLod = maximumLod;
        quality.lodBias = lodBias;
    }

private:
    // Has to stay the first member: the ones below read the old values through it, before the
    // constructor's body changes them.
    QualityLevel& quality = Quality::Current();
    const int maximumLod = quality.maximumLod;
    const float lodBias = quality.lodBias;
    const bool wasInverted = Drawing::IsCullingInverted();
};

float SignOrZero(float value) { return static_cast<float>((value > 0) - (value < 0)); }

}  // namespace

// The normal must have length 1. For a level plane at 0.5 m, a point at height 2 goes to -2 + 2 *
// 0.5 = -1.
Matrix PlanarReflection::ReflectionMatrix(Vector3 normal, Vector3 point) {
    Matrix mirror;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) mirror.m[column * 4 + row] -= 2 * normal[row] * normal[column];
        mirror.m[12 + row] = 2 * Dot(normal, point) * normal[row];
    }
    return mirror;
}

// Replaces only the row for depth, so the place on the screen stays the same. On the clip plane
// depth becomes -w, the near end; at the far corner on the plane's side it becomes 2 - 1 = 1, the
// far end. Depth in between is spread differently than before.
Matrix PlanarReflection::MakeOblique(Matrix projection, Vector4 clipPlane) {
    const Vector4 corner = projection.Inverse() * Vector4{SignOrZero(clipPlane.x), SignOrZero(clipPlane.y), 1, 1};
    const float reach = clipPlane.x * corner.x + clipPlane.y * corner.y + clipPlane.z * corner.z + clipPlane.w * corner.w;
    const auto scaled = std::bit_cast<std::array<float, 4>>(clipPlane * (2 / reach));
    for (int column = 0; column < 4; ++column) projection.m[column * 4 + 2] = scaled[column] - projection.m[column * 4 + 3];
    return projection;
}

void PlanarReflection::OnEnable() {
    subscriptions.Add(Camera::OnBeforeRender, Bind<&PlanarReflection::OnBeginCameraRendering>(this));
}

void PlanarReflection::OnDisable() {
    // Unsubscribed first, so that no camera can have the resources made again after their release.
    subscriptions.Clear();
    Release();
}

bool PlanarReflection::CanMirror(const Camera& source) const {
    return !source.orthographic && source.transform->Position().y > planeHeight + clipPlaneOffset;
}

void PlanarReflection::OnBeginCameraRendering(Camera& source) {
    // A camera turned away here leaves the picture last published as it is.
    if (MirrorPass::inFlight || source.kind != CameraKind::Game || !CanMirror(source) || Quality::Current().plainShading) return;
    EnsureResources(source);
    if (ShouldRedraw(source)) Redraw(source);
    Publish(target);
}

void PlanarReflection::EnsureResources(const Camera& source) {
    const auto divided = [this](float pixels) {
        // 1920 x 1080 pixels with a divisor of 2 give 960 x 540. A divisor below 1 counts as 1.
        return std::max(RoundToInt(pixels) / std::max(resolutionDivisor, 1), kSmallestMirror);
    };
    const int width = divided(source.TargetSize().x), height = divided(source.TargetSize().y);
    if (!target || target->Width() != width || target->Height() != height) {
        const PixelFormat format = source.hdr ? PixelFormat::Rgba16F : PixelFormat::Rgba8;
        target = New<RenderTarget>(width, height, RenderTarget::Options{.format = format, .depth = false, .mips = true});
        target->name = "PlanarReflection";
        // The new target is still empty, so it must be drawn even if the camera is still.
        hasRendered = false;
    }
    // Made once and kept when the target changes; SetUpMirror gives it the current one before each
    // drawing.
    if (mirrorCamera) return;
    mirrorCamera = SceneObject::Make("Planar Reflection Camera", nullptr, false)->Add<Camera>();
    mirrorCamera->kind = CameraKind::Reflection;
    mirrorCamera->clear = ClearMode::Color;
    mirrorCamera->background = Color::Clear();
    mirrorCamera->keepsLight = true;
    mirrorCamera->postEffects = mirrorCamera->antiAliasing = false;
}

bool PlanarReflection::ShouldRedraw(const Camera& source) {
    // Comes before any return, so that the version is noted on each call and one change opens the
    // time for redrawing only once.
    if (std::exchange(seenContentVersion, ReflectionContent::Version) != ReflectionContent::Version)
        contentRedrawUntil = Time::Real() + contentChangeRedrawSeconds;
    if (!hasRendered) return true;
    // Measured from the last picture, not the last frame, so slow drift adds up: at 1 mm a frame
    // the second exceeds 1.5 mm. A camera that stops elsewhere counts as moving until a redraw
    // catches up.
    const bool isStill = Time::Real() >= contentRedrawUntil &&
                         Distance(source.transform->Position(), lastPosition) <= idlePositionThreshold &&
                         Angle(source.transform->Rotation(), lastRotation) <= idleRotationThreshold;
    // With 3, two calls are passed over and the third draws; with 1, each one does.
    if (!isStill && ++frameCounter < framesBetweenUpdates) return false;
    frameCounter = 0;
    return !isStill;
}

void PlanarReflection::SetUpMirror(const Camera& source) {
    Camera& mirror = *mirrorCamera;
    mirror.near = source.near;
    mirror.far = source.far;
    mirror.layerDistances = source.layerDistances;
    mirror.layerDistancesAreSpherical = source.layerDistancesAreSpherical;
    mirror.hdr = source.hdr;
    mirror.cullingMask = reflectedLayers;
    mirror.drawsShadows = renderShadows;
    mirror.target = target;

    // The mirror is applied first, then the camera's view. The picture is mirrored at planeHeight
    // itself; the offset moves only the clip plane.
    const Matrix reflection = ReflectionMatrix(Vector3::Up(), {0, planeHeight, 0}), view = source.View() * reflection;
    const Vector3 onPlane = view.Point({0, planeHeight + clipPlaneOffset, 0}), up = view.Direction(Vector3::Up()).Normalized();
    mirror.ownView = view;
    // The plane faces up in the world, so what lies above it is kept. The camera is on its other
    // side once mirrored, which CanMirror makes sure of.
    mirror.ownProjection = MakeOblique(source.Projection(), {up.x, up.y, up.z, -Dot(onPlane, up)});
    mirror.transform->SetPosition(reflection.Point(source.transform->Position()));
}

void PlanarReflection::Redraw(const Camera& source) {
    SetUpMirror(source);
    // Needs its name: a temporary would end before the drawing and put everything back too early.
    const MirrorPass pass(lodOffset, lodBiasScale);
    mirrorCamera->Render();
    target->Resolve();
    // Noted only after the drawing, so a failure does not pass for a finished picture.
    lastPosition = source.transform->Position();
    lastRotation = source.transform->Rotation();
    hasRendered = true;
}

void PlanarReflection::Publish(const Ref<RenderTarget>& picture) const {
    static const PropertyId name("_PlanarReflectionTex");
    // With a list, only its materials get the picture and the global value is left alone.
    if (targetMaterials.empty()) ShaderGlobals::Values().SetTexture(name, picture);
    for (const Ref<Material>& material : targetMaterials)
        if (material) material->SetTexture(name, picture);
}

void PlanarReflection::Release() {
    if (mirrorCamera) Destroy(std::exchange(mirrorCamera, nullptr)->object);
    if (std::exchange(target, nullptr)) Publish(nullptr);  // or the materials would keep it in memory
    hasRendered = false;
}
