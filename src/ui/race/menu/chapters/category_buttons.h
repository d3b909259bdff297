// One button for each kind of series. It stands for that series of whichever chapter is shown, and a click selects it.
#pragma once

#include "career/catalogue/race_types.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/button_base.h"

class ChapterHolder_SO;
class CounterTimeTextSetter;
class Label;
class LocalizedText;
class RaceCategoryListHolder_SO;
class RaceCategoryProgressUI;
class RaceEvent;
class RectTransform;
class SpriteUIAddressedAtlas;

// All of its parts but the name may be empty.
class ChapterCategoryButton : public Button_Base {
public:
    RaceCategory raceCategory = RaceCategory::Career;
    Ref<Label> categoryNameText, categoryDescText;
    Ref<RaceCategoryProgressUI> raceCategoryProgressUI;
    Ref<CounterTimeTextSetter> eventCountdownTimer;
    Ref<SceneObject> completedOverlay, shownUntilCompleted;
    Ref<SceneObject> lockedOverlay;  // while it is neither finished nor open

    bool CanOpenCategory() const;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnClick() override;
    void Update();

protected:
    virtual void OnCachedCategoryChanged();

    Ref<ChapterHolder_SO> cachedChapterHolderSo;
    Ref<RaceCategoryListHolder_SO> cachedCategory;  // empty when the chapter has none
    Ref<RaceEvent> cachedRaceEvent;                 // that offers it, if one does

private:
    void SetBasedOnActiveChapter(Ref<ChapterHolder_SO> chapter);
    Ref<RaceEvent> FindRaceEvent(int chapterIndex) const;
    void OnEventLifecycleChanged(Ref<RaceEvent> event);

    Subscriptions subscriptions{this};
};

// The chapter's story.
class ChapterBossCategoryButton : public ChapterCategoryButton {
public:
    Ref<SpriteUIAddressedAtlas> bossesPreviewSpriteUIAddressedAtlas;
    Ref<RectTransform> bossCrown;
    Ref<LocalizedText> activeChapterParams;  // its X is the chapter's number
    Ref<Label> activeChapterText;            // the chapter's name
    Ref<Label> chapterInfoText;              // and what it is about

    void OnDisableInit() override;

protected:
    void OnCachedCategoryChanged() override;
};

class ChapterOptionalCategoryButton : public ChapterCategoryButton {
public:
    Ref<SpriteUIAddressedAtlas> categoryIconSpriteUIAddressedAtlas;
    Ref<Label> categoryStarsText;                     // hidden for a series without stars
    List<Ref<SpriteUIAddressedAtlas>> gameModeIcons;  // one for each kind of race in it

    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    void OnCachedCategoryChanged() override;

private:
    void SetStarsText();
    void SetGameModeIcons();
};

class ChapterFreeRideCategoryButton : public ChapterOptionalCategoryButton {
public:
    void OnClick() override;
};
