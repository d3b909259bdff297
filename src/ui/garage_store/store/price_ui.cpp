#include "ui/garage_store/store/price_ui.h"

#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/currency/currency.h"

DESCRIBE(PriceUI) {
    FIELD(priceText);
    FIELD(buttonImage).MayBeEmpty();
}

void PriceUI::Init(const Ref<Currency>& price) { SetText(price ? price->PriceWithCurrencyCode() : ""); }
void PriceUI::Init(double amount) { SetText(CurrencyStringConverter::ToCurrency(amount)); }
void PriceUI::SetText(std::string text) { priceText->SetText(std::move(text)); }
void PriceUI::SetColor(Color color) { priceText->SetColor(color); }
void PriceUI::SetButtonImage(const Ref<Sprite>& sprite) { buttonImage->SetSprite(sprite); }
