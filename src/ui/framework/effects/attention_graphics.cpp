#include "ui/framework/effects/attention_graphics.h"

#include "engine/render/texture.h"
#include "engine/tween/ease.h"
#include "engine/ui/font.h"
#include "engine/ui/sprite.h"

DESCRIBE(UIAttentionSheen) {}
DESCRIBE(UIAttentionParticles) {}

namespace {

struct SparkPose {
    float scale = 1;
    Vector2 offset;
    float angle = 0;  // degrees
    float alpha = 1;
};

// `u` is the share of its life that is over.
SparkPose GlintPose(float u) {
    return {.scale = SmoothStep(0, 1, u < 0.4f ? u / 0.4f : (1 - u) / 0.6f), .angle = 90 * u};
}

// It pops out, floats, and fades.
SparkPose PopPose(const UIAttentionParticles::Particle& pop, float u) {
    const Vector2 way{pop.drift, pop.rise};
    if (u < 0.2f) {
        const float v = u / 0.2f;
        return {1.2f * Evaluate(Ease::OutBack, v), way * Vector2{0.2f * v, 0.18f * Evaluate(Ease::OutQuad, v)}, pop.tilt};
    }
    if (u < 0.55f) {
        const float f = Evaluate(Ease::OutQuad, InverseLerp(0.2f, 0.55f, u));
        return {1.2f - 0.2f * f, way * Vector2{0.2f + 0.4f * f, 0.18f + 0.32f * f}, pop.tilt * (1 - 0.5f * f)};
    }
    const float a = InverseLerp(0.55f, 1, u), b = a * a;
    return {1 - 0.15f * b, way * Vector2{0.6f + 0.4f * b, 0.5f + 0.5f * b}, 0.5f * pop.tilt * (1 - b), 1 - a};
}

}  // namespace

void UIAttentionSheen::BuildMesh(UiMesh& mesh) {
    const Rect rect = GetRect();
    if (rect.width <= 0 || rect.height <= 0) return;
    const Vector2 beyond{padding / rect.width, padding / rect.height};
    mesh.AddQuad({rect.x - padding, rect.y - padding, rect.width + 2 * padding, rect.height + 2 * padding},
                 {-beyond.x, -beyond.y, 1 + 2 * beyond.x, 1 + 2 * beyond.y}, GetColor());
}

void UIAttentionParticles::EmitGlint(Particle glint) {
    glint.isGlint = true;
    EmitPop(std::move(glint));
}

void UIAttentionParticles::EmitPop(Particle pop) {
    pop.life = std::max(pop.life, 0.01f);
    if (pop.sprite) particles.push_back(std::move(pop));
}

void UIAttentionParticles::Tick(double time) {
    now = time;
    if (HasAlive()) SetDirty();
    std::erase_if(particles, [&](const Particle& particle) { return now >= particle.start + particle.life; });
}

void UIAttentionParticles::Clear() {
    if (HasAlive()) SetDirty();
    particles.clear();
}

Texture* UIAttentionParticles::GetTexture() const { return sample && sample->icon.empty() ? sample->texture.Get() : nullptr; }
Texture* UIAttentionParticles::GetGlyphs() const { return sample && !sample->icon.empty() ? Font::Atlas().Get() : nullptr; }

void UIAttentionParticles::BuildMesh(UiMesh& mesh) {
    for (const Particle& particle : particles) {
        const auto u = static_cast<float>((now - particle.start) / particle.life);
        if (u < 0 || u >= 1) continue;
        const SparkPose pose = particle.isGlint ? GlintPose(u) : PopPose(particle, u);
        const float size = particle.size * pose.scale;
        if (size <= 0.002f) continue;

        const Sprite::Look look = particle.sprite->GetLook();
        const Rect around{(look.place.x - 0.5f) * size, (look.place.y - 0.5f) * size, look.place.width * size,
                          look.place.height * size};
        const Vector2 middle = particle.position + pose.offset;
        const Quaternion turn = Quaternion::Euler(0, 0, pose.angle);
        const Color color = particle.color.WithAlpha(pose.alpha * particle.color.a * GetColor().a);
        for (UiVertex& corner : mesh.AddQuad(around, look.uv, color)) {
            corner.position = turn * corner.position + Vector3{middle.x, middle.y, 0};
            if (GetGlyphs()) corner.extra = {0.5f, 0.5f, 0, UiDrawing::kGlyph};
        }
    }
}
