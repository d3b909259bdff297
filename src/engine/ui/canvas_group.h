#pragma once

#include "engine/ui/rect_transform.h"

// Fades and switches a part of a screen. Groups within each other add up, until one ignores those above it.
class CanvasGroup final : public ScreenComponent {
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float next) { Change(alpha, Clamp01(next)); }
    bool IsInteractable() const { return interactable; }            // its controls answer
    void SetInteractable(bool on) { Change(interactable, on); }
    bool BlocksRaycasts() const { return blocksRaycasts; }          // pointers can hit what is in it
    void SetBlocksRaycasts(bool on) { Change(blocksRaycasts, on); }
    bool IgnoresParentGroups() const { return ignoreParentGroups; }
    void SetIgnoreParentGroups(bool on) { Change(ignoreParentGroups, on); }

    // Whether controls at that place may answer, by all groups from there upwards.
    static bool AllowsInteraction(const RectTransform& at);
    static float AlphaAt(const RectTransform& at);

    void OnEnable() { Tell(); }
    void OnDisable() { Tell(); }

private:
    template <class T>
    void Change(T& member, std::type_identity_t<T> value) {
        if (std::exchange(member, value) != value && IsActiveAndEnabled()) Tell();
    }
    void Tell();

    float alpha = 1;
    bool interactable = true;
    bool blocksRaycasts = true;
    bool ignoreParentGroups = false;
};
