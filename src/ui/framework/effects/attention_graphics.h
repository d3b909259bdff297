// What an attention effect draws with.
#pragma once

#include "engine/ui/graphic.h"

class Sprite;
class Texture;

// One quad, of which its material makes band, frame and comet. Its uv runs from 0 to 1 over the rectangle, and on beyond it.
class UIAttentionSheen : public Graphic {
public:
    void SetPadding(float next) { Change(padding, next); }
    void BuildMesh(UiMesh& mesh) override;

private:
    float padding = 0;  // units, for the glow
};

class UIAttentionParticles : public Graphic {
public:
    struct Particle {
        Ref<Sprite> sprite;
        Vector2 position;
        float size = 0;
        double start = 0;  // unscaled time
        float life = 1;    // s
        Color color;
        float rise = 0, drift = 0;  // units
        float tilt = 0;             // degrees
        bool isGlint = false;
    };

    void SetTexture(const Ref<Sprite>& ofSprite) { Change(sample, ofSprite); }
    void EmitGlint(Particle glint);
    void EmitPop(Particle pop);
    void Tick(double time);
    void Clear();
    bool HasAlive() const { return !particles.empty(); }

    void BuildMesh(UiMesh& mesh) override;
    Texture* GetTexture() const override;
    Texture* GetGlyphs() const override;

private:
    std::vector<Particle> particles;
    Ref<Sprite> sample;  // whose texture all of them share
    double now = 0;
};
