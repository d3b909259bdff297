// Starts the selected race, once its entry is paid.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "ui/framework/buttons/button_base.h"
#include "ui/framework/buttons/currency_button_controller.h"

class AISetterManager;
class CarDatabase_SO;
class DifficultyUI;
class Label;
class Race_SO_Base;

// A button with the entry price of a race.
class RaceEntryButton : public Button_Base {
public:
    Ref<Label> currencyText;  // may be empty; hidden for a race that is free

    void OnDisableInit() override;

protected:
    void ShowEntryPrice(const Ref<Race_SO_Base>& race, std::string source);
    virtual void CurrencyAvailableChanged(bool) {}  // it stays clickable: the click tells what is lacking

    Ref<CurrencyButtonController> currencyButtonController = New<CurrencyButtonController>();
};

class RaceButton_Base : public RaceEntryButton {
public:
    bool isRequirementAvailable = false;

    void OnEnableInit() override;
    virtual void RequirementAvailableChanged(bool available);
};

class RaceButton : public RaceButton_Base {
public:
    Ref<DifficultyUI> difficulty;
    Event<> OnRaceStart;  // while anybody listens, this takes the place of the start
    Difficulty diffValue = Difficulty::LOCKED;
    Ref<CarDatabase_SO> playerCar;  // empty while the race does not allow the chosen one

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnClick() override;
    virtual void StartRace();

protected:
    virtual void SetPreRaceData();
    virtual bool CanStartRace() const;
    virtual Ref<CarDatabase_SO> GetPlayingCar() const;
    virtual void SetRaceData();
    virtual void BeforeRaceStart();
    virtual void LoadRaceScene();

private:
    void OnPaid();
    void OnActiveCarSet(Ref<CarDatabase_SO> car);
    void SetDifficultyUI();

    Ref<AISetterManager> aISetterManager;
    Subscriptions subscriptions{this};
};
