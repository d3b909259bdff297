/*
 * Gives the light effects their scene objects, their meshes and their hold on the ground. A
 * LightMesh gathers vertices and triangles in lists and writes them to a mesh in one go. The two
 * ground helpers find where the wheels touch and where the road lies below a point.
 */
#include "presentation/lights/light_effects.h"

#include "engine/physics/physics.h"
#include "engine/physics/wheel_collider.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"

Ref<MeshRenderer> CarLightFxObjects::Create(const std::string& name, int layer, Transform* parent) {
    const Ref<SceneObject> object = SceneObject::Make(name, parent);
    object->layer = layer;
    // Each effect owns its mesh, so refilling one leaves the others as they are.
    const Ref<Mesh> mesh = New<Mesh>();
    mesh->name = name;
    object->Add<MeshFilter>()->SetSharedMesh(mesh);
    const Ref<MeshRenderer> renderer = object->Add<MeshRenderer>();
    renderer->shadowCasting = ShadowCasting::Off;
    renderer->receivesShadows = false;
    renderer->reflectionProbeUsage = ReflectionProbeUsage::Off;
    return renderer;
}

void CarLightFxObjects::Destroy(const Ref<MeshRenderer>& effect) {
    if (effect) ::Destroy(effect->object);
}

// Every vertex of a mesh should bring the same number of channels; otherwise a list of uvs ends up
// shorter than the positions.
void LightMesh::Add(Vector3 position, Color color, std::initializer_list<Vector4> channels) {
    positions.push_back(position);
    colors.push_back(color);
    for (size_t i = 0; i < channels.size(); ++i) uvs[i].push_back(channels.begin()[i]);
}

// Takes four corners in order around the edge, starting at first, and splits them along the
// diagonal from first to first + 2.
void LightMesh::AddQuad(size_t part, uint32_t first) {
    parts.resize(std::max(parts.size(), part + 1));
    parts[part].insert(parts[part].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

// Expects (columns + 1) * (rows + 1) vertices, column by column. With first 0 and one row, the
// first cell gives the triangles 0, 2, 1 and 1, 2, 3.
void LightMesh::AddGrid(size_t part, uint32_t first, uint32_t columns, uint32_t rows) {
    parts.resize(std::max(parts.size(), part + 1));
    for (uint32_t column = 0; column < columns; ++column)
        for (uint32_t row = 0; row < rows; ++row) {
            const uint32_t here = first + column * (rows + 1) + row, beside = here + rows + 1;
            parts[part].insert(parts[part].end(), {here, beside, here + 1, here + 1, beside, beside + 1});
        }
}

void LightMesh::WriteTo(Mesh& mesh) const {
    mesh.SetPositions(positions);
    mesh.SetNormals(normals);
    mesh.SetColors(colors);
    for (size_t i = 0; i < uvs.size(); ++i) mesh.SetUvs(static_cast<int>(i), uvs[i]);
    mesh.SetPartCount(static_cast<int>(parts.size()));
    for (size_t i = 0; i < parts.size(); ++i) mesh.SetPart(static_cast<int>(i), parts[i]);
}

// Finds the lowest point of the tyres in the car's space. Without tyre meshes the wheel colliders
// serve: a centre at 0.35 with a radius of 0.33 gives 0.02. With neither it is 0.
float WheelContactHeight(const Transform& car) {
    std::optional<float> lowest;
    const auto reach = [&](float y) { lowest = std::min(lowest.value_or(y), y); };
    for (const Ref<MeshFilter>& filter : car.GetAllInChildren<MeshFilter>(true)) {
        std::string name = filter->object->name;
        // Spaces are dropped so that "Tire FL LOD0" and "TireFL_LOD0" both match.
        std::erase(name, ' ');
        if (filter->SharedMesh() && name.starts_with("Tire") && name.find("LOD0") != name.npos)
            reach(Moved(filter->SharedMesh()->GetBounds(), car.World().Inverse() * filter->transform->World()).Low().y);
    }
    if (lowest) return *lowest;
    for (const Ref<WheelCollider>& wheel : car.GetAllInChildren<WheelCollider>(true))
        reach(car.ToLocal(wheel->transform->Position()).y - wheel->radius);
    return lowest.value_or(0);
}

// Looks from 3 m above the place to 6 m below it. Starting above finds a road that rises over the
// expected height.
std::optional<Vector3> GroundAt(Vector3 place, Vector3 up, uint32_t layers, const Transform& car) {
    constexpr float kRayAbove = 3, kRayBelow = 6;
    std::array<RayHit, 8> hits;
    const int count = Physics::RaycastAll({place + up * kRayAbove, -up}, hits, kRayAbove + kRayBelow, layers);
    const RayHit* nearest = nullptr;
    for (const RayHit& hit : std::span(hits).first(static_cast<size_t>(count))) {
        // Anything with a body, such as another car, is no ground, nor is a part of this car.
        if (hit.Body() || hit.collider->transform->IsChildOf(&car)) continue;
        // Compares the distances itself and so needs no order among the hits.
        if (!nearest || hit.distance < nearest->distance) nearest = &hit;
    }
    return nearest ? std::optional(nearest->point) : std::nullopt;
}
