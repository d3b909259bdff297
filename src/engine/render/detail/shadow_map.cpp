#include "engine/render/detail/shadow_map.h"

#include "engine/render/camera.h"
#include "engine/render/detail/draw_list.h"
#include "engine/render/detail/renderer_grid.h"
#include "engine/render/gl.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"

namespace {

struct Ball {
    Vector3 center;
    float radius;
};

// Around the part of the view between two distances.
Ball Around(const RenderView& view, float near, float far) {
    auto corner = [&](float x, float y, float distance) {
        const Vector4 seen = view.data.inverseEyeProjection * Vector4{x, y, -1, 1};
        const Vector3 way{seen.x, seen.y, seen.z};
        return view.Eye() + way * (distance / Dot(way, view.Forward()));
    };
    Vector3 sum;
    std::array<Vector3, 8> corners;
    for (size_t i = 0; i < 8; ++i) {
        corners[i] = corner(i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? far : near);
        sum += corners[i] / 8;
    }
    float radius = 0;
    for (Vector3 place : corners) radius = std::max(radius, Distance(place, sum));
    return {sum, std::ceil(radius * 8) / 8};
}

// It moves by whole pixels of the map, so that the shadows' edges do not crawl.
Matrix LookFrom(const Light& sun, const Ball& ball, float pixel) {
    const Quaternion turn = sun.transform->Rotation();
    Vector3 at = turn.Inverse() * ball.center;
    at.x = std::floor(at.x / pixel) * pixel, at.y = std::floor(at.y / pixel) * pixel;
    return Matrix::Place(turn * at, turn, Vector3::One()).Inverse();
}

constexpr float kCasterReach = 150;  // m towards the sun from which things still throw shadows into the view

void DrawCascade(const Camera& camera, const RenderView& view) {
    static DrawList list;
    static std::vector<Renderer*> near;
    list.Clear();
    RendererGrid::Collect(view.frustum, near);
    for (Renderer* renderer : near) {
        if (renderer->shadowCasting == ShadowCasting::Off || renderer->forcedOff || !renderer->IsChosen()) continue;
        if (!(camera.cullingMask >> (renderer->object->layer & 31) & 1) || !Touches(view.frustum, renderer->GetBounds()))
            continue;
        list.Add(*renderer, view.Eye(), view.Forward(), 1);
    }
    list.Sort();
    view.Use();
    list.Draw("Shadow", 0, DrawList::kLastOpaque);
}

RenderTarget& Map(int width, int height) {
    static auto& map = *new Ref<RenderTarget>;
    if (!map) map = New<RenderTarget>(width, height, RenderTarget::Options{.format = PixelFormat::Depth});
    map->Resize(width, height);
    return *map;
}

}  // namespace

const ShadowMap& ShadowMap::Draw(const Camera& camera, const RenderView& view) {
    static ShadowMap shadows;
    const QualityLevel& quality = Quality::Current();
    const Light* sun = Light::Sun();
    const float reach = std::min(quality.shadowDistance, camera.far);
    const bool wanted =
        camera.drawsShadows && !camera.orthographic && sun && sun->shadows != LightShadows::Off && reach > camera.near;
    const int count = wanted ? Clamp(quality.shadowCascades, 1, kMostCascades) : 0;
    const int size = wanted ? Clamp(quality.shadowSize, 64, 4096) : 1;
    RenderTarget& map = Map(size * (count > 1 ? 2 : 1), size * (count > 2 ? 2 : 1));

    shadows.parameters = {static_cast<float>(count), 1 / static_cast<float>(size), 0, 0};
    if (wanted) {
        map.Begin();
        map.Clear(Color::Clear());
        gl.Enable(GL_POLYGON_OFFSET_FILL);
        gl.PolygonOffset(1.5f, 2);
        float near = camera.near;
        for (int i = 0; i < count; ++i) {
            // Half-way between even steps and steps that grow with the distance.
            const float part = static_cast<float>(i + 1) / static_cast<float>(count);
            const float first = std::max(camera.near, 1.f);
            const float far = Lerp(first + (reach - first) * part, first * std::pow(reach / first, part), 0.75f);
            const Ball ball = Around(view, near, far);
            const float pixel = ball.radius * 2 / static_cast<float>(size);
            const Matrix projection = Matrix::Orthographic(-ball.radius, ball.radius, -ball.radius, ball.radius,
                                                           -ball.radius - kCasterReach, ball.radius);
            const RenderView light(LookFrom(*sun, ball, pixel), projection, size, size, ball.radius);
            const int column = i % 2, row = i / 2;
            gl.Viewport(column * size, row * size, size, size);
            DrawCascade(camera, light);

            const float across = count > 1 ? 0.5f : 1, up = count > 2 ? 0.5f : 1;
            const Matrix toCell =
                Matrix::Place({(static_cast<float>(column) + 0.5f) * across, (static_cast<float>(row) + 0.5f) * up, 0.5f}, {},
                              {across / 2, up / 2, 0.5f});
            shadows.matrices[i] = toCell * light.data.viewProjection;
            (&shadows.ends.x)[i] = far;
            if (i == 0) shadows.parameters.w = pixel;
            near = far;
        }
        gl.Disable(GL_POLYGON_OFFSET_FILL);
        shadows.parameters.z = quality.softShadows && sun->shadows == LightShadows::Soft ? 1.f : 0.f;
    }
    const unsigned texture = map.Handle();
    gl.ActiveTexture(GL_TEXTURE0 + ShaderProgram::kFirstOwnUnit + 1);
    gl.BindTexture(GL_TEXTURE_2D, texture);
    return shadows;
}
