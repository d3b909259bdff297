#pragma once

#include "engine/ui/rect_transform.h"

class Canvas;
class Picture;
class Sprite;

// Shows its sprites in turn, also while the game stands still.
class UISpriteFlipbook : public ScreenComponent, public RectListener {
public:
    Ref<Picture> image;
    List<Ref<Sprite>> frames;
    float framesPerSecond = 8;

    void OnEnable();
    void Update();
    void OnParentChanged() override;

private:
    Ref<Canvas> ownerCanvas;
    int shownFrame = -1;
};
