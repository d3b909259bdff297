#include "ui/framework/texts/input_glyph_prompts.h"

#include "engine/input/device.h"
#include "engine/text/words.h"
#include "engine/ui/label.h"
#include "foundation/helpers/localization_helper.h"

DESCRIBE(InputGlyphStyles) {
    FIELD(keyboard);
    FIELD(gamepad);
}
DESCRIBE(InputGlyphTextPromptStatic) {
    FIELD(textComponent).MayBeEmpty();
    FIELD(useGamepad);
    FIELD(actionPath);
    FIELD(originalText);
}
DESCRIBE(InputGlyphTextPrompt) {}
DESCRIBE(InputGlyphTextPromptLocalize) {}

// A word of one letter is a key.
static std::string OnPlayersKeyboard(const std::string& markup) {
    List<std::string> words = Split(markup, " ");
    for (std::string& word : words)
        if (word.size() == 1) word = InputDevices::KeyCap(word[0]);
    return Join(words, " ");
}

std::optional<std::string> InputGlyphStyles::Fill(const std::string& text, const std::string& binding, bool useGamepad) {
    const Ref<InputGlyphStyles> all = Assets::Load<InputGlyphStyles>("InputGlyphStyles");
    const std::string* markup = (useGamepad ? all->gamepad : all->keyboard).Find(binding);
    if (!markup) return std::nullopt;
    return Replace(text, "<inputaction>", useGamepad ? *markup : OnPlayersKeyboard(*markup));
}

void InputGlyphTextPromptStatic::OnEnable() {
    UpdateDisplayedSprites();
    subscriptions.Add(InputDevices::OnKeyCapsChanged, [this] { UpdateDisplayedSprites(); });
}

void InputGlyphTextPromptStatic::UpdateDisplayedSprites(bool raiseEvent) {
    if (originalText.empty()) return;
    const std::optional<std::string> text = InputGlyphStyles::Fill(originalText, actionPath, useGamepad);
    if (!text) return;
    if (!textComponent) textComponent = Get<Label>();
    if (textComponent) textComponent->SetText(*text);
    if (raiseEvent) onTextUpdated();
}

void InputGlyphTextPrompt::Update() {
    const bool isPad = DeviceLayout::IsBasedOn(InputDevices::LastUsedLayout(), "Gamepad");
    if (std::exchange(useGamepad, isPad) != isPad) UpdateDisplayedSprites();
}

void InputGlyphTextPromptLocalize::OnEnable() {
    _iTextPrompt = Get<InputGlyphTextPromptStatic>();
    _iTextPrompt->onTextUpdated += Bind<&InputGlyphTextPromptLocalize::OnTextUpdated>(this);
    OnTextUpdated();  // the prompt may have been enabled first
}

void InputGlyphTextPromptLocalize::OnDisable() {
    if (_iTextPrompt) _iTextPrompt->onTextUpdated -= Bind<&InputGlyphTextPromptLocalize::OnTextUpdated>(this);
}

void InputGlyphTextPromptLocalize::OnTextUpdated() {
    if (!_iTextPrompt->textComponent) return;
    std::string text = _iTextPrompt->textComponent->Text();
    for (size_t open = text.find("{["); open != text.npos; open = text.find("{[", open)) {
        const size_t close = text.find("]}", open);
        if (close == text.npos) break;
        const std::string translation = LocalizationHelper::GetTranslation(text.substr(open + 2, close - open - 2));
        text.replace(open, close + 2 - open, translation);
        open += translation.size();
    }
    _iTextPrompt->textComponent->SetText(text);
}
