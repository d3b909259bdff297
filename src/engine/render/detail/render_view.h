// From where something is drawn: a camera's eye, or a light.
#pragma once

#include "engine/math/matrix.h"
#include "engine/math/shapes.h"

class Camera;

inline Vector4 Xyz(Vector3 v, float w = 0) { return {v.x, v.y, v.z, w}; }

struct RenderView {
    RenderView(const Matrix& view, const Matrix& projection, int width, int height, float far);
    static RenderView Of(const Camera& camera, int width, int height);

    // From now on shaders see through it.
    void Use() const;
    Vector3 Eye() const { return {data.position.x, data.position.y, data.position.z}; }
    Vector3 Forward() const { return {data.forward.x, data.forward.y, data.forward.z}; }
    // Which part of the picture's height a metre takes there.
    float HeightAt(Vector3 place) const { return flat ? scale : scale / std::max(Distance(place, Eye()), 0.01f); }

    // As CameraData in Scene.glsl.
    struct Data {
        Matrix viewProjection, view, inverseViewProjection;
        Vector4 position, forward;      // forward.w: the far end
        Vector4 size;                   // width, height, and one by each
        Vector4 time;                   // of the game, unscaled, length of the frame
        Matrix eyeProjection, inverseEyeProjection;  // of places counted from the eye: exact however far that is from the origin
    } data;
    std::array<Plane, 6> frustum;
    float scale;      // of a metre at a distance of one
    bool flat;        // things do not shrink with the distance
};
