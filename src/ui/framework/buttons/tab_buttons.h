// Tabs, and the colours that tell which one is chosen.
#pragma once

#include "engine/ui/ui_name.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Button;
class Graphic;
class Sprite;
class Toggle;
class View;
enum class ViewBehavior;

// A bar with a button for each of several views. The one whose view is shown is lit, and cannot be pressed.
class TabButtons : public ElementBase {
public:
    struct Tab {
        UiName view;
        Ref<Button> button;
    };
    List<Tab> viewButtons;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void DealWithCurrentView();
    void OnViewShow(View& view, ViewBehavior behavior);
    static void SetButtonProperties(Button& button, bool isActive);

    Subscriptions subscriptions{this};
};

// Beside the button of a tab; it may have several.
class TabButtonColorExtention : public Component {
public:
    Ref<Graphic> text, image;  // either may be empty
    Color normalImageColor, selectedImageColor;
    Color normalTextColor, selectedTextColor;

    void SetNormalColor() { Paint(normalTextColor, normalImageColor); }
    void SetSelectedColor() { Paint(selectedTextColor, selectedImageColor); }

private:
    void Paint(Color ofText, Color ofImage);
};

// Beside a toggle: colours something by whether it is on.
class ToggleColor : public Component {
public:
    Color normalColor, selectedColor;

    void Start();
    void SetColor(bool isOn);

protected:
    virtual Graphic& Colored() const = 0;
};

class TabButtonColorAndImageExtention : public ToggleColor {
public:
    Ref<Graphic> text;

protected:
    Graphic& Colored() const override { return *text; }
};

class TabButtonColorAndImageExtentionNoTextExtraImage : public ToggleColor {
public:
    Ref<Graphic> extraImage;

protected:
    Graphic& Colored() const override { return *extraImage; }
};

struct SpriteArrayHolder {
    List<Ref<Sprite>> SpriteArray;
};
