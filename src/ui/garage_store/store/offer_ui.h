// A running offer as a card of the store, and as a window around such a card.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/pop_ups/pop_up_base.h"
#include "ui/garage_store/store/offer_pop_up_data.h"
#include "ui/garage_store/store/store_item_ui.h"

class AllRewardCardsController;
class CounterTimeTextSetter;
class MultiContentRunningOffer;

class OfferExtendedUI : public ElementBase {
public:
    virtual void Init(const Ref<RunningOfferBase>& offer) = 0;
};

// Passes its hooks on.
class OfferMiddleContentController : public OfferExtendedUI {
public:
    List<Ref<OfferExtendedUI>> extendedUIs;
    List<Ref<ElementBase>> extraElementBases;

    void Init(const Ref<RunningOfferBase>& offer) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
};

// Opens the offer's window.
class ShowOfferPopUp : public OfferExtendedUI {
public:
    Ref<Button> button;

    static void Queue(const Ref<RunningOfferBase>& offer, const std::string& place, bool automatic);
    void Init(const Ref<RunningOfferBase>& offer) override { runningOffer = offer; }
    void FirstInit() override;

private:
    void OnClickButton();

    Ref<RunningOfferBase> runningOffer;
};

// The offer's title, the time that it has left, and how often it can still be bought.
class OfferContentUI : public ElementBaseUpdate {
public:
    Ref<Label> titleText;                              // may be empty
    Ref<CounterTimeTextSetter> counterTimeTextSetter;  // its parent is hidden for a year or more
    Ref<LocalizedText> purchaseLimitText;              // may be empty; has the place X
    List<Ref<OfferExtendedUI>> extendedUIs;

    virtual void Init(const Ref<RunningOfferBase>& offer);
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void SetCounterAndLimit();

    Ref<RunningOfferBase> runningOffer;
};

// What an item gives, as reward cards.
class RewardCardsStoreItemUI : public StoreItemExtendedUI {
public:
    Ref<AllRewardCardsController> allRewardCardsController;
    float singleCardScale = 1;  // where there is only one

    void Init(const Ref<IStoreItem>& item, StoreItemUI&) override { storeItem = item; }
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    Ref<IStoreItem> storeItem;
};

// One step of an offer: done, due, or still locked.
class OfferStepUI : public StoreItemUI {
public:
    Ref<LocalizedText> stepText;  // has the place X
    Ref<SceneObject> doneMark, lockedMark;

    void ShowState();
};

// An offer of several steps has a button in each of them, and none of its own.
class OfferStoreItemUI : public StoreItemUI {
public:
    Ref<OfferContentUI> offerContentUI;
    Ref<SceneObject> outOfStockGO;
    Ref<SceneObject> endedMark;      // lies over it once its time is up
    Ref<SceneObject> singleContent;  // is hidden for steps ...
    Ref<Transform> stepParent;       // ... which stand here
    Ref<OfferStepUI> stepTemplate;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void SetOutOfStock();

    Ref<RunningOfferBase> runningOffer;
    List<Ref<OfferStepUI>> steps;
    Subscriptions subscriptions{this};
};

// Counts as one showing, and closes when the offer is bought.
class OfferPopUpBase : public PopUpOf<OfferPopUpData>, public IUpdateInit {
public:
    Ref<OfferStoreItemUI> offerStoreItemUI;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;
    void UpdateInit(float deltaTime) override { offerStoreItemUI->UpdateInit(deltaTime); }
};

// When its screen comes, it brings up the most urgent offer that may show itself, unasked.
class OfferAnnouncer : public ElementBase {
public:
    void OnEnableInit() override;
};
