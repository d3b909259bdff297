#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/garage_store/garage/cameras/orbit_pose.h"

class View;
enum class ViewBehavior;

// On the home camera: takes it to a pose of its own while the store's list of cars is open, and home again.
class MenuCameraHomePose : public Component {
public:
    using Pose = OrbitPose;

    List<std::string> carsViews = {"Store/Cars"};
    Pose carsPose = {-105, 5, 1.1f, 45, {-0.5f, -0.25f, 0}, {0, -0.05f}};
    bool centerCarsInFreeArea = true;                              // between the screen's panels
    List<std::string> homeOnLeaveCategories = {"Race Selection"};  // after such screens it is at home at once
    float blendTime = 0.5f;                                        // s

    Pose Current() const { return Pose::Of(*object); }
    void Apply(const Pose& pose) { pose.ApplyTo(*object); }
    void GoTo(const Pose& pose);
    void GoHome() { GoTo(homePose); }

    void Awake();
    void OnEnable();
    void Update();
    void LateUpdate();
    void OnDisable();

private:
    void OnViewMessage(View& view, ViewBehavior behavior);
    void OnSafeAreaChanged();
    float FreeAreaCenter() const;

    Pose homePose, fromPose, toPose;
    std::optional<float> easeElapsed;  // s; none while it is not on its way
    bool carsShown = false;
    int framePending = 0;  // until the screens have their new places
    Subscriptions subscriptions{this};
};
