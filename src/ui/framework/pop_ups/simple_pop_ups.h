// Windows with a title, a text and a button or two. The hub has shorthands for them (core/ui_events.h).
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class Button;
class Label;
class Picture;
class Sprite;

class InfoPopUpData : public Object {
public:
    InfoPopUpData(std::string header, std::string message, std::function<void()> onClose = {})
        : header(std::move(header)), message(std::move(message)), OnPopupClose(std::move(onClose)) {}

    std::string header, message;
    std::function<void()> OnPopupClose;  // runs when it is gone, however it was closed
};

// Its PopUp names two labels, header and message, and the button that closes it.
class InfoPopUp : public PopUpOf<InfoPopUpData> {
public:
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDestroyInit() override;
};

class YesNoPopUpData : public Object {
public:
    YesNoPopUpData(std::function<void()> onYes, const std::string& messageKey, const std::string& headerKey);
    static Ref<YesNoPopUpData> GetInstanceWithLocalize(std::function<void()> onYes, std::string message, std::string header);

    std::function<void()> onYesButtonClicked;
    std::string messageLocalize, headerLocalize;  // translated
};

// The same; its first button says yes.
class YesNoPopUp : public PopUpOf<YesNoPopUpData> {
public:
    void FirstInit() override;
    void OnEnableInit() override;

private:
    void OnYes();
};

// They only keep the player from touching anything.
class EmptyBlockingPopUp : public PopUpBase {};
class FetchingPopUp : public PopUpBase {};

class AppStateSuccessPopUpData : public Object {};

// Tells whether the player is signed in to the platform.
class AppStateSuccessPopUp : public PopUpOf<AppStateSuccessPopUpData> {
public:
    Ref<Label> platformNameText, platformLoginDetailText;
    Ref<Picture> platformLoginImage;
    Ref<Sprite> successSprite, failSprite;
    Ref<Button> signInButton;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void SetUI();

    Subscriptions subscriptions{this};
};
