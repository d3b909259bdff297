#include "engine/render/detail/scene_drawing.h"

#include "engine/core/scratch.h"
#include "engine/render/camera_pass.h"
#include "engine/render/detail/crowds.h"
#include "engine/render/detail/debug_drawing.h"
#include "engine/render/detail/draw_list.h"
#include "engine/render/detail/post.h"
#include "engine/render/detail/renderer_grid.h"
#include "engine/render/detail/shadow_map.h"
#include "engine/render/detail/uniform_block.h"
#include "engine/render/drawing.h"
#include "engine/render/gl.h"
#include "engine/render/lens_flare.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh.h"
#include "engine/render/quality.h"
#include "engine/render/reflection_probe.h"
#include "engine/render/roof.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "engine/time/clock.h"

namespace {

constexpr int kMostLamps = 32;
// As LightData there.
struct LightData {
    Vector4 toSun, sunColor;
    Vector4 skyTop, skyHorizon, ground, levels;       // levels: ambient, reflections, clouds, number of lamps
    Vector4 fogColor, fog;                            // fogColor.w: darkness; fog: kind, density, start, end
    Vector4 lampPositions[kMostLamps];                // w: one by the square of the range
    Vector4 lampColors[kMostLamps];                   // w: the spot's scale
    Vector4 lampDirections[kMostLamps];               // w: the spot's offset
    Matrix shadowMatrices[ShadowMap::kMostCascades];  // from the world to the shadow map's cells
    Vector4 shadowEnds;                               // how far each cascade reaches
    Vector4 shadow;                                   // cascades, size of a pixel, softness, world size of the first one's pixel
    Vector4 washes;                                   // x: their number; they follow the lamps
    Vector4 roofEnds[2], roofReach, roofLight;        // planes; a ball, of no size without a roof
};

Vector4 Glow(Color color, float by = 1, float w = 0) {
    const Color light = ToLinear(color);
    return {light.r * by, light.g * by, light.b * by, w};
}

void CollectLamps(const Camera& camera, const std::array<Plane, 6>& frustum, LightData& data) {
    struct Lamp {
        const Light* light;
        std::pair<int, float> weight;
    };
    Scratch<Lamp> lamps;
    const Vector3 eye = camera.transform->Position();
    for (const Light* light : Light::All()) {
        if (light->type == LightType::Sun || light->intensity <= 0 || light->range <= 0) continue;
        const Vector3 at = light->transform->Position();
        if (!Touches(frustum, {at, Vector3::One() * light->range})) continue;
        const int rank = light->renderMode == LightRenderMode::PerPixel ? 0 : light->renderMode == LightRenderMode::Auto ? 1 : 2;
        lamps.push_back({light, {rank, Distance(at, eye) / (light->range * std::sqrt(light->intensity))}});
    }
    const auto most = static_cast<size_t>(Clamp(Quality::Current().lights, 0, kMostLamps));
    std::sort(lamps.begin(), lamps.end(), [](const Lamp& a, const Lamp& b) { return a.weight < b.weight; });
    if (lamps.size() > most) lamps.resize(most);
    const size_t washes = std::ranges::partition(lamps, [](const Lamp& lamp) { return !lamp.light->isWash; }).size();
    for (size_t i = 0; i < lamps.size(); ++i) {
        const Light& light = *lamps[i].light;
        const bool spot = light.type == LightType::Spot;
        const float outer = std::cos(light.angle / 2 * kToRadians),
                    inner = std::cos(std::min(light.innerAngle, light.angle - 0.5f) / 2 * kToRadians);
        const float scale = spot ? 1 / std::max(inner - outer, 1e-4f) : 0;
        data.lampPositions[i] = Xyz(light.transform->Position(), 1 / (light.range * light.range));
        data.lampColors[i] = Glow(light.color, light.intensity, scale);
        data.lampDirections[i] = Xyz(light.transform->Forward(), spot ? -outer * scale : 1);
    }
    data.levels.w = static_cast<float>(lamps.size() - washes);
    data.washes.x = static_cast<float>(washes);
}

void DescribeRoof(const Roof& roof, LightData& data) {
    std::ranges::transform(roof.Ends(), data.roofEnds, [](const Plane& end) { return Xyz(end.normal, end.distance); });
    data.roofReach = Xyz(roof.Middle(), roof.Reach());
    data.roofLight = Glow(roof.light);
}

Vector4 FogOf(const Surroundings& around) {
    const LeastFog& least = Quality::Fog();
    const auto kind = static_cast<float>(around.fog);
    if (!least.on) return {kind, around.fogDensity, around.fogStart, around.fogEnd};
    return {kind, std::max(around.fogDensity, least.density), std::min(around.fogStart, least.start),
            std::min(around.fogEnd, least.end)};
}

LightData Lighting(const Camera& camera, const std::array<Plane, 6>& frustum) {
    LightData data{};
    data.toSun = {0, 1, 0, 0};
    if (const Light* sun = Light::Sun()) {
        data.toSun = Xyz(-sun->transform->Forward());
        data.sunColor = Glow(sun->color, sun->intensity);
    }
    const Surroundings& around = Environment::Current();
    data.skyTop = Glow(around.skyTop, around.skyIntensity, around.lightBoxes);
    data.skyHorizon = Glow(around.skyHorizon, around.skyIntensity);
    data.ground = Glow(around.ground, around.skyIntensity);
    data.levels = {around.ambientIntensity, around.reflectionIntensity, around.clouds, 0};
    data.fogColor = Glow(around.fogColor, around.skyIntensity, around.darkness);
    data.fog = FogOf(around);
    CollectLamps(camera, frustum, data);
    if (const Roof* roof = Roof::NearestTo(camera.transform->Position())) DescribeRoof(*roof, data);
    return data;
}

bool Sees(const Camera& camera, const RenderView& view, const Renderer& renderer) {
    const int layer = renderer.object->layer & 31;
    if (renderer.forcedOff || !(camera.cullingMask >> layer & 1)) return false;
    const Bounds& bounds = renderer.GetBounds();
    if (renderer.drawDistance > 0 && Distance(bounds.ClosestPoint(view.Eye()), view.Eye()) > renderer.drawDistance) return false;
    if (const float most = camera.layerDistances[static_cast<size_t>(layer)]; most > 0) {
        const Vector3 away = bounds.ClosestPoint(view.Eye()) - view.Eye();
        const bool isBeyond = (camera.layerDistancesAreSpherical ? away.Length() : Dot(away, view.Forward())) > most;
        if (isBeyond && &renderer.Table() != &TableOfComponent<LensFlare>()) return false;  // the sun shines from anywhere
    }
    return Touches(view.frustum, bounds);
}

// A picture under the sky or on the screen needs no alpha, and so has room for bright lamps and dark nights in four bytes.
PixelFormat SceneFormat(const Camera& camera) {
    if (Quality::Current().hdr && camera.hdr) return PixelFormat::Rgba16F;
    const bool isOpaque = camera.clear == ClearMode::Sky || (camera.clear == ClearMode::Color && !camera.target);
    return isOpaque ? PixelFormat::Rg11B10F : PixelFormat::Rgba8;
}

void DrawSky() {
    const Ref<Material>& own = Environment::Current().sky;
    static const auto& plain = *new Ref<Material>(Assets::Load<Material>("DaySky"));
    const Material& sky = own ? *own : *plain;
    const Shader::Pass& pass = sky.GetShader()->Passes().front();
    sky.Use(pass);
    pass.state.Use();
    GpuMesh::WholeTarget().Draw(0, 3);
}

}  // namespace

constexpr float kLeastScale = 0.1f, kMostScale = 2;  // of the scene's pixels, to each side

void SceneDrawing::Draw(Camera& camera, RenderTarget& into) {
    NeedGl();
    const bool usesProbes = camera.usesReflectionProbes && !Quality::Current().plainShading;
    if (usesProbes) ReflectionProbe::FinishCubes();  // first: they are pictures of their own
    Camera::OnBeforeRender(camera);

    const QualityLevel& quality = Quality::Current();
    const float scale = Clamp(quality.renderScale, kLeastScale, kMostScale) * (&into == &Screen::Target() ? Screen::SurfaceShare() : 1);
    const int width = std::max(1, RoundToInt(static_cast<float>(into.Width()) * camera.area.width * scale));
    const int height = std::max(1, RoundToInt(static_cast<float>(into.Height()) * camera.area.height * scale));
    camera.sceneWidth = width, camera.sceneHeight = height;
    const RenderView view = RenderView::Of(camera, width, height);

    LodGroup::ChooseFor(view);
    RendererGrid::Settle();
    static DrawList list;
    static std::vector<Renderer*> near;
    list.Clear();
    list.usesReflectionProbes = usesProbes;
    list.hasDepthTexture = camera.depthTexture != DepthTextureOption::Off;
    RendererGrid::Collect(view.frustum, near);
    for (Renderer* renderer : near) {
        if (renderer->shadowCasting == ShadowCasting::ShadowOnly || !renderer->IsChosen() || !Sees(camera, view, *renderer))
            continue;
        renderer->seenInFrame = Time::Frame();
        list.Add(*renderer, view.Eye(), view.Forward(), renderer->lodFade);
    }
    list.Sort();

    LightData light = Lighting(camera, view.frustum);
    static UniformBlock lightData(1);
    lightData.Set(light);  // the shaders that draw the shadows name it, too
    const ShadowMap& shadows = ShadowMap::Draw(camera, view);
    std::copy(std::begin(shadows.matrices), std::end(shadows.matrices), light.shadowMatrices);
    light.shadowEnds = shadows.ends;
    light.shadow = shadows.parameters;
    lightData.Set(light);
    view.Use();

    RenderTarget& scene = Post::Begin(width, height, camera.antiAliasing ? RenderTarget::SupportedSamples(quality.samples) : 1, SceneFormat(camera));
    scene.Begin();
    const bool opaque = camera.clear == ClearMode::Sky || camera.clear == ClearMode::Color;
    const Color background = ToLinear(camera.background);
    scene.Clear(camera.clear == ClearMode::Color ? background * Color{background.a, background.a, background.a, 1}
                                                 : Color::Clear());
    list.Draw("Main", 0, DrawList::kLastOpaque);
    Crowds::Draw(camera.cullingMask, 0, DrawList::kLastOpaque);
    if (camera.clear == ClearMode::Sky) DrawSky();
    if (list.ReadsDepth() || camera.depthTexture == DepthTextureOption::On) Post::CopyDepth(scene);
    Crowds::Draw(camera.cullingMask, DrawList::kLastOpaque + 1, INT_MAX);
    list.Draw("Main", DrawList::kLastOpaque + 1);
    DrawDebugLines();
    scene.Resolve();
    CameraPicture picture(camera, view, list, scene);
    CameraPass::DrawAll(picture);
    if (camera.keepsLight) Drawing::Copy(picture.Color(), into);
    else Post::Finish(picture.Color(), into, camera, !opaque);

    Camera::OnAfterRender(camera);
}
