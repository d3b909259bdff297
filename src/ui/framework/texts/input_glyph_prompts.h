// Texts that name a key: "<inputaction> Skip".
#pragma once

#include "engine/core.h"
#include "foundation/events/subscriptions.h"

class Label;

// How each binding is written, for keys and for pads: the content's "InputGlyphStyles".
class InputGlyphStyles : public DataAsset {
public:
    using Styles = OrderedMap<std::string, std::string>;  // markup by binding: "Player/Reset Car"
    Styles keyboard, gamepad;

    // The text with that markup for every "<inputaction>"; nothing when the binding has none.
    static std::optional<std::string> Fill(const std::string& text, const std::string& binding, bool useGamepad);
};

// For one kind of device.
class InputGlyphTextPromptStatic : public Component {
public:
    Ref<Label> textComponent;  // empty: that of its own object
    bool useGamepad = false;
    std::string actionPath;
    std::string originalText;
    Event<> onTextUpdated;

    void UpdateDisplayedSprites(bool raiseEvent = true);
    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }

private:
    Subscriptions subscriptions{this};
};

// For the device that was used last.
class InputGlyphTextPrompt : public InputGlyphTextPromptStatic {
public:
    void Update();
};

// Beside a prompt: each {[KEY]} in its text becomes the translation of that key.
class InputGlyphTextPromptLocalize : public Component {
public:
    void OnEnable();
    void OnDisable();

private:
    void OnTextUpdated();
    Ref<InputGlyphTextPromptStatic> _iTextPrompt;
};
