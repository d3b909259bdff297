/*
 * Shows one of several child cameras as if it were a single one, blending when the choice changes.
 * Place asks for the wanted camera each time and hands a change to the blender, with a blend from
 * the table or else the default. Play only stores a name, which takes effect at the next Place.
 */
#include "engine/camera/manager_camera.h"

DESCRIBE(ManagerCamera) {
    FIELD(defaultBlend);
    FIELD(customBlends).MayBeEmpty();
}

DESCRIBE(StateDrivenCamera) {
    FIELD(states);
    FIELD(currentState);
    Operation("Play", &Self::Play);
}

List<Ref<VirtualCameraBase>> ManagerCamera::ChildCameras() const {
    List<Ref<VirtualCameraBase>> cameras;
    for (Transform* child : transform->Children())
        if (Ref<VirtualCameraBase> camera = child->Get<VirtualCameraBase>()) cameras.push_back(camera);
    return cameras;
}

CameraBlend ManagerCamera::LookupBlend(const VirtualCameraBase& from, const VirtualCameraBase& to) {
    const CameraBlend* custom = customBlends ? customBlends->Find(from, to) : nullptr;
    return custom ? *custom : defaultBlend;
}

CameraState ManagerCamera::Place(const CameraFrame& frame) {
    const Ref<VirtualCameraBase> shown = blender.Current(), wanted = ChooseCurrentCamera();
    if (wanted != shown) blender.SwitchTo(wanted, shown && wanted ? LookupBlend(*shown, *wanted) : CameraBlend::Cut());
    // This comes after the switch, so that a camera chosen just now is the one that stays.
    if (frame.fresh) blender.DropBlend();
    return wanted ? blender.Step(frame)
                  : CameraState{.rawPosition = transform->Position(), .rawOrientation = transform->Rotation()};
}

Ref<VirtualCameraBase> StateDrivenCamera::CameraOf(const std::string& name) const {
    // A listed state counts even when its camera is empty: the child of that name is then not
    // tried, and the first child shows.
    if (const Ref<VirtualCameraBase>* listed = states.Find(name)) return *listed;
    const Transform* child = name.empty() ? nullptr : transform->Find(name);
    return child ? child->Get<VirtualCameraBase>() : nullptr;
}

Ref<VirtualCameraBase> StateDrivenCamera::ChooseCurrentCamera() {
    if (Ref<VirtualCameraBase> camera = CameraOf(currentState)) return camera;
    const List<Ref<VirtualCameraBase>> children = ChildCameras();
    return children.empty() ? nullptr : children[0];
}
