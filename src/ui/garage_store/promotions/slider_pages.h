// The pages that take turns on the home screen: some fixed ones, then one for each running offer.
#pragma once

#include "economy/store/store_category.h"
#include "ui/framework/core/element_base.h"

class CarInfoUI;
class CounterTimeTextSetter;
class Graphic;
class Label;
class OfferContentUI;
class PageDot;
class PageSlider;
class RunningOfferBase;
class SpriteUIAddressedAtlas;

class SliderItemDataBase : public Object {
public:
    std::string bottomHeader;  // the key of the line below the slider
};

class SliderItemBasic : public SliderItemDataBase {
public:
    std::string Data;  // the key of a text
    StoreCategory storeCategory = StoreCategory::FREE_REWARDS;  // the page is hidden when nothing there can be bought
};

class SliderItemOffer : public SliderItemDataBase {
public:
    explicit SliderItemOffer(const Ref<RunningOfferBase>& offer) : Data(offer) {}

    Ref<RunningOfferBase> Data;
};

class SliderPageBase : public ElementBaseUpdate {
public:
    List<Ref<ElementBase>> uiElements;

    virtual bool ShowOnlyOnce() const { return false; }  // however many offers name its template
    virtual bool HasSomethingToSell() const = 0;
    void SetSliderInfo(const SliderItemDataBase& item, const Ref<Label>& header);  // std::bad_cast: an item of another kind
    virtual void SetSliderWhenActive(bool active);
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    virtual void Fill(const SliderItemDataBase& item) = 0;

    Ref<Label> bottomHeaderText;  // may be empty
    std::string bottomHeader;
};

class SliderPageBasic : public SliderPageBase {
public:
    Ref<Label> text;

    bool HasSomethingToSell() const override;
    void OnEnableInit() override;

protected:
    void Fill(const SliderItemDataBase& item) override;
    virtual std::string Key() const { return ownKey; }  // of the text

private:
    std::string ownKey;
    StoreCategory storeCategory = StoreCategory::FREE_REWARDS;
};

// Tells of the free pack for as long as there is one.
class SliderPagePackStore : public SliderPageBasic {
public:
    std::string freePack;  // the name of an item of the store

protected:
    std::string Key() const override;
};

class SliderPageOfferBase : public SliderPageBase {
public:
    Ref<OfferContentUI> offerContentUI;      // may be empty; is among its elements
    Ref<SpriteUIAddressedAtlas> offerImage;  // may be empty
    Ref<RunningOfferBase> offer;

    bool HasSomethingToSell() const override;  // it still runs
    void SetSliderWhenActive(bool active) override;

protected:
    void Fill(const SliderItemDataBase& item) override;
};

class SliderPageShowOnlyOnce : public SliderPageOfferBase {
public:
    bool ShowOnlyOnce() const override { return true; }
};

// Shows the rarest car of its offer.
class SliderPageCarBundle : public SliderPageOfferBase {
public:
    Ref<CarInfoUI> carInfoUI;  // with the car's picture; is among its elements
    Ref<Label> priceText;
    Ref<CounterTimeTextSetter> counterTimeTextSetter;

    bool HasSomethingToSell() const override;

protected:
    void Fill(const SliderItemDataBase& item) override;
};

// Makes its pages once: an offer that begins later gets none. Whenever it is shown, it hides those with nothing left to sell.
class PageSliderManager : public ElementBaseUpdate {
public:
    Ref<PageSlider> _slider;
    List<Ref<SliderPageBase>> _pagePrefab;
    List<Ref<SliderItemDataBase>> _items;  // one for each of those
    Ref<Label> bottomHeaderText;           // may be empty

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void AddOfferPages();
    void AddPage(const Ref<SliderPageBase>& original, const SliderItemDataBase& item);
    void ChooseShown();

    List<Ref<SliderPageBase>> instances, shown;
};

// Colours the dot beside it.
class SliderDot : public Component {
public:
    Color _colorDefault, _colorSelected;

    void Awake();

private:
    void Paint(bool active);
};
