#include "engine/render/camera_pass.h"

#include "engine/core/scratch.h"
#include "engine/render/detail/draw_list.h"
#include "engine/render/detail/post.h"
#include "engine/render/detail/render_view.h"

namespace {
struct Entry {
    int order;
    const CameraPass* pass;
};
auto& Passes() {
    static auto& passes = *new std::vector<Entry>;
    return passes;
}
}  // namespace

CameraPass::CameraPass(std::function<void(CameraPicture&)> draw, int order) : draw(std::move(draw)), order(order) {
    auto at =
        std::upper_bound(Passes().begin(), Passes().end(), order, [](int o, const Entry& entry) { return o < entry.order; });
    Passes().insert(at, {order, this});
}
CameraPass::~CameraPass() {
    std::erase_if(Passes(), [this](const Entry& entry) { return entry.pass == this; });
}

void CameraPass::DrawAll(CameraPicture& picture) {
    for (const Entry& entry : Scratch<Entry>(Passes())) entry.pass->draw(picture);
}

Texture& CameraPicture::Depth() {
    if (!depth) depth = &Post::CopyDepth(scene);
    return *depth;
}

RenderTarget& CameraPicture::Temporary(int width, int height, PixelFormat format, std::string_view name) {
    return Post::Kept(std::max(width, 1), std::max(height, 1), {.format = format, .depth = false}, name);
}

void CameraPicture::DrawObjects(RenderTarget& into, uint32_t layers, const Material& inPlaceOfAll, std::string_view pass) {
    into.Begin();
    view.Use();
    list.Draw(pass, 0, DrawList::kLastOpaque, &inPlaceOfAll, layers);
}
