#include "engine/render/detail/render_view.h"

#include "engine/render/camera.h"
#include "engine/render/detail/uniform_block.h"
#include "engine/time/clock.h"

RenderView::RenderView(const Matrix& view, const Matrix& projection, int width, int height, float far) {
    data.view = view;
    data.viewProjection = projection * view;
    data.inverseViewProjection = data.viewProjection.Inverse();
    Matrix turn = view;
    turn.m[12] = turn.m[13] = turn.m[14] = 0;
    data.eyeProjection = projection * turn;
    data.inverseEyeProjection = data.eyeProjection.Inverse();
    const Matrix back = view.Inverse();
    data.position = Xyz(back.Position(), 1);
    data.forward = Xyz(back.Column(2).Normalized(), far);
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    data.size = {w, h, 1 / w, 1 / h};
    data.time = {static_cast<float>(Time::Now()), static_cast<float>(Time::UnscaledNow()), Time::Delta(), 0};
    frustum = FrustumPlanes(data.viewProjection);
    scale = projection.m[5] / 2;
    flat = projection.m[15] != 0;
}

RenderView RenderView::Of(const Camera& camera, int width, int height) {
    return {camera.View(), camera.Projection(static_cast<float>(width) / static_cast<float>(height)), width, height, camera.far};
}

void RenderView::Use() const {
    static UniformBlock block(0);
    block.Set(data);
}
