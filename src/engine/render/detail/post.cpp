#include "engine/render/detail/post.h"

#include "engine/core/scratch.h"
#include "engine/render/gl.h"
#include "engine/render/gpu_mesh.h"
#include "engine/render/post_effects.h"
#include "engine/render/quality.h"
#include "engine/render/shader.h"
#include "engine/time/clock.h"

namespace {

const Shader& Effects() {
    static const auto& shader = *new Ref<Shader>(Shader::Needed("Post"));
    return *shader;
}

const ShaderProgram& UsePass(std::string_view name, std::string_view keyword = {}) {
    const Shader& shader = Effects();
    const Shader::Pass& pass = shader.Passes().at(static_cast<size_t>(shader.PassIndex(name)));
    const ShaderProgram& program = shader.Program(pass, shader.KeywordBit(keyword));
    program.Use();
    pass.state.Use();
    return program;
}

void DrawWhole() { GpuMesh::WholeTarget().Draw(0, 3); }

void BeginArea(RenderTarget& into, Rect area) {
    into.Begin();
    const auto w = static_cast<float>(into.Width()), h = static_cast<float>(into.Height());
    gl.Viewport(RoundToInt(area.x * w), RoundToInt(area.y * h), RoundToInt(area.width * w), RoundToInt(area.height * h));
}

// Bright parts, smaller and smaller, and added up again on the way back.
RenderTarget* Bloom(RenderTarget& scene, const PostSettings& settings) {
    Scratch<RenderTarget*> steps;
    RenderTarget* from = &scene;
    for (int i = 0; i < settings.bloomSteps; ++i) {
        const int by = i == 0 ? settings.bloomDownscale : 2, width = from->Width() / by, height = from->Height() / by;
        if (width < 8 || height < 8) break;
        RenderTarget& to = Post::Kept(width, height, {.format = PixelFormat::Rg11B10F, .depth = false}, "bloom");
        to.Begin();
        const ShaderProgram& program = UsePass(i == 0                                      ? "Bright"
                                               : settings.bloomFilter == BloomFilter::Bell ? "DownBell"
                                                                                           : "Down");
        program.Set("_MainTex", *from);
        program.Set("_Step", Vector4{1 / static_cast<float>(from->Width()), 1 / static_cast<float>(from->Height()),
                                     settings.bloomThreshold, 0});
        DrawWhole();
        steps.push_back(from = &to);
    }
    for (size_t i = steps.size(); i-- > 1;) {
        steps[i - 1]->Begin();
        const ShaderProgram& program = UsePass(settings.bloomHighQuality ? "UpSmooth" : "Up");
        program.Set("_MainTex", *steps[i]);
        program.Set("_Step",
                    Vector4{1 / static_cast<float>(steps[i]->Width()), 1 / static_cast<float>(steps[i]->Height()), 0, 0});
        DrawWhole();
    }
    return steps.empty() ? nullptr : steps.front();
}

}  // namespace

RenderTarget& Post::Kept(int width, int height, RenderTarget::Options options, std::string_view name) {
    struct Target {
        int width, height;
        RenderTarget::Options options;
        std::string name;
        Ref<RenderTarget> target;
        int usedInFrame;
    };
    static auto& kept = *new std::vector<Target>;
    const int frame = Time::Frame();
    for (Target& one : kept)
        if (one.width == width && one.height == height && one.options == options && one.name == name) {
            one.usedInFrame = frame;
            return *one.target;
        }
    // While somebody drags the window's edge every frame has another size, and nobody has room for all of them.
    std::erase_if(kept, [&](const Target& one) {
        const bool alike = one.options == options && one.name == name;
        return one.usedInFrame < frame - (alike ? 1 : 60);
    });
    kept.push_back({width, height, options, std::string(name), New<RenderTarget>(width, height, options), frame});
    return *kept.back().target;
}

RenderTarget& Post::CopyDepth(RenderTarget& scene) {
    RenderTarget& depth = Kept(scene.Width(), scene.Height(), {.format = PixelFormat::Depth}, "depth");
    depth.SetCompared(false);
    scene.CopyDepth(depth);
    ++DrawCounts::depthCopies;
    const unsigned texture = depth.Handle();
    gl.ActiveTexture(GL_TEXTURE0 + ShaderProgram::kFirstOwnUnit + 2);
    gl.BindTexture(GL_TEXTURE_2D, texture);
    return depth;
}

RenderTarget& Post::Begin(int width, int height, int samples, PixelFormat format) {
    return Kept(width, height, {.format = format, .samples = samples});
}

void Post::Finish(RenderTarget& scene, RenderTarget& finalTarget, const Camera& camera, bool over) {
    const QualityLevel& quality = Quality::Current();
    const bool effects = camera.postEffects;
    const PostSettings settings = effects ? PostEffects::Drawn(camera.volumeMask) : PostEffects::Current();
    RenderTarget* glow = effects && quality.hdr && camera.hdr && settings.bloom > 0 ? Bloom(scene, settings) : nullptr;

    // These work on what the screen shows, so each from a picture between.
    Scratch<const char*> afterwards;
    const EdgeSmoothing edges = camera.smoothEdges.value_or(quality.smoothEdges ? EdgeSmoothing::Blur : EdgeSmoothing::Off);
    if (edges != EdgeSmoothing::Off && camera.antiAliasing && !over)
        afterwards.push_back(edges == EdgeSmoothing::Blur ? "Edges" : "TracedEdges");
    const auto tracedPixels = static_cast<float>(1 << static_cast<int>(edges));
    if (quality.sharpUpscaling && !over) afterwards.push_back("Enlarge");
    else if (quality.plainShading && !over && scene.Width() < finalTarget.Width()) afterwards.push_back("Stretch");
    const auto beginInputOf = [&](size_t step) -> RenderTarget& {
        if (step == afterwards.size()) return BeginArea(finalTarget, camera.area), finalTarget;
        RenderTarget& between = Kept(scene.Width(), scene.Height(), {.depth = false}, afterwards[step]);
        between.Begin();
        return between;
    };
    RenderTarget* drawn = &beginInputOf(0);
    const bool toned = effects && settings.HasSplitToning();
    const bool onlyExposed = quality.plainShading && !afterwards.empty() && !glow && (!effects || settings.OnlyExposes());
    const ShaderProgram& program = UsePass(over ? "FinishOver" : onlyExposed ? "Expose" : "Finish", toned ? "SPLIT_TONING" : "");
    program.Set("_MainTex", scene);
    program.Set("_BloomTex", glow ? static_cast<Texture&>(*glow) : *Texture::Black());
    program.Set("_Levels", Vector4{settings.exposure, glow ? settings.bloom : 0, effects ? settings.chromaticAberration : 0, 0});
    program.Set("_Grading",
                effects ? Vector4{settings.contrast, settings.saturation, settings.vignette, 1} : Vector4{1, 1, 0, 0});
    program.Set("_Tint", effects ? settings.tint : Color::White());
    program.Set("_Mixer", effects ? settings.LightMixer() : Matrix());
    if (toned) {
        program.Set("_ShadowTone", settings.shadowTone);
        program.Set("_HighlightTone", settings.highlightTone);
        program.Set("_ToneBalance", settings.toneBalance / 100);
    }
    DrawWhole();
    for (size_t step = 0; step < afterwards.size(); ++step) {
        RenderTarget& from = *std::exchange(drawn, &beginInputOf(step + 1));
        const ShaderProgram& next = UsePass(afterwards[step]);
        next.Set("_MainTex", from);
        next.Set("_Step", Vector4{1 / static_cast<float>(from.Width()), 1 / static_cast<float>(from.Height()), tracedPixels, 0});
        DrawWhole();
    }
    gl.Viewport(0, 0, finalTarget.Width(), finalTarget.Height());
}
