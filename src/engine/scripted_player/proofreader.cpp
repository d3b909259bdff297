// The step "proofread": every text on the screen must be whole, in its place, clear of the others, and in words.
#include <regex>

#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/platform/window.h"
#include "engine/scripted_player/eyes.h"
#include "engine/scripted_player/script.h"
#include "engine/text/translations.h"
#include "engine/ui/hud_marker_system.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/mask.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/views/pop_up.h"

namespace {

constexpr float kSettleSeconds = 0.8f;  // for things to come in
constexpr float kLeeway = 1.5f;         // units by which a text may pass its rectangle
constexpr float kLetterHeight = 0.55f;  // ems that a line surely covers

struct SeenText {
    Ref<Label> label;
    Rect onScreen;  // pixels
};

bool Encloses(Rect outer, Rect inner, float leeway) {
    return inner.x >= outer.x - leeway && inner.Right() <= outer.Right() + leeway && inner.y >= outer.y - leeway &&
           inner.Top() <= outer.Top() + leeway;
}

Rect WholeScreen() { return {0, 0, static_cast<float>(Window::Width()), static_cast<float>(Window::Height())}; }

Rect ToScreen(const Transform& space, Rect rect) {
    const Vector3 low = space.ToWorld({rect.x, rect.y, 0}), high = space.ToWorld({rect.Right(), rect.Top(), 0});
    return {std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x), std::abs(high.y - low.y)};
}

// What its letters cover, in its own space.
Rect InkOf(const Label& label) {
    Vector2 low = label.PlaceOf(0), high = low;
    for (int letter = 1; letter <= label.LetterCount(); ++letter) {
        const Vector2 at = label.PlaceOf(letter);
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    const float height = kLetterHeight * (label.SmallestSize() > 0 ? label.SmallestSize() : label.Size());
    return {low.x, low.y - height / 2, high.x - low.x, high.y - low.y + height};
}

bool IsScrolledAway(const SeenText& text) {
    const Ref<ScrollView> list = text.label->GetInParents<ScrollView>();
    const Ref<Mask> mask = text.label->GetInParents<Mask>();
    const RectTransform* window = list ? &list->Viewport() : mask ? &mask->Place() : nullptr;
    return window && !Encloses(ToScreen(*window, window->GetRect()), text.onScreen, 0);
}

// One that swells for a moment, or follows a car, may pass over others.
bool IsOnTheMove(const Label& label) {
    if (label.transform->LocalScale() != Vector3::One()) return true;
    const Ref<HudMarkerSystem> markers = label.GetInParents<HudMarkerSystem>();
    return markers && (label.transform->IsChildOf(markers->onScreen.Get()) || label.transform->IsChildOf(markers->offScreen.Get()));
}

// Those of the topmost pop-up, when there is one.
List<SeenText> SeenTexts() {
    const List<Ref<PopUp>> popUps = PopUps::Visible();
    List<SeenText> texts;
    for (const Ref<Label>& label : popUps.empty() ? Scenes::FindAll<Label>() : popUps.back()->GetAllInChildren<Label>()) {
        if (!Eyes::Sees(*label) || !label->IsShown() || label->GetColor().a == 0 || IsOnTheMove(*label)) continue;
        const SeenText text{label, ToScreen(*label->transform, InkOf(*label))};
        if (text.onScreen.height > 0 && text.onScreen.Overlaps(WholeScreen()) && !IsScrolledAway(text)) texts.push_back(text);
    }
    return texts;
}

bool IsCutShort(const Label& label) {
    const int count = label.LetterCount();
    return label.Cuts() && count > 0 && label.PlaceOf(count - 1) == label.PlaceOf(count);
}

bool SplitsAWord(const Label& label) {
    if (!label.Wraps() || !label.HasTags()) return false;  // a file's path may break anywhere
    const RichText text = RichText::Read(label.Text());
    const auto isInWord = [&](int letter) { return text.letters[letter].character >= U'A'; };
    for (int letter = 1; letter < label.LetterCount(); ++letter)
        if (isInWord(letter - 1) && isInWord(letter) && label.PlaceOf(letter).y != label.PlaceOf(letter - 1).y) return true;
    return false;
}

// Empty when all is well.
std::string FaultOf(const SeenText& text, const List<SeenText>& all) {
    static const std::regex kRaw(R"([A-Z]_[A-Z]|^[A-Z ]{4,}/[A-Z ]{4,}$|\{.*\}|<inputaction>)");
    const Label& label = *text.label;
    if (const auto term = label.Get<LocalizedText>(); term && !term->Term().empty() && !Translations::Has(term->Term()))
        return "lacks the text " + term->Term();
    if (label.LetterCount() == 0) return {};
    if (std::regex_search(label.Text(), kRaw)) return "is not in words";
    if (IsCutShort(label)) return "is cut short";
    if (SplitsAWord(label)) return "has a word on two lines";
    if (!Encloses(label.GetRect(), InkOf(label), kLeeway)) return "is larger than its place";
    if (!Encloses(WholeScreen(), text.onScreen, 0)) return "leaves the screen";
    for (const SeenText& other : all)
        if (&other < &text && other.label->LetterCount() > 0 && other.onScreen.Overlaps(text.onScreen))
            return "runs into \"" + other.label->Text() + "\"";
    return {};
}

Routine Proofread(ScriptStep& step) {
    co_await RealSeconds(kSettleSeconds);
    co_await Eyes::TakePicture(step.Text() + ".png");
    const List<SeenText> texts = SeenTexts();
    for (const SeenText& text : texts)
        if (const std::string fault = FaultOf(text, texts); !fault.empty())
            LogError(Format("Proofreading {0}: \"{1}\" {2} ({3})", step.Text(), text.label->Text(), fault, Eyes::PathOf(*text.label)));
}

const ScriptStep::Kind proofreadStep("proofread", Proofread);

}  // namespace
