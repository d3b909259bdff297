#include "roads/signs/electronic_road_sign.h"

#include "engine/text/words.h"

DESCRIBE(ElectronicRoadSignScript) {
    FIELD(screenDisplayTime);
    FIELD(delayBetweenScreens);
    FIELD(bakedMessage);
    Property("messageText", &Self::MessageText, &Self::SetMessageText);
}

namespace {

// As they stand in the picture, sixteen in a row from the top left.
constexpr std::string_view kGlyphs = " ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789!$^()-+=<>?,./:'*_\"#;[]{}%&";
constexpr size_t kGlyphsInARow = 16;
constexpr float kGlyphWidth = 1.f / kGlyphsInARow, kGlyphHeight = 45.f / 512, kGlyphMargin = 0.001f;
constexpr size_t kLineLength = ElectronicRoadSignScript::kColumns, kCells = kLineLength * ElectronicRoadSignScript::kRows;
constexpr char kForeignLetter = '~';  // takes a cell, and shows nothing

List<CellCorners> CellsOf(std::string_view letters) {
    List<CellCorners> cells;
    for (const char letter : letters) {
        const size_t glyph = kGlyphs.find(letter) == kGlyphs.npos ? 0 : kGlyphs.find(letter);
        const float left = static_cast<float>(glyph % kGlyphsInARow) * kGlyphWidth + kGlyphMargin;
        const float top = 1 - static_cast<float>(glyph / kGlyphsInARow) * kGlyphHeight + kGlyphMargin;
        cells.push_back(CellAt(left, top, left + kGlyphWidth, top - kGlyphHeight));
    }
    return cells;
}

// One byte for each letter.
std::string InCapitals(std::string_view text) {
    std::string capitals;
    for (const unsigned char byte : text) {
        if (byte < 0x80) capitals += byte == '\n' ? '|' : static_cast<char>(std::toupper(byte));
        else if (byte >= 0xC0) capitals += kForeignLetter;
    }
    return capitals;
}

}  // namespace

SignKind& ElectronicRoadSignScript::Shared() {
    [[clang::no_destroy]] static SignKind kind = [] {
        SignKind made{"ElectronicRoadSign"};
        for (float cell = 0; cell < kCells; ++cell) made.markers.push_back(CellAt(0.02f * cell, 1, 0.02f * cell + 0.01f, 0.995f));
        return made;
    }();
    return kind;
}

List<std::string> ElectronicRoadSignScript::ParseText(std::string_view text) {
    List<std::string> lines;
    for (const std::string& paragraph : Split(InCapitals(text), "|")) {
        bool closed = true;
        for (const std::string& piece : Split(paragraph, " ")) {
            std::string_view word = Trim(piece);
            for (; word.size() > kLineLength; word.remove_prefix(kLineLength)) lines.emplace_back(word.substr(0, kLineLength));
            if (closed || (!word.empty() && lines.back().size() + 1 + word.size() > kLineLength)) lines.emplace_back(word);
            else lines.back() += " " + std::string(word);
            closed = false;
        }
    }
    for (std::string& line : lines) {
        line = std::string(Trim(line));
        line.insert(0, (kLineLength - line.size()) / 2, ' ');
        line.resize(kLineLength, ' ');
    }
    return lines;
}

void ElectronicRoadSignScript::SetMessageText(const std::string& text) {
    if (std::exchange(messageText, text) != text) Changed();
}

std::string ElectronicRoadSignScript::LettersOfScreen() const {
    std::string letters;
    for (int line = screen * kRows; line < std::min((screen + 1) * kRows, lines.Count()) && !blanked; ++line)
        letters += lines[line];
    letters.resize(kCells, ' ');
    return letters;
}

void ElectronicRoadSignScript::Apply() {
    lines = ParseText(messageText);
    screen = 0;
    blanked = false;
    timer = screenDisplayTime;
    if (IsAnimated()) ShowMoving(CellsOf(LettersOfScreen()));
    else ShowStill(LettersOfScreen(), CellsOf(LettersOfScreen()));
}

void ElectronicRoadSignScript::Update() {
    if (!IsAnimated() || !HasRunOut(timer)) return;
    blanked = !blanked && delayBetweenScreens > 0;
    timer = blanked ? delayBetweenScreens : screenDisplayTime;
    if (!blanked) screen = (screen + 1) * kRows < lines.Count() ? screen + 1 : 0;
    ShowMoving(CellsOf(LettersOfScreen()));
}
