#include "ui/race/menu/panels/bottom_panel.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/constants/race_constants.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "race/objectives/race_resolvers.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"

DESCRIBE(RaceCategoryProgressUI) {
    FIELD(progressText);
    FIELD(progressSlider);
}
DESCRIBE(RaceSelectionBottomPanelUI) {
    FIELD(useGameModeDetail);
    FIELD(categoryNameText);
    FIELD(categoryIconSpriteUIAddressedAtlas);
    FIELD(chapterNameText).MayBeEmpty();
    FIELD(chapterNoText).MayBeEmpty();
    FIELD(categoryObjectiveDetailText).MayBeEmpty();
    FIELD(infoText).MayBeEmpty();
    FIELD(bgImage).MayBeEmpty();
    FIELD(bgImageAddressedSetter).MayBeEmpty();
    FIELD(raceCategoryProgressUI).MayBeEmpty();
    FIELD(cornerIcons);
}

void RaceCategoryProgressUI::Init(const RaceCategoryListHolder_SO& series) {
    const int done = series.GetProgressCursorIndex(), all = series.RaceCount();
    progressText->SetText(Format("{0}/{1}", done, all));
    progressSlider->SetFillAmount(all > 0 ? static_cast<float>(done) / static_cast<float>(all) : 0);
}

void RaceSelectionBottomPanelUI::Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) {
    RaceCategoryUIComponent::Init(series, shown);
    if (!series) return;
    const CategoryDetail& detail = RaceConstants_SO::Instance()->categoryDetailDict.At(series->raceCategory);
    SetChapter(LocalizationHelper::GetTranslation(detail.categoryNameKey));
    const RaceModeIdentity* mode = useGameModeDetail && race ? RaceModeIdentityResolver::Resolve(race) : nullptr;
    if (useGameModeDetail && !mode) return;

    categoryNameText->SetText(LocalizationHelper::GetTranslation(mode ? mode->nameKey : detail.categoryNameKey));
    categoryIconSpriteUIAddressedAtlas->Init(mode ? mode->iconBigProvider : detail.categoryIconProvider);
    if (categoryObjectiveDetailText)
        categoryObjectiveDetailText->SetText(LocalizationHelper::GetTranslation(detail.categoryObjectiveDetailKey));
    if (infoText) infoText->SetText(LocalizationHelper::GetTranslation(mode ? mode->infoKey : detail.categoryInfoKey));
    if (raceCategoryProgressUI) {
        raceCategoryProgressUI->object->SetActive(series->isProgressable);
        raceCategoryProgressUI->Init(*series);
    }
    for (const auto& icon : cornerIcons) icon->Init(detail.categoryCornerIconProvider);
}

void RaceSelectionBottomPanelUI::SetChapter(const std::string& categoryName) {
    const Ref<ChapterHolder_SO> chapter =
        AllRaceListHolders_SO::Instance()->allChaptersHolder->GetChapterHolderByCategory(raceCategoryListHolderSo);
    const bool isMain = chapter && raceCategoryListHolderSo.Id() == chapter->chapterRaceCategoryList.Id();
    if (chapterNameText) {
        chapterNameText->object->SetActive(static_cast<bool>(chapter));
        if (chapter) chapterNameText->SetText(chapter->chapterUIDetailData.LocalizedName());
    }
    if (chapterNoText) {
        chapterNoText->object->SetActive(isMain || useGameModeDetail);
        const std::string number = isMain ? std::to_string(chapter->chapterUIDetailData.number) : "";
        chapterNoText->SetText(isMain ? LocalizationHelper::GetTranslation(ChapterIndexKey, {{"X", number}}) : categoryName);
    }
    if (bgImage)
        bgImage->SetColor(chapter ? chapter->chapterUIDetailData.bgColor
                                  : UIElementsConstantsHolder_SO::Instance()->defaultChapterBgColor);
}

void RaceSelectionBottomPanelUI::OnEnableInit() {
    RaceCategoryUIComponent::OnEnableInit();
    if (bgImageAddressedSetter) bgImageAddressedSetter->OnEnableInit();
}

void RaceSelectionBottomPanelUI::OnDisableInit() {
    RaceCategoryUIComponent::OnDisableInit();
    categoryIconSpriteUIAddressedAtlas->ReleaseAddressed();
    if (bgImageAddressedSetter) bgImageAddressedSetter->OnDisableInit();
    for (const auto& icon : cornerIcons) icon->ReleaseAddressed();
}
