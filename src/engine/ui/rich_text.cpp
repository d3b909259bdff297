#include "engine/ui/rich_text.h"

#include "engine/core/scratch.h"
#include "engine/text/parse.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"
#include "engine/ui/label.h"

DESCRIBE(TextSprite) {
    FIELD(name);
    FIELD(icon);
    FIELD(color);
    FIELD(size);
}
DESCRIBE(TextSprites) { FIELD(sprites); }
DESCRIBE(TextStyle) {
    FIELD(name);
    FIELD(opening);
    FIELD(closing);
}
DESCRIBE(TextStyles) { FIELD(styles); }

// --- sprites and styles ---

namespace {

template <class T>
T& Sheet(const char* name) {
    static auto& sheet = *new Ref<T>(Assets::Load<T>(name));
    if (!sheet) sheet = New<T>();
    return *sheet;
}

}  // namespace

const TextSprites& TextSprites::All() { return Sheet<TextSprites>("TextSprites"); }
int TextSprites::IndexOf(std::string_view name) const {
    auto at = std::find_if(sprites.begin(), sprites.end(), [&](const TextSprite& sprite) { return sprite.name == name; });
    return at == sprites.end() ? -1 : static_cast<int>(at - sprites.begin());
}

const TextStyle* TextStyles::Find(std::string_view name) {
    for (const TextStyle& style : Sheet<TextStyles>("TextStyles").styles)
        if (style.name == name) return &style;
    return nullptr;
}
void TextStyles::Set(const List<TextStyle>& next) {
    for (const TextStyle& style : next) {
        if (const TextStyle* known = Find(style.name)) *const_cast<TextStyle*>(known) = style;
        else Sheet<TextStyles>("TextStyles").styles.push_back(style);
    }
    Label::StylesChanged();
}

// --- reading ---

namespace {

constexpr size_t kLongestTag = 128;
constexpr int kDeepestStyle = 8;  // styles may hold styles

std::string_view Unquoted(std::string_view word) {
    if (word.size() >= 2 && (word.front() == '"' || word.front() == '\'') && word.back() == word.front())
        return word.substr(1, word.size() - 2);
    return word;
}

std::optional<Color> ColorNamed(std::string_view name) {
    static const std::map<std::string_view, Color> colors = {
        {"black", Color::Black()},       {"white", Color::White()},           {"red", {1, 0, 0, 1}},
        {"green", {0, 0.5f, 0, 1}},      {"lime", {0, 1, 0, 1}},              {"blue", {0, 0, 1, 1}},
        {"yellow", {1, 0.92f, 0.02f, 1}}, {"orange", {1, 0.5f, 0, 1}},        {"purple", {0.63f, 0.13f, 0.94f, 1}},
        {"cyan", {0, 1, 1, 1}},          {"lightblue", {0.68f, 0.85f, 0.9f, 1}}, {"grey", {0.5f, 0.5f, 0.5f, 1}},
        {"gray", {0.5f, 0.5f, 0.5f, 1}},
    };
    if (name.starts_with("#")) return Color::FromHex(name);
    auto known = colors.find(name);
    return known == colors.end() ? std::nullopt : std::optional(known->second);
}

// A number with an optional unit behind it.
struct Measure {
    float number;
    std::string_view unit;
};
std::optional<Measure> ReadMeasure(std::string_view word) {
    size_t end = word.find_first_not_of("+-.0123456789");
    if (end == word.npos) end = word.size();
    const std::optional<double> number = ParseNumber(word.substr(0, end));
    if (!number) return {};
    return Measure{static_cast<float>(*number), word.substr(end)};
}
float InEms(Measure measure) { return measure.unit == "em" ? measure.number : measure.number / 100; }

RichText Emptied(RichText&& room) {
    room.letters.clear(), room.formats.clear(), room.links.clear();
    return std::move(room);
}

class Reader {
public:
    explicit Reader(RichText&& room) : result(Emptied(std::move(room))) {}
    RichText Read(std::string_view text) {
        Add(text, 0);
        return std::move(result);
    }

private:
    // One part of the format that a tag sets, and that its end gives back.
    struct Tag {
        std::string_view name;
        bool (*set)(Reader&, LetterFormat&, std::string_view value);  // false: the tag makes no sense, and is text
        void (*restore)(LetterFormat& now, const LetterFormat& before);
    };
    template <auto Member, class V>
    static bool Set(LetterFormat& format, V value) {
        format.*Member = value;
        return true;
    }
    template <auto Member>
    static void Back(LetterFormat& now, const LetterFormat& before) { now.*Member = before.*Member; }
    static const std::array<Tag, 10>& Tags() {
        using Format = LetterFormat;
        static const std::array<Tag, 10> tags = {{
            {"b", [](Reader&, Format& to, std::string_view) { return Set<&Format::bold>(to, true); }, &Back<&Format::bold>},
            {"i", [](Reader&, Format& to, std::string_view) { return Set<&Format::slanted>(to, true); }, &Back<&Format::slanted>},
            {"u", [](Reader&, Format& to, std::string_view) { return Set<&Format::underlined>(to, true); },
             &Back<&Format::underlined>},
            {"size", &SetSize,
             [](Format& now, const Format& before) { now.size = before.size, now.sizeFactor = before.sizeFactor; }},
            {"color", &SetColor, [](Format& now, const Format& before) { now.color = before.color, now.alpha = before.alpha; }},
            {"alpha",
             [](Reader&, Format& to, std::string_view value) {
                 const auto color = Color::FromHex("000000" + std::string(value.substr(value.starts_with("#"))));
                 return color && Set<&Format::alpha>(to, color->a);
             },
             &Back<&Format::alpha>},
            {"mspace",
             [](Reader&, Format& to, std::string_view value) {
                 const auto width = ReadMeasure(value);
                 return width && Set<&Format::monospace>(to, InEms(*width));
             },
             &Back<&Format::monospace>},
            {"cspace",
             [](Reader&, Format& to, std::string_view value) {
                 const auto width = ReadMeasure(value);
                 return width && Set<&Format::spacing>(to, InEms(*width));
             },
             &Back<&Format::spacing>},
            {"link",
             [](Reader& by, Format& to, std::string_view value) {
                 by.result.links.emplace_back(value);
                 return Set<&Format::link>(to, static_cast<int>(by.result.links.size()) - 1);
             },
             &Back<&Format::link>},
            {"noparse", [](Reader& by, Format&, std::string_view) { return by.literal = true; }, [](Format&, const Format&) {}},
        }};
        return tags;
    }

    static bool SetSize(Reader&, LetterFormat& to, std::string_view value) {
        const auto size = ReadMeasure(value);
        if (!size || size->number <= 0) return false;
        if (size->unit == "%") to.size = 0, to.sizeFactor = size->number / 100;
        else if (size->unit == "em") to.size = 0, to.sizeFactor = size->number;
        else to.size = size->number, to.sizeFactor = 1;
        return true;
    }
    static bool SetColor(Reader&, LetterFormat& to, std::string_view value) {
        const auto color = ColorNamed(value);
        if (!color) return false;
        to.color = color->WithAlpha(1);
        to.alpha = color->a;
        return true;
    }

    void Add(std::string_view text, int depth) {
        for (size_t at = 0; at < text.size();) {
            if (text[at] == '<') {
                const size_t end = text.find('>', at);
                if (end != text.npos && end - at < kLongestTag && Apply(text.substr(at + 1, end - at - 1), depth)) {
                    at = end + 1;
                    continue;
                }
            }
            if (text[at] == '\r') ++at;
            else Add(NextCharacter(text, at));
        }
    }

    void Add(char32_t character, int sprite = -1, bool tinted = false) {
        if (result.formats.empty() || result.formats.back() != format) result.formats.push_back(format);
        result.letters.push_back(
            {character, static_cast<uint16_t>(result.formats.size() - 1), static_cast<int16_t>(sprite), tinted});
    }

    bool Apply(std::string_view tag, int depth) {
        if (tag.starts_with("/")) return End(tag.substr(1), depth);
        if (literal) return false;
        if (tag.starts_with("#")) return Begin("color", tag);
        const size_t nameEnd = std::min(tag.find_first_of("= "), tag.size());
        const std::string_view name = tag.substr(0, nameEnd), rest = tag.substr(nameEnd);
        if (name == "br") return Add(U'\n'), true;
        if (name == "sprite") return AddSprite(rest);
        const std::string_view value = rest.starts_with("=") ? Unquoted(rest.substr(1)) : "";
        if (name == "style") {
            const TextStyle* style = TextStyles::Find(value);
            if (depth >= kDeepestStyle) return false;
            openStyles.emplace_back(value);
            if (style) Add(std::string(style->opening), depth + 1);
            return true;
        }
        return Begin(name, value);
    }

    bool Begin(std::string_view name, std::string_view value) {
        for (const Tag& tag : Tags()) {
            if (tag.name != name) continue;
            const LetterFormat before = format;
            if (!tag.set(*this, format, value)) return false;
            open.emplace_back(&tag, before);
            return true;
        }
        return false;
    }

    bool End(std::string_view name, int depth) {
        if (literal && name != "noparse") return false;
        literal = false;
        if (name == "style") {
            if (openStyles.empty()) return true;
            const std::string style = std::move(openStyles.back());
            openStyles.pop_back();
            if (const TextStyle* known = TextStyles::Find(style); known && depth < kDeepestStyle)
                Add(std::string(known->closing), depth + 1);
            return true;
        }
        for (size_t i = open.size(); i-- > 0;) {
            if (open[i].first->name != name) continue;
            open[i].first->restore(format, open[i].second);
            open.erase(open.begin() + static_cast<ptrdiff_t>(i));
            return true;
        }
        return std::any_of(Tags().begin(), Tags().end(), [&](const Tag& tag) { return tag.name == name; });
    }

    // =4, ="Sheet" index=4 or name="up", with tint=1 behind them.
    bool AddSprite(std::string_view words) {
        int sprite = -1;
        bool tinted = false;
        while (!words.empty()) {
            const size_t begin = words.find_first_not_of(' ');
            if (begin == words.npos) break;
            words.remove_prefix(begin);
            const size_t equals = words.find('=');
            if (equals == words.npos) return false;
            const std::string_view key = words.substr(0, equals);
            words.remove_prefix(equals + 1);
            const bool quoted = words.starts_with("\"");
            const size_t end = quoted ? words.find('"', 1) : words.find(' ');
            const std::string_view value = words.substr(quoted, end == words.npos ? end : end - quoted);
            words.remove_prefix(std::min(words.size(), end == words.npos ? end : end + quoted));

            const auto number = ParseInteger<int>(value);
            if (key == "tint") tinted = number == 1;
            else if (key == "name") sprite = TextSprites::All().IndexOf(value);
            else if (key == "index" || (key.empty() && number)) sprite = number.value_or(-1);
            else if (key.empty() && sprite < 0) sprite = TextSprites::All().IndexOf(value);
        }
        if (sprite < 0 || sprite >= TextSprites::All().sprites.Count()) return false;
        Add(U'\uFFFC', sprite, tinted);
        return true;
    }

    RichText result;
    LetterFormat format;
    Scratch<std::pair<const Tag*, LetterFormat>> open;
    std::vector<std::string> openStyles;
    bool literal = false;
};

}  // namespace

RichText RichText::Read(std::string_view text, RichText room) { return Reader(std::move(room)).Read(text); }

std::string RichText::Literally(std::string_view words) {
    return words.find('<') == words.npos ? std::string(words) : "<noparse>" + Replace(words, "</", "<\u200B/") + "</noparse>";
}

RichText RichText::Plain(std::string_view text, RichText room) {
    RichText plain = Emptied(std::move(room));
    plain.formats.emplace_back();
    for (size_t at = 0; at < text.size();) plain.letters.push_back({NextCharacter(text, at), 0});
    return plain;
}
