#pragma once

#include "ui/framework/buttons/button_states.h"
#include "ui/framework/core/element_base.h"

class Button;
class Canvas;
class Font;
class Label;
class TouchScreenKeyboard;
class TouchScreenKeyboardController;

// The player writes his own plate, which costs nothing, and sees each letter on the car. Accepting or cancelling leads Back.
class PlateEditableTextController : public ElementBase {
public:
    static constexpr int kMostLetters = 8;

    Ref<Font> plateValidFontAsset;  // its capitals and signs can be written
    Ref<TouchScreenKeyboard> keyboard;
    Ref<Button> doneButton;   // may be empty
    float doneButtonGap = 8;  // units above the keyboard
    Ref<Label> wordText;      // may be empty

    void OnEnableInit() override;
    void OnDisableInit() override;
    void Update();

private:
    void StartKeyboard();
    void CloseKeyboard();
    void CancelKeyboard();
    void PreviewWord(std::string word);
    void EvaluateWord();
    void SaveWord(const std::string& word);
    static void ApplyLastSavedCustomization();
    void SetTypingLayout(bool typing);
    void PlaceDoneButton();

    Ref<TouchScreenKeyboardController> touchScreenKeyboardController;  // while he types
    std::set<char32_t> allowedCharacters;
    std::string keyboardText;
    List<Ref<Canvas>> hiddenCanvases;
};

class PlateTextEditLockableButton : public LockableButtonBehaviour {
public:
    bool IsUnlocked() const override { return true; }
};
