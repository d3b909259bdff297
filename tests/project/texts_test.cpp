// The game is complete in both of its languages.
#include "engine/assets/content.h"
#include "engine/text/translations.h"
#include "support/engine_test.h"

namespace {

std::map<std::string, std::string> TextsIn(std::string_view language) {
    std::map<std::string, std::string> all;
    for (const std::string& path : Assets::Files(".texts")) {
        const auto file = LoadContentFile(path).As<TranslatedTexts>();
        if (file->language != language || path.find("/tests/content/") != path.npos) continue;
        for (const auto& [key, text] : file->texts) all[key] = text;
    }
    return all;
}

std::set<std::string> PlacesOfValues(const std::string& text) {
    std::set<std::string> places;
    for (size_t at = text.find("{["); at != text.npos; at = text.find("{[", at + 1))
        places.insert(text.substr(at, text.find("]}", at) - at));
    return places;
}

TEST_F(EngineTest, EachEnglishTextHasATurkishOneWithTheSameValues) {
    auto turkish = TextsIn("Turkish");
    for (const auto& [key, english] : TextsIn("English")) {
        const auto translated = turkish.extract(key);
        if (translated) EXPECT_EQ(PlacesOfValues(translated.mapped()), PlacesOfValues(english)) << key;
        else ADD_FAILURE() << "No Turkish text for \"" << key << "\": \"" << english << '"';
    }
    EXPECT_THAT(turkish, testing::IsEmpty()) << "These have no English text";
}

}  // namespace
