#include "engine/ui/text_field.h"

#include "engine/text/utf8.h"
#include "engine/time/clock.h"
#include "engine/ui/focus.h"

DESCRIBE_ENUM(TextField::Characters, Any, Whole, Decimal, Name, Secret);
DESCRIBE(TextField) {
    FIELD(takes);
    FIELD(characterLimit);
    FIELD(label);
    FIELD(placeholder).MayBeEmpty();
    FIELD(caret).MayBeEmpty();
    Property("text", &TextField::Text, &TextField::SetTextSilently);
    Field("onChanged", &TextField::OnChanged);
    Field("onSubmitted", &TextField::OnSubmitted);
    Field("onEndEdit", &TextField::OnEndEdit);
}

namespace {

constexpr double kBlink = 0.5;       // seconds
constexpr float kCaretWidth = 1.5f;  // units

std::string Joined(const std::u32string& characters) {
    std::string text;
    for (char32_t character : characters) AddCharacter(text, character);
    return text;
}

}  // namespace

// --- the text ---

void TextField::Set(std::string next, bool tell) {
    if (characterLimit > 0) next = Utf16Prefix(next, characterLimit);
    if (std::exchange(text, std::move(next)) == text) return;
    at = std::min(at, static_cast<int>(ToCharacters(text).size()));
    ShowText();
    if (tell) OnChanged(text);
}

bool TextField::Accepts(char32_t character) const {
    if (character < ' ' || character == 0x7f) return false;
    const bool digit = character >= '0' && character <= '9';
    switch (takes) {
        case Characters::Whole: return digit || (character == '-' && at == 0);
        case Characters::Decimal:
            return digit || (character == '-' && at == 0) || (character == '.' && text.find('.') == text.npos);
        case Characters::Name:
            return character > 127 || std::isalnum(static_cast<int>(character)) ||
                   std::strchr(" _-.", static_cast<int>(character));
        default: return true;
    }
}

void TextField::Type(const std::string& typed) {
    if (typed.empty()) return;
    if (std::exchange(allSelected, false)) Erase(0, INT_MAX);
    for (char32_t character : ToCharacters(typed)) {
        if (!Accepts(character)) continue;
        std::u32string characters = ToCharacters(text);
        characters.insert(characters.begin() + at, character);
        std::string next = Joined(characters);
        if (characterLimit > 0 && Utf16Length(next) > characterLimit) break;
        ++at;
        Set(std::move(next), true);
    }
}

void TextField::Erase(int from, int to) {
    std::u32string characters = ToCharacters(text);
    from = std::max(from, 0), to = std::min(to, static_cast<int>(characters.size()));
    if (from >= to) return;
    characters.erase(static_cast<size_t>(from), static_cast<size_t>(to - from));
    at = from;
    Set(Joined(characters), true);
}

void TextField::Press(UiKey key) {
    const int length = static_cast<int>(ToCharacters(text).size());
    const bool all = std::exchange(allSelected, key == UiKey::SelectAll && length > 0);
    caretSince = Time::UnscaledNow();
    switch (key) {
        case UiKey::Left: at = all ? 0 : std::max(0, at - 1); break;
        case UiKey::Right: at = all ? length : std::min(length, at + 1); break;
        case UiKey::Home: at = 0; break;
        case UiKey::End: at = length; break;
        case UiKey::Backspace: all ? Erase(0, length) : Erase(at - 1, at); break;
        case UiKey::Delete: all ? Erase(0, length) : Erase(at, at + 1); break;
        case UiKey::Enter:
            OnSubmitted(text);
            return EndEdit();
        case UiKey::SelectAll: at = length; break;
    }
    ShowText();
}

// --- the focus ---

void TextField::OnEnable() {
    Selectable::OnEnable();
    ShowText();
}
void TextField::Edit() {
    if (editing || !IsInteractable()) return;
    Focus::Set(this);
    editing = UiInput::Now().wantsText = true;
    caretSince = Time::UnscaledNow();
    at = static_cast<int>(ToCharacters(text).size());
    ShowText();
    ShowState();
}
void TextField::EndEdit() {
    if (!std::exchange(editing, false)) return;
    UiInput::Now().wantsText = allSelected = false;
    ShowText();
    ShowState();
    OnEndEdit(text);
}

void TextField::OnPointerClick(PointerEvent& event) {
    Edit();
    if (!editing) return;
    allSelected = false;
    at = std::min(label->LetterAt(label->Place().FromScreen(event.position)), static_cast<int>(ToCharacters(text).size()));
    caretSince = Time::UnscaledNow();
    ShowText();
}

void TextField::Update() {
    if (!editing) return;
    const UiInput input = UiInput::Now();
    Type(input.typed);
    for (UiKey key : input.keys)
        if (editing) Press(key);
    if (caret && editing) caret->SetShown(allSelected || std::fmod(Time::UnscaledNow() - caretSince, 2 * kBlink) < kBlink);
}

void TextField::ShowText() {
    if (!label) return;
    label->SetHasTags(false);
    std::string shown = text;
    if (takes == Characters::Secret) {
        shown.clear();
        for (size_t i = 0; i < ToCharacters(text).size(); ++i) shown += "•";
    }
    label->SetText(shown);
    if (placeholder) placeholder->SetShown(text.empty());
    if (caret) caret->object->SetActive(editing);
    if (!editing || !caret) return;

    // A long text moves so far to the left that the caret is seen.
    RectTransform& place = label->Place();
    const float room = place.ParentRect() ? place.ParentRect()->Size().x : 0;
    place.SetAnchoredPosition({0, place.AnchoredPosition().y});
    const Vector2 letter = label->PlaceOf(at);
    const float beyond = std::max(0.f, letter.x - place.GetRect().x + place.OffsetMin().x - room + 2);
    place.SetAnchoredPosition({-beyond, place.AnchoredPosition().y});
    const Vector2 first = allSelected ? label->PlaceOf(0) : letter;
    caret->Place().SetSize(Axis::Horizontal, std::max(kCaretWidth, letter.x - first.x));
    caret->SetTint(Color::White().WithAlpha(allSelected ? 0.35f : 1.f));
    caret->Place().SetPivot({0, 0.5f});
    caret->Place().SetLocalPosition(place.LocalPosition() + Vector3{first.x, first.y, 0});
}
