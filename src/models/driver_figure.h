// A racing driver in his seat, with his hands on the wheel (driving_position.h). All have one shape; their colours differ.
#pragma once

#include "engine/animation/human_bone.h"
#include "engine/animation/pose.h"
#include "engine/render/mesh.h"

struct DriverColors {
    Color suit = Color::White();
    Color trim = Color::Black();  // cuffs, belts, the helmet's stripe
    Color gloves = Color::Black();
    Color helmet = Color::White();
};

// His bones.
class DriverSkeleton {
public:
    enum class Fingers { OnRim, Open, OnLever };

    explicit DriverSkeleton(Fingers fingers = Fingers::OnRim);
    const Pose& Of(HumanBone bone) const { return poses[static_cast<size_t>(bone)]; }  // from the seat; each looks at its child
    Pose WithinParent(HumanBone bone) const;
    static std::optional<HumanBone> ParentOf(HumanBone bone);

private:
    std::array<Pose, kHumanBones> poses;
};

// Its first part is cloth, and its second one the helmet's lacquer.
class DriverMesh : public Mesh {
public:
    enum class Shows {
        Body,    // all but the head, as a HumanoidRig's skin
        Helmet,  // that alone
        Afar     // both, coarse and without fingers
    };
    DriverColors colors;
    Shows shows = Shows::Afar;

    void OnLoaded() override;
};
