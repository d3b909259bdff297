#include "ui/framework/layout/text_width_fitter.h"

#include "engine/ui/label.h"

DESCRIBE(TextContentSizeFitterWithMaximumWidth) { FIELD(maxWidth); }

void TextContentSizeFitterWithMaximumWidth::Arrange(Axis axis) {
    if (axis == Axis::Horizontal) Place().SetSize(axis, std::min(Get<Label>()->PreferredSize().x, maxWidth));
}
