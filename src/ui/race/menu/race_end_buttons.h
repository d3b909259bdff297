// The ways out of a race: to the next one, to the same once more, or away.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/race/menu/race_button.h"

// Hides itself after a lost race, where the series has no next one, and when its event is over.
class NextRaceButton : public RaceEntryButton {
public:
    Ref<DifficultyUI> difficulty;  // of the next race
    Difficulty diffValue = Difficulty::LOCKED;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnClick() override;

protected:
    virtual bool CanStartRace() const;
    virtual void StartRace();
    virtual void BeforeRaceStart();
    virtual void LoadRaceScene();

private:
    static Ref<Race_SO_Base> NextRace();
    void OnActiveCarChanged(Ref<CarDatabase_SO> car);
    void OnEventFinished(Ref<RaceEvent> event);
    void HideWithoutUse();
    void ShowNextRace();

    bool raceWon = false;
    Ref<AISetterManager> aISetterManager;
    Subscriptions subscriptions{this};
};

// Against the same rivals, for the entry price once more.
class RestartRaceButton : public RaceEntryButton {
public:
    Ref<DifficultyUI> difficulty;  // may be empty

    void OnEnableInit() override;
    void OnClick() override;

private:
    void ReloadCurrentScene();
};

// Tells the race that it is given up. It loads nothing: a LoadSceneOnClickButton beside it does.
class QuitRaceButton : public Component {
public:
    void OnQuitRaceButtonClick();  // the button calls it by name
};
