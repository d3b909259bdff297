#pragma once

#include "presentation/impacts/impact_fx_settings.h"

class ParticleSystem;
class Transform;

// Two colours, of which each piece takes one.
struct ImpactPalette {
    Color a, b;
    float bShare = 0;
};

// Where and how particles are thrown. All in the world.
struct ImpactEmission {
    Vector3 point = {}, normal = {};
    Vector3 carrier = {};  // m/s of what they come from
    float intensity = 1;
    Color color = Color::White();
    float speedScale = 1, upScale = 1, sizeScale = 1;
    bool pieceShape = false;                    // they fly as debris does, against the normal
    std::optional<Color> otherPaint = {};       // half of the painted pieces take it
    std::optional<ImpactPalette> palette = {};  // goes before all other colours
    Vector3 from = {};                          // with a subframe they lie along the way from here to the point
    float subframe = 0;                         // s that this way took
};

// The particle systems of a race's impacts, one for each type, and the recipe by which a particle is thrown into them.
class ImpactParticles {
public:
    static constexpr int FlameSlotCount = 4;
    static constexpr std::string_view FxLayerName = "MainCameraOnly";
    static constexpr float MaxFrameSpeed = 120;          // m/s; a faster camera has jumped
    static constexpr float FrameVelocitySharpness = 15;  // 1/s
    static constexpr float GroundFallbackDrop = 0.45f;   // m
    static constexpr float DustMaxRise = 0.35f, DustMaxSink = 0.4f;  // m/s
    enum Shard { ShardPlasticA, ShardPlasticB, ShardGlass, ShardPaint, ShardCount };  // the meshes of debris

    void Build(Transform& parent, const Ref<ImpactFxSettings_SO>& settings);
    ParticleSystem* GetSystem(ImpactFxType type) const;  // null when its template has none
    int LiveParticles(ImpactFxType type) const;
    void Clear();

    // Into the type's own system, or another one.
    void Emit(ImpactFxType type, const FxType& fx, int count, const ImpactEmission& emission, ParticleSystem* target = nullptr);
    int Emitted() const { return emitted; }
    void PlaceGround(Vector3 point);  // that pieces bounce on; once a frame

    // Sparks live in a frame that travels with the camera, so that their streaks show the motion that the eye sees.
    void FollowCamera(Vector3 position, float seconds);
    void ForgetCamera() { framePrev.reset(); }
    Vector3 FrameVelocity() const { return frameVelocity; }

    // Flames move with their car, so each car that pops needs a system of its own. Null when all are taken.
    ParticleSystem* FlameSlot(const Ref<Transform>& car, bool isPlayer);

    // One particle of each type in a row, so that their shaders are made before the race.
    int WarmupEmit(Vector3 point, Vector3 right);
    std::string WarmupState() const;

private:
    Ref<ParticleSystem> BuildSystem(ImpactFxType type, Transform& parent);
    void BuildFlameSlots();
    ParticleSystem* BindFlameSlot(size_t slot, const Ref<Transform>& car);
    void Dress(struct Particle& particle, ImpactFxType type, const ImpactEmission& emission, const ParticleSystem& system) const;
    std::pair<Color, int> PickShard(const ImpactEmission& emission) const;

    Ref<ImpactFxSettings_SO> settings;
    std::array<Ref<ParticleSystem>, ImpactFxSettings_SO::TypeCount> systems;
    std::array<Ref<ParticleSystem>, FlameSlotCount> flameSlots;  // the first is the player's
    int emitted = 0;

    Ref<Transform> sparkFrame;
    Vector3 frameVelocity;
    std::optional<Vector3> framePrev;

    Ref<Transform> groundPlane;
    uint32_t roadMask = 0;
    int groundFrame = -1;
};
