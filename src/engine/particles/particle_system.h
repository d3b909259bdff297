// Smoke, sparks, dust: many small pictures that live for a moment. In content:
//
//     { "kind": "ParticleSystem", "materials": ["@Smoke"], "rate": 40, "lifetime": [0.8, 1.4], "startColor": [[0, "#FFFFFF80"]],
//       "shape": { "kind": "Cone", "angle": 20, "radius": 0.1 }, "sizeOverLife": [[0, 1], [1, 3]] }
//
// Where a member holds two numbers, each particle begins with one between them by chance.
#pragma once

#include "engine/math/curve.h"
#include "engine/math/gradient.h"
#include "engine/render/renderer.h"

enum class ParticleSpace {
    World,  // they stay behind when the object moves
    Local,
    Custom,  // they move with `customSpace`; while there is none, with the world
};

// Where particles begin, and which way they fly.
struct ParticleShape {
    enum class Kind { Cone, Sphere, Box };  // along the forward axis; outwards; forwards from anywhere inside
    Kind kind = Kind::Cone;
    float angle = 25;  // degrees between the cone's axis and its side
    float radius = 0;  // m, of the cone's mouth and of the sphere
    Vector3 size;      // m, of the box
};

struct Particle {
    Vector3 position, velocity;  // in the system's space
    float lifetime = 1;          // s
    float size = 1;              // m across
    float rotation = 0;          // degrees
    float spin = 0;              // degrees a second
    Color color = Color::White();
    float age = 0;     // s
    float chance = 0;  // 0 to 1, its own for good: shaders tell particles apart by it

    // Of solid ones.
    int mesh = -1;   // among the system's; -1: one by chance
    Vector3 angles;  // degrees
    Vector3 tumble;  // degrees a second
};

class ParticleSystem : public Renderer {
public:
    float rate = 10;             // particles a second
    float rateOverDistance = 0;  // particles for each metre that the object moves
    float rateMultiplier = 1;    // of both
    int burst = 0;               // at the beginning of each turn
    float duration = 5;          // s of a turn
    bool loop = true;            // false: emits for one turn
    bool playOnEnable = true;
    bool emits = true;  // false: only what Emit asks for
    int maxParticles = 1000;
    ParticleSpace space = ParticleSpace::World;
    Ref<Transform> customSpace;
    ParticleShape shape;

    Vector2 lifetime = {1, 1};    // s
    Vector2 speed = {1, 1};       // m/s
    Vector2 size = {0.2f, 0.2f};  // m
    Vector2 rotation = {0, 360};  // degrees
    Vector2 spin;                 // degrees a second
    Gradient startColor;          // one of its colours by chance; a single one for all
    void SetStartColor(Color color) { startColor.stops.assign(1, {0, color}); }

    float inheritedVelocity = 0;  // how much of the object's own speed they take along
    float gravity = 0;            // in parts of the world's
    float drag = 0;               // part of the speed that is lost in a second, at first
    Vector3 wind;                 // m/s towards which drag carries them
    Curve sizeOverLife;           // factors over the life, 0 to 1; without keys they stay as they began
    Gradient colorOverLife;
    float stretch = 0;      // s of flight that a particle is long; 0: round
    float lengthScale = 1;  // of a stretched one at rest, in parts of its size
    Vector3 force;          // m/s² along the world's axes

    // With meshes, each a metre across, the particles are solid pieces that tumble. Their shader is "Pieces".
    List<Ref<Mesh>> meshes;
    float spinBySpeed = 0;  // degrees that they roll for each metre

    // Particles in the world's space bounce off a plane through this object, across its up axis.
    bool collides = false;
    Ref<Transform> collisionPlane;
    float bounce = 0.35f;  // share of the speed towards the plane that comes back
    float dampen = 0.2f;   // share of the speed along it that a bounce takes

    void Play();
    void Stop();   // no more begin; those in the air live to their end
    void Clear();  // all of them end at once
    bool IsPlaying() const { return playing || !particles.empty(); }
    void Emit(int count);          // now, whether it plays or not
    void Emit(Particle particle);  // one of one's own, in the system's space
    Transform* Space() const;      // null: the world
    const std::vector<Particle>& Particles() const { return particles; }

    Bounds LocalBounds() const override;
    Mesh* DrawnMesh() const override;
    void OnEnable();
    void OnDisable();

private:
    friend class ParticleFrame;
    void Step(float seconds);
    void Move(float seconds);
    void Begin(float share, float age);  // share: of the way from the last place to this one
    float SizeNow(const Particle& particle) const;
    void Bounce();
    void BuildMesh() const;
    void BuildPictures() const;
    void BuildPieces() const;

    std::vector<Particle> particles;  // the oldest first
    bool playing = false;
    float time = 0;               // s within the turn
    float due = 0;                // particles that are still to begin
    Vector3 lastPlace, velocity;  // of the object
    mutable Ref<Mesh> mesh;
    mutable bool meshIsOld = true;
};
