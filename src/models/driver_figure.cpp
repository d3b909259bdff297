/*
 * Works out the poses of a seated driver's arms and fingers, and shapes his figure around them.
 * DriverSkeleton starts from the grip on the steering wheel and goes back to the shoulder, for the
 * right side, and mirrors the result. DriverMesh gives its colours to a DriverShaper, which lays
 * rings along those bones, notes for each ring's vertices what they follow, and fills the mesh
 * last. The body has to be added before the helmet, since the helmet begins the second part.
 */
#include "models/driver_figure.h"

#include "engine/animation/two_bones.h"
#include "models/driving_position.h"
#include "models/loft.h"

DESCRIBE(DriverColors) {
    FIELD(suit);
    FIELD(trim);
    FIELD(gloves);
    FIELD(helmet);
}
DESCRIBE_ENUM(DriverMesh::Shows, Body, Helmet, Afar);
DESCRIBE(DriverMesh) {
    FIELD(colors);
    FIELD(shows);
}

namespace {

// Of the right side, in m.
constexpr Vector3 kCollarbone{0.03f, 0.53f, -0.08f}, kShoulderJoint{0.185f, 0.52f, -0.07f}, kElbowTowards{0.36f, 0.25f, 0.2f};
// The skeleton finds the elbow with these, and sleeves and gloves measure from the elbow by the
// second, so pose and shape change together. A wrist can be at most 0.31 + 0.29 = 0.6 m from the
// shoulder joint.
constexpr float kUpperArmLength = 0.31f, kForearmLength = 0.29f;

struct Digit {
    Vector3 root;  // in the hand's space
    float yaw;
    float radius;
    Vector3 lengths;                 // of its three bones
    std::array<Vector3, 3> pitches;  // how far each of those points down, by DriverSkeleton::Fingers
};
// The thumb comes first; the place in this table is the `digit` that FingerBone counts with.
// Pitches are measured from the hand, not from the bone before: on the rim, the bones of digit 1
// point down by 58, 128 and 173 degrees.
constexpr Digit kDigits[] = {
    {{-0.022f, -0.008f, 0.02f}, -34, 0.0125f, {0.05f, 0.032f, 0.024f}, {{{42, 18, -8}, {20, 5, -20}, {30, 30, 5}}}},
    {{-0.031f, 0, 0.09f}, -3, 0.0102f, {0.043f, 0.027f, 0.021f}, {{{58, 128, 173}, {-10, -10, 35}, {38, 92, 137}}}},
    {{-0.0105f, 0.001f, 0.093f}, 0, 0.0104f, {0.046f, 0.029f, 0.022f}, {{{64, 136, 181}, {-8, -4, 41}, {40, 98, 143}}}},
    {{0.01f, 0, 0.09f}, 3, 0.01f, {0.043f, 0.027f, 0.021f}, {{{66, 138, 183}, {-4, 4, 49}, {44, 102, 147}}}},
    {{0.029f, -0.002f, 0.084f}, 6, 0.009f, {0.035f, 0.022f, 0.019f}, {{{66, 134, 179}, {0, 10, 55}, {48, 104, 149}}}},
};

// Counts on two successive numbers for each digit, from the thumb on: digit 2 with joint 1 is the
// fifth after the thumb's first bone.
HumanBone FingerBone(bool isLeft, int digit, int joint) {
    return OfArm(isLeft, static_cast<HumanBone>(static_cast<int>(HumanBone::LeftThumbProximal) + 2 * digit + joint));
}

// Bones look along their own z, so this slides a pose towards the bone's child, or back if
// `metres` is negative.
Pose Along(const Pose& bone, float metres) { return bone * Pose{{0, 0, metres}}; }

class DriverShaper {
public:
    DriverShaper(const DriverColors& colors, bool isFine) : colors(colors), isFine(isFine) {}

    void AddBody() {
        AddTrunk();
        for (const bool isLeft : {true, false}) {
            AddSleeve(isLeft);
            AddGlove(isLeft);
            // From afar, legs and fingers are left out; the coarse glove stands for the whole
            // hand.
            if (!isFine) continue;
            AddLeg(isLeft ? -1 : 1);
            for (int digit = 0; digit < std::ssize(kDigits); ++digit) AddFinger(isLeft, digit);
        }
    }

    void AddHelmet() {
        constexpr Color kVisor{0.05f, 0.07f, 0.1f, 1};
        builder.BeginPart(1);
        AddHelmetPatch({-180, 180}, {-62, 90}, 0, colors.helmet);
        // Flat facets sink below the curve they span: by up to 8 mm over a coarse step of 40
        // degrees, but by about 1 mm over 15. The visor is lifted by more than that, or the shell
        // would show through it.
        AddHelmetPatch({-72, 72}, {-14, 20}, isFine ? 0.003f : 0.012f, kVisor);
        if (isFine) AddHelmetPatch({-180, 180}, {27, 38}, 0.002f, colors.trim);
    }

    void Fill(Mesh& mesh, bool withBones) {
        builder.Fill(mesh);
        // This moves the list away, so a shaper can fill only one mesh with bones.
        if (withBones) mesh.SetUvs(1, std::move(follows));
    }

private:
    // Where a limb is cut, and what it follows there.
    struct Cut {
        Pose place;
        Vector2 radii;
        Color color;
        std::optional<HumanBone> bone;  // none: the seat
        float parentShare = 0;
    };

    void AddLimb(const std::vector<Cut>& cuts, int sides, float squareness = 0) {
        // A cut without a bone, or a bone without a parent, gets the number just past the last
        // bone, which stands for the seat.
        const auto number = [](std::optional<HumanBone> bone) {
            return static_cast<float>(bone ? static_cast<int>(*bone) : kHumanBones);
        };
        // Has to come before the loop, because both the notes in `follows` and the loft use this
        // count.
        if (!isFine) sides = 5;
        std::vector<LoftRing> rings;
        for (const Cut& cut : cuts) {
            rings.push_back({cut.place.position, cut.radii, cut.color, cut.place.rotation});
            const std::optional<HumanBone> parent = cut.bone ? DriverSkeleton::ParentOf(*cut.bone) : std::nullopt;
            // One entry for each vertex of the ring. This relies on AddLoft making `sides`
            // vertices for each ring, in the order of the cuts; otherwise vertices would follow
            // the wrong bones.
            follows.insert(follows.end(), sides, {number(cut.bone), number(parent), cut.parentShare, 0});
        }
        AddLoft(builder, rings, sides, squareness);
    }

    Cut On(HumanBone bone, float metres, Vector2 radii, Color color, float parentShare = 0) const {
        return {Along(bones.Of(bone), metres), radii, color, bone, parentShare};
    }
    // Halfway between a bone and its parent.
    Cut AtJoint(HumanBone bone, float radius, Color color) const {
        // The bone must have a parent, so a shoulder cannot be passed. With half the turn and half
        // the share, the ring cuts the bend in the middle and keeps the limb from being pinched
        // there.
        const Pose &own = bones.Of(bone), &parent = bones.Of(*DriverSkeleton::ParentOf(bone));
        return {{own.position, Slerp(parent.rotation, own.rotation, 0.5f)}, {radius, radius}, color, bone, 0.5f};
    }

    void AddTrunk() {
        const auto at = [](float y, float z, Vector2 radii, Color color) {
            // A pitch of -90 degrees points a ring's forward axis up, so these rings lie flat and
            // are stacked from the hips to the neck. They name no bone, so the trunk stays with
            // the seat.
            return Cut{{{0, y, z}, Quaternion::Euler(-90, 0, 0)}, radii, color};
        };
        AddLimb({at(0, -0.04f, {0.18f, 0.13f}, colors.suit), at(0.25f, -0.07f, {0.165f, 0.11f}, colors.suit),
                 at(0.47f, -0.09f, {0.2f, 0.11f}, colors.suit), at(0.56f, -0.1f, {0.17f, 0.075f}, colors.suit),
                 at(0.59f, -0.1f, {0.07f, 0.06f}, colors.trim), at(0.64f, -0.1f, {0.06f, 0.055f}, colors.trim)},
                14, 0.2f);
    }

    void AddLeg(float side) {
        const auto at = [&](Vector3 place, float pitch, float radius) {
            // Mirroring x is enough for the other leg: the rings are round and tilt only about x,
            // which is the same on both sides.
            return Cut{{place * Vector3{side, 1, 1}, Quaternion::Euler(pitch, 0, 0)}, {radius, radius}, colors.suit};
        };
        AddLimb({at({0.09f, 0.05f, -0.02f}, -15, 0.09f), at({0.15f, 0.17f, 0.42f}, -12, 0.065f),
                 at({0.15f, 0.17f, 0.48f}, 20, 0.06f), at({0.12f, -0.05f, 0.85f}, 30, 0.045f)},
                8);
    }

    void AddSleeve(bool isLeft) {
        const HumanBone upper = OfArm(isLeft, HumanBone::LeftUpperArm), lower = OfArm(isLeft, HumanBone::LeftLowerArm);
        const Color suit = colors.suit, crease = (suit * 0.78f).WithAlpha(1);
        // Radii of zero close a limb in a point; this one is hidden 5 cm behind the shoulder
        // joint.
        std::vector<Cut> cuts{On(upper, -0.05f, {}, suit), On(upper, 0, {0.06f, 0.06f}, suit), AtJoint(lower, 0.05f, suit)};
        // Colours blend between rings, so two rings at one place with different colours make a
        // sharp edge: the trim's band runs from 0.13 to 0.15 m. The creases have single rings, and
        // fade.
        if (isFine)
            cuts.insert(cuts.end(), {On(lower, 0.05f, {0.046f, 0.046f}, crease), On(lower, 0.09f, {0.047f, 0.047f}, suit),
                                     On(lower, 0.13f, {0.043f, 0.042f}, suit), On(lower, 0.13f, {0.043f, 0.042f}, colors.trim),
                                     On(lower, 0.15f, {0.042f, 0.041f}, colors.trim), On(lower, 0.15f, {0.042f, 0.041f}, suit),
                                     On(lower, 0.18f, {0.037f, 0.036f}, crease), On(lower, 0.2f, {0.039f, 0.037f}, suit)});
        // The fine sleeve ends at 0.24 m, inside the glove, whose cuff begins at 0.29 - 0.066 =
        // 0.224 m. The coarse one runs on to the wrist, where the coarse glove starts.
        cuts.push_back(On(lower, kForearmLength - (isFine ? 0.05f : 0), {0.032f, 0.03f}, crease));
        AddLimb(cuts, 14);
    }

    void AddGlove(bool isLeft) {
        const HumanBone lower = OfArm(isLeft, HumanBone::LeftLowerArm), hand = OfArm(isLeft, HumanBone::LeftHand);
        const Color glove = colors.gloves, trim = colors.trim;
        // The 0 sides given here do not count, as AddLimb takes 5 for anything coarse.
        if (!isFine)
            return AddLimb(
                {On(hand, 0, {0.03f, 0.03f}, glove), On(hand, 0.09f, {0.05f, 0.045f}, glove), On(hand, 0.13f, {}, glove)}, 0);
        const float wrist = kForearmLength;
        // The first two rings share a place but not a radius, which gives the cuff a visible rim
        // around the sleeve. Past the wrist, the forearm's share falls from a half to a tenth and
        // then to none.
        AddLimb({On(lower, wrist - 0.066f, {0.03f, 0.028f}, trim), On(lower, wrist - 0.066f, {0.039f, 0.036f}, trim),
                 On(lower, wrist - 0.054f, {0.038f, 0.035f}, trim), On(lower, wrist - 0.054f, {0.038f, 0.035f}, glove),
                 On(lower, wrist - 0.025f, {0.032f, 0.027f}, glove), AtJoint(hand, 0.027f, glove),
                 On(hand, 0.026f, {0.037f, 0.021f}, glove, 0.1f), On(hand, 0.058f, {0.043f, 0.018f}, glove),
                 On(hand, 0.086f, {0.042f, 0.013f}, glove), On(hand, 0.098f, {0.034f, 0.007f}, glove), On(hand, 0.1f, {}, glove)},
                14, 0.15f);
        // The pad on its back.
        const auto pad = [&](float z, float y, Vector2 radii) {
            // `y` lifts the pad out of the glove by about 3 mm: at 0.066 m its top is at 0.012 +
            // 0.008 = 0.02 m, and the back of the hand at about 0.017.
            return Cut{bones.Of(hand) * Pose{{0, y, z}}, radii, trim, hand};
        };
        AddLimb({pad(0.03f, 0.017f, {}), pad(0.04f, 0.015f, {0.018f, 0.008f}), pad(0.066f, 0.012f, {0.033f, 0.008f}),
                 pad(0.084f, 0.009f, {0.035f, 0.008f}), pad(0.092f, 0.008f, {})},
                10, 0.3f);
    }

    // The last of its bones keeps its bend, and goes with the second.
    void AddFinger(bool isLeft, int index) {
        const Digit& digit = kDigits[index];
        const HumanBone first = FingerBone(isLeft, index, 0), second = FingerBone(isLeft, index, 1);
        // A finger has only two bones to move, so the bend of its tip is fixed in the mesh: 173 -
        // 128 = 45 degrees for digit 1. The first row is read because the shaper's skeleton holds
        // the rim.
        const float bend = digit.pitches[0].z - digit.pitches[0].y;
        const Pose joint = Along(bones.Of(second), digit.lengths.y), last = joint * Pose{{}, Quaternion::Euler(bend, 0, 0)};
        const auto thick = [&](float share) { return Vector2{1, 1} * digit.radius * share; };
        const Color glove = colors.gloves;
        // The root starts in a point inside the palm, so that no hole shows when the finger turns.
        // The ring at the last joint takes half of the bend, as AtJoint does for joints between
        // real bones.
        AddLimb({On(first, -digit.radius * 1.2f, {}, glove),
                 On(first, -digit.radius * 0.7f, thick(0.85f), glove),
                 On(first, 0, thick(index == 0 ? 1.5f : 1.15f), glove),
                 On(first, digit.lengths.x * 0.6f, thick(index == 0 ? 1.25f : 1), glove),
                 AtJoint(second, digit.radius * 1.12f, glove),
                 On(second, digit.lengths.y / 2, thick(0.95f), glove),
                 {joint * Pose{{}, Quaternion::Euler(bend / 2, 0, 0)}, thick(0.97f), glove, second},
                 {Along(last, digit.lengths.z * 0.7f), thick(0.85f), glove, second},
                 {Along(last, digit.lengths.z * 0.92f), thick(0.55f), glove, second},
                 {Along(last, digit.lengths.z), {}, glove, second}},
                8);
    }

    // Between two yaws from straight ahead, and two angles above the eyes.
    void AddHelmetPatch(Vector2 yaws, Vector2 rises, float lift, Color color) {
        constexpr Vector3 kMiddle = DrivingPosition::kEye + Vector3{0, 0.005f, -0.02f}, kRadii{0.112f, 0.128f, 0.135f};
        const float step = isFine ? 15 : 40;  // degrees
        // Rounding up keeps steps from growing past the wanted one: the fine shell gets 360 / 15 =
        // 24 columns, and 152 / 15 gives 11 rows.
        const int columns = CeilToInt((yaws.y - yaws.x) / step), rows = CeilToInt((rises.y - rises.x) / step);
        std::vector<SheetRow> sheet(rows + 1);
        for (int row = 0; row <= rows; ++row)
            for (int column = 0; column <= columns; ++column) {
                // Yaw runs from high to low, so that columns go to the right for someone who looks
                // at the helmet from outside.
                const float yaw = Remap(column, 0, columns, yaws.y, yaws.x), rise = Remap(row, 0, rows, rises.x, rises.y);
                const Vector3 out = Quaternion::Euler(-rise, yaw, 0) * Vector3::Forward();
                // Pushes the chin forward: 4 cm at yaw 0 and 45 degrees down, half of that at yaw
                // 55. The visor's lower edge swells with the shell, by about 4.6 mm in the middle,
                // and so stays above it.
                const float chin = 0.04f * InverseLerp(-10, -45, rise) * InverseLerp(110, 0, std::abs(yaw));
                sheet[row].push_back({kMiddle + out * kRadii + out * (lift + chin), color});
            }
        AddSheet(builder, sheet);
    }

    const DriverColors& colors;
    const bool isFine;
    // In its default pose, with the fingers on the rim; the whole figure is shaped around that.
    const DriverSkeleton bones;
    MeshBuilder builder;
    std::vector<Vector4> follows;  // of each vertex: its bone, that one's parent, and the parent's share
};

}  // namespace

DriverSkeleton::DriverSkeleton(Fingers fingers) {
    // Takes the right side's pose under the left bone's name, and stores it for both sides.
    const auto set = [&](HumanBone left, const Pose& right) {
        poses[static_cast<size_t>(left)] = right.Mirrored();
        poses[static_cast<size_t>(OfArm(false, left))] = right;
    };
    // The hand is on the wheel whatever `fingers` says; that chooses only how the fingers bend.
    const Pose hand = DrivingPosition::SteeringWheel() * DrivingPosition::RightGrip();
    const Vector3 elbow = MiddleJoint(kShoulderJoint, hand.position, kElbowTowards, kUpperArmLength, kForearmLength);
    const auto between = [&](Vector3 from, Vector3 to) {
        // Turns the hand's own rotation just far enough to look along the bone, so that the arm's
        // rings do not twist against the glove's.
        return Pose{from, Quaternion::FromTo(hand.rotation * Vector3::Forward(), to - from) * hand.rotation};
    };
    set(HumanBone::LeftShoulder, between(kCollarbone, kShoulderJoint));
    set(HumanBone::LeftUpperArm, between(kShoulderJoint, elbow));
    set(HumanBone::LeftLowerArm, between(elbow, hand.position));
    set(HumanBone::LeftHand, hand);

    for (int index = 0; index < std::ssize(kDigits); ++index) {
        const Digit& digit = kDigits[index];
        const Vector3 pitch = digit.pitches[static_cast<size_t>(fingers)];
        const Pose first = hand * Pose{digit.root, Quaternion::Euler(pitch.x, digit.yaw, 0)};
        // Starts from the hand's rotation again, because pitches are not added up along the
        // finger. The thumb's second bone has a yaw of its own, 8 instead of -34.
        const Quaternion second = hand.rotation * Quaternion::Euler(pitch.y, index == 0 ? 8 : digit.yaw, 0);
        set(FingerBone(true, index, 0), first);
        set(FingerBone(true, index, 1), {Along(first, digit.lengths.x).position, second});
    }
}

std::optional<HumanBone> DriverSkeleton::ParentOf(HumanBone bone) {
    // Relies on the order of HumanBone: all of the left arm and then the right one, each from the
    // shoulder outwards, with the digits last.
    const int number = static_cast<int>(bone), inArm = number % kBonesOfAnArm;
    if (inArm == 0) return std::nullopt;
    const int inHand = inArm - static_cast<int>(HumanBone::LeftThumbProximal);
    // An even number is a digit's first bone, which hangs on the hand: 2 is that of digit 1. An
    // odd one, such as 3, follows the bone just before it.
    if (inHand >= 0 && inHand % 2 == 0) return OfArm(number < kBonesOfAnArm, HumanBone::LeftHand);
    return static_cast<HumanBone>(number - 1);
}

Pose DriverSkeleton::WithinParent(HumanBone bone) const {
    const std::optional<HumanBone> parent = ParentOf(bone);
    // A shoulder has no parent, so its pose stays relative to the seat.
    return parent ? Of(*parent).Inverse() * Of(bone) : Of(bone);
}

void DriverMesh::OnLoaded() {
    const Bounds reach = Bounds::Between({-0.55f, -0.1f, -0.25f}, {0.55f, 0.9f, 0.9f});  // wherever the arms may go
    MakeWhenNeeded(reach, [this] {
        DriverShaper shaper(colors, shows != Shows::Afar);
        if (shows != Shows::Helmet) shaper.AddBody();
        if (shows != Shows::Body) shaper.AddHelmet();
        // Only the body takes bones along: helmet patches note none, so with a helmet the list
        // would be shorter than the vertices.
        shaper.Fill(*this, shows == Shows::Body);
    });
}
