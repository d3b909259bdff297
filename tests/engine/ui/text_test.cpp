#include "engine/text/translations.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/rich_text.h"
#include "interface.h"

namespace {

using TextTest = InterfaceTest;

// The letters, each sprite as its number, and {...} around what the format of a letter differs in from the first one.
std::string Shown(const RichText& text) {
    std::string shown;
    for (const RichText::Letter& letter : text.letters)
        shown += letter.sprite >= 0 ? std::to_string(letter.sprite) : std::string(1, static_cast<char>(letter.character));
    return shown;
}

TEST_F(TextTest, ReadsTagsAndLeavesWhatIsNone) {
    const std::pair<const char*, const char*> cases[] = {
        {"<sprite=4> 12", "4 12"},
        {"<sprite=8 tint=1><sprite name=\"ic_up\">", "81"},
        {"a < b > c <unknown> <>", "a < b > c <unknown> <>"},
        {"<b>a</b><br>c</i>", "a\nc"},
        {"<noparse><color=red></noparse><color=red>x", "<color=red>x"},
        {"<sprite=99><color=nonsense>", "<sprite=99><color=nonsense>"},
        {"5 <", "5 <"},
    };
    for (const auto& [text, shown] : cases) EXPECT_EQ(Shown(RichText::Read(text)), shown) << text;

    const RichText text = RichText::Read("<mspace=0.6em>1<size=70%>2<color=#FF000080>3</color>4</size><#00FF00>5");
    auto format = [&](size_t at) { return text.formats[text.letters[at].format]; };
    EXPECT_FLOAT_EQ(format(0).monospace, 0.6f);
    EXPECT_FLOAT_EQ(format(1).sizeFactor, 0.7f);
    EXPECT_EQ(format(2).color, (Color{1, 0, 0, 1}));
    EXPECT_NEAR(format(2).alpha, 0.5f, 0.01f);
    EXPECT_EQ(format(3).color, std::nullopt);
    EXPECT_EQ(format(4).sizeFactor, 1);
    EXPECT_FLOAT_EQ(format(4).monospace, 0.6f);  // never closed
}

TEST_F(TextTest, StylesCanBeReplacedWhileTheyAreShown) {
    TextStyles::Set({{"Key", "<b>[", "]</b>"}});
    Ref<Label> label = Place<Label>({0, 0, 400, 50});
    label->SetText("Press <style=\"Key\">W</style>");
    const float before = label->PreferredSize().x;
    EXPECT_EQ(label->LetterCount(), 9);
    TextStyles::Set({{"Key", "", ""}});
    EXPECT_EQ(label->LetterCount(), 7);
    EXPECT_LT(label->PreferredSize().x, before);
}

TEST_F(TextTest, BreaksCutsAndShrinksToItsRectangle) {
    Ref<Label> label = Place<Label>({0, 0, 200, 30});
    label->SetText("Win against four rivals on the coast road");
    const float whole = label->PreferredWidth(label->Text());
    EXPECT_GT(whole, 200);
    EXPECT_LE(label->PreferredSize(200).x, whole);
    label->SetWraps(true);
    EXPECT_LE(label->PreferredSize(200).x, 200);
    EXPECT_GT(label->PreferredSize(200).y, 50);
    label->SetWraps(false);
    label->SetCuts(true);
    EXPECT_LT(label->PlaceOf(label->LetterCount()).x, 200.1f);
    label->SetCuts(false);
    label->SetSmallestSize(5);
    EXPECT_LT(label->PlaceOf(label->LetterCount()).x, 200.1f);
}

TEST_F(TextTest, FindsTheLinkUnderAPoint) {
    Ref<Label> label = Place<Label>({100, 100, 400, 50});
    label->SetText("See <link=\"terms\">our terms</link>");
    RunFrames();
    EXPECT_EQ(label->LinkAt({110, 125}), "");
    EXPECT_EQ(label->LinkAt({100 + label->PreferredWidth("See o"), 125}), "terms");
}

TEST_F(TextTest, ALocalizedTextFollowsItsTermItsValuesAndTheLanguage) {
    Ref<Label> label = Place<Label>({0, 0, 400, 50});
    label->SetText("Own");
    Ref<LocalizedText> text = label->object->Add<LocalizedText>();
    text->SetTerm("NO SUCH TEXT");
    EXPECT_EQ(label->Text(), "Own");
    text->SetTerm("TEST/LAPS");
    text->SetValue("DONE", "3");
    text->SetSuffix("!");
    EXPECT_EQ(label->Text(), "Lap 3!");
    Translations::SetLanguage("Turkish");
    EXPECT_EQ(label->Text(), "3. tur!");
    Translations::SetLanguage("English");
}

TEST_F(TextTest, TurkishCapitalsDotTheIOfTurkishWordsAndNotThatOfNames) {
    EXPECT_EQ(Translations::InCapitals(U"Wick bitir"), U"WICK BITIR");
    Translations::SetLanguage("Turkish");
    EXPECT_EQ(Translations::InCapitals(U"Wick: nitro, lideri"), U"WICK: NİTRO, LİDERİ");
    EXPECT_EQ(Translations::InCapitals(U"Nimbar, Sister Cinder, Şahin"), U"NIMBAR, SISTER CINDER, ŞAHİN");
    EXPECT_EQ(Translations::OfName("FRAME NAME", "Gold"), "Altın");
    EXPECT_EQ(Translations::OfName("FRAME NAME", "Unheard of"), "Unheard of");
    Translations::SetLanguage("English");
}

}  // namespace
