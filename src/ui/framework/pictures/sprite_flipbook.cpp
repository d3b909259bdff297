/*
 * Derives the frame from the unscaled clock, not from a counter of its own.
 */
#include "ui/framework/pictures/sprite_flipbook.h"

#include "engine/ui/canvas.h"
#include "engine/ui/picture.h"
#include "engine/ui/sprite.h"

DESCRIBE(UISpriteFlipbook) {
    FIELD(image);
    FIELD(frames);
    FIELD(framesPerSecond);
}

void UISpriteFlipbook::OnEnable() {
    OnParentChanged();
    // Matches no frame, so the Update below sets a sprite at once.
    shownFrame = -1;
    Update();
}

void UISpriteFlipbook::OnParentChanged() { ownerCanvas = GetInParents<Canvas>(true); }

void UISpriteFlipbook::Update() {
    if (frames.empty() || (ownerCanvas && !ownerCanvas->IsEnabled())) return;
    // At 8 frames a second with 10 frames, 1.5 s gives 12, hence frame 2.
    const int frame = ToInt(Time::UnscaledNow() * framesPerSecond) % frames.Count();
    if (std::exchange(shownFrame, frame) != frame) image->SetSprite(frames[frame]);
}
