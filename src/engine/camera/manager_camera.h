#pragma once

#include "engine/camera/camera_blend.h"

// A virtual camera that shows one of the cameras on its object's children, and blends between them.
class ManagerCamera : public VirtualCameraBase {
public:
    CameraBlend defaultBlend;
    Ref<CameraBlendTable> customBlends;

    List<Ref<VirtualCameraBase>> ChildCameras() const;
    Ref<VirtualCameraBase> LiveChild() const { return blender.Current(); }
    bool IsBlending() const { return blender.IsBlending(); }
    bool Shows(const VirtualCameraBase& child) const { return blender.Shows(child); }  // alone or in a blend
    void DropBlend() { blender.DropBlend(); }

    virtual Ref<VirtualCameraBase> ChooseCurrentCamera() = 0;  // in each step
    virtual CameraBlend LookupBlend(const VirtualCameraBase& from, const VirtualCameraBase& to);

protected:
    CameraState Place(const CameraFrame& frame) override;

private:
    CameraBlender blender;
};

// Shows the child that belongs to a named state: the one of that name, unless `states` says another.
class StateDrivenCamera : public ManagerCamera {
public:
    OrderedMap<std::string, Ref<VirtualCameraBase>> states;
    std::string currentState;  // a state without a camera shows the first child

    void Play(std::string name) { currentState = std::move(name); }
    Ref<VirtualCameraBase> CameraOf(const std::string& name) const;
    Ref<VirtualCameraBase> ChooseCurrentCamera() override;
};
