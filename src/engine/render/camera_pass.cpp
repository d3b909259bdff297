#include "engine/render/camera_pass.h"

#include "engine/render/detail/draw_list.h"
#include "engine/render/detail/post.h"
#include "engine/render/detail/view.h"
#include "engine/render/gl.h"

namespace {
struct Entry {
    int order;
    const CameraPass* pass;
};
auto& Passes() {
    static auto& passes = *new std::vector<Entry>;
    return passes;
}
constexpr int kLastOpaque = 2500;
}  // namespace

CameraPass::CameraPass(std::function<void(CameraPicture&)> draw, int order) : draw(std::move(draw)), order(order) {
    auto at = std::upper_bound(Passes().begin(), Passes().end(), order, [](int o, const Entry& entry) { return o < entry.order; });
    Passes().insert(at, {order, this});
}
CameraPass::~CameraPass() {
    std::erase_if(Passes(), [this](const Entry& entry) { return entry.pass == this; });
}

void CameraPass::DrawAll(CameraPicture& picture) {
    const auto passes = Passes();
    for (const Entry& entry : passes) entry.pass->draw(picture);
}

Texture& CameraPicture::Depth() {
    if (depth) return *depth;
    RenderTarget& target = Post::Kept(color->Width(), color->Height(), {.format = PixelFormat::Depth}, "depth");
    target.SetCompared(false);
    target.Begin();
    target.Clear(::Color::Clear());
    view.Use();
    list.Draw("Shadow", 0, kLastOpaque);
    const unsigned texture = target.Handle();
    gl.ActiveTexture(GL_TEXTURE0 + ShaderProgram::kFirstOwnUnit + 2);
    gl.BindTexture(GL_TEXTURE_2D, texture);
    return *(depth = &target);
}

RenderTarget& CameraPicture::Temporary(int width, int height, PixelFormat format, std::string_view name) {
    return Post::Kept(std::max(width, 1), std::max(height, 1), {.format = format, .depth = false}, name);
}

void CameraPicture::DrawObjects(RenderTarget& into, uint32_t layers, const Material& inPlaceOfAll, std::string_view pass) {
    into.Begin();
    view.Use();
    list.Draw(pass, 0, kLastOpaque, &inPlaceOfAll, layers);
}
