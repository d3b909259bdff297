DESCRIBE(TextContentSizeFitterWithMaximumWidth) { FIELD(maxWidth); }

void TextContentSizeFitterWithMaximumWidth::Arrange(Axis axis) {
    if (axis == Axis::Horizontal) Place().SetSize(axis, std::min(Get<Label>()->PreferredSize().x, maxWidth));
}
