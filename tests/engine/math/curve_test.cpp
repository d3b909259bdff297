#include <gmock/gmock.h>

#include "engine/math/curve.h"
#include "engine/math/gradient.h"
#include "engine/math/noise.h"
#include "engine/math/random.h"
#include "engine/members/values.h"

namespace {

template <class V>
V Read(const char* text) {
    V value;
    RecordFromJson(value, text);
    return value;
}

TEST(Curves, FollowTheirKeys) {
    Curve line = Read<Curve>("[[100, 0.2], [0, 1]]");
    EXPECT_FLOAT_EQ(line.At(25), 0.8f);
    EXPECT_FLOAT_EQ(line.At(-5), 1);
    EXPECT_FLOAT_EQ(line.At(500), 0.2f);
    EXPECT_EQ(Curve().At(3), 0);

    Curve ease = Curve::EaseInOut(0, 0, 1, 1);
    EXPECT_FLOAT_EQ(ease.At(0.5f), 0.5f);
    EXPECT_FLOAT_EQ(ease.At(0.25f), 0.15625f);  // 3t² - 2t³
    Curve hill = Read<Curve>(R"({"smooth": [[0, 0], [0.5, 1], [1, 0]]})");
    for (float t = 0; t <= 1; t += 0.01f) EXPECT_LE(hill.At(t), 1);

    Curve step({{0, 1, 0, std::numeric_limits<float>::infinity()}, {1, 2}});
    EXPECT_EQ(step.At(0.99f), 1);
    EXPECT_EQ(step.At(1), 2);
}

TEST(Curves, WeightsPullTheirHandles) {
    CurveKey first{0, 0, 0, 0}, last{1, 1, 0, 0};
    first.outWeight = 1 / 3.f;
    first.weighted = CurveKey::Out;
    EXPECT_NEAR(Curve({first, last}).At(0.3f), Curve::EaseInOut(0, 0, 1, 1).At(0.3f), 1e-5);
    first.outWeight = 1;
    EXPECT_LT(Curve({first, last}).At(0.5f), 0.3f);  // it stays low for longer
}

TEST(Curves, GoOnOutsideAsTheySay) {
    Curve curve = Curve::Linear({{1, 0}, {3, 4}});
    curve.before = Curve::Wrap::PingPong;
    curve.after = Curve::Wrap::Loop;
    EXPECT_FLOAT_EQ(curve.At(3.5f), 1);
    EXPECT_FLOAT_EQ(curve.At(0.5f), 1);
}

TEST(Curves, ReadBackAndCanBeEdited) {
    Curve curve({{0, 1, 2, std::numeric_limits<float>::infinity()}, {1, 2, 3, 4, 0.5f, 1 / 3.f, CurveKey::In}});
    curve.after = Curve::Wrap::Loop;
    EXPECT_EQ(Read<Curve>(RecordToJson(curve).c_str()), curve);
    EXPECT_EQ(curve.AddKey(0.5f, 1.5f), 1);
    EXPECT_EQ(curve.MoveKey(1, {2, 0}), 2);
    curve.RemoveKey(0);
    EXPECT_EQ(curve.Keys().Count(), 2);
    EXPECT_THROW(Read<Curve>("[[1, 2, 3]]"), JsonError);
}

TEST(Gradients, MixTheirColours) {
    Gradient gradient = Read<Gradient>(R"([[0.5, "#FF0000"], [1, "#FF000000"]])");
    EXPECT_EQ(gradient.At(0), (Color{1, 0, 0, 1}));
    EXPECT_FLOAT_EQ(gradient.At(0.75f).a, 0.5f);
    EXPECT_EQ(Read<Gradient>(RecordToJson(gradient).c_str()), gradient);
}

TEST(Chance, RepeatsFromItsStateAndKeepsItsRanges) {
    Random::Seed(7);
    auto state = Random::GetState();
    float first = Random::Value();
    std::array<int, 3> seen{};
    for (int i = 0; i < 3000; ++i) ++seen[static_cast<size_t>(Random::Range(0, 3))];
    EXPECT_THAT(seen, testing::Each(testing::Gt(850)));
    Random::SetState(state);
    EXPECT_EQ(Random::Value(), first);
    Random::Seed(8);
    EXPECT_NE(Random::Value(), first);
    EXPECT_EQ(Random::Range(5, 5), 5);
    EXPECT_EQ(Random::Range(INT_MAX - 1, INT_MAX), INT_MAX - 1);
    for (int i = 0; i < 1000; ++i) {
        EXPECT_LE(Random::InSphere().Length(), 1.00001f);
        EXPECT_LE(Random::InCircle().Length(), 1.00001f);
        EXPECT_NEAR(Random::OnSphere().Length(), 1, 1e-5);
        float between = Random::Range(2, 2.5f);
        EXPECT_TRUE(between >= 2 && between <= 2.5f);
    }
}

TEST(NoiseOverAPlane, IsSmoothAndUsesItsRange) {
    float low = 1, high = 0;
    for (float x = -20; x < 20; x += 0.13f)
        for (float y = -20; y < 20; y += 0.17f) {
            float here = Noise(x, y);
            low = std::min(low, here), high = std::max(high, here);
            EXPECT_LT(std::abs(Noise(x + 0.01f, y) - here), 0.05f);
        }
    EXPECT_LT(low, 0.15f);
    EXPECT_GT(high, 0.85f);
    EXPECT_FLOAT_EQ(Noise(3, -4), 0.5f);
}

}  // namespace
