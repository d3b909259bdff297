DESCRIBE(UISpriteFlipbook) {
    Field("image", &UISpriteFlipbook::image);
    Field("frames", &UISpriteFlipbook::frames);
    Field("framesPerSecond", &UISpriteFlipbook::framesPerSecond);
}

void UISpriteFlipbook::OnEnable() {
    OnParentChanged();
    shownFrame = -1;
    Update();
}

void UISpriteFlipbook::OnParentChanged() { ownerCanvas = GetInParents<Canvas>(true); }

void UISpriteFlipbook::Update() {
    if (frames.empty() || (ownerCanvas && !ownerCanvas->IsEnabled())) return;
    const int frame = ToInt(Time::UnscaledNow() * framesPerSecond) % frames.Count();
    if (std::exchange(shownFrame, frame) != frame) image->SetSprite(frames[frame]);
}
