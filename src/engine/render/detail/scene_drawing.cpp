#include "engine/render/detail/scene_drawing.h"

#include "engine/render/detail/draw_list.h"
#include "engine/render/detail/post.h"
#include "engine/render/detail/uniform_block.h"
#include "engine/render/gl.h"
#include "engine/render/light.h"
#include "engine/render/mesh.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"
#include "engine/time/clock.h"

namespace {

// As CameraData in Scene.glsl.
struct CameraData {
    Matrix viewProjection, view, inverseViewProjection;
    Vector4 position, forward;      // forward.w: the far end
    Vector4 size;                   // width, height, and one by each
    Vector4 time;                   // of the game, unscaled, length of the frame
};

constexpr int kMostLamps = 32;
// As LightData there.
struct LightData {
    Vector4 toSun, sunColor;
    Vector4 skyTop, skyHorizon, ground, levels;       // levels: ambient, reflections, clouds, number of lamps
    Vector4 fogColor, fog;                            // fog: kind, density, start, end
    Vector4 lampPositions[kMostLamps];                // w: one by the square of the range
    Vector4 lampColors[kMostLamps];                   // w: the spot's scale
    Vector4 lampDirections[kMostLamps];               // w: the spot's offset
};

Vector4 Xyz(Vector3 v, float w = 0) { return {v.x, v.y, v.z, w}; }
Vector4 Light_(Color color, float by = 1, float w = 0) {
    const Color light = ToLinear(color);
    return {light.r * by, light.g * by, light.b * by, w};
}

void CollectLamps(const Camera& camera, const std::array<Plane, 6>& frustum, LightData& data) {
    struct Lamp {
        const Light* light;
        float weight;
    };
    std::vector<Lamp> lamps;
    const Vector3 eye = camera.transform->Position();
    for (const Light* light : Light::All()) {
        if (light->type == LightType::Sun || light->intensity <= 0 || light->range <= 0) continue;
        const Vector3 at = light->transform->Position();
        if (!Touches(frustum, {at, Vector3::One() * light->range})) continue;
        lamps.push_back({light, Distance(at, eye) / (light->range * std::sqrt(light->intensity))});
    }
    const auto most = static_cast<size_t>(Clamp(Quality::Current().lights, 0, kMostLamps));
    std::sort(lamps.begin(), lamps.end(), [](const Lamp& a, const Lamp& b) { return a.weight < b.weight; });
    if (lamps.size() > most) lamps.resize(most);
    for (size_t i = 0; i < lamps.size(); ++i) {
        const Light& light = *lamps[i].light;
        const bool spot = light.type == LightType::Spot;
        const float outer = std::cos(light.angle / 2 * kToRadians), inner = std::cos(std::min(light.innerAngle, light.angle - 0.5f) / 2 * kToRadians);
        const float scale = spot ? 1 / std::max(inner - outer, 1e-4f) : 0;
        data.lampPositions[i] = Xyz(light.transform->Position(), 1 / (light.range * light.range));
        data.lampColors[i] = Light_(light.color, light.intensity, scale);
        data.lampDirections[i] = Xyz(light.transform->Forward(), spot ? -outer * scale : 1);
    }
    data.levels.w = static_cast<float>(lamps.size());
}

LightData Lighting(const Camera& camera, const std::array<Plane, 6>& frustum) {
    LightData data{};
    data.toSun = {0, 1, 0, 0};
    if (const Light* sun = Light::Sun()) {
        data.toSun = Xyz(-sun->transform->Forward());
        data.sunColor = Light_(sun->color, sun->intensity);
    }
    const Surroundings& around = Environment::Current();
    data.skyTop = Light_(around.skyTop, around.skyIntensity);
    data.skyHorizon = Light_(around.skyHorizon, around.skyIntensity);
    data.ground = Light_(around.ground, around.skyIntensity);
    data.levels = {around.ambientIntensity, around.reflectionIntensity, around.clouds, 0};
    data.fogColor = Light_(around.fogColor, around.skyIntensity);
    data.fog = {static_cast<float>(around.fog), around.fogDensity, around.fogStart, around.fogEnd};
    CollectLamps(camera, frustum, data);
    return data;
}

class View {
public:
    View(Camera& camera, int width, int height) : camera(camera) {
        const Matrix view = camera.View(), projection = camera.Projection(static_cast<float>(width) / static_cast<float>(height));
        data.view = view;
        data.viewProjection = projection * view;
        data.inverseViewProjection = data.viewProjection.Inverse();
        const Matrix back = view.Inverse();
        data.position = Xyz(back.Position(), 1);
        data.forward = Xyz(back.Column(2).Normalized(), camera.far);
        const auto w = static_cast<float>(width), h = static_cast<float>(height);
        data.size = {w, h, 1 / w, 1 / h};
        data.time = {static_cast<float>(Time::Now()), static_cast<float>(Time::UnscaledNow()), Time::Delta(), 0};
        frustum = FrustumPlanes(data.viewProjection);
    }

    bool Sees(const Renderer& renderer) const {
        const int layer = renderer.object->layer & 31;
        if (renderer.forcedOff || !(camera.cullingMask >> layer & 1)) return false;
        const Bounds& bounds = renderer.GetBounds();
        if (const float most = camera.layerDistances[static_cast<size_t>(layer)]; most > 0) {
            const Vector3 away = bounds.center - Eye();
            if ((camera.layerDistancesAreSpherical ? away.Length() : Dot(away, Forward())) > most) return false;
        }
        return Touches(frustum, bounds);
    }
    Vector3 Eye() const { return {data.position.x, data.position.y, data.position.z}; }
    Vector3 Forward() const { return {data.forward.x, data.forward.y, data.forward.z}; }

    Camera& camera;
    CameraData data;
    std::array<Plane, 6> frustum;
};

void DrawSky() {
    const Ref<Material>& own = Environment::Current().sky;
    static const auto& plain = *new Ref<Material>(New<Material>("Sky"));
    const Material& sky = own ? *own : *plain;
    const Shader::Pass& pass = sky.GetShader()->Passes().front();
    sky.Use(pass);
    pass.state.Use();
    GpuMesh::WholeTarget().Draw(0, 3);
}

}  // namespace

void SceneDrawing::Draw(Camera& camera, RenderTarget& into) {
    NeedGl();
    Camera::OnBeforeRender(camera);

    const QualitySettings& quality = Quality::Current();
    const int width = std::max(1, RoundToInt(static_cast<float>(into.Width()) * camera.area.width * quality.renderScale));
    const int height = std::max(1, RoundToInt(static_cast<float>(into.Height()) * camera.area.height * quality.renderScale));
    const View view(camera, width, height);

    static DrawList list;
    list.Clear();
    for (Renderer* renderer : Renderer::All()) {
        if (renderer->shadowCasting == ShadowCasting::ShadowOnly || !view.Sees(*renderer)) continue;
        renderer->seenInFrame = Time::Frame();
        list.Add(*renderer, view.Eye(), view.Forward());
    }
    list.Sort();

    static UniformBlock cameraData(0), lightData(1);
    cameraData.Set(view.data);
    lightData.Set(Lighting(camera, view.frustum));

    RenderTarget& scene = Post::Begin(width, height, camera.antiAliasing ? quality.samples : 1, quality.hdr);
    scene.Begin();
    const bool opaque = camera.clear == ClearMode::Sky || camera.clear == ClearMode::Color;
    const Color background = ToLinear(camera.background);
    scene.Clear(camera.clear == ClearMode::Color ? background * Color{background.a, background.a, background.a, 1} : Color::Clear());
    constexpr int kLastOpaque = 2500;
    list.Draw("Main", 0, kLastOpaque);
    if (camera.clear == ClearMode::Sky) DrawSky();
    list.Draw("Main", kLastOpaque + 1);
    scene.Resolve();
    Post::Finish(scene, into, camera, !opaque);

    Camera::OnAfterRender(camera);
}
