// Widgets of a few lines each.
#pragma once

#include "engine/ui/graphic.h"
#include "ui/framework/core/element_base.h"

class Label;
class Picture;

// Creeps towards the end while nobody knows how far a load is. Each bar goes on where the one before it has stopped.
class LoadingBar : public Component {
public:
    static constexpr float IdleCap = 0.95f;

    Ref<Picture> fill;
    Ref<Label> percentText;
    bool idleFill = true;       // off: somebody else fills it
    float idleDuration = 1.5f;  // s

    void Awake() { SetEnabled(idleFill); }
    void OnEnable();
    void Update();

private:
    static inline float sharedIdle = 0;
};

// Draws nothing, and still takes hits.
class NonDrawingGraphic : public NonDrawing {};

// Its components run only while its screen is shown.
class ViewComponentDisabler : public ElementBase {
public:
    List<Ref<Component>> _components;

    void OnEnableInit() override;
    void OnDisableInit() override;
};
