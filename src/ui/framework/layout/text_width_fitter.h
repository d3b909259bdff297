#pragma once

#include "engine/ui/layout.h"

// Makes its object as wide as the text of its label, up to a limit.
class TextContentSizeFitterWithMaximumWidth : public ScreenComponent, public LayoutController {
public:
    float maxWidth = 200;  // units

    void Arrange(Axis axis) override;
    bool ArrangesChildren() const override { return false; }
    void OnEnable() { Layout::Changed(Place()); }
    void OnDisable() { Layout::Changed(Place()); }
};
