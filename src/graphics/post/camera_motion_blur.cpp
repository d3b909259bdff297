/*
 * Blurs the picture by the difference between the camera's pose in this frame and in the last one.
 * FollowCamera runs in the cameras' phase and calls Setup, which stores both poses and says
 * whether a blur is due. The camera pass then calls Draw for that same camera, which turns the
 * stored poses into matrices, draws the vehicle mask if wanted, and replaces the picture's colour
 * with the result.
 */
#include "graphics/post/camera_motion_blur.h"

#include "engine/app/loop.h"
#include "engine/assets/content.h"
#include "engine/camera/camera_brain.h"
#include "engine/render/camera_pass.h"
#include "engine/render/drawing.h"
#include "engine/render/material.h"
#include "engine/time/clock.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/quality/resolved_graphics_settings.h"

DESCRIBE(CameraMotionBlurSettings) {
    FIELD(shader).MayBeEmpty();
    FIELD(exposureTime);
    FIELD(intensity);
    FIELD(maxBlur);
    FIELD(vehicleLayers);
    FIELD(ignoreCameraNoise);
    FIELD(cutDistance);
    FIELD(halfResolution);
    FIELD(debugShowMask);
}

namespace {

using Runtime = CameraMotionBlurRuntime;
constexpr int kBlurPass = 0, kCompositePass = 2;

void SetMatrix(Material& material, PropertyId name, const Matrix& matrix) {
    // The bits are passed on unchanged, which compiles only while a Matrix is exactly as large as
    // four Vector4.
    material.SetArray(name, std::bit_cast<std::array<Vector4, 4>>(matrix));
}

// A negative override means none, but 0 counts: authored 0.05 with -1 stays 0.05, with 0 it
// becomes 0.
float Overridden(float authored, float wanted) { return wanted >= 0 ? wanted : authored; }

// Puts the pass into every frame of the game.
struct CameraMotionBlurFeature {
    void FollowCamera() {
        // Switching the blur off hands a null camera to Setup, which forgets the old one, so the
        // first frame after switching on again has no stale pose to blur from.
        const Ref<Camera> camera = Runtime::Enabled && GraphicsSettingsState::HasValue() ? Camera::Main() : nullptr;
        if (camera && !settings) settings = Assets::Load<CameraMotionBlurSettings>("CameraMotionBlurFeature");
        // Setup stands before the probe's switch so that the poses keep up even while the drawing
        // is suppressed.
        blurred = settings && settings->shader && pass.Setup(camera, *settings) && !Runtime::ProbeSuppressed ? camera : nullptr;
    }
    void AddTo(CameraPicture& picture) {
        if (Runtime::BackbufferProbe && &picture.camera == Camera::Main().Get())
            Runtime::LastSceneOnBackbuffer = 0;  // it never is
        if (&picture.camera == blurred.Get() && picture.camera.cullingMask & LayerMask({"Default"}))
            pass.Draw(picture, *settings);
    }

    Ref<CameraMotionBlurSettings> settings;
    CameraMotionBlurPass pass;
    Ref<Camera> blurred;  // in this frame
};

[[clang::no_destroy]] CameraMotionBlurFeature feature;
const Loop::Part followCamera(
    Phase::Cameras, [] { feature.FollowCamera(); }, 1000);
const CameraPass blur([](CameraPicture& picture) { feature.AddTo(picture); });

}  // namespace

Matrix CameraMotionBlurPass::Eye::ViewProjection(Vector3 origin) const {
    // Counting from an origin near the eye keeps large world coordinates out of the float maths:
    // an eye at 5000.2 with origin 5000 enters as 0.2. Matrices that are used together need the
    // same origin.
    return projection * Matrix::Place(position - origin, rotation, Vector3::One()).Inverse();
}

bool CameraMotionBlurPass::Setup(const Ref<Camera>& camera, const CameraMotionBlurSettings& settings) {
    // Without passing time the stored poses stay as they are, and the division by the frame time
    // in WriteMaterial is never reached with zero.
    if (camera && Time::Delta() <= 0) return false;
    // The exchange comes before the null check so that a missing camera is remembered too, and the
    // next one counts as new.
    const bool hasPrevious = std::exchange(trackedCamera, camera) == camera;
    if (!camera) return false;

    // For a new camera the previous pose belongs to another one or to none, which is why
    // hasPrevious must hold below.
    previous = std::exchange(now, {camera->transform->Position(), camera->transform->Rotation(), camera->Projection()});
    if (const Ref<CameraBrain> brain = camera->Get<CameraBrain>();
        settings.ignoreCameraNoise && brain && brain->IsEnabled() && brain->State()) {
        // The raw pose is written into the stored one, so the next frame's previous pose is raw as
        // well and shake cancels out of the comparison.
        now.position = brain->State()->rawPosition;
        now.rotation = brain->State()->rawOrientation;
    }
    const bool hasMoved = now.position != previous.position || now.rotation != previous.rotation;
    return hasPrevious && hasMoved && Distance(now.position, previous.position) <= settings.cutDistance;
}

void CameraMotionBlurPass::WriteMaterial(const Camera& camera, const CameraMotionBlurSettings& settings) {
    if (!material || material->GetShader() != settings.shader) material = New<Material>(settings.shader);
    // The picture was drawn from the real pose, shake included, so the way back from screen to
    // place needs that pose. The two matrices for the motion use the stored poses, but all three
    // count from the real position.
    const Eye real{camera.transform->Position(), camera.transform->Rotation(), now.projection};
    SetMatrix(*material, "_QMB_InvViewProj", real.ViewProjection(real.position).Inverse());
    SetMatrix(*material, "_QMB_ViewProj", now.ViewProjection(real.position));
    SetMatrix(*material, "_QMB_PrevViewProj", previous.ViewProjection(real.position));
    // This is the share of the frame for which the shutter is open: 1/60 s at 30 frames per second
    // gives 0.5, at 60 it gives 1.
    const float shutter = Overridden(settings.exposureTime, Runtime::ExposureOverride) / Time::Delta();
    material->SetFloat("_QMB_Scale", Overridden(settings.intensity, Runtime::IntensityOverride) * shutter);
    material->SetFloat("_QMB_MaxBlur", Overridden(settings.maxBlur, Runtime::MaxBlurOverride));
    material->SetFloat("_QMB_DebugMask", settings.debugShowMask ? 1 : 0);
    material->SetFloat("_QMB_UseMask", Runtime::VehicleMask ? 1 : 0);
    // Each keyword is written on or off, so an earlier sample count does not linger. A count
    // outside this list leaves all four off.
    for (const int samples : {2, 3, 5, 6})
        material->SetKeyword("_QMB_SAMPLES_" + std::to_string(samples), Runtime::SamplesPerSide() == samples);
}

RenderTarget& CameraMotionBlurPass::DrawVehicleMask(CameraPicture& picture, const CameraMotionBlurSettings& settings) const {
    const int by = Runtime::MaskDownsample();
    RenderTarget& mask = picture.Temporary(picture.Color().Width() / by, picture.Color().Height() / by, PixelFormat::R8,
                                           "_QuenbrelMotionBlurVehicleMask");
    uint32_t layers = 0;
    for (const std::string& layer : settings.vehicleLayers) layers |= LayerMask({layer});
    mask.Begin();
    mask.Clear(Color::Clear(), false);
    picture.DrawObjects(mask, layers, *material, "VehicleMask");
    return mask;
}

void CameraMotionBlurPass::Draw(CameraPicture& picture, const CameraMotionBlurSettings& settings) {
    // The material must be written first, since the vehicle mask is already drawn with it.
    WriteMaterial(picture.camera, settings);
    // The two early returns leave the picture's colour untouched, so the cost of each stage can be
    // told apart.
    if (Runtime::Mode == Runtime::CostMode::SetupOnly) return;
    picture.Depth();
    if (Runtime::VehicleMask) material->SetTexture("_QMB_VehicleMask", &DrawVehicleMask(picture, settings));
    if (Runtime::Mode == Runtime::CostMode::MaskOnly) return;

    RenderTarget& sharp = picture.Color();
    // The blur reads the sharp picture while it writes, so it needs a target of its own.
    RenderTarget& result = picture.Temporary(sharp.Width(), sharp.Height(), PixelFormat::Rgba16F, "_QuenbrelCameraMotionBlur");
    Runtime::LastBlurDownsample = Runtime::ResolveBlurDownsample(settings.halfResolution);
    // Any value from 2 up takes the half-size path; the target is not made smaller than half.
    if (Runtime::LastBlurDownsample < 2) {
        Drawing::Blit(sharp, result, *material, kBlurPass);
    } else {
        RenderTarget& half =
            picture.Temporary(sharp.Width() / 2, sharp.Height() / 2, PixelFormat::Rgba16F, "_QuenbrelCameraMotionBlurHalf");
        Drawing::Blit(sharp, half, *material, kBlurPass);
        material->SetTexture("_QMB_Blurred", &half);
        Drawing::Blit(sharp, result, *material, kCompositePass);
    }
    picture.SetColor(result);
}
