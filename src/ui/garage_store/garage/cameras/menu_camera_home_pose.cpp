/*
 * Moves the home camera between its home pose and the pose for the list of cars, following the
 * messages of the views. GoTo sets both ends of a move and Update eases between them, while a drag
 * keeps hold of the orbit. When the safe area changes with the list open, LateUpdate measures the
 * free area again a little later and corrects the horizontal place on the screen.
 */
#include "ui/garage_store/garage/cameras/menu_camera_home_pose.h"

#include "engine/camera/parts/orbital_follow.h"
#include "engine/platform/window.h"
#include "engine/ui/views/view.h"
#include "foundation/events/hubs.h"
#include "ui/framework/layout/safe_area.h"
#include "ui/garage_store/garage/camera_frame_blocker.h"
#include "ui/garage_store/garage/cameras/camera_drag_controller.h"

DESCRIBE(MenuCameraHomePose) {
    FIELD(carsViews);
    FIELD(carsPose);
    FIELD(centerCarsInFreeArea);
    FIELD(homeOnLeaveCategories);
    FIELD(blendTime);
}

void MenuCameraHomePose::Awake() {
    homePose = Current();
    // Home is the pose found at Awake, but with the radial axis at its centre, wherever it stands
    // then.
    homePose.radial = Get<OrbitalFollow>()->radialAxis.center;
}

void MenuCameraHomePose::OnEnable() {
    subscriptions.Add(CarHub::OnCustomizationPanelClosed, Bind<&MenuCameraHomePose::GoHome>(this));
    subscriptions.Add(View::OnMessage, Bind<&MenuCameraHomePose::OnViewMessage>(this));
    SafeAreaWatcher::Subscribe(Bind<&MenuCameraHomePose::OnSafeAreaChanged>(this));
}

void MenuCameraHomePose::OnDisable() {
    subscriptions.Clear();
    SafeAreaWatcher::Unsubscribe(Bind<&MenuCameraHomePose::OnSafeAreaChanged>(this));
    easeElapsed.reset();
    carsShown = false;
    framePending = 0;
}

// --- on its way ---

void MenuCameraHomePose::GoTo(const Pose& pose) {
    toPose = pose;
    // Starting from the present pose lets a move replace one still under way without a jump.
    fromPose = Current();
    easeElapsed = blendTime > 0 && Get<VirtualCamera>()->IsLive() ? std::optional(0.f) : std::nullopt;
    if (!easeElapsed) Apply(pose);
}

void MenuCameraHomePose::Update() {
    if (!easeElapsed) return;
    if (const auto drag = GetInParents<StateDrivenCameraDragController>(); drag && drag->IsDragging()) {  // his hand wins
        const Pose held = Current();
        // With both ends at the held value the mix returns just that value. The lens and the aim
        // go on easing, and after the drag the orbit stays where it was let go.
        fromPose.horizontal = toPose.horizontal = held.horizontal;
        fromPose.vertical = toPose.vertical = held.vertical;
        fromPose.radial = toPose.radial = held.radial;
    }
    *easeElapsed += Time::Delta();
    // The move starts and ends slowly: a quarter of the way through the time, the share is about
    // 0.16.
    Apply(Lerp(fromPose, toPose, SmoothStep(0, 1, *easeElapsed / blendTime)));
    if (*easeElapsed >= blendTime) easeElapsed.reset();
}

// --- following the screens ---

void MenuCameraHomePose::OnViewMessage(View& view, ViewBehavior behavior) {
    // Leaving these screens cuts straight to home, without an ease.
    if (behavior == ViewBehavior::Hide && homeOnLeaveCategories.Contains(view.id.category)) {
        easeElapsed.reset();
        carsShown = false;
        return Apply(homePose);
    }
    if (!carsViews.Contains(view.id.ToText()) || (behavior != ViewBehavior::Show && behavior != ViewBehavior::Hide)) return;
    carsShown = behavior == ViewBehavior::Show;
    // The centre is measured afresh below, so a waiting correction is dropped.
    framePending = 0;
    Pose pose = carsShown ? carsPose : homePose;
    if (carsShown && centerCarsInFreeArea) pose.screenPosition.x = FreeAreaCenter();
    GoTo(pose);
}

float MenuCameraHomePose::FreeAreaCenter() const {
    const std::optional<Rect> free = CameraFrameBlocker::TryGetFreeArea(true);
    // A free area from 600 to 1400 in a window of 1600 has its centre at 1000, which gives 0.125
    // right of the middle.
    return free && free->width > 0 ? free->Center().x / static_cast<float>(Window::Width()) - 0.5f : carsPose.screenPosition.x;
}

void MenuCameraHomePose::OnSafeAreaChanged() {
    // LateUpdate counts this down and acts at its second call; another change starts the count
    // again.
    if (carsShown && centerCarsInFreeArea) framePending = 2;
}

void MenuCameraHomePose::LateUpdate() {
    if (!carsShown || framePending == 0 || --framePending > 0) return;
    // During a move its end is corrected, not the pose halfway, which would otherwise become the
    // new end.
    Pose pose = easeElapsed ? toPose : Current();
    const float center = FreeAreaCenter();
    if (std::abs(std::exchange(pose.screenPosition.x, center) - center) >= 0.001f) GoTo(pose);
}
