// Who decides about sizes and places on the screen.
//
// Sources tell how large an object would like to be: texts, images, layout groups, and layout elements that overrule them.
// Controllers set sizes: groups those of their children, fitters that of their own object. Once a frame, before the
// picture, whatever has changed is measured from below and arranged from above, first across and then down.
#pragma once

#include "engine/ui/rect_transform.h"

struct LayoutSize {
    float minimum = -1, preferred = -1, flexible = -1;  // -1: no say in it
};

class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    virtual void Measure(Axis) {}                 // the children have been measured; across before down
    virtual LayoutSize WantedSize(Axis axis) const = 0;
    virtual int LayoutPriority() const { return 0; }  // the highest one that has a say decides
};

class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void Arrange(Axis axis) = 0;
    virtual bool ArrangesChildren() const { return true; }
};

class Layout {
public:
    // Sizes below and on this object may change: its layout is done anew before the picture.
    static void Changed(RectTransform& rect);
    // At once, for all below too.
    static void RebuildNow(RectTransform& rect);
    // Everything that has changed; the frame does it.
    static void Update();

    // What the sources of an object make of it, never negative.
    static float MinimumSize(const RectTransform& rect, Axis axis);
    static float PreferredSize(const RectTransform& rect, Axis axis);
    static float FlexibleSize(const RectTransform& rect, Axis axis);

private:
    friend class RectTransform;
    static void WatchSize(RectTransform& rect);
    static void TellSizes();
    static void Rebuild(RectTransform& root);
};
