// The rows of the where-to-get pop-up: each names a place that gives a card, and leads there.
#pragma once

#include "economy/store/store_category.h"
#include "ui/framework/core/element_base.h"

// Splits a row into one fixed entry point and the parts that vary with the kind of source. The
// pop-up picks a template by source, passes the row its source, the asked card, the pop-up and a
// colour through Init, then forwards frame time to it until it destroys it. Subclasses override
// the click, whether it closes the pop-up, whether the row can be pressed, and how it is filled
// and coloured. The offer rows form a chain, in which each adds fields to the one before.
class Button;
class CarBuyButton;
class Card;
class CounterTimeTextSetter;
class DecalSlotCustomizationItemProperties;
class Graphic;
class ICardResource;
class Label;
class LocalizedText;
class PopUpReference;
class RaceCategoryListHolder_SO;
class RunningOfferBase;
class SpriteUIAddressedAtlas;

class StoreNavigationHelper {
public:
    static const char* GetStoreFlowNodeName(StoreCategory category);
};

// The pop-up keeps its templates and its live rows by this type, so a new kind of row needs only
// Init and the element calls to fit in.
class WhereToGetButtonBase : public ElementBaseUpdate {
public:
    virtual void Init(Ref<ICardResource> source, Ref<Card> card, Ref<PopUpReference> popUp, Color rowColor) = 0;
};

class WhereToGetButton : public WhereToGetButtonBase {
public:
    Ref<Label> text;
    Ref<Button> button;
    Ref<Graphic> rowImage;

    void Init(Ref<ICardResource> source, Ref<Card> asked, Ref<PopUpReference> popUp, Color rowColor) override;
    // Empty because a plain row shows nothing that moves. The pop-up calls it on each row every
    // frame, so a kind that needs time must override it.
    void UpdateInit(float) override {}

protected:
    virtual void OnClick() = 0;
    virtual bool ClosePopUpOnClick() const { return true; }
    virtual bool IsInteractable() const { return true; }
    virtual void SetValues();
    virtual void SetRowColor(Color color);
    void ClosePopUp();

    Ref<ICardResource> _cardResource;
    Ref<Card> card;

private:
    void OnPressed();

    Ref<PopUpReference> popUpReference;
};

// Used for a source that has no template of its own. Its click leads nowhere, but
// ClosePopUpOnClick keeps its default of true.
class DefaultWhereToGetButton : public WhereToGetButton {
    void OnClick() override {}
};

// Sells the car on the spot.
class AllCarStoreWhereToGetButton : public WhereToGetButton {
public:
    Ref<SpriteUIAddressedAtlas> carImage;
    Ref<CarBuyButton> buyButton;

    void OnDisableInit() override;

private:
    void OnClick() override;
    bool ClosePopUpOnClick() const override { return false; }  // only when the car is bought
    void SetValues() override;
    // Drops the alternating colour that the pop-up hands to each row, so this one keeps the look
    // of its template.
    void SetRowColor(Color) override {}
};

class RaceSOWhereToGetButton : public WhereToGetButton {
public:
    static constexpr std::string_view CareerRacesNode = "Career - Race Selection";
    static constexpr std::string_view SideProjectsRacesNode = "Side Projects - Race Selection";
    static constexpr std::string_view FastBuckRacesNode = "Side Projects - Fast Buck Race Selection";
    static constexpr std::string_view EventsNode = "Race Selection - Events";
    static constexpr std::string_view ChapterNode = "Race Selection - Chapter";

    static std::string_view GetNodeName(const Ref<RaceCategoryListHolder_SO>& series);

private:
    void OnClick() override;
    bool IsInteractable() const override;  // its chapter is open
};

class StoreItemWhereToGetButton : public WhereToGetButton {
    void OnClick() override;
};

class SeasonPassWhereToGetButton : public WhereToGetButton {
    void OnClick() override;
};

// With the time that the offer has left.
class RunningOfferWhereToGetButton : public WhereToGetButton {
public:
    Ref<CounterTimeTextSetter> counterTimeTextSetter;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    // Returns a reference, so there is no way to answer "none": the source must be an offer.
    // TemplateFor in the pop-up gives these rows to offers alone.
    RunningOfferBase& Offer() const;

private:
    void OnClick() override;
    bool ClosePopUpOnClick() const override { return false; }
};

// Also with its price, and how much more it is worth.
class RunningOfferSpecialWhereToGetButton : public RunningOfferWhereToGetButton {
public:
    Ref<Label> priceText;
    Ref<LocalizedText> moreValueLocalize;  // hidden when that cannot be told

    void FirstInit() override;
};

class RunningOfferLiveryWhereToGetButton : public RunningOfferSpecialWhereToGetButton {
public:
    Ref<SpriteUIAddressedAtlas> liveryImage;

    // Static, because the pop-up asks it before any row exists, to choose the template. An empty
    // result means that another offer template is used.
    static Ref<DecalSlotCustomizationItemProperties> LiveryOf(const RunningOfferBase& offer);  // the first that it gives

    void OnEnableInit() override;
    void OnDisableInit() override;
};
