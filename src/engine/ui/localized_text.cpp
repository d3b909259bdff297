/*
 * Writes the translation of a term, with its values filled in and the suffix behind it, into the
 * label on the same object. Setters only store while the component is off; OnEnable shows the
 * result and listens for language changes until OnDisable.
 */
#include "engine/ui/localized_text.h"

#include "engine/text/translations.h"
#include "engine/ui/label.h"

DESCRIBE(LocalizedText) {
    Property("term", &LocalizedText::Term, &LocalizedText::SetTerm);
    Property("suffix", &LocalizedText::Suffix, &LocalizedText::SetSuffix);
}

void LocalizedText::SetTerm(std::string next) {
    term = std::move(next);
    if (IsActiveAndEnabled()) Show();
}
void LocalizedText::SetSuffix(std::string next) {
    suffix = std::move(next);
    if (IsActiveAndEnabled()) Show();
}
void LocalizedText::SetValue(const std::string& name, std::string value) {
    values[name] = std::move(value);
    if (IsActiveAndEnabled()) Show();
}

void LocalizedText::OnEnable() {
    Translations::OnLanguageChanged += Bind<&LocalizedText::Show>(this);
    Show();
}
void LocalizedText::OnDisable() { Translations::OnLanguageChanged -= Bind<&LocalizedText::Show>(this); }

void LocalizedText::Show() {
    if (!Translations::Has(term)) return;
    std::vector<Translations::Value> all;
    for (const auto& [name, value] : values) all.emplace_back(name, value);
    // The suffix is added after the filling, so places written in it are not replaced.
    if (const Ref<Label> label = Get<Label>()) label->SetText(Translations::Fill(Translations::Of(term), all) + suffix);
}
