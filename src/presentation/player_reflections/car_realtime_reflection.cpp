/*
 * Keeps a cube texture of the car's surroundings up to date and hands it to the shaders as global
 * values. Changes of settings or camera mode end in Refresh, which switches the effect, swaps
 * glass materials, publishes the globals and marks nearby cars. While active, pictures of the main
 * camera drive BeforePicture, which draws a few faces through RenderNextFace and Capture.
 * SetActive has to run before PushGlobals, since it creates the camera and the cube that the
 * latter uses.
 */
#include "presentation/player_reflections/car_realtime_reflection.h"

#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/cube_texture.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "presentation/car_references.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/reflection_profile.h"
#include "presentation/player_reflections/side_camera.h"
#include "presentation/race_cameras/rig/camera_director.h"

DESCRIBE(CarRealtimeReflection) { FIELD(profile).MayBeEmpty(); }

namespace {

using ReflectionSettings = CarRealtimeReflectionSettings;

}  // namespace

uint32_t CarRealtimeReflection::RenderingLayerBit(std::string_view name) {
    // These are mask bits, not indices, so they can be combined with a renderer's other layers.
    return name == "Default" ? 1 : name == "PlayerCarReflection" ? 2 : 0;
}

void CarRealtimeReflection::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    director = controller->Get<CarReferenceHolderOnCarPrefab>()->raceCameraDirector;
    carRoot = controller->transform;
    // The car's renderers are gathered here alone; one added to the car afterwards is neither
    // marked nor hidden during a capture.
    std::ranges::copy(carRoot->GetAllInChildren<MeshRenderer>(true), std::back_inserter(carRenderers));
    const std::string layer = profile ? profile->renderingLayerName : "";
    layerBit = RenderingLayerBit(layer);
    if (layerBit == 0) LogWarning("[CarRealtimeReflection] Rendering layer '" + layer + "' bulunamadi, ozellik kapali.");
}

void CarRealtimeReflection::OnEnableInit() {
    subscriptions.Add(ReflectionSettings::Changed, Bind<&CarRealtimeReflection::Refresh>(this));
    subscriptions.Add(Camera::OnBeforeRender, Bind<&CarRealtimeReflection::BeforePicture>(this));
    // Without a director the mode flags keep their initial values: allowed, and not bonnet.
    if (!director) return Refresh();
    director->ModeChanged += Bind<&CarRealtimeReflection::OnModeChanged>(this);
    // The event reports later changes only, so the present mode is fed in by hand. This also does
    // the first Refresh.
    OnModeChanged(RaceCameraMode::Unset, director->ActiveMode);
}

void CarRealtimeReflection::OnDisableInit() {
    subscriptions.Clear();
    if (director) director->ModeChanged -= Bind<&CarRealtimeReflection::OnModeChanged>(this);
    SetActive(false);
    // Has to follow SetActive(false): while inactive, the rescan takes the marks off other cars
    // and stops there. The other way round it could mark them anew.
    RescanShare();
}

void CarRealtimeReflection::OnDestroy() {
    SetActive(false);
    RescanShare();
    ReleaseCube();
    if (captureCamera) Destroy(captureCamera->object);
}

// --- on and off ---

bool CarRealtimeReflection::Bonnet() const {
    return bonnetMode && profile && profile->bonnetPath && !ReflectionSettings::DebugBonnetOff;
}

ReflectionLevelSettings CarRealtimeReflection::CurrentLevel() const {
    // The overrides come first, so the bonnet scale and limit apply to the resolution they leave.
    const ReflectionLevelSettings row = ReflectionSettings::WithOverrides(profile->GetLevel(activeLevel));
    return Bonnet() ? ReflectionSettings::ForBonnet(row, profile->bonnetResolutionScale, profile->bonnetMaxResolution) : row;
}

void CarRealtimeReflection::OnModeChanged(RaceCameraMode, RaceCameraMode current) {
    modeAllows = !profile || !profile->IsDisabledIn(current);
    bonnetMode = current == RaceCameraMode::Bonnet;
    Refresh();
}

void CarRealtimeReflection::Refresh() {
    // layerBit is non-zero only if a profile named a known layer. Being active therefore implies a
    // profile, and the capture code reads it without testing.
    SetActive(ReflectionSettings::Enabled() && modeAllows && layerBit != 0);
    ApplyGlassSwap(active && profile->includeGlassAndChrome && !ReflectionSettings::DebugGlassOff);
    if (active) PushGlobals();
    RescanShare();
}

void CarRealtimeReflection::ApplyGlassSwap(bool want) {
    // The flag changes hands before the swap, so repeated calls with the same wish leave the
    // materials alone.
    if (std::exchange(glassSwapped, want) != want && profile) twins.Swap(carRenderers, *profile, want);
}

void CarRealtimeReflection::SetActive(bool on) {
    if (on) {
        // The level and the cube are renewed even when already on, because a changed setting or
        // camera mode may ask for another size. activeLevel must be set first, as CurrentLevel
        // reads it.
        activeLevel = ReflectionSettings::Level;
        EnsureResources(CurrentLevel().resolution);
    } else if (cubeIsBonnet || ReflectionSettings::LowMemoryOff) {
        // Otherwise the cube outlives switching off and can be reused; one made for the bonnet
        // view is always let go.
        ReleaseCube();
    }
    // What follows belongs to the moment of switching, not to a mere refresh.
    if (std::exchange(active, on) == on) return;
    ReflectionSettings::Active = on ? this : nullptr;
    Mark(carRenderers, on);
    if (on) return;
    ShaderGlobals::Values().SetVector("_CarRTReflParams", {});
    ShaderGlobals::Values().Remove("_CarRTReflCube");
}

// Touches this one bit and keeps the rest: layers 1 with bit 2 become 3, and go back to 1.
// Renderers that are gone by now are passed over.
void CarRealtimeReflection::Mark(const List<Ref<Renderer>>& renderers, bool on) const {
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer)
            renderer->renderingLayers = on ? renderer->renderingLayers | layerBit : renderer->renderingLayers & ~layerBit;
}

void CarRealtimeReflection::EnsureResources(int resolution) {
    if (!captureCamera) captureCamera = MakeSideCamera("CarRealtimeReflectionCamera", *transform, 90);
    captureCamera->keepsLight = true;  // or lamps would be no brighter in the paint than a white wall
    // Noted before the size is worked out, since the upper limit depends on it, and SetActive
    // later reads it to decide whether to free the cube.
    cubeIsBonnet = Bonnet();
    // Outside the bonnet view a wish for 512 ends at 256. In it the profile's maximum may raise
    // that limit but not lower it.
    const int size =
        Clamp(resolution, 16, cubeIsBonnet ? std::max(profile->bonnetMaxResolution, ChaseMaxResolution) : ChaseMaxResolution);
    // An unchanged size keeps the cube with its faces and the place in the face order.
    if (cube && cube->Width() == size) return;
    cube = New<CubeTexture>(size, PixelFormat::Rgba16F);
    cube->name = "CarRealtimeReflectionCube";
    faceTarget = New<RenderTarget>(size, size, RenderTarget::Options{.format = PixelFormat::Rgba16F, .depth = false});
    faceTarget->name = "CarRealtimeReflectionFace";
    faceCursor = 0;
}

void CarRealtimeReflection::ReleaseCube() {
    cubeIsBonnet = false;
    cube = nullptr;
    faceTarget = nullptr;
}

void CarRealtimeReflection::PushGlobals() {
    const ReflectionLevelSettings row = CurrentLevel();
    const int vehicles = ReflectionSettings::DebugVehiclesOverride;
    // A negative override leaves the choice to the level's row.
    ReflectsVehicles = vehicles < 0 ? row.reflectVehicles : vehicles >= 1;
    captureCamera->cullingMask = profile->GetCullingMask(MainCameraMask(), activeLevel, ReflectionSettings::DebugTrafficOverride,
                                                         ReflectionSettings::DebugPropsOverride);
    if (ReflectsVehicles) captureCamera->cullingMask |= MaskOfKnownLayers({"Torvex_Vehicle"});

    ShaderGlobals::Values().SetTexture("_CarRTReflCube", cube);
    // x is the intensity, y the layer bit, z the last mip's index, w the debug view. Intensity is
    // held just above 0, which tells an active effect of no strength from the all-zero vector that
    // SetActive leaves behind.
    ShaderGlobals::Values().SetVector("_CarRTReflParams", {std::max(row.intensity, 0.0001f), static_cast<float>(layerBit),
                                                           static_cast<float>(cube->MipCount() - 1),
                                                           static_cast<float>(ReflectionSettings::DebugView.Value())});
}

// --- for the cars nearby too ---

void CarRealtimeReflection::RescanShare() {
    // Emptying the list while unmarking it means that an early return below leaves no other car
    // marked.
    Mark(std::exchange(shareCandidates, {}), false);
    SharedRendererCount = 0;
    if (!active || ReflectionSettings::DebugShareRadius <= 0) return;
    const int vehicles = LayerNamed("Torvex_Vehicle");
    // The car's own renderers must stay out of the list, or UpdateShare would take their bit away.
    for (const Ref<MeshRenderer>& renderer : Scenes::FindAll<MeshRenderer>())
        if (renderer->object->layer == vehicles && !carRenderers.Contains(renderer)) shareCandidates.push_back(renderer);
    UpdateShare();
}

void CarRealtimeReflection::UpdateShare() {
    List<Ref<Renderer>> inside;
    std::ranges::copy_if(shareCandidates, std::back_inserter(inside), [&](const Ref<Renderer>& renderer) {
        return renderer && Distance(renderer->transform->Position(), carRoot->Position()) <= ReflectionSettings::DebugShareRadius;
    });
    // Unmarking all candidates before marking those inside is what makes a car lose the reflection
    // once it leaves the radius.
    Mark(shareCandidates, false);
    Mark(inside, true);
    SharedRendererCount = inside.Count();
}

// --- capturing ---

// It counts pictures, not frames: where only every other frame is drawn, an even pace might never meet one.
void CarRealtimeReflection::BeforePicture(Camera& camera) {
    constexpr int kPicturesPerShareTest = 10;
    if (!active || &camera != Camera::Main().Get()) return;
    // Other cameras and inactive times do not advance the count, so both intervals below are
    // measured in main camera pictures.
    const int picture = pictures++;
    if (!shareCandidates.empty() && picture % kPicturesPerShareTest == 0) UpdateShare();
    const ReflectionLevelSettings row = CurrentLevel();
    // With framesPerFace 2, pictures 0, 2 and 4 capture. The lower limit of 1 prevents a modulo by
    // zero.
    if (ReflectionSettings::DebugCaptureOff || picture % std::max(row.framesPerFace, 1) != 0) return;
    const double began = Time::Real();
    for (int face = 0; face < std::min(row.facesPerFrame, CubeTexture::kFaces); ++face) RenderNextFace(row);
    LastCaptureCpuMs = static_cast<float>((Time::Real() - began) * 1000);
}

void CarRealtimeReflection::RenderFullCube() {
    // Six steps are taken whatever the order's length, so with five faces in the order one is
    // drawn twice. The active flag is tested before each step.
    for (int face = 0; active && face < CubeTexture::kFaces; ++face) RenderNextFace(CurrentLevel());
}

std::vector<int> CarRealtimeReflection::BuildFaceOrder(bool bonnet, bool skipBottom, int skipMask) {
    // In the bonnet order face 4 takes every second step and is refreshed three times as often as
    // 2, 0 and 1, while 3 and 5 are left out. skipBottom has no effect there.
    const std::vector<int> all = bonnet       ? std::vector{4, 2, 4, 0, 4, 1}
                                 : skipBottom ? std::vector{4, 0, 5, 1, 2}
                                              : std::vector{4, 0, 5, 1, 2, 3};
    std::vector<int> order = all;
    // Bit n of the mask drops face n: a mask of 16 removes face 4 and turns the bonnet order into
    // 2, 0, 1.
    std::erase_if(order, [&](int face) { return skipMask >> face & 1; });
    // A mask that drops everything is ignored, since the caller takes a modulo by the order's
    // size.
    return order.empty() ? all : order;
}

// A face that is no longer refreshed would go on showing where the car once was.
void CarRealtimeReflection::RefreshFaceOrder() {
    // The values stand in the order of BuildFaceOrder's parameters, because std::apply passes them
    // on by position.
    const std::tuple<bool, bool, int> wanted(Bonnet(), profile->skipBottomFace, ReflectionSettings::DebugSkipFaces);
    // Nothing is stored before the first call, so that one always builds an order.
    if (std::exchange(faceOrderFor, wanted) == wanted) return;
    const std::vector<int> next = std::apply(&BuildFaceOrder, wanted);
    for (const int face : std::exchange(faceOrder, next))
        if (std::ranges::count(next, face) == 0) cube->ClearFace(face);
}

void CarRealtimeReflection::RenderNextFace(const ReflectionLevelSettings& row) {
    RefreshFaceOrder();
    // The order may have become shorter. After its last face the cursor rests at the size, which
    // the mip test below relies on, and wraps here on the next call.
    faceCursor %= faceOrder.size();
    const int face = faceOrder[faceCursor++];
    // The camera takes its place from the car but its rotation from the face alone, so the cube
    // does not turn with the car.
    captureCamera->transform->SetPose(carRoot->Position() + Vector3::Up() * profile->captureHeight,
                                      CubeTexture::FaceRotation(face));
    captureCamera->near = profile->nearClip;
    captureCamera->far = row.farClip;
    Capture(row);
    cube->SetFace(face, *faceTarget);

    const bool followsForward = Bonnet() && std::ranges::count(faceOrder, FaceForward) > 0;
    // Mips are normally rebuilt once a round, after the last face. In the bonnet view they follow
    // each drawing of face 4, three times in the full order, so the blurred levels keep pace with
    // it.
    if (followsForward ? face == FaceForward : faceCursor == faceOrder.size()) cube->BuildMips();
    ++FacesRendered;
}

// The sky stays clear, and the shaders put their own there.
void CarRealtimeReflection::Capture(const ReflectionLevelSettings& row) {
    const Ref<Material> sky = Bonnet() && ReflectionSettings::DebugBonnetSky > 0 ? Environment::Current().sky : nullptr;
    const bool isExposed = sky && sky->Has("_Exposure");
    // The sky material belongs to the environment, not to this capture, so its exposure is kept
    // here and put back right after the render. An exposure of 1.2 with a setting of 0.5 is drawn
    // at 0.6.
    const float exposure = isExposed ? sky->GetFloat("_Exposure") : 0;
    captureCamera->clear = sky ? ClearMode::Sky : ClearMode::Color;
    captureCamera->background = Color::Clear();

    List<Ref<Renderer>> hidden;
    // Once vehicles are in the culling mask, the car could appear in its own reflection. The
    // exchange lists only renderers that were not forced off already, so those hidden by other
    // code stay hidden afterwards.
    for (const Ref<Renderer>& own : carRenderers)
        if (ReflectsVehicles && own && !std::exchange(own->forcedOff, true)) hidden.push_back(own);
    if (isExposed) sky->SetFloat("_Exposure", exposure * ReflectionSettings::DebugBonnetSky);
    RenderSideCamera(*captureCamera, *faceTarget, row.lodBiasMultiplier);
    if (isExposed) sky->SetFloat("_Exposure", exposure);
    for (const Ref<Renderer>& own : hidden) own->forcedOff = false;
}
