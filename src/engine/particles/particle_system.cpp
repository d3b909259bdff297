#include "engine/particles/particle_system.h"

#include "engine/app/loop.h"
#include "engine/math/random.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh.h"
#include "engine/time/clock.h"

DESCRIBE_ENUM(ParticleSpace, World, Local, Custom);
DESCRIBE_ENUM(ParticleShape::Kind, Cone, Sphere, Box);
DESCRIBE(ParticleShape) {
    FIELD(kind);
    FIELD(angle);
    FIELD(radius);
    FIELD(size);
}
DESCRIBE(ParticleSystem) {
    FIELD(rate);
    FIELD(rateOverDistance);
    FIELD(rateMultiplier);
    FIELD(burst);
    FIELD(duration);
    FIELD(loop);
    FIELD(playOnEnable);
    FIELD(emits);
    FIELD(maxParticles);
    FIELD(space);
    FIELD(shape);
    FIELD(lifetime);
    FIELD(speed);
    FIELD(size);
    FIELD(rotation);
    FIELD(spin);
    FIELD(startColor);
    FIELD(inheritedVelocity);
    FIELD(gravity);
    FIELD(drag);
    FIELD(wind);
    FIELD(sizeOverLife);
    FIELD(colorOverLife);
    FIELD(stretch);
    FIELD(customSpace).MayBeEmpty();
    FIELD(lengthScale);
    FIELD(force);
    FIELD(meshes);
    FIELD(spinBySpeed);
    FIELD(collides);
    FIELD(collisionPlane).MayBeEmpty();
    FIELD(bounce);
    FIELD(dampen);
    Operation("Play", &ParticleSystem::Play);
    Operation("Stop", &ParticleSystem::Stop);
    Operation("Clear", &ParticleSystem::Clear);
}

namespace {

float Between(Vector2 range) { return range.x == range.y ? range.x : Random::Range(range.x, range.y); }

struct Start {
    Vector3 place, direction;
};
Start By(const ParticleShape& shape) {
    switch (shape.kind) {
        case ParticleShape::Kind::Sphere: {
            const Vector3 direction = Random::OnSphere();
            return {direction * shape.radius, direction};
        }
        case ParticleShape::Kind::Box:
            return {{shape.size.x * Random::Range(-0.5f, 0.5f), shape.size.y * Random::Range(-0.5f, 0.5f),
                     shape.size.z * Random::Range(-0.5f, 0.5f)},
                    Vector3::Forward()};
        default: {
            const Vector2 at = Random::InCircle();
            const float side = std::tan(Clamp(shape.angle, 0, 89) * kToRadians);
            return {{at.x * shape.radius, at.y * shape.radius, 0}, Vector3{at.x * side, at.y * side, 1}.Normalized()};
        }
    }
}

constexpr int kRoomFromStart = 512;  // particles; smoke that sets in has no need to allocate

std::vector<ParticleSystem*> working;

}  // namespace

// Moves all systems once a frame, when everything else has found its place.
class ParticleFrame {
public:
    static void Run() {
        for (size_t i = 0; i < working.size(); ++i) working[i]->Step(Time::Delta());
    }
    static inline const Loop::Part part{Phase::Cameras, &ParticleFrame::Run};
};

void ParticleSystem::Play() {
    if (!std::exchange(playing, true)) {
        time = due = 0;
        lastPlace = transform->Position();
        if (emits) Emit(burst);
    }
}

void ParticleSystem::Stop() { playing = false; }

void ParticleSystem::Clear() {
    particles.clear();
    meshIsOld = true;
}

void ParticleSystem::Emit(int count) {
    for (int i = 0; i < count; ++i) Begin(1, 0);
}

void ParticleSystem::Emit(Particle particle) {
    if (static_cast<int>(particles.size()) >= maxParticles || !(particle.lifetime > 0)) return;
    particle.chance = Random::Value();
    if (!meshes.empty() && (particle.mesh < 0 || particle.mesh >= meshes.Count()))
        particle.mesh = Random::Range(0, meshes.Count());
    particles.push_back(particle);
    meshIsOld = true;
}

Transform* ParticleSystem::Space() const {
    return space == ParticleSpace::Local ? transform : space == ParticleSpace::Custom ? customSpace.Get() : nullptr;
}

void ParticleSystem::Begin(float share, float age) {
    if (static_cast<int>(particles.size()) >= maxParticles) return;
    auto [place, direction] = By(shape);
    Particle one;
    one.velocity = direction * Between(speed);
    one.position = place;
    if (space != ParticleSpace::Local) {
        one.position = transform->ToWorld(place) + (lastPlace - transform->Position()) * (1 - share);
        one.velocity = transform->Rotation() * one.velocity + velocity * inheritedVelocity;
        if (const Transform* frame = Space()) {
            one.position = frame->ToLocal(one.position);
            one.velocity = frame->DirectionToLocal(one.velocity);
        }
    }
    one.position += one.velocity * age;
    one.lifetime = Between(lifetime);
    one.size = Between(size);
    one.rotation = Between(rotation);
    one.spin = Between(spin);
    one.color = startColor.At(startColor.stops.Count() > 1 ? Random::Value() : 0);
    one.age = age;
    if (!meshes.empty()) {
        one.angles = Random::OnSphere() * 180;
        one.tumble = Random::OnSphere() * one.spin;
    }
    Emit(one);
}

void ParticleSystem::Move(float seconds) {
    std::erase_if(particles, [&](Particle& particle) { return (particle.age += seconds) >= particle.lifetime; });
    Vector3 fall = Physics::Gravity() * gravity + force, air = wind;
    if (const Transform* frame = Space()) {
        const Quaternion turn = frame->Rotation().Inverse();
        fall = turn * fall, air = turn * air;
    }
    const float kept = std::exp(-drag * seconds);
    for (Particle& particle : particles) {
        particle.velocity = air + (particle.velocity + fall * seconds - air) * kept;
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
        particle.angles += particle.tumble * seconds;
        if (spinBySpeed != 0) particle.angles.x += particle.velocity.Length() * spinBySpeed * seconds;
    }
    if (collides && collisionPlane && !Space() && !particles.empty()) Bounce();
}

void ParticleSystem::Bounce() {
    const Vector3 origin = collisionPlane->Position(), up = collisionPlane->Up();
    for (Particle& particle : particles) {
        const float depth = particle.size / 4 - Dot(particle.position - origin, up), falling = -Dot(particle.velocity, up);
        if (depth <= 0 || falling <= 0) continue;
        particle.position += up * std::min(depth, falling * Time::Delta());  // a plane that was moved does not lift them
        particle.velocity = (particle.velocity + up * falling) * (1 - dampen) + up * (falling * bounce);
        particle.tumble *= 1 - dampen;
    }
}

void ParticleSystem::Step(float seconds) {
    const bool idle = !playing && particles.empty() && inheritedVelocity == 0;  // where it has been matters to nobody
    if (seconds <= 0 || idle) return;
    const Vector3 place = transform->Position();
    velocity = (place - lastPlace) / seconds;
    const bool hadParticles = !particles.empty();
    if (hadParticles) Move(seconds);
    if (playing) {
        if (emits) due += rateMultiplier * (rate * seconds + rateOverDistance * Distance(place, lastPlace));
        const int count = static_cast<int>(std::min(due, static_cast<float>(maxParticles)));
        due -= std::floor(due);
        // Spread over the time and the way since the last frame, so that a fast car's smoke has no gaps.
        for (int i = 0; i < count; ++i) {
            const float share = (static_cast<float>(i) + 0.5f) / static_cast<float>(count);
            Begin(share, (1 - share) * seconds);
        }
        time += seconds;
        if (time >= duration) {
            time = duration > 0 ? std::fmod(time, duration) : 0;
            if (loop && emits) Emit(burst);
            playing = loop;
        }
    }
    lastPlace = place;
    meshIsOld |= hadParticles;
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    working.push_back(this);
    particles.reserve(static_cast<size_t>(Clamp(maxParticles, 0, kRoomFromStart)));
    lastPlace = transform->Position();
    if (playOnEnable) Play();
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    std::erase(working, this);
    playing = false;
    Clear();
}

float ParticleSystem::SizeNow(const Particle& particle) const {
    return particle.size * (sizeOverLife.Keys().empty() ? 1 : sizeOverLife.At(particle.age / particle.lifetime));
}

Bounds ParticleSystem::LocalBounds() const {
    if (meshIsOld) BuildMesh();
    return Moved(mesh->GetBounds(), transform->World().Inverse());
}

Mesh* ParticleSystem::DrawnMesh() const {
    if (meshIsOld) BuildMesh();
    return particles.empty() ? nullptr : mesh.Get();
}

void ParticleSystem::BuildMesh() const {
    if (!mesh) mesh = New<Mesh>();
    if (meshes.empty()) BuildPictures();
    else BuildPieces();
    meshIsOld = false;
}

// A copy of its mesh for each particle, in the world.
void ParticleSystem::BuildPieces() const {
    Mesh::Lists all = mesh->TakeLists();
    all.positions.clear(), all.colors.clear(), all.indices.clear();
    const Matrix toWorld = Space() ? Space()->World() : Matrix();
    for (const Particle& particle : particles) {
        const Mesh& piece = *meshes[particle.mesh];
        const Matrix place = toWorld * Matrix::Place(particle.position, Quaternion::Euler(particle.angles),
                                                     Vector3::One() * SizeNow(particle));
        for (uint32_t index : piece.Parts().front().indices)
            all.indices.push_back(index + static_cast<uint32_t>(all.positions.size()));
        for (Vector3 corner : piece.Positions()) all.positions.push_back(place.Point(corner));
        all.colors.resize(all.positions.size(), particle.color * colorOverLife.At(particle.age / particle.lifetime));
    }
    mesh->SetLists(std::move(all));
}

// Four corners for each particle, all in its middle and in the world; the shader draws them apart, towards the camera.
void ParticleSystem::BuildPictures() const {
    const Transform* frame = Space();
    Mesh::Lists all = mesh->TakeLists();
    std::vector<Vector4>&corners = all.uvs[0], &ways = all.uvs[1];
    const auto fit = [&](auto& list, size_t forEach) {
        list.reserve(particles.capacity() * forEach);  // at once, not piece by piece while smoke thickens
        list.resize(particles.size() * forEach);
    };
    fit(all.positions, 4), fit(all.colors, 4), fit(corners, 4), fit(ways, 4), fit(all.indices, 6);
    float largest = 0;
    for (size_t i = 0; i < particles.size(); ++i) {
        const Particle& particle = particles[i];
        const Vector3 place = frame ? frame->ToWorld(particle.position) : particle.position;
        Vector3 way = (frame ? frame->DirectionToWorld(particle.velocity) : particle.velocity) * stretch;
        const Color color = particle.color * colorOverLife.At(particle.age / particle.lifetime);
        const float across = SizeNow(particle) / 2;
        if (lengthScale != 1) way += way.Normalized() * (2 * across * (lengthScale - 1));
        largest = std::max(largest, across + way.Length() / 2);
        for (size_t corner = 0; corner < 4; ++corner) {
            const size_t at = i * 4 + corner;
            all.positions[at] = place;
            all.colors[at] = color;
            corners[at] = {corner == 1 || corner == 2 ? 1.f : -1.f, corner >= 2 ? 1.f : -1.f, across,
                           particle.rotation * kToRadians};
            ways[at] = {way.x, way.y, way.z, particle.chance};
        }
    }
    for (uint32_t i = 0; i < all.indices.size(); ++i) all.indices[i] = i / 6 * 4 + std::array{0u, 2u, 1u, 0u, 3u, 2u}[i % 6];
    mesh->SetLists(std::move(all));
    Bounds bounds = mesh->GetBounds();
    bounds.extents += Vector3::One() * largest * 1.5f;
    mesh->SetBounds(bounds);
}
