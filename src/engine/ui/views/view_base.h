#pragma once

#include "engine/events/event.h"
#include "engine/tween/ease.h"
#include "engine/ui/rect_transform.h"

class Raycaster;
class Tween;

enum class Visibility { Visible, NotVisible, Hiding, Showing };

// How something comes or goes, and what it is like where it comes from or goes to.
struct ViewAnimation {
    float seconds = 0.2f, delay = 0;  // none: at once
    Ease ease = Ease::OutCubic;
    float alpha = 0, scale = 1;
    Vector2 offset;  // units from its place
};

// What comes and goes as a whole: a view or a pop-up. While it is gone its canvas is off, and its components keep running.
// It moves in unscaled time, so a pause does not stop it.
class ViewBase : public ScreenComponent {
public:
    ViewAnimation showing, hiding;
    Ref<RectTransform> container;  // what moves and grows; empty: the whole
    std::string showSound, hideSound;

    void Show(bool atOnce = false);
    void Hide(bool atOnce = false);
    Visibility GetVisibility() const { return visibility; }
    bool IsShown() const { return visibility == Visibility::Visible || visibility == Visibility::Showing; }

    // Only the look of what is shown, without notices: it makes room for a while, and comes back.
    void PlayHideAnimation();
    void PlayShowAnimation();

    Event<> OnShowFinished, OnHideStart, OnHideFinished;

    // Where it stands when nothing moves it.
    Vector2 RestPosition() const { return pose.offset == Vector2{} ? Container().AnchoredPosition() : rest; }
    void WhileAtRest(const std::function<void()>& measure);  // puts it there for the length of the call

    void Awake() { Prepare(); }
    void OnDisable();

    // All that are there, also while they are on their way, in the order in which they were shown.
    template <class T>
    static List<Ref<T>> Present() {
        List<Ref<T>> all;
        for (const Ref<ViewBase>& one : Present())
            if (Ref<T> fitting = one.As<T>()) all.push_back(fitting);
        return all;
    }

protected:
    virtual void Tell(bool shows) = 0;  // it begins to show or to hide
    virtual void Gone() {}
    virtual bool Covers() const { return false; }  // it takes all touches until it is gone, and does nothing with them then

private:
    struct Pose {
        float alpha = 1, scale = 1;
        Vector2 offset;
        static Pose Away(const ViewAnimation& by) { return {by.alpha, by.scale, by.offset}; }
    };
    static std::vector<Ref<ViewBase>>& Present();
    RectTransform& Container() const { return container ? *container : Place(); }
    void Prepare();
    void SetSeen(bool on);
    void SetPose(const Pose& next);
    void Move(const ViewAnimation& by, const Pose& to, bool atOnce, void (ViewBase::*then)());
    void EndShow();
    void EndHide();
    void Cover() { SetSeen(false); }

    Visibility visibility = Visibility::NotVisible;
    bool covered = false;  // shown, but out of sight
    int changes = 0;       // so that a notice whose listener changes it again is noticed
    Pose pose;
    Vector2 rest;
    Vector3 restScale;
    Ref<Canvas> canvas;
    Ref<Raycaster> raycaster;
    Ref<CanvasGroup> group;
    Ref<Tween> moving;
};
