#pragma once

#include "engine/events/stored_event.h"
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"

// A line of text that the player writes.
class TextField : public Selectable, public PointerClickHandler {
public:
    enum class Characters { Any, Whole, Decimal, Name, Secret };  // Name: letters, digits, spaces and "_-."; Secret: shown as dots

    Ref<Label> label;                 // shows the text
    Ref<Graphic> placeholder;         // is seen while there is none
    Ref<Graphic> caret;               // where the next letter goes, or below all that is selected; beside the label
    Characters takes = Characters::Any;
    int characterLimit = 0;           // 16-bit units; 0: none
    StoredEvent<const std::string&> OnChanged;
    StoredEvent<const std::string&> OnSubmitted;  // Enter, which also ends the editing
    StoredEvent<const std::string&> OnEndEdit;    // however it has ended

    const std::string& Text() const { return text; }
    void SetText(std::string next) { Set(std::move(next), true); }
    void SetTextSilently(std::string next) { Set(std::move(next), false); }
    // Keys write from a click on it, or Enter while it has the focus, until the next Enter.
    void Edit();
    void EndEdit();

    void OnEnable();
    void Update();
    void OnBlur() override { EndEdit(); }
    void OnSubmit() override { Edit(); }
    void OnPointerClick(PointerEvent& event) override;

protected:
    bool IsBusy() const override { return editing; }

private:
    void Set(std::string next, bool tell);
    void Type(const std::string& typed);
    void Press(UiKey key);
    void Erase(int from, int to);
    bool Accepts(char32_t character) const;
    void ShowText();

    std::string text;
    int at = 0;                       // characters before the caret
    bool editing = false;
    bool allSelected = false;         // the next letter replaces the text
    double caretSince = 0;
};
