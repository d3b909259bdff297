#include "engine/math/matrix.h"

Matrix Matrix::Place(Vector3 p, Quaternion r, Vector3 s) {
    Vector3 x = r * Vector3::Right() * s.x, y = r * Vector3::Up() * s.y, z = r * Vector3::Forward() * s.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, p.x, p.y, p.z, 1}};
}

Matrix Matrix::Perspective(float verticalAngle, float aspect, float near, float far) {
    float f = 1 / std::tan(verticalAngle * kToRadians / 2);
    return {{f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / (far - near), 1, 0, 0, -2 * far * near / (far - near), 0}};
}

Matrix Matrix::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    return {{2 / (right - left), 0, 0, 0, 0, 2 / (top - bottom), 0, 0, 0, 0, 2 / (far - near), 0,
             -(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1}};
}

Matrix Matrix::operator*(const Matrix& b) const {
    Matrix result;
    for (int column = 0; column < 16; column += 4)
        for (int row = 0; row < 4; ++row)
            result.m[column + row] = 0 + m[row] * b.m[column] + m[4 + row] * b.m[column + 1] + m[8 + row] * b.m[column + 2] +
                                     m[12 + row] * b.m[column + 3];
    return result;
}

Vector4 Matrix::operator*(Vector4 v) const {
    auto row = [&](int i) { return m[i] * v.x + m[4 + i] * v.y + m[8 + i] * v.z + m[12 + i] * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

Matrix Matrix::Transposed() const {
    Matrix result;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row) result.m[column * 4 + row] = m[row * 4 + column];
    return result;
}

Matrix Matrix::Inverse() const {
    // By 2 × 2 minors of the upper and the lower half.
    const float* a = m;
    float s0 = a[0] * a[5] - a[4] * a[1], s1 = a[0] * a[9] - a[8] * a[1], s2 = a[0] * a[13] - a[12] * a[1];
    float s3 = a[4] * a[9] - a[8] * a[5], s4 = a[4] * a[13] - a[12] * a[5], s5 = a[8] * a[13] - a[12] * a[9];
    float c5 = a[10] * a[15] - a[14] * a[11], c4 = a[6] * a[15] - a[14] * a[7], c3 = a[6] * a[11] - a[10] * a[7];
    float c2 = a[2] * a[15] - a[14] * a[3], c1 = a[2] * a[11] - a[10] * a[3], c0 = a[2] * a[7] - a[6] * a[3];
    float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    if (determinant == 0 || !std::isfinite(determinant)) return *this;
    float d = 1 / determinant;
    return {{(a[5] * c5 - a[9] * c4 + a[13] * c3) * d, (-a[1] * c5 + a[9] * c2 - a[13] * c1) * d,
             (a[1] * c4 - a[5] * c2 + a[13] * c0) * d, (-a[1] * c3 + a[5] * c1 - a[9] * c0) * d,
             (-a[4] * c5 + a[8] * c4 - a[12] * c3) * d, (a[0] * c5 - a[8] * c2 + a[12] * c1) * d,
             (-a[0] * c4 + a[4] * c2 - a[12] * c0) * d, (a[0] * c3 - a[4] * c1 + a[8] * c0) * d,
             (a[7] * s5 - a[11] * s4 + a[15] * s3) * d, (-a[3] * s5 + a[11] * s2 - a[15] * s1) * d,
             (a[3] * s4 - a[7] * s2 + a[15] * s0) * d, (-a[3] * s3 + a[7] * s1 - a[11] * s0) * d,
             (-a[6] * s5 + a[10] * s4 - a[14] * s3) * d, (a[2] * s5 - a[10] * s2 + a[14] * s1) * d,
             (-a[2] * s4 + a[6] * s2 - a[14] * s0) * d, (a[2] * s3 - a[6] * s1 + a[10] * s0) * d}};
}
