// Tells where a car, a customization or a decal can be got: a row for each place, which leads there.
#pragma once

#include "economy/rewards/card_resource_manager.h"
#include "ui/framework/buttons/button_base.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class AllRewardCardsController;
class CarUI_ElementBase;
class Label;
class LocalizedText;
class WhereToGetButtonBase;

class WhereToGetPopUpData : public Object {
public:
    explicit WhereToGetPopUpData(Ref<Card> card) : card(std::move(card)) {}
    Ref<Card> card;
};

class WhereToGetPopUp : public PopUpOf<WhereToGetPopUpData>, public IUpdateInit {
public:
    // Templates of rows. One that is missing is replaced by that of offers, if it is for one, and else by the default.
    Ref<WhereToGetButtonBase> whereToGetButtonTemplateDefault;
    Ref<WhereToGetButtonBase> whereToGetButtonTemplateRaceSO, whereToGetButtonTemplateStoreItem;
    Ref<WhereToGetButtonBase> whereToGetButtonTemplateAllCarStore, whereToGetButtonTemplateSeasonPass;
    Ref<WhereToGetButtonBase> whereToGetButtonTemplateRunningOffer;
    Ref<WhereToGetButtonBase> whereToGetButtonTemplateRunningOfferSpecial;  // a car for cash or gold
    Ref<WhereToGetButtonBase> whereToGetButtonTemplateRunningOfferLivery;
    Ref<Transform> contentTransform;
    List<Color> rowColors;  // in turn
    Ref<Label> headerText;
    Ref<LocalizedText> nowhereText;  // is seen when there are no rows; may be empty

    // What is asked for: a car, or the card of anything else
    Ref<CarUI_ElementBase> carInfoUI, carSpecStatsUI;  // may be empty; they are among its elements
    Ref<AllRewardCardsController> allRewardCardsController;

    List<Ref<WhereToGetButtonBase>> whereToGetButtons;

    static void QueueFor(const Ref<CarDatabase_SO>& car);
    // Those that are open now: the car store, then the most urgent, then those that give most.
    static List<CardResourceManager::Source> Ordered(List<CardResourceManager::Source> sources);

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void SpawnButtons();
    Ref<WhereToGetButtonBase> TemplateFor(const Ref<ICardResource>& source) const;
};

// Opens it for a car.
class CarWhereToGetButton : public Button_Base {
public:
    Ref<Label> unlockConditionText;  // how the car is won

    void SetCarDatabase(Ref<CarDatabase_SO> car);
    void OnClick() override;

private:
    Ref<CarDatabase_SO> carDatabaseSo;
};
