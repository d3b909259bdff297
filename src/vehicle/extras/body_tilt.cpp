/*
 * Tilts the parts listed in tiltTargets by how fast the car's body turns, while their colliders
 * stay level. Start hangs the targets under a tilt root, rebuilds their colliders on separate
 * objects beside that root, and sorts everything into layers. From then on Update turns just the
 * root, so the parts lean together and the collision shape does not move with them.
 */
#include "vehicle/extras/body_tilt.h"

#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "vehicle/core/addon.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/damage/detachable_part.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_BodyTilt) {
    Order(10);
    FIELD(tiltTargets);
    FIELD(maxTiltAngle);
    FIELD(forwardTiltMultiplier);
    FIELD(sidewaysTiltMultiplier);
    FIELD(tiltSmoothSpeed);
}

namespace {

// None for a kind that cannot be copied.
Ref<Collider> CopyShape(const Ref<Collider>& source, SceneObject& onto) {
    // Copies the shape alone. TransferColliders sets the trigger flag and the material, so a new
    // kind of collider needs only a branch here.
    if (const auto box = source.As<BoxCollider>()) {
        const auto copy = onto.Add<BoxCollider>();
        copy->SetCenter(box->Center());
        copy->SetSize(box->Size());
        return copy;
    }
    if (const auto sphere = source.As<SphereCollider>()) {
        const auto copy = onto.Add<SphereCollider>();
        copy->SetCenter(sphere->Center());
        copy->SetRadius(sphere->Radius());
        return copy;
    }
    if (const auto capsule = source.As<CapsuleCollider>()) {
        const auto copy = onto.Add<CapsuleCollider>();
        copy->SetCenter(capsule->Center());
        copy->SetRadius(capsule->Radius());
        copy->SetHeight(capsule->Height());
        copy->SetAxis(capsule->Axis());
        return copy;
    }
    if (const auto mesh = source.As<MeshCollider>()) {
        const auto copy = onto.Add<MeshCollider>();
        copy->SetConvex(mesh->IsConvex());
        copy->SetMesh(mesh->Mesh());
        return copy;
    }
    return {};
}

template <class Part>
void PutPartsOnLayer(const SceneObject& root, const std::string& layer) {
    if (layer.empty()) return;
    for (const Ref<Part>& part : root.GetAllInChildren<Part>(true)) part->object->layer = LayerNamed(layer);
}

}  // namespace

bool Torvex_BodyTilt::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::BodyTilt, this); }

const Ref<Transform>& Torvex_BodyTilt::tiltRoot() {
    // Made at first use, so Start and Update may both ask for it in either order, even with no
    // targets.
    if (!tiltRootInstance) tiltRootInstance = SceneObject::Make("TiltRoot", transform)->transform;
    return tiltRootInstance;
}

void Torvex_BodyTilt::Start() {
    for (const Ref<Transform>& target : tiltTargets) {
        if (!target) continue;
        target->SetParent(tiltRoot().Get());
        TransferColliders(*target);
    }
    SetLayers();
}

void Torvex_BodyTilt::TransferColliders(const Transform& target) {
    // The container is a child of this object and not of the tilt root; under the root the copies
    // would lean as well.
    const Ref<SceneObject> container = SceneObject::Make(target.object->name + "_Colliders", transform);
    for (const Ref<Transform>& part : target.GetAllInChildren<Transform>(true)) {
        const List<Ref<Collider>> sources = part->object->GetAll<Collider>();
        if (sources.empty()) continue;
        const Ref<SceneObject> level = SceneObject::Make(part->object->name + "_Collider", container->transform);
        level->transform->SetPose(part->Position(), part->Rotation());
        level->transform->SetLocalScale(part->Scale());
        for (const Ref<Collider>& source : sources) {
            if (const Ref<Collider> copy = CopyShape(source, *level)) {
                copy->SetTrigger(source->IsTrigger());
                copy->material = source->material;
            } else {
                const Collider& unknown = *source;
                LogWarning("[CarTilt] Unsupported collider type '" + TypeName(typeid(unknown)) + "' on '" + part->object->name +
                           "'. It will be destroyed.");
            }
            // The source goes even when no copy could be made, as a collider left on the part
            // would tilt with it.
            DestroyNow(source);
        }
    }
}

void Torvex_BodyTilt::SetLayers() {
    // The order matters: the first call covers all transforms, the new collider objects included,
    // and the next two then override it for wheels and detachable parts.
    PutPartsOnLayer<Transform>(*object, TorvexSettings()->TorvexLayer);
    PutPartsOnLayer<Torvex_WheelCollider>(*object, TorvexSettings()->TorvexWheelColliderLayer);
    PutPartsOnLayer<Torvex_DetachablePart>(*object, TorvexSettings()->TorvexDetachablePartLayer);
}

void Torvex_BodyTilt::Update() {
    const RigidBody& body = *CarController()->Rigid();
    const Vector3 turning = transform->DirectionToLocal(body.AngularVelocity());
    // In reverse the same yaw comes from the opposite bend, so the lean is mirrored.
    const float direction = Dot(body.Velocity(), CarController()->transform->Forward()) < 0 ? -1 : 1;
    // With the default values a yaw rate of 1 gives 1 * 5 * 0.75 = 3.75 degrees of roll, and a
    // rate of 2 gives 7.5, cut to 7.
    const Vector3 wanted{Clamp(turning.x * forwardTiltMultiplier * 3.5f, -maxTiltAngle / 2, maxTiltAngle / 2), 0,
                         Clamp(turning.y * sidewaysTiltMultiplier * 0.75f * direction, -maxTiltAngle, maxTiltAngle)};
    // Covers a share of the remaining gap: at a speed of 5 and a step of 0.02 s, a tenth of it.
    currentTiltEuler = Lerp(currentTiltEuler, wanted, tiltSmoothSpeed > 0 ? Time::Delta() * tiltSmoothSpeed : 1);
    tiltRoot()->SetLocalAngles(currentTiltEuler);
}
