/*
 * Colours a row of dots and the vehicle point labels by a race's difficulty, and works out how
 * many points a car should have for a race. DifficultyUI::Init sets both the picture and the word,
 * and either can also be set alone. RecommendedVPUI asks DynamicDifficulty for a target level,
 * takes off the offset of a normal race and shows what is left as points.
 */
#include "ui/race/menu/panels/difficulty_ui.h"

#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "career/progression/dynamic_difficulty.h"
#include "engine/ui/label.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"

DESCRIBE(DifficultyUI) {
    FIELD(difficultyText).MayBeEmpty();
    FIELD(difficultyImages);
    FIELD(vpTextsToColor);
    FIELD(dimColor);
}
DESCRIBE(RecommendedVPUI) { FIELD(recommendedVpText); }

void DifficultyUI::Init(Difficulty difficulty) {
    SetDifficultyImage(difficulty);
    SetDifficultyText(difficulty);
}

void DifficultyUI::SetDifficultyImage(Difficulty difficulty) {
    // The enum's value is both the colour's index and the last lit dot: a value of 1 lights dots 0
    // and 1 and dims the rest. LOCKED lights them all in its own colour.
    const int step = static_cast<int>(difficulty);
    const Color color = UIElementsConstantsHolder_SO::Instance()->GetDifficultyColor(step);
    for (const auto& text : vpTextsToColor) text->SetColor(color);
    for (int i = 0; i < difficultyImages.Count(); ++i)
        difficultyImages[i]->SetColor(i <= step || difficulty == Difficulty::LOCKED ? color : dimColor);
}

void DifficultyUI::SetDifficultyText(Difficulty difficulty) {
    if (!difficultyText) return;
    // The enumerator's name is the translation key, so renaming one loses its text.
    difficultyText->SetText(difficulty == Difficulty::LOCKED ? "" : LocalizationHelper::GetTranslation(EnumName(difficulty)));
}

void DifficultyUI::ShowDots(bool shown) {
    for (const auto& dot : difficultyImages) dot->SetEnabled(shown);
}

void RecommendedVPUI::Init(const Ref<DynamicDifficulty>& difficulty, const Ref<RaceCategoryListHolder_SO>& series,
                           CarClass carClass, const Ref<Race_SO_Base>& race) {
    if (!race) return recommendedVpText->SetText("");
    // The casts keep the fraction: raceIndex 3 of 12 races gives 0.25, and the last one, 11, about
    // 0.92.
    const float progress = static_cast<float>(race->raceIndex) / static_cast<float>(series->RaceCount());
    const DifficultyValue target = difficulty->GetTargetAverageUpgradeLevel(progress, carClass, 0, series, race->GameMode());
    const float offset = RaceConstants_SO::Instance()->GetDifficultyValue(race->GameMode(), carClass, Difficulty::NORMAL);
    const DifficultyValue recommended{carClass, target.GetAvgUpgradeValueForClass(carClass) - offset};
    // Rounds up, so 412.2 points show as 413.
    recommendedVpText->SetText(std::to_string(ToInt(std::ceil(recommended.GetTargetVP()))));
}
