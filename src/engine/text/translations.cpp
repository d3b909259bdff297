/*
 * Holds the texts of all languages and finds them by key, falling back to English. The first use
 * of AllTexts loads every .texts file into one State and picks the language; after that the texts
 * stay as they are, and only the chosen language and the gathered words change. Fill puts values
 * into a text. InCapitals uses the words of the current language to tell its own words from names.
 */
#include "engine/text/translations.h"

#include "engine/assets/content.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "engine/storage/preferences.h"
#include "engine/text/culture.h"
#include "engine/text/utf8.h"

DESCRIBE(TranslatedTexts) {
    FIELD(language);
    FIELD(texts);
}

namespace {

constexpr std::string_view kChosen = "language";  // in the preferences
const std::string kFirstLanguage = "English";

// Found without making a string of the key.
struct HashOfKey : std::hash<std::string_view> {
    using is_transparent = void;
};
using Texts = std::unordered_map<std::string, std::string, HashOfKey, std::equal_to<>>;

// Made once, on the first call of AllTexts, and shared by everything here.
struct State {
    List<std::string> languages;
    std::map<std::string, Texts> texts;
    std::string language;
    std::map<std::string, std::set<std::u32string>> words;  // of each language's texts, in capitals; gathered on first need

    State() {
        for (const std::string& path : Assets::Files(".texts")) {
            Ref<TranslatedTexts> file = LoadContentFile(path).As<TranslatedTexts>();
            if (!languages.Contains(file->language)) languages.push_back(file->language);
            Texts& known = texts[file->language];
            // The first file to bring a key wins; a later one with the same key and language only
            // causes a warning.
            for (const auto& [key, text] : file->texts)
                if (!known.emplace(key, text).second) LogWarning(path + ": the text \"" + key + "\" stood elsewhere before");
        }
        if (languages.empty()) throw std::runtime_error("the content has no texts");
        language = languages.Contains(kFirstLanguage) ? kFirstLanguage : languages[0];
        // The last match wins, so the player's choice goes before the device's language, and both
        // before the default set above. A language without texts is passed over.
        for (std::string wanted : {std::string(Culture::Named(Device::Get().Language()).language), Preferences::GetText(kChosen)})
            if (languages.Contains(wanted)) language = wanted;
    }
};

State& AllTexts() {
    static State state;
    return state;
}

// Looks in the current language, then in English. The result points into the State and stays
// valid, since no text is changed or removed after loading.
const std::string* Find(std::string_view key) {
    for (const std::string* language : {&std::as_const(AllTexts().language), &kFirstLanguage}) {
        // Where there are no English texts, this adds an empty table for them, and the search
        // simply finds nothing. Languages() does not list it.
        const Texts& texts = AllTexts().texts[*language];
        if (const auto found = texts.find(key); found != texts.end()) return &found->second;
    }
    return nullptr;
}

bool IsPlain(std::u32string_view word) {
    return std::ranges::all_of(word, [](char32_t character) { return character < 0x80; });
}

// The apostrophe holds a name and its ending together.
bool IsPartOfWord(char32_t character) {
    constexpr char32_t kFirstAccented = 0xC0, kLastLatin = 0x24F;
    if (character >= kFirstAccented) return character <= kLastLatin;
    // std::isalpha is defined only for values of an unsigned char, so the range is checked first.
    return character == '\'' || (character < 0x80 && std::isalpha(static_cast<int>(character)));
}

// Calls back with each word, and with each character between them.
template <class Visit>
void ForEachWord(std::u32string_view text, Visit visit) {
    while (!text.empty()) {
        // A character that belongs to no word has length 0 here; taking at least 1 hands it over
        // alone and keeps the loop moving. "Go, Al" comes as "Go", ",", " " and "Al".
        const size_t length = std::max<size_t>(1, std::ranges::find_if_not(text, IsPartOfWord) - text.begin());
        visit(text.substr(0, length));
        text.remove_prefix(length);
    }
}

std::u32string CapitalsOf(std::u32string_view word, const Culture& culture) {
    std::u32string capitals;
    for (const char32_t character : word) {
        std::string one;
        AddCharacter(one, character);
        const std::u32string upper = ToCharacters(ToUpper(one, culture));
        // A letter whose capital is not exactly one character stays as it is. The result is
        // therefore as long as the word, which InCapitals needs.
        capitals += upper.size() == 1 ? upper[0] : character;
    }
    return capitals;
}

// Gathered once for each language and then kept, so the culture must be that of the current
// language: a different one on a later call would change nothing.
const std::set<std::u32string>& WordsOfLanguage(const Culture& culture) {
    State& all = AllTexts();
    const auto [words, isNew] = all.words.try_emplace(all.language);
    if (isNew)
        for (const auto& [key, text] : all.texts[all.language])
            ForEachWord(ToCharacters(text), [&](std::u32string_view word) { words->second.insert(CapitalsOf(word, culture)); });
    return words->second;
}

}  // namespace

// Writes the capitals over the text while ForEachWord still walks through it. That works because
// each piece is replaced by one of equal length, and only after it was read.
std::u32string Translations::InCapitals(std::u32string text) {
    const Culture& culture = Culture::Named(Language());
    auto to = text.begin();
    ForEachWord(text, [&](std::u32string_view word) {
        const std::u32string own = CapitalsOf(word, culture);
        // Only a plain word whose capitals are no longer plain can be a name. In Turkish "Wick"
        // becomes "WİCK"; if no text has that word, it is written "WICK" instead. The set of words
        // comes last in the condition, so it is not gathered for languages where this never
        // happens.
        const bool isName = IsPlain(word) && !IsPlain(own) && !WordsOfLanguage(culture).contains(own);
        to = std::ranges::copy(isName ? CapitalsOf(word, Culture::Invariant()) : own, to).out;
    });
    return text;
}

std::string Translations::Of(std::string_view key) {
    const std::string* text = Find(key);
    return text ? *text : std::string();
}

std::string Translations::OfName(std::string_view group, const std::string& name) {
    const std::string* text = Find(std::string(group) + '/' + name);
    return text ? *text : name;
}

// Also true when only English has the key, or when its text is empty, which Of does not tell from
// a missing key.
bool Translations::Has(std::string_view key) { return Find(key); }
const List<std::string>& Translations::Languages() { return AllTexts().languages; }
const std::string& Translations::Language() { return AllTexts().language; }

Event<> Translations::OnLanguageChanged;

void Translations::SetLanguage(const std::string& name) {
    if (!AllTexts().languages.Contains(name)) throw std::invalid_argument("there are no texts in \"" + name + "\"");
    // The new language is in place before the event, so that listeners who ask for texts already
    // get it. The event also comes when the language was the current one before.
    AllTexts().language = name;
    Preferences::SetText(kChosen, name);
    OnLanguageChanged();
}

// Walks from place to place and copies what lies between. "{[DONE]} of {[ALL]} laps" with DONE as
// 2 and ALL as 5 becomes "2 of 5 laps". Values are not searched for places themselves, as only the
// rest of the text is looked through.
std::string Translations::Fill(std::string_view text, std::span<const Value> values) {
    for (size_t i = 0; i < values.size(); ++i)
        for (size_t other = 0; other < i; ++other)
            if (values[i].first == values[other].first)
                throw std::invalid_argument("the value \"" + std::string(values[i].first) + "\" of a text was given twice");
    std::string filled;
    while (true) {
        size_t open = text.find("{["), close = text.find("]}", open);
        // Also ends here when a place is opened but not closed; the rest is then copied as it
        // stands.
        if (close == text.npos) return filled += text;
        std::string_view name = text.substr(open + 2, close - open - 2);
        auto value = std::find_if(values.begin(), values.end(), [&](const Value& one) { return one.first == name; });
        filled += text.substr(0, open);
        filled += value == values.end() ? text.substr(open, close + 2 - open) : value->second;
        text.remove_prefix(close + 2);
    }
}
