#include <gmock/gmock.h>

#include "engine/math/matrix.h"
#include "engine/math/shapes.h"

namespace {

void ExpectNear(Vector3 a, Vector3 b, float tolerance = 1e-4f) { EXPECT_LT(Distance(a, b), tolerance) << a.x << ' ' << a.y << ' ' << a.z; }

TEST(Vectors, TheFrameIsLeftHanded) {
    ExpectNear(Cross(Vector3::Up(), Vector3::Forward()), Vector3::Right());
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::Forward(), Vector3::Right());
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Forward(), -Vector3::Up());
    EXPECT_GT(SignedAngle(Vector3::Forward(), Vector3::Right(), Vector3::Up()), 89);
    EXPECT_EQ(Vector3({1e-6f, 0, 0}).Normalized(), Vector3::Zero());
}

TEST(Vectors, AnglesReadBack) {
    for (Vector3 angles : {Vector3{10, 200, 350}, {0, 0, 0}, {300, 5, 90}, {90, 40, 0}})
        ExpectNear(Quaternion::Euler(angles).EulerAngles(), angles, 0.02f);
    EXPECT_EQ((Quaternion{0, 0, 0, 0}.EulerAngles()), Vector3::Zero());
    Quaternion look = Quaternion::LookRotation({1, 1, -3});
    ExpectNear(look * Vector3::Forward(), Vector3({1, 1, -3}).Normalized());
    EXPECT_NEAR((look * Vector3::Right()).y, 0, 1e-5);
}

TEST(Matrices, InvertAndProject) {
    Matrix place = Matrix::Place({1, 2, 3}, Quaternion::Euler(30, 40, 50), {2, 3, 4});
    ExpectNear((place * place.Inverse()).Point({5, 6, 7}), {5, 6, 7});
    auto planes = FrustumPlanes(Matrix::Perspective(60, 1.5f, 0.1f, 100));
    EXPECT_TRUE(Touches(planes, {{0, 0, 10}, {1, 1, 1}}));
    EXPECT_FALSE(Touches(planes, {{0, 0, -10}, {1, 1, 1}}));
    EXPECT_FALSE(Touches(planes, {{20, 0, 10}, {1, 1, 1}}));
}

TEST(Numbers, RoundHalvesToEvenAndCheckWholeNumbers) {
    EXPECT_EQ(RoundToInt(2.5), 2);
    EXPECT_EQ(RoundToInt(3.5), 4);
    EXPECT_EQ(ToInt(std::nan("")), 0);
    EXPECT_EQ(ToInt(1e20), INT_MAX);
    EXPECT_DOUBLE_EQ(RoundHalfEven(0.125, 2), 0.12);
}

TEST(Numbers, SmoothDampNeverPasses) {
    float at = 0, velocity = 0;
    for (int i = 0; i < 600; ++i) {
        at = SmoothDamp(at, 10, velocity, 0.3f, 100, 1 / 60.f);
        ASSERT_LE(at, 10);
    }
    EXPECT_NEAR(at, 10, 1e-3);
}

}  // namespace
