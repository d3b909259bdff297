// How hard a race is, and how strong a car it asks for.
#pragma once

#include "engine/objects/component.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"

class DynamicDifficulty;
class Graphic;
class Label;
class Race_SO_Base;
class RaceCategoryListHolder_SO;

// A word, and one to four lit dots.
class DifficultyUI : public Component {
public:
    Ref<Label> difficultyText;  // may be empty
    List<Ref<Graphic>> difficultyImages;
    List<Ref<Label>> vpTextsToColor;
    Color dimColor{0.341f, 0.341f, 0.341f, 1};

    void Init(Difficulty difficulty);
    void SetDifficultyImage(Difficulty difficulty);
    void SetDifficultyText(Difficulty difficulty);
    void ShowDots(bool shown);
};

// The vehicle points with which a race is of normal difficulty.
class RecommendedVPUI : public Component {
public:
    Ref<Label> recommendedVpText;

    void Init(const Ref<DynamicDifficulty>& difficulty, const Ref<RaceCategoryListHolder_SO>& series, CarClass carClass,
              const Ref<Race_SO_Base>& race);
};
