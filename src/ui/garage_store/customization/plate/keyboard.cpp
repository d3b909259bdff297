/*
 * Collects text from desk keys and screen keys, and passes on only the characters that are
 * allowed. The keyboard gathers raw text and a status; the controller compares that text with its
 * own filtered copy in each update, writes the filtered one back and raises events. Open must come
 * before updates, and a controller that was closed ignores them.
 */
#include "ui/garage_store/customization/plate/keyboard.h"

#include "engine/text/utf8.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer_input.h"

DESCRIBE(TouchScreenKeyboard) {
    FIELD(letters);
    FIELD(keyTemplate);
    FIELD(keys);
    Operation("Erase", &Self::Erase);
    Operation("TypeBlank", &Self::TypeBlank);
    Operation("Cancel", &Self::Cancel);
}

// If a letter's capital consists of several characters, only the first is returned.
char32_t CapitalOf(char32_t letter) {
    std::string text;
    AddCharacter(text, letter);
    return ToCharacters(ToUpper(text)).front();
}

void TouchScreenKeyboard::Open(std::string first, int limit) {
    if (keys->ChildCount() == 0) MakeKeys();
    text = std::move(first);
    characterLimit = limit;
    // A status left from the last use would end the new one at its first update.
    status = Status::Visible;
    isOpen = UiInput::Now().wantsText = true;
}

void TouchScreenKeyboard::Close() {
    // Closing twice, or closing what was never opened, leaves wantsText untouched.
    if (std::exchange(isOpen, false)) UiInput::Now().wantsText = false;
}

void TouchScreenKeyboard::MakeKeys() {
    for (const char letter : letters) {
        const std::string written(1, letter);
        const Ref<Button> key = Clone(keyTemplate, keys.Get());
        key->object->name = "Key " + written;
        key->GetInChildren<Label>()->SetText(written);
        // The handler keeps its own copy of the text, since written ends with this pass of the
        // loop.
        key->OnClick += {this, [this, written] { Type(written); }};
    }
}

float TouchScreenKeyboard::TopEdge() const { return isOpen ? Place().WorldCorners()[1].y : 0; }

// The limit counts UTF-16 units. With a limit of 8, "ABCDEFG" and a typed "HI" give "ABCDEFGH".
void TouchScreenKeyboard::Type(const std::string& typed) { text = std::string(Utf16Prefix(text + typed, characterLimit)); }

void TouchScreenKeyboard::Erase() { text = std::string(Utf16Prefix(text, std::max(Utf16Length(text) - 1, 0))); }

void TouchScreenKeyboard::Update() {
    if (!isOpen) return;
    // Letters go in before the keys are handled, so a Backspace of the same frame erases the
    // newest letter.
    Type(UiInput::Now().typed);
    for (const UiKey key : UiInput::Now().keys) {
        if (key == UiKey::Backspace) Erase();
        if (key == UiKey::Enter) status = Status::Done;
    }
}

void TouchScreenKeyboardController::OpenKeyboard(const Ref<TouchScreenKeyboard>& keys, std::set<char32_t> allowed,
                                                 std::string text, int limit) {
    keyboard = keys;
    allowedCharactersList = std::move(allowed);
    keyboardText = std::move(text);
    keyboard->Open(keyboardText, limit);
    OnTextUpdated(keyboardText);
}

void TouchScreenKeyboardController::CloseKeyboard() {
    if (keyboard) std::exchange(keyboard, nullptr)->Close();
}

void TouchScreenKeyboardController::UpdateKeyboard() {
    if (!keyboard) return;
    // The text is taken over before the status is read, so letters typed in the frame of Enter are
    // still accepted.
    ProcessKeyboardInput();
    if (keyboard->status == TouchScreenKeyboard::Status::Done) OnTextAccepted();
    else if (keyboard->status != TouchScreenKeyboard::Status::Visible) OnKeyboardCancelled();
}

// The text only grows and shrinks at its end.
void TouchScreenKeyboardController::ProcessKeyboardInput() {
    if (keyboard->text == keyboardText) return;
    const std::u32string typed = ToCharacters(keyboard->text);
    const size_t known = ToCharacters(keyboardText).size();
    if (typed.size() < known) keyboardText = keyboard->text;
    // Only what lies beyond the known text is checked. If capitals alone are allowed, "AB" grown
    // to "ABc?" becomes "ABC": c is raised and the question mark is dropped.
    for (size_t i = known; i < typed.size(); ++i)
        if (ValidateCharacter(typed[i])) AddCharacter(keyboardText, FilterCharacter(typed[i]));
    // Without this the refused characters would stay in the keyboard's text and be counted against
    // its limit.
    keyboard->text = keyboardText;
    OnTextUpdated(keyboardText);
}

char32_t TouchScreenKeyboardController::FilterCharacter(char32_t typed) const {
    if (allowedCharactersList.empty() || allowedCharactersList.contains(typed)) return typed;
    const char32_t capital = CapitalOf(typed);
    return allowedCharactersList.contains(capital) ? capital : 0;
}
