#include "ui/framework/loading/loading_pop_up_info.h"

#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"

DESCRIBE(LoadingPopupInfo) {
    FIELD(backgroundImage);
    FIELD(messageText);
    FIELD(tipKeys);
}

void LoadingPopupInfo::LoadNext() {
    const List<std::string>& addresses = UIElementsConstantsHolder_SO::Instance()->loadingBackgroundList;
    if (next) next->Release();
    next = addresses.empty() ? nullptr : Assets::LoadByAddress<Sprite>(addresses[imageIndex % addresses.size()]);
    ++imageIndex;
}

void LoadingPopupInfo::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (!next) LoadNext();
    const Ref<Sprite> picture = next ? next->Result<Sprite>() : nullptr;
    backgroundImage->SetSprite(picture);
    backgroundImage->SetEnabled(static_cast<bool>(picture));
    if (picture) activeImageIndex = imageIndex - 1;
    if (!tipKeys.empty()) SetInfoValues(LocalizationHelper::GetTranslation(tipKeys[(imageIndex - 1) % tipKeys.size()]));
}

void LoadingPopupInfo::OnDisableInit() {
    ElementBase::OnDisableInit();
    LoadNext();
}

void LoadingPopupInfo::SetInfoValues(std::string message) { messageText->SetText(std::move(message)); }
