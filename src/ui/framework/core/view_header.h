// The one Back button and the one title that all screens of the menu share.
#pragma once

#include "engine/tween/ease.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"
#include "ui/framework/core/view_components.h"

class Label;
class RectTransform;
class Sprite;

// What a screen wants of them. The one that was enabled last decides.
class ViewHeaderAndBackButtonDataComponent : public ViewComponent {
public:
    [[clang::no_destroy]] static inline List<Ref<ViewHeaderAndBackButtonDataComponent>> Active;  // the oldest first
    static Ref<ViewHeaderAndBackButtonDataComponent> Current() { return Active.empty() ? nullptr : Active.back(); }
    static void ResetActive() { Active.clear(); }

    bool showBackButton = true;
    bool showHeader = true;
    Ref<Sprite> headerIcon;
    std::string LocalizeKey;         // of the title; it stands before those below
    List<std::string> LocalizeKeys;  // a title of several parts

    void SetLocalizeKey(std::string key) { LocalizeKey = std::move(key); }
    void SetHeaderIcon(Ref<Sprite> icon) { headerIcon = std::move(icon); }
    std::string Title() const;
    void OnEnableInit() override;
    void OnDisableInit() override;
};

class ViewHeaderAndBackButtonController : public ElementBase {
public:
    Ref<SceneObject> backButton;
    Ref<Label> headerText;                  // may be empty
    Ref<RectTransform> slideAnchor;         // where the first of the others stands beside the button
    List<Ref<RectTransform>> slideTargets;  // move up while the button is hidden
    float slideDuration = 0.25f;            // s
    Ease slideEase = Ease::OutCubic;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnTriggered(Ref<ViewHeaderAndBackButtonDataComponent>, bool) { ApplyCurrent(true); }
    void ApplyCurrent(bool animate);
    void CacheSlide();
    void Slide(bool backShown, bool animate);
    void PlaceTargets(bool animate);

    List<float> slideOriginX;  // of each target while the button is shown
    float slideOffsetX = 0;
    std::optional<bool> slidShown;
    Subscriptions subscriptions{this};
};
