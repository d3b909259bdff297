DESCRIBE(CustomizationItemTextColorUI) { FIELD(colorImage); }
DESCRIBE(CustomizationItemTextUI) { FIELD(textUI); }
DESCRIBE(CustomizationItemAddressedImageUI) { FIELD(spriteUIAddressedAtlas); }

void CustomizationItemTextColorUI::Init(const Ref<CustomizationItem>& item) {
    colorImage->SetColor(item->PropertiesAs<ColorCustomizationItemProperties>()->GetColor());
}

void CustomizationItemTextUI::Init(const Ref<CustomizationItem>& item) {
    textUI->SetText(item->PropertiesAs<ChangeTextCustomizationItemProperties>()->plateText);
}

void CustomizationItemAddressedImageUI::Init(const Ref<CustomizationItem>& item) {
    assetReferenceAtlasedSprite = item->customizationItemProperties->ThumbnailImage();
}

void CustomizationItemAddressedImageUI::OnEnableInit() {
    CustomizationItemUIBase::OnEnableInit();
    spriteUIAddressedAtlas->Init(assetReferenceAtlasedSprite);
}

void CustomizationItemAddressedImageUI::OnDisableInit() {
    CustomizationItemUIBase::OnDisableInit();
    spriteUIAddressedAtlas->ReleaseAddressed();
}
