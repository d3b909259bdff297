#include "engine/render/texture_streaming.h"

#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/render/gl.h"
#include "engine/render/loaded_textures.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/time/clock.h"

DESCRIBE(StreamingController) { FIELD(mipBias); }

namespace {

// Reading a texture again costs a frame its time, so none shrinks for a peak that passes.
constexpr double kSecondsOverBudget = 1;

bool IsOverBudget(int64_t bytes) { return static_cast<double>(bytes) > TextureStreaming::BudgetMB * double{1 << 20}; }

// One walk through all renderers, over several frames.
class StreamingRound {
public:
    bool IsComplete() const { return next >= Renderer::All().size(); }

    void GoOn(const Camera& camera) {
        const Ref<StreamingController> controller = camera.Get<StreamingController>();
        const float height = camera.TargetSize().y * Screen::SurfaceShare();
        const float pixelsPerMetre = height * camera.Projection().m[5] / 2;  // at a distance of one
        const Vector3 eye = camera.transform->Position();
        for (int i = 0; i < std::max(TextureStreaming::RenderersPerFrame, 1) && !IsComplete(); ++i) {
            const Renderer& renderer = *Renderer::All()[next++];
            const Bounds& bounds = renderer.GetBounds();
            const float away = std::max(Distance(bounds.ClosestPoint(eye), eye), camera.near);
            Visit(renderer, bounds.Size().Length() * pixelsPerMetre / away, controller ? controller->mipBias : 0);
        }
    }

    TextureStreaming::Figures Close(bool mayShrink) const {
        TextureStreaming::Figures figures{.renderers = static_cast<int>(next), .textures = static_cast<int>(needs.size())};
        std::vector<std::pair<int64_t, Texture*>> spare;
        for (const auto& [texture, need] : needs) {
            if (!texture) continue;  // destroyed since its renderer was asked
            if (need < texture->StreamedMip()) texture->SetStreamedMip(need);
            if (!texture->IsInGraphicsMemory()) continue;
            figures.desired += texture->BytesFrom(need);
            figures.total += texture->BytesFrom(0);
            figures.current += texture->Bytes();
            spare.emplace_back(texture->Bytes() - texture->BytesFrom(need), texture.Get());
        }
        figures.nonStreaming = GraphicsMemory::textureBytes - figures.current;
        for (int64_t* figure : {&figures.desired, &figures.current, &figures.total}) *figure += figures.nonStreaming;

        std::ranges::stable_sort(spare, std::greater(), &std::pair<int64_t, Texture*>::first);
        for (const auto& [bytes, texture] : spare) {
            if (!mayShrink || bytes <= 0 || !IsOverBudget(figures.current)) break;
            texture->SetStreamedMip(needs.at(texture));
            figures.current -= bytes;
        }
        return figures;
    }

private:
    // A texture is taken to cover its renderer once: one that repeats needs no more than that.
    void Visit(const Renderer& renderer, float pixels, float bias) {
        for (const Ref<Material>& material : renderer.SharedMaterials()) {
            if (!material) continue;
            for (const PropertyValues::Value& value : material->Values().All()) {
                if (!value.texture || !value.texture->IsStreaming()) continue;
                const auto texels = static_cast<float>(std::max(value.texture->Width(), value.texture->Height()));
                const int bySize = static_cast<int>(std::max(std::log2(texels / std::max(pixels, 1.f)) + bias, 0.f));
                const int need = value.texture->requestedMip.value_or(bySize);
                int& known = needs.try_emplace(value.texture, need).first->second;
                known = std::min(known, need);
            }
        }
    }

    size_t next = 0;
    std::map<Ref<Texture>, int> needs;  // how many of its largest copies each can do without
};

[[clang::no_destroy]] std::optional<StreamingRound> streamingRound;
TextureStreaming::Figures streamingFigures;
double lastWithinBudget = 0;  // s of unscaled time

void Stream() {
    const Ref<Camera> camera = streamingRound && Screen::IsDrawn() ? Camera::Main() : nullptr;
    if (!camera) return;
    streamingRound->GoOn(*camera);
    if (!IsOverBudget(streamingFigures.current)) lastWithinBudget = Time::UnscaledNow();
    const bool mayShrink = Time::UnscaledNow() - lastWithinBudget >= kSecondsOverBudget;
    if (streamingRound->IsComplete()) streamingFigures = std::exchange(*streamingRound, {}).Close(mayShrink);
}

const Loop::Part stream(Phase::Cameras, Stream, 2000);

}  // namespace

bool TextureStreaming::IsActive() { return streamingRound.has_value(); }
const TextureStreaming::Figures& TextureStreaming::Now() { return streamingFigures; }

void TextureStreaming::SetActive(bool on) {
    if (on == IsActive()) return;
    streamingRound = on ? std::optional(StreamingRound()) : std::nullopt;
    streamingFigures = {};
    for (Texture* texture : LoadedTextures()) texture->SetStreamedMip(0);
}
