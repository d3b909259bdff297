// The screens on the way to a race: chapters and their series, bosses, race cards, and the race itself.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"
#include "ui/framework/core/view_manager_base.h"
#include "ui/race/menu/race_category_ui_component.h"

class ActiveChapterBGSetter;
class BossInfoFullUI;
class CategoryCardsControllerBase;
class ChapterButton;
class CounterTimeTextSetter;
class Label;
class RaceCategoryUnlockController;
class SpeechBubbleUI;
class TotalCityRewardsUI;
enum class RaceCategory;

// Tells its pieces what is selected. When the event of the series has ended, it goes back.
class RaceCategoryUIViewManagerBase : public ViewManagerIuPdate {
public:
    List<Ref<RaceCategoryUIComponent>> raceCategoryUIComponents;
    Ref<CounterTimeTextSetter> eventCountdownTimer;  // may be empty

    void OnBeforeComponentOnEnable() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void ShowAnew() override;
    void UpdateInit(float deltaTime) override;

protected:
    void EnablePieces();

    Ref<RaceCategoryListHolder_SO> raceCategory;
    Ref<RaceEvent> raceEvent;
    Ref<Race_SO_Base> selectedRace;

private:
    void LeaveEndedEvent();
    void OnRaceCategoryUpdatedAfterRace(Ref<RaceCategoryListHolder_SO> series, RaceType, RaceCategory, CarClass, bool);

    Subscriptions subscriptions{this};
};

class RaceCategoryBeforeRaceUIViewManager : public RaceCategoryUIViewManagerBase {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;
    void ShowAnew() override;
    void UpdateInit(float deltaTime) override;
};

class RaceCategorySelectionRacesUIViewManager : public RaceCategoryUIViewManagerBase {
public:
    Ref<CategoryCardsControllerBase> raceCardsController;

    void OnEnableInit() override;
    void OnDisableInit() override;
};

class RaceCategorySelectionChapterUIViewManager : public RaceCategoryUIViewManagerBase {
public:
    List<Ref<ChapterButton>> chapterButtons;  // they are among its elements too

    void OnEnableInit() override;
};

class RaceCategorySelectionBossesUIViewManager : public RaceCategoryUIViewManagerBase {
public:
    List<Ref<BossInfoFullUI>> bossSlots;  // those that the chapter does not fill are hidden
    Ref<BossInfoFullUI> teamLeaderSlot;
    Ref<Label> cityNameText, cityInfoText;
    Ref<TotalCityRewardsUI> totalCityRewards;
    Ref<SpeechBubbleUI> speechBubble;

    void OnEnableInit() override;
    void OnDisableInit() override;
};

// A screen with buttons for series. Before it shows, those open whose conditions are met by now.
class RaceCategorySelectionUIViewManager : public ViewManagerIuPdate {
public:
    bool showsCurrentChapter = false;  // the one that the career has reached, whichever the player looked at last

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    static void GreetNewSeries();

    Ref<RaceCategoryUnlockController> raceCategoryUnlockController;
};

// Its picture stays loaded while it is hidden.
class RaceSelectionBackgroundViewManager : public ViewManagerBase {
public:
    Ref<ActiveChapterBGSetter> chapterBackground;

    void Start() { LoadBackground(); }
    void OnEnableInit() override;
    void OnDestroy();

private:
    void LoadBackground();
};
