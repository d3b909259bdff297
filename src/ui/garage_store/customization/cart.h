// What the player has tried on and does not own yet. Pages and cart know each other only through the hub.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "ui/framework/core/element_base.h"

class Canvas;
class CarDatabase_SO;
class Currency;
class CustomizationItem;
class Label;
class Picture;
class PriceUI;

class CustomizationCartItemController : public ElementBase {
public:
    Ref<Label> groupNameText;  // may be empty
    Ref<PriceUI> priceUI;
    Ref<Picture> groupIconImage;

    Ref<CustomizationItem> customizationItem;

    void Init(const Ref<CustomizationItem>& item, Handler<Ref<CustomizationCartItemController>> remove);
    CustomizationType Type() const;
    void RefreshPrice();
    void OnDeleteButtonClicked();  // the car gets its saved look of that type back

private:
    Handler<Ref<CustomizationCartItemController>> RemoveCartItem;
};

// It has one row for each type at most. The canvas beside it shows the list.
class CustomizationCartManager : public ElementBase {
public:
    using Row = CustomizationCartItemController;

    Ref<Row> cartItemToInstantiate;
    Ref<Transform> cartItemParentTransform;
    Ref<PriceUI> cashPriceUI, goldPriceUI, cartButtonCashPriceUI, cartButtonGoldPriceUI;  // may be empty
    Ref<SceneObject> purchaseButton;
    Ref<SceneObject> cartButton;  // without one the list is open while it has rows
    Color evenRowColor{82 / 255.f, 82 / 255.f, 82 / 255.f, 1}, oddRowColor{100 / 255.f, 100 / 255.f, 100 / 255.f, 1};

    List<Ref<Row>> cartItemList;
    double totalCashAmount = 0, totalGoldAmount = 0;

    [[clang::no_destroy]] static inline constinit Event<bool> OnSuppressRequested;
    static void SetSuppressed(bool suppressed) { OnSuppressRequested(suppressed); }  // while an editor needs its room

    bool IsCartEmpty() const { return cartItemList.empty(); }
    void PurchaseCartItems();
    void ToggleCartList();
    void CloseCartList();
    void ClearCart();

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnTryToAddCustomizationItemToCart(Ref<CustomizationItem> item);
    Ref<Row> FindCustomizationItemInCart(const CustomizationItem& item) const;  // the row of its type
    void AddCustomizationItemToCart(const Ref<CustomizationItem>& item);
    void RemoveCartItem(Ref<Row> row);
    void ClearAllCartItems();  // the car stays as it is
    void CalculatePriceAmounts();
    static void SetCartButtonPrice(const Ref<PriceUI>& label, const Ref<Currency>& total);
    void RefreshRowColors();
    void CheckForCartVisibility();
    void OnSuppressChanged(bool suppressed);
    void OnPaid();
    static void UnlockCustomizationItemAfterPurchase(const Ref<CustomizationItem>& item);
    static void SendAnalyticsEvents(const CustomizationItem& item);

    bool isSuppressed = false;
    Ref<Canvas> canvas;
    Subscriptions subscriptions{this};
};

// Options that go only with the factory look, and all the others, push each other off the car.
class OriginalCustomizationController : public ElementBase {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnCustomizationApplied(Ref<CarDatabase_SO> car, Ref<CustomizationItem> item, CustomizationType type);

    Ref<CarDatabase_SO> carDatabaseSo;
    Subscriptions subscriptions{this};
};
