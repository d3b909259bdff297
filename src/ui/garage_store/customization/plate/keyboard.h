// Writing a short text with the keys of the desk, or with mouse and pad on keys on the screen.
#pragma once

#include "engine/ui/rect_transform.h"

class Button;

// The keys on the screen. While it is open, those of the desk write into it too.
class TouchScreenKeyboard : public ScreenComponent {
public:
    enum class Status { Visible, Done, Canceled, LostFocus };

    std::string letters;  // it has a key for each
    Ref<Button> keyTemplate;
    Ref<Transform> keys;

    std::string text;
    Status status = Status::Canceled;

    void Open(std::string first, int limit);
    void Close();
    float TopEdge() const;  // pixels above the foot of the screen; 0 while it is closed
    void Type(const std::string& typed);
    void Erase();
    void TypeBlank() { Type(" "); }
    void Cancel() { status = Status::Canceled; }

    void Update();
    void OnDisable() { Close(); }

private:
    void MakeKeys();

    int characterLimit = 0;
    bool isOpen = false;
};

// Lets only some characters through, and makes capitals of letters that are allowed only so.
class TouchScreenKeyboardController : public Object {
public:
    Event<std::string> OnTextUpdated;
    Event<> OnTextAccepted, OnKeyboardCancelled;

    void OpenKeyboard(const Ref<TouchScreenKeyboard>& keys, std::set<char32_t> allowed, std::string text, int limit);
    void UpdateKeyboard();  // in each frame
    void CloseKeyboard();
    const std::string& GetText() const { return keyboardText; }
    bool ValidateCharacter(char32_t typed) const { return FilterCharacter(typed) != 0; }
    char32_t FilterCharacter(char32_t typed) const;  // 0: it is refused

private:
    void ProcessKeyboardInput();

    Ref<TouchScreenKeyboard> keyboard;
    std::string keyboardText;
    std::set<char32_t> allowedCharactersList;  // empty: all
};

char32_t CapitalOf(char32_t letter);
