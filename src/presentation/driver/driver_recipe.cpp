/*
 * Builds a driver character from an id and four colours, together with the two templates it refers
 * to. Make fills in the character, then keeps a copy of each base template in Assets under the
 * same address that the character's references hold. The near figure gets bones and finger poses
 * before its meshes, while the afar one gets a single mesh.
 */
#include "cars/catalogue/driver_characters.h"
#include "engine/animation/humanoid_rig.h"
#include "engine/assets/content.h"
#include "engine/assets/recipe.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "models/driver_figure.h"
#include "models/driving_position.h"
#include "models/template_parts.h"
#include "presentation/driver/rig/player_driver_ik.h"

// Four colours that become a character with both its templates: "Driver Rig" with bones and meshes, and "Driver Afar".
class DriverRecipe : public Recipe {
public:
    std::string id;
    DriverColors colors;

protected:
    Ref<Object> Make() override;

private:
    Ref<SceneObject> KeepCopyOf(const std::string& original, const std::string& address) const;
    void Dress(Transform& part, DriverMesh::Shows shows) const;
};

DESCRIBE(DriverRecipe) {
    FIELD(id);
    FIELD(colors);
}

namespace {

// Each bone hangs below its parent, found in the vector by enum value. This needs the values of
// HumanBone to run from 0 without gaps, and a parent to come before its children.
void AddBones(SceneObject& figure) {
    const DriverSkeleton skeleton;
    std::vector<SceneObject*> bones;
    for (const HumanBone bone : EnumValues<HumanBone>()) {
        const std::optional<HumanBone> parent = DriverSkeleton::ParentOf(bone);
        bones.push_back(&AddPart(parent ? *bones[static_cast<size_t>(*parent)] : figure, EnumName(bone)));
        bones.back()->transform->SetLocalPosition(skeleton.WithinParent(bone).position);
        bones.back()->transform->SetLocalRotation(skeleton.WithinParent(bone).rotation);
    }
}

// Rotations are relative to each bone's parent and come in the order of the bones given, which by
// default is both hands, twenty in all.
List<Quaternion> FingerRotations(DriverSkeleton::Fingers pose, std::span<const HumanBone> bones = DriverFingers::Bones) {
    const DriverSkeleton skeleton(pose);
    List<Quaternion> rotations;
    for (const HumanBone bone : bones) rotations.push_back(skeleton.WithinParent(bone).rotation);
    return rotations;
}

void PoseFingers(PlayerDriverIK& rig) {
    using enum DriverSkeleton::Fingers;
    rig.fingerGrip = FingerRotations(OnRim);
    rig.fingerOpen = FingerRotations(Open);
    // The new keys are all unauthored, so this asset contributes nothing but the fingers on the
    // lever.
    rig.gripPoses = New<DriverGripPoses>();
    for (const bool isLeft : {true, false}) {
        // Slot gives 0 for the left hand and 10 for the right, so each span holds the ten bones
        // that IsHandArray asks for.
        const auto ofHand = std::span(DriverFingers::Bones).subspan(DriverFingers::Slot(isLeft, 0), DriverFingers::PerHand);
        rig.gripPoses->SetShiftFingers(isLeft, FingerRotations(OnLever, ofHand));
    }
}

}  // namespace

Ref<SceneObject> DriverRecipe::KeepCopyOf(const std::string& original, const std::string& address) const {
    const Ref<SceneObject> copy =
        MakeContent(Json::MakeObject({{"template", original}, {"name", address}}), name).As<SceneObject>();
    Assets::Keep(copy, address);
    return copy;
}

void DriverRecipe::Dress(Transform& part, DriverMesh::Shows shows) const {
    const Ref<DriverMesh> mesh = New<DriverMesh>();
    mesh->colors = colors;
    mesh->shows = shows;
    // Comes after the colours and the choice of parts, so that the mesh has both when it is told
    // that it is loaded.
    mesh->OnLoaded();
    part.Get<MeshFilter>()->SetSharedMesh(mesh);
}

Ref<Object> DriverRecipe::Make() {
    const Ref<DriverCharacter_SO> character = New<DriverCharacter_SO>();
    character->name = character->displayName = name;
    character->id = id;
    character->playerPrefabRef = name + " Rig";
    character->aiPrefabRef = name + " Afar";
    character->skeletonVersion = 2;
    // The right grip is carried out of the wheel's space. Its x is dropped below, which puts the
    // centre midway between the hands.
    const Vector3 wrist = DrivingPosition::SteeringWheel() * DrivingPosition::RightGrip().position;
    character->aiGripCenter = {0, wrist.y, wrist.z};

    SceneObject& rig = *KeepCopyOf("Driver Rig", character->playerPrefabRef);
    AddBones(rig);
    PoseFingers(*rig.Get<PlayerDriverIK>());
    Dress(*rig.Get<HumanoidRig>()->skin->transform, DriverMesh::Shows::Body);
    Dress(*rig.transform->Find("Helmet"), DriverMesh::Shows::Helmet);
    Dress(*rig.transform->Find("Afar"), DriverMesh::Shows::Afar);
    Dress(*KeepCopyOf("Driver Afar", character->aiPrefabRef)->transform, DriverMesh::Shows::Afar);
    return character;
}
