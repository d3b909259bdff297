/*
 * Fills the cards that show a car, a part, a customization item, a currency or an avatar. Init
 * casts the card to its kind, writes the common texts and calls InitInternal; OnEnableInit then
 * loads the picture and sets what depends on it, so Init must come before enabling. Pictures shown
 * through ShowPicture are released on disabling and loaded again on the next enabling. Since
 * templates differ in what they contain, the small helpers skip an element that is empty.
 */
#include "ui/race/rewards/reward_cards.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/paint/decals.h"
#include "cars/upgrades/performance_parts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/slider.h"
#include "engine/ui/sprite.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/garage_store/customization/customization_item_ui.h"
#include "ui/garage_store/upgrade/performance_part_slot_ui.h"

DESCRIBE(RarityUISetterForCards) {
    FIELD(singeCardBG).MayBeEmpty();
    FIELD(stackCardBG).MayBeEmpty();
    FIELD(textBG).MayBeEmpty();
    FIELD(rarityText).MayBeEmpty();
}
DESCRIBE(RewardCardBaseUIBase) {
    FIELD(cardTypeText).MayBeEmpty();
    FIELD(cardNameText).MayBeEmpty();
    FIELD(cardSubNameText).MayBeEmpty();
    FIELD(cardCountText).MayBeEmpty();
    FIELD(cardCountBG).MayBeEmpty();
    FIELD(spriteUIAddressed).MayBeEmpty();
    FIELD(rarityUISetterForCards);
}
DESCRIBE(CardCountProgressorUI) {
    FIELD(slider).MayBeEmpty();
    FIELD(cardCountText).MayBeEmpty();
}
DESCRIBE(RewardCarCardUI) {
    FIELD(cardCountProgressorUI).MayBeEmpty();
    FIELD(carClassText).MayBeEmpty();
    FIELD(carClassBG).MayBeEmpty();
    FIELD(carModelLogo).MayBeEmpty();
    FIELD(carModelBigLogo).MayBeEmpty();
    FIELD(state_starUpReadyButton).MayBeEmpty();
    FIELD(state_cardCountProgress).MayBeEmpty();
    FIELD(state_newCarUnlocked).MayBeEmpty();
}
DESCRIBE(RewardPerformancePartCardUI) { FIELD(performancePartSlotUI); }
DESCRIBE(RewardCustomizationItemCardUI) {
    FIELD(customizationItemUIBase);
    FIELD(icon).MayBeEmpty();
    FIELD(manufacturerIcon).MayBeEmpty();
}
DESCRIBE(RewardDecalCardUI) {}
DESCRIBE(RewardLocalCurrencyCardUI) { FIELD(currencyColors); }
DESCRIBE(RewardAvatarCardUI) {}
DESCRIBE(RewardAvatarFrameCardUI) {}
DESCRIBE(RewardCardAnimationController) {
    FIELD(cardBackVFX).MayBeEmpty();
    FIELD(cardFront).MayBeEmpty();
    FIELD(cardFrontStrokeReflection).MayBeEmpty();
    FIELD(cardFrontStroteShine).MayBeEmpty();
}

namespace {

void WriteOnCard(const Ref<Label>& label, std::string text) {
    if (label) label->SetText(std::move(text));
}

void DrawOnCard(const Ref<Picture>& picture, const Ref<Sprite>& sprite) {
    if (!picture) return;
    picture->SetSprite(sprite);
    // A card without a sprite hides the picture, so no blank one is left, and a later sprite
    // brings it back.
    picture->SetShown(static_cast<bool>(sprite));
}

void SwitchOnCard(const Ref<SceneObject>& part, bool on) {
    if (part) part->SetActive(on);
}

}  // namespace

void RarityUISetterForCards::SetRarity(Rarity rarity, bool stacked) const {
    const UIElementConstantsForRarity& look = UIElementsConstantsHolder_SO::Instance()->rarityDict.At(rarity);
    // A frame that is a Picture takes the rarity's own sprite if there is one. In the other cases,
    // a plain Graphic or a rarity without a sprite, the frame is tinted with the rarity's colour.
    if (const Ref<Picture> picture = singeCardBG.As<Picture>(); picture && look.SingleCarCardBGRaritySprite)
        picture->SetSprite(look.SingleCarCardBGRaritySprite);
    else if (singeCardBG) singeCardBG->SetColor(look.color);
    if (stackCardBG) stackCardBG->object->SetActive(stacked);
    // Without the tag's background the rarity's name is not written either.
    if (!textBG) return;
    textBG->SetColor(look.color);
    textBG->object->SetActive(true);
    rarityText->SetText(look.LocalizedString());
    rarityText->SetColor(look.textColor);
}

void RewardCardBaseUIBase::Init(const Ref<Card>& shown) {
    WriteOnCard(cardTypeText, shown->CardTypeName());
    WriteOnCard(cardNameText, shown->Name());
    WriteOnCard(cardSubNameText, shown->ModelName());
    const int count = shown->Count();
    // A count of 3 is written as x3, and a single card as x1.
    if (count >= 1) return WriteOnCard(cardCountText, Format("x{0}", count));
    if (count == -1) return;  // the template's own text stays
    // What is left is 0 or a number below -1: there is nothing to count, so the text and its
    // background are switched off.
    if (cardCountBG) cardCountBG->SetEnabled(false);
    if (cardCountText) cardCountText->SetEnabled(false);
}

void RewardCardBaseUIBase::EnableClaimedUI() {
    RewardBaseUI::EnableClaimedUI();
    // The shift starts from the present position, so each further call would move the count
    // another 2.8 to the left, besides laying one more badge over the card. Call it once for a
    // card.
    if (cardCountBG) cardCountBG->Place().SetAnchoredPosition(cardCountBG->Place().AnchoredPosition() - Vector2{2.8f, 0});
}

void RewardCardBaseUIBase::ShowPicture(const std::string& address) {
    if (spriteUIAddressed) spriteUIAddressed->Init(address);
}

void RewardCardBaseUIBase::OnDisableInit() {
    RewardBaseUI::OnDisableInit();
    // This is why the kinds below call ShowPicture in OnEnableInit and not in InitInternal: a
    // picture loaded only once would be gone after the first disabling.
    if (spriteUIAddressed) spriteUIAddressed->ReleaseAddressed();
}

void RewardCarCardUI::InitInternal() {
    // The progress element is given its car here, before OnEnableInit passes the enabling on to
    // it.
    if (cardCountProgressorUI) cardCountProgressorUI->SetActiveCar(card->CardObject(), false);
}

void RewardCarCardUI::OnEnableInit() {
    RewardCardBaseUI::OnEnableInit();
    const CarModel_SO& model = *card->CardObject()->carModelSO;
    WriteOnCard(carClassText, EnumName(model.carClass));
    if (carClassBG) carClassBG->SetColor(UIElementsConstantsHolder_SO::Instance()->carClassColorsDict.At(model.carClass));
    DrawOnCard(carModelLogo, model.CarBrandSmallLogo());
    DrawOnCard(carModelBigLogo, model.CarBrandBigLogo());
    // Once SetCarStateForNextStep has decided, the car's present state must not overwrite what the
    // card announces.
    if (!isUnlockStateSet) SetCarStateStatus();
    if (cardCountProgressorUI) cardCountProgressorUI->OnEnableInit();
    ShowPicture(card->IconAtlasedSprite());
    // The stacked look needs at least two cards; a count of 1, 0 or -1 shows a single one.
    rarityUISetterForCards.SetRarity(model.rarity, card->Count() > 1);
}

void RewardCarCardUI::OnDisableInit() {
    RewardCardBaseUI::OnDisableInit();
    if (cardCountProgressorUI) cardCountProgressorUI->OnDisableInit();
}

void RewardCarCardUI::SetCarStateStatus() {
    const CarDatabase_SO& car = *card->CardObject();
    const bool ready = car.GetStarUpStatus() == StarUpStatus::STARUP_READY;
    // Being ready for a star goes first, so just one of the three parts is on: the star button,
    // the new car, or the progress if neither applies.
    const bool newCarUnlocked = !ready && car.UnlockStatus() == CarUnlockStatus::LockedButUnlockable;
    SwitchOnCard(state_starUpReadyButton, ready);
    SwitchOnCard(state_newCarUnlocked, newCarUnlocked);
    SwitchOnCard(state_cardCountProgress, !ready && !newCarUnlocked);
}

void RewardCarCardUI::SetCarStateForNextStep() {
    using enum CarCardCountType;
    // Set before enabling, this keeps SetCarStateStatus from running at all. The method only
    // switches parts on, so the others stay as the template has them.
    isUnlockStateSet = true;
    const CarCardCountType type = GetCarCountType();
    // Both star-up types show the star button, NORMAL changes nothing, and each remaining type
    // counts as a new car.
    if (type == GIVE_BY_STAR_UP_1 || type == GIVE_BY_STAR_UP_2) SwitchOnCard(state_starUpReadyButton, true);
    else if (type != NORMAL) SwitchOnCard(state_newCarUnlocked, true);
}

void RewardPerformancePartCardUI::InitInternal() {
    // The slot element is given the part itself, so this kind makes no use of ShowPicture and is
    // complete after Init.
    performancePartSlotUI->Init(card->CardObject());
    rarityUISetterForCards.SetRarity(card->CardObject()->rarity, card->Count() > 1);
}

void RewardCustomizationItemCardUI::InitInternal() {
    DrawOnCard(icon, card->Icon());
    // The inner element is only given its item here. It is enabled and disabled by the two methods
    // below, which have to stay a pair.
    customizationItemUIBase->Init(card->CardObject());
    DrawOnCard(manufacturerIcon, CarSystemConstantsHolder_SO::Instance()->GetManufacturerSmallLogo(card->car->Manufacturer()));
}

void RewardCustomizationItemCardUI::OnEnableInit() {
    RewardCardBaseUI::OnEnableInit();
    customizationItemUIBase->OnEnableInit();
}

void RewardCustomizationItemCardUI::OnDisableInit() {
    RewardCardBaseUI::OnDisableInit();
    customizationItemUIBase->OnDisableInit();
}

void RewardDecalCardUI::OnEnableInit() {
    RewardCardBaseUI::OnEnableInit();
    // A decal shows its thumbnail and sets no rarity, so the frame keeps the template's look.
    ShowPicture(card->CardObject()->thumbnailImage);
}

void RewardLocalCurrencyCardUI::OnEnableInit() {
    RewardCardBaseUI::OnEnableInit();
    ShowPicture(card->IconAtlasedSprite());
    // A currency without an entry gives null, and then the picture and the frame keep the
    // template's colours. With an entry both get the same colour, each only if the template has
    // it.
    const Color* color = currencyColors.Find(card->localCurrencyType);
    if (color && spriteUIAddressed) spriteUIAddressed->Image()->SetColor(*color);
    if (color && rarityUISetterForCards.singeCardBG) rarityUISetterForCards.singeCardBG->SetColor(*color);
}

void RewardAvatarCardUI::OnEnableInit() {
    RewardCardBaseUI::OnEnableInit();
    ShowPicture(card->CardObject()->avatarAssetReference);
    // An avatar is never shown as a stack, whatever the card's count.
    rarityUISetterForCards.SetRarity(card->CardObject()->rarity, false);
}

void RewardAvatarFrameCardUI::OnEnableInit() {
    RewardCardBaseUI::OnEnableInit();
    ShowPicture(card->CardObject()->avatarFrameAssetReference);
    // As with avatars, the frame's rarity is shown without the stack.
    rarityUISetterForCards.SetRarity(card->CardObject()->rarity, false);
}
