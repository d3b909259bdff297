/*
 * Keeps a target percentage apart from the shown one, which follows it each update at a fixed
 * rate.
 */
#include "ui/framework/loading/progressor.h"

#include "engine/time/clock.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"

DESCRIBE(Progressor) {
    FIELD(fill);
    FIELD(percentText).MayBeEmpty();
    FIELD(speed);
}

void Progressor::SetValue(float percent, bool instantly) {
    value = Clamp(percent, 0, 100);
    if (!instantly) return;
    shown = value;
    Draw();
}

void Progressor::Update() {
    if (shown == value) return;
    shown = MoveTowards(shown, value, speed * Time::UnscaledDelta());
    Draw();
}

void Progressor::Draw() {
    // The fill runs from 0 to 1, so 45 percent becomes 0.45.
    fill->SetFillAmount(shown / 100);
    // The cast drops the fraction: 99.9 still reads 99%.
    if (percentText) percentText->SetText(std::to_string(static_cast<int>(shown)) + "%");
}
