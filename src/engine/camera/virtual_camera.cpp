#include "engine/camera/virtual_camera.h"

#include "engine/camera/manager_camera.h"
#include "engine/time/clock.h"

DESCRIBE(VirtualCameraBase) {
    FIELD(priority);
    FIELD(follow).MayBeEmpty();
    FIELD(lookAt).MayBeEmpty();
}

DESCRIBE(VirtualCamera) {
    FIELD(lens);
    FIELD(blendHint);
}

namespace {

[[clang::no_destroy]] std::vector<VirtualCameraBase*> enabledVirtualCameras;
int64_t cameraStep = 0;

template <class T, class Use>
void ForEachEnabled(const SceneObject& object, Use use) {
    for (Component* component : object.Components())
        if (T* found = ComponentAs<T>(component); found && found->IsEnabled()) use(*found);
}

}  // namespace

const std::vector<VirtualCameraBase*>& VirtualCameraBase::All() { return enabledVirtualCameras; }
void VirtualCameraBase::BeginStep() { ++cameraStep; }
void VirtualCameraBase::OnEnable() { enabledVirtualCameras.push_back(this); }
void VirtualCameraBase::OnDisable() { std::erase(enabledVirtualCameras, this); }

ManagerCamera* VirtualCameraBase::Manager() const {
    return transform->Parent() ? transform->Parent()->Get<ManagerCamera>().Get() : nullptr;
}

Ref<Transform> VirtualCameraBase::FollowTarget() const { return follow || !Manager() ? follow : Manager()->FollowTarget(); }

Ref<Transform> VirtualCameraBase::LookAtTarget() const {
    for (const VirtualCameraBase* camera = this; camera; camera = camera->Manager()) {
        if (camera->lookAt) return camera->lookAt;
        if (camera->follow) return camera->follow;
    }
    return {};
}

bool VirtualCameraBase::IsLive() const { return IsActiveAndEnabled() && evaluatedInFrame >= Time::Frame() - 1; }

const CameraState& VirtualCameraBase::Evaluate(CameraFrame frame) {
    if (evaluatedInStep == cameraStep) return state;
    frame.fresh = frame.fresh || !previousStateIsValid || evaluatedInFrame < Time::Frame() - 1;
    evaluatedInStep = cameraStep;
    evaluatedInFrame = Time::Frame();
    previousStateIsValid = true;
    return state = Place(frame);
}

CameraState VirtualCamera::Place(const CameraFrame& frame) {
    CameraState placed{.lens = lens,
                       .aspect = frame.aspect,
                       .rawPosition = transform->Position(),
                       .rawOrientation = transform->Rotation(),
                       .blendHint = blendHint};
    for (CameraStage stage : {CameraStage::Body, CameraStage::Aim, CameraStage::Noise, CameraStage::Finalize}) {
        ForEachEnabled<CameraPart>(*object, [&](CameraPart& part) {
            if (part.Stage() == stage) part.Move(*this, placed, frame);
        });
        for (VirtualCameraBase* owner = this; owner; owner = owner->Manager())
            ForEachEnabled<CameraExtension>(*owner->object, [&](CameraExtension& extension) {
                extension.PostPipelineStageCallback(*this, stage, placed, frame);
            });
    }
    return placed;
}
