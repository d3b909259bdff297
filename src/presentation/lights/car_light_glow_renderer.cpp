/*
 * Turns the glow markers below a car into quads once, then steers them by a single packed word per
 * car. Build sorts the markers by texture and makes one mesh for the plain ones and a child
 * renderer for each texture of its own. Each LateUpdate reads the state from the controller, or on
 * cars without one from the brake and signal interfaces, packs it with EncodeState and hands it to
 * the renderers only if it changed. Whatever depends on a marker or on sequence timing is baked
 * into the vertices, so it takes another Build to change it.
 */
#include "presentation/lights/car_light_glow_renderer.h"

#include "engine/render/camera.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_glow.h"
#include "presentation/lights/light_effects.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE_ENUM(CarLampType, Headlight, TailLight, BrakeLight, TurnSignal, Siren, Reverse, RoadPool);
DESCRIBE(CarLightGlow) {
    FIELD(lampType);
    FIELD(sirenGroup);
    FIELD(sequentialStep);
    FIELD(intensity);
    FIELD(faceCamera);
    FIELD(overrideTexture).MayBeEmpty();
    FIELD(overrideColor);
    FIELD(color);
    FIELD(overrideFadeAngles);
    FIELD(fullBrightnessAngle);
    FIELD(invisibleAngle);
    FIELD(farSideFadeStart);
    FIELD(farSideInvisibleAngle);
}
DESCRIBE_ENUM(CarLightGlowRenderer::CarClass, Player, AI, Traffic);
DESCRIBE(CarLightGlowRenderer) {
    FIELD(glowRenderer).MayBeEmpty();
    FIELD(controller).MayBeEmpty();
    FIELD(fallbackCarClass);
    FIELD(mirrorCentreX);
}

namespace {

std::vector<CarLightGlowRenderer*>& ActiveGlows() {
    // Made with new and never freed, so the list is still there for glows that are disabled while
    // the program shuts down.
    static auto& active = *new std::vector<CarLightGlowRenderer*>;
    return active;
}

// Shared by all cars, so that their glows of one texture go out together.
Ref<Material> GlowMaterialWith(const Ref<Material>& base, const Ref<Texture>& texture) {
    static auto& made = *new std::map<std::pair<Ref<Material>, Ref<Texture>>, Ref<Material>>;
    Ref<Material>& material = made[{base, texture}];
    if (!material) material = base->Copy();
    material->name = base->name + " (" + texture->name + ")";
    // Values are copied on every call, not just the first, so a later build picks up changes to
    // the base. The keyword and textures have to follow, or the copy could overwrite them.
    material->CopyValuesFrom(*base);
    material->SetKeyword("_GLOW_TEXTURES", true);
    for (const char* id : {"_HeadTex", "_TailTex", "_BrakeTex", "_SignalTex", "_SirenTex"}) material->SetTexture(id, texture);
    return material;
}

}  // namespace

const std::vector<CarLightGlowRenderer*>& CarLightGlowRenderer::Active() { return ActiveGlows(); }

void CarLightGlowRenderer::PushTierGlobal() {
    ShaderGlobals::Values().SetFloat("_QuenbrelCarLightHdr", CarLightController::IsBloomTier() ? 1 : 0);
}

// Bits from the lowest: 0 braking, 1 lights off, 2-3 class, 4 left, 5 right, 6-11 signal phase, 12
// siren on, 13-19 siren phase, 20-22 pattern row, 31 reversing; 23-30 are left to kNormalFloat. A
// braking traffic car with all else at zero gives 1 + (2 << 2) = 9 besides that constant. While
// the siren is off its phase and row stay out, so they cause no needless update.
uint32_t CarLightGlowRenderer::EncodeState(const State& state) {
    const auto at = [](int bit, auto value) { return static_cast<uint32_t>(value) << bit; };
    const uint32_t siren = at(12, 1) | at(13, PhaseStep(state.sirenPhase, 128)) | at(20, state.sirenRow & 7);
    return at(0, state.braking) | at(1, state.lightsOff) | at(2, state.carClass) | at(4, BlinksLeft(state.signal)) |
           at(5, BlinksRight(state.signal)) | at(6, PhaseStep(state.signalPhase, 64)) | (state.sirenOn ? siren : 0) |
           Renderer::kNormalFloat | at(31, state.reversing);
}

// Only stores the references. Sequence timing and the override materials are taken from them in
// Build, so call this before the first enable or build again afterwards.
void CarLightGlowRenderer::Configure(const Ref<MeshRenderer>& renderer, const Ref<CarLightController>& lights,
                                     CarClass fallback) {
    glowRenderer = renderer;
    controller = lights;
    fallbackCarClass = fallback;
}

void CarLightGlowRenderer::OnEnable() {
    ActiveGlows().push_back(this);
    PushTierGlobal();
    CarLightController::PushSignalBlinkGlobal();
    if (!isBuilt) Build();
    // A signal that is already on then counts as new and gets a fresh phase, and the driver is
    // looked up again.
    lastSignal = TurnSignal::Off;
    carClass.reset();
    classAttempts = 0;
    lastState.reset();
}

// The list holds bare pointers, so a renderer must leave it before it goes away.
void CarLightGlowRenderer::OnDisable() { std::erase(ActiveGlows(), this); }

// --- the mesh ---

void CarLightGlowRenderer::Build() {
    const Ref<MeshFilter> filter = Get<MeshFilter>();
    // isBuilt stays false here, so the next enable tries again.
    if (!filter) return;
    std::map<Ref<Texture>, List<Ref<CarLightGlow>>> byTexture;
    for (const Ref<CarLightGlow>& glow : GetAllInChildren<CarLightGlow>(true))
        if (glow->object->IsActiveSelf()) byTexture[glow->overrideTexture].push_back(glow);

    // Indexing with the empty key adds an empty list if there is none, so the main mesh is
    // replaced even when no plain glow is left.
    filter->SetSharedMesh(MeshOf(byTexture[{}]));
    for (const auto& [texture, glows] : byTexture)
        if (texture) BuildOverride(texture, glows);
    std::erase_if(overrides, [&](const auto& entry) {
        if (byTexture.contains(entry.first)) return false;
        CarLightFxObjects::Destroy(entry.second);
        return true;
    });
    isBuilt = true;
    // New override renderers have not been given the word yet; forgetting the last one makes the
    // next visible LateUpdate write it to all.
    lastState.reset();
}

void CarLightGlowRenderer::BuildOverride(const Ref<Texture>& texture, const List<Ref<CarLightGlow>>& glows) {
    Ref<MeshRenderer>& renderer = overrides[texture];
    const std::string name = "__GlowOverride " + texture->name;
    // A cloned car brings this child along while its overrides map starts empty. Finding the child
    // by name avoids a second one drawing the same glows.
    if (const Transform* cloned = transform->Find(name); cloned && !renderer) renderer = cloned->Get<MeshRenderer>();
    if (!renderer) renderer = CarLightFxObjects::Create(name, object->layer, transform);
    renderer->Get<MeshFilter>()->SetSharedMesh(MeshOf(glows));
    if (!glowRenderer || !glowRenderer->SharedMaterial()) return;
    renderer->shadowCasting = glowRenderer->shadowCasting;
    renderer->renderingLayers = glowRenderer->renderingLayers;
    renderer->SetSharedMaterials({GlowMaterialWith(glowRenderer->SharedMaterial(), texture)});
}

Ref<Mesh> CarLightGlowRenderer::MeshOf(const List<Ref<CarLightGlow>>& glows) const {
    LightMesh quads;
    // The four vertices of a quad share one point, so the bounds must be widened by hand. A widest
    // glow of 0.6 adds 0.3 along x and z and 0.06 along y; the floor of 0.1 keeps some margin for
    // tiny ones.
    float widest = 0.1f;
    for (const Ref<CarLightGlow>& glow : glows) {
        AddGlow(quads, *glow);
        widest = std::max({widest, std::abs(glow->transform->LocalScale().x), std::abs(glow->transform->LocalScale().y)});
    }
    const Ref<Mesh> mesh = New<Mesh>();
    mesh->name = "Car Light Glows (runtime)";
    quads.WriteTo(*mesh);
    // The shader spreads the corners: a glow is still seen when its lamp has left the picture.
    mesh->SetBounds({mesh->GetBounds().center, mesh->GetBounds().extents + Vector3{1, 0.2f, 1} * (widest / 2)});
    return mesh;
}

void CarLightGlowRenderer::AddGlow(LightMesh& quads, const CarLightGlow& glow) const {
    const Transform& marker = *glow.transform;
    const Vector3 at = transform->ToLocal(marker.Position()), size = marker.LocalScale();
    const bool isSignal = glow.lampType == CarLampType::TurnSignal, isTail = glow.lampType == CarLampType::TailLight;
    // Sirens put their group number here; other lamps get the sign of their distance from the
    // mirror centre, in this object's space.
    const float side = glow.lampType == CarLampType::Siren ? static_cast<float>(glow.sirenGroup) : Sign(at.x - mirrorCentreX);
    const float facing = glow.lampType == CarLampType::Headlight || (isSignal && at.z >= 0) ? 1 : -1;

    // Stored as start + 1, so that 0 means no segment: -1 becomes 0, and a segment starting at
    // 0.25 becomes 1.25. Tail lights are asked as well, since they can be segments too.
    const float start = controller && (isSignal || isTail) ? controller->SequentialStart(glow.sequentialStep, isTail) : -1;
    const Vector4 timing = controller && (isSignal || start >= 0) ? controller->OwnSignalTiming() : Vector4();
    // A first value of -1 marks that the marker brings no angles of its own.
    const Vector4 angles = glow.overrideFadeAngles ? Vector4{glow.fullBrightnessAngle, glow.invisibleAngle, glow.farSideFadeStart,
                                                             glow.farSideInvisibleAngle}
                                                   : Vector4{-1, 0, 0, 0};
    // The quad takes the vertex count before its four corners are added, so this must come first.
    // In the colour, alpha 1 marks an override and a clear colour none.
    quads.AddQuad(0, quads.Count());
    for (const Vector2 corner : kQuadCorners)
        quads.Add(at, glow.overrideColor ? glow.color.WithAlpha(1) : Color::Clear(),
                  {{corner.x, corner.y, side, static_cast<float>(glow.lampType)},
                   {std::abs(size.x) / 2, std::abs(size.y) / 2, glow.intensity, start + 1},
                   WithW(transform->DirectionToLocal(marker.Right()), glow.faceCamera ? 1 : 0),
                   WithW(transform->DirectionToLocal(marker.Up()), facing),
                   angles,
                   timing});
}

// --- each frame ---

void CarLightGlowRenderer::LateUpdate() {
    if (!glowRenderer) return;
    // Only traffic is hidden by distance. A hidden car does not read its state, so the word is
    // compared again once it is back in range.
    const bool visible = fallbackCarClass != CarClass::Traffic || !IsBeyondTrafficFade();
    if (glowRenderer->IsEnabled() != visible) {
        glowRenderer->SetEnabled(visible);
        for (const auto& [texture, renderer] : overrides) renderer->SetEnabled(visible);
    }
    if (!visible) return;
    const uint32_t word = EncodeState(ReadState());
    if (std::exchange(lastState, word) == word) return;
    glowRenderer->userValue = word;
    for (const auto& [texture, renderer] : overrides) renderer->userValue = word;
}

bool CarLightGlowRenderer::IsBeyondTrafficFade() const {
    // The first car of a frame asks for all.
    static struct {
        int frame = -1;
        std::optional<Vector3> eye;
        float end = 0;
    } fade;
    // Eye and fade end are shared by all cars in the frame, with the end taken from the first
    // car's material. Distances are compared squared: for an end of 50, a car 60 away gives 3600 >
    // 2500 and is hidden. Without a camera or material nothing is.
    if (std::exchange(fade.frame, Time::Frame()) != Time::Frame()) {
        const Ref<Camera> camera = Camera::Main();
        const Ref<Material> material = glowRenderer->SharedMaterial();
        fade.eye = camera && material ? std::optional(camera->transform->Position()) : std::nullopt;
        if (fade.eye) fade.end = material->GetFloat("_TrafficFadeEnd");
    }
    return fade.eye && (transform->Position() - *fade.eye).LengthSquared() > fade.end * fade.end;
}

// A car gets its driver a little after its body.
CarLightGlowRenderer::CarClass CarLightGlowRenderer::ResolveClass() {
    constexpr int kMostAttempts = 30;
    if (carClass) return *carClass;
    // Up to 30 calls search for the driver and use the fallback meanwhile without storing it; the
    // next call settles on the fallback until the component is enabled again.
    if (fallbackCarClass == CarClass::Traffic || classAttempts++ >= kMostAttempts) return *(carClass = fallbackCarClass);
    const Transform* car = controller ? controller->transform : transform->Root();
    if (const auto proxy = car->GetInChildren<DravikProxyControllerBase>(true))
        carClass = proxy->isPlayer() ? CarClass::Player : CarClass::AI;
    return carClass.value_or(fallbackCarClass);
}

CarLightGlowRenderer::State CarLightGlowRenderer::ReadState() {
    if (const CarLightController* lights = controller.Get())
        return {lights->IsBraking(),  lights->AreLightsOff(),    ResolveClass(),
                lights->Signal(),     lights->SignalPhase(),     lights->sirenOn,
                lights->SirenPhase(), lights->SirenPatternRow(), lights->IsReversing()};

    // The search runs once, even if it finds nothing, so cars without these interfaces don't
    // repeat it each frame.
    if (!std::exchange(statesSearched, true)) {
        brakeState = GetInParents<ICarLightBrakeState>(true);
        signalState = GetInParents<ICarLightSignalState>(true);
    }
    const TurnSignal signal = signalState ? signalState->Signal() : TurnSignal::Off;
    // The phase is taken at the moment the signal changes, also straight from left to right, and
    // then kept, so the word stays the same while it blinks.
    if (std::exchange(lastSignal, signal) != signal && signal != TurnSignal::Off)
        signalPhase = CarLightController::CurrentSignalPhase();
    return {brakeState && brakeState->IsBraking(), false, ResolveClass(), signal, signalPhase};
}
