DESCRIBE(ScrollRectAreaExtender) { FIELD(scrollRect); }
