// Where the player is: the chapter, the series or the kind of race, and how far he has got in it.
#pragma once

#include "ui/race/menu/race_category_ui_component.h"

class Graphic;
class Label;
class Picture;
class SpriteUIAddressedAtlas;
class SpriteUIAddressedAtlasAddressedSetter;

// "3/8", and a bar.
class RaceCategoryProgressUI : public ElementBase {
public:
    Ref<Label> progressText;
    Ref<Picture> progressSlider;  // a filled one

    void Init(const RaceCategoryListHolder_SO& series);
};

// Only the name and the icon must be there.
class RaceSelectionBottomPanelUI : public RaceCategoryUIComponent {
public:
    static constexpr const char* ChapterIndexKey = "CHAPTER_INDEX";

    bool useGameModeDetail = false;  // name and icon are those of the race's mode, not of the series
    Ref<Label> categoryNameText;
    Ref<SpriteUIAddressedAtlas> categoryIconSpriteUIAddressedAtlas;
    Ref<Label> chapterNameText;
    Ref<Label> chapterNoText;  // "Chapter 2" for a main series, else the name of the series
    Ref<Label> categoryObjectiveDetailText;
    Ref<Label> infoText;   // what the series or the mode is about
    Ref<Graphic> bgImage;  // in the chapter's colour
    Ref<SpriteUIAddressedAtlasAddressedSetter> bgImageAddressedSetter;
    Ref<RaceCategoryProgressUI> raceCategoryProgressUI;
    List<Ref<SpriteUIAddressedAtlas>> cornerIcons;

    void Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void SetChapter(const std::string& categoryName);
};
