#pragma once

#include "engine/math/vector.h"

// A 4 × 4 matrix of columns, as the graphics library reads it. It moves column vectors: a * b moves by b first.
struct Matrix {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix Place(Vector3 position, Quaternion rotation, Vector3 scale);
    static Matrix Perspective(float verticalAngle, float aspect, float near, float far);  // looks along +z; depth -1 to 1
    static Matrix Orthographic(float left, float right, float bottom, float top, float near, float far);

    Matrix operator*(const Matrix& b) const;
    Vector4 operator*(Vector4 v) const;
    bool operator==(const Matrix&) const = default;

    Vector3 Point(Vector3 v) const { return Direction(v) + Position(); }  // moved as a place
    // Turned and scaled only.
    Vector3 Direction(Vector3 v) const { return Column(0) * v.x + Column(1) * v.y + Column(2) * v.z; }
    Vector3 Column(int i) const { return {m[i * 4], m[i * 4 + 1], m[i * 4 + 2]}; }
    Vector3 Position() const { return Column(3); }
    Matrix Inverse() const;              // the same matrix when it has none
    Matrix Transposed() const;
};
