#include "ui/framework/pop_ups/simple_pop_ups.h"

#include "engine/services/platform_player.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/string_helper.h"

using namespace Quenbrel;

DESCRIBE(InfoPopUp) {}
DESCRIBE(YesNoPopUp) {}
DESCRIBE(EmptyBlockingPopUp) {}
DESCRIBE(FetchingPopUp) {}
DESCRIBE(AppStateSuccessPopUp) {
    FIELD(platformNameText);
    FIELD(platformLoginDetailText);
    FIELD(platformLoginImage);
    FIELD(successSprite);
    FIELD(failSprite);
    FIELD(signInButton);
}

namespace {
void Write(const PopUp& window, const std::string& header, const std::string& message) {
    window.labels[0]->SetText(header);
    window.labels[1]->SetText(message);
}
}  // namespace

void InfoPopUp::FirstInit() {
    PopUpBase::FirstInit();
    uIPopup->buttons[0]->OnClick += Bind<&PopUpBase::HideWithEvent>(this);
}

void InfoPopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    Write(*uIPopup, Data()->header, Data()->message);
}

void InfoPopUp::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    const auto closed = std::exchange(Data()->OnPopupClose, nullptr);
    if (closed && popUpReference->IsDestroyed) closed();  // not when it only ends with the game
}

YesNoPopUpData::YesNoPopUpData(std::function<void()> onYes, const std::string& messageKey, const std::string& headerKey)
    : onYesButtonClicked(std::move(onYes)),
      messageLocalize(LocalizationHelper::GetTranslation(messageKey)),
      headerLocalize(LocalizationHelper::GetTranslation(headerKey)) {}

Ref<YesNoPopUpData> YesNoPopUpData::GetInstanceWithLocalize(std::function<void()> onYes, std::string message,
                                                            std::string header) {
    Ref<YesNoPopUpData> made = New<YesNoPopUpData>(std::move(onYes), "", "");
    made->messageLocalize = std::move(message);
    made->headerLocalize = std::move(header);
    return made;
}

void YesNoPopUp::FirstInit() {
    PopUpBase::FirstInit();
    uIPopup->buttons[0]->OnClick += Bind<&YesNoPopUp::OnYes>(this);
}

void YesNoPopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    std::string& header = Data()->headerLocalize;
    if (header.empty()) header = LocalizationHelper::GetTranslation("ATTENTION");
    Write(*uIPopup, header, Data()->messageLocalize);
}

void YesNoPopUp::OnYes() {
    HideWithEvent();
    if (const auto& yes = Data()->onYesButtonClicked) yes();
}

void AppStateSuccessPopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    SetUI();
    signInButton->OnClick += +[] { Common::EventManager::TryAuthenticateNativeSocialPlatform(); };
    subscriptions.Add(Common::EventManager::OnAuthenticateNativeSocialPlatform, Bind<&AppStateSuccessPopUp::SetUI>(this));
}

void AppStateSuccessPopUp::OnDisableInit() {
    PopUpBase::OnDisableInit();
    subscriptions.Clear();
    signInButton->OnClick.Clear();
}

void AppStateSuccessPopUp::SetUI() {
    const bool signedIn = PlatformPlayer::Get().IsSignedIn();
    auto translate = [](const char* key) {
        return LocalizationHelper::GetTranslation(key, {{"X", StringHelper::PlatformSocialName}});
    };
    platformNameText->SetText(translate("PLATFORM_LOGIN_HEADER"));
    platformLoginDetailText->SetText(translate(signedIn ? "PLATFORM_LOGIN_SUCCESS_DESC" : "PLATFORM_LOGIN_FAIL_DESC"));
    platformLoginImage->SetSprite(signedIn ? successSprite : failSprite);
    signInButton->object->SetActive(!signedIn);
}
