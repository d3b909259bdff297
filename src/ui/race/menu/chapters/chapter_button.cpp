#include "ui/race/menu/chapters/chapter_button.h"

#include "career/catalogue/all_race_list_holders.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/toggle.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/texts/percent_text.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(ChapterButton) {
    FIELD(chapterIndex);
    FIELD(chapterNameText);
    FIELD(chapterIconSpriteUIAddressedAtlas).MayBeEmpty();
    FIELD(selectionIconSpriteUIAddressedAtlasAddressedSetter).MayBeEmpty();
    FIELD(chapterIndexParams).MayBeEmpty();
    FIELD(progressText).MayBeEmpty();
    FIELD(checkGo).MayBeEmpty();
    FIELD(lockGo).MayBeEmpty();
    FIELD(completedDimGraphics);
    FIELD(completedAlpha);
}

Ref<ChapterHolder_SO> ChapterButton::Chapter() const {
    const List<Ref<ChapterHolder_SO>>& all = AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos;
    return chapterIndex < all.Count() ? all[chapterIndex] : nullptr;
}

bool ChapterButton::IsUnlocked() const { return Chapter()->chapterRaceCategoryList->IsUnlocked; }

void ChapterButton::OnEnableInit() {
    object->SetActive(static_cast<bool>(Chapter()));
    if (!Chapter()) return;
    ToggleButton::OnEnableInit();
    const ChapterUIDetailData& detail = Chapter()->chapterUIDetailData;
    chapterNameText->SetText(detail.LocalizedName());
    if (chapterIndexParams) chapterIndexParams->SetValue("X", std::to_string(detail.number));
    if (chapterIconSpriteUIAddressedAtlas) chapterIconSpriteUIAddressedAtlas->Init(detail.icon);
    if (const auto& selection = selectionIconSpriteUIAddressedAtlasAddressedSetter) selection->OnEnableInit();
    SetProgress();
}

void ChapterButton::OnDisableInit() {
    if (!Enabled) return;
    ToggleButton::OnDisableInit();
    if (chapterIconSpriteUIAddressedAtlas) chapterIconSpriteUIAddressedAtlas->ReleaseAddressed();
    if (const auto& selection = selectionIconSpriteUIAddressedAtlasAddressedSetter) selection->OnDisableInit();
}

void ChapterButton::OnValueChanged(bool on) {
    ToggleButton::OnValueChanged(on);
    if (!IsUnlocked()) Toggle()->SetOnSilently(false);
    else if (on) RaceSelection::Chapter().SetValue(Chapter());
}

ChapterButton::StoryProgress ChapterButton::GetStoryProgress() const {
    const auto& story = Chapter()->chapterRaceCategoryList;
    if (!story) return {};
    return {std::min(story->GetProgressCursorIndex(), story->RaceCount()), story->RaceCount()};
}

void ChapterButton::SetProgress() {
    const auto [done, total] = GetStoryProgress();
    const bool completed = total > 0 && done == total;
    if (progressText) {
        const int percent = total > 0 ? ToInt(RoundHalfEven(100.0 * done / total)) : 0;
        progressText->SetText(PercentText(percent));
        progressText->object->SetActive(!completed && IsUnlocked());
    }
    if (checkGo) checkGo->SetActive(completed);
    if (lockGo) lockGo->SetActive(!IsUnlocked());
    for (const auto& graphic : completedDimGraphics) graphic->SetAlpha(completed || !IsUnlocked() ? completedAlpha : 1);
    Toggle()->SetInteractable(IsUnlocked());
}
