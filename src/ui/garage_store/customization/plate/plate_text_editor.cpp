/*
 * Lets the player type a plate text, previews it on the car with each change, and saves it when it
 * is accepted. Showing the page starts a keyboard controller, whose events lead to a preview, to
 * saving or to cancelling. Both endings close the keyboard and go back, and hiding the page puts
 * the saved look on the car again. While typing lasts, the cart is suppressed and two other views
 * are hidden.
 */
#include "ui/garage_store/customization/plate/plate_text_editor.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "cars/looks/lettering_managers.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/font.h"
#include "engine/ui/label.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/view.h"
#include "ui/garage_store/customization/cart.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/customization/plate/keyboard.h"

DESCRIBE(PlateEditableTextController) {
    FIELD(plateValidFontAsset);
    FIELD(keyboard);
    FIELD(doneButton).MayBeEmpty();
    FIELD(doneButtonGap);
    FIELD(wordText).MayBeEmpty();
}
DESCRIBE(PlateTextEditLockableButton) {}

namespace {

bool MakesRoomForTyping(const UiName& view) {
    return (view.category == "Shared" && view.name == "Top Menu") ||
           (view.category == "Customization" && view.name == "LicensePlate Group");
}

Ref<SetPlateTextCustomizationApplyManager> PlateWriter() {
    return EditedCar::ManagerOf(CustomizationType::LicensePlateText).As<SetPlateTextCustomizationApplyManager>();
}

}  // namespace

void PlateEditableTextController::OnEnableInit() {
    ElementBase::OnEnableInit();
    // The set is built once, from characters that are their own capital. So 'A' and '7' go in, 'a'
    // stays out and is raised to 'A' when typed, and control characters are left out.
    if (allowedCharacters.empty())
        for (const char32_t character : plateValidFontAsset->Characters())
            if (character >= U' ' && CapitalOf(character) == character) allowedCharacters.insert(character);
    StartKeyboard();
}

void PlateEditableTextController::OnDisableInit() {
    CloseKeyboard();
    // If the page is hidden in the middle of typing, this drops the preview. After an accepted
    // word the saved look is that word.
    ApplyLastSavedCustomization();
    ElementBase::OnDisableInit();
}

void PlateEditableTextController::Update() {
    // The local reference keeps the controller alive: its update may accept or cancel, and
    // CloseKeyboard then empties the field.
    if (const auto running = touchScreenKeyboardController) {
        PlaceDoneButton();
        running->UpdateKeyboard();
    }
}

void PlateEditableTextController::StartKeyboard() {
    keyboardText.clear();
    const auto keys = touchScreenKeyboardController = New<TouchScreenKeyboardController>();
    keys->OnTextUpdated += Bind<&PlateEditableTextController::PreviewWord>(this);
    keys->OnTextAccepted += Bind<&PlateEditableTextController::EvaluateWord>(this);
    keys->OnKeyboardCancelled += Bind<&PlateEditableTextController::CancelKeyboard>(this);
    // The handlers must be bound by now, because opening reports the empty text at once and so
    // clears the word and previews an empty plate.
    keys->OpenKeyboard(keyboard, allowedCharacters, "", kMostLetters);
    SetTypingLayout(true);
}

void PlateEditableTextController::CloseKeyboard() {
    // OnDisableInit calls this again after an accepted or cancelled word, and then nothing is left
    // to do.
    if (!touchScreenKeyboardController) return;
    std::exchange(touchScreenKeyboardController, nullptr)->CloseKeyboard();
    SetTypingLayout(false);
}

void PlateEditableTextController::CancelKeyboard() {
    CloseKeyboard();
    BackButton::Execute();
}

void PlateEditableTextController::PreviewWord(std::string word) {
    keyboardText = word;
    if (wordText) wordText->SetText(word);
    if (const auto writer = PlateWriter()) writer->ApplyPreview(word);
}

void PlateEditableTextController::EvaluateWord() {
    // Closing first also lifts the suppression of the cart before SaveWord offers it the item. The
    // word survives, because keyboardText is a copy of the controller's text.
    CloseKeyboard();
    if (!keyboardText.empty()) SaveWord(keyboardText);  // else the car keeps the text that it has
    BackButton::Execute();
}

void PlateEditableTextController::SaveWord(const std::string& word) {
    const auto writer = PlateWriter();
    if (!writer) return;
    CustomizationGroup& group = *writer->customizationGroup;
    // The group's first dynamic item is used again, so a second word replaces the first one and
    // adds no slot.
    const auto found = std::ranges::find_if(group.itemList, [](const auto& item) { return item->IsDynamic(); });
    const Ref<CustomizationItem> own =
        found != group.itemList.end() ? *found
                                      : ChangeTextCustomizationItemProperties::CreateEmptySlotOnCar(*EditedCar::Data(), word);
    // The text has to be in the item before it is applied, and savedItemId has to be set before
    // the save.
    own->PropertiesAs<ChangeTextCustomizationItemProperties>()->plateText = word;
    UiHub::TryToAddCustomizationItemToCart(own);
    writer->ApplySelectedCustomization(own);
    group.savedItemId = own->ID();
    EditedCar::Save();
}

void PlateEditableTextController::ApplyLastSavedCustomization() {
    if (const auto writer = PlateWriter()) writer->ApplyLastSavedCustomization();
}

void PlateEditableTextController::SetTypingLayout(bool typing) {
    if (doneButton) {
        // Removing the handler first keeps it from being bound twice when the typing layout is set
        // repeatedly.
        doneButton->OnClick -= Bind<&PlateEditableTextController::EvaluateWord>(this);
        if (typing) doneButton->OnClick += Bind<&PlateEditableTextController::EvaluateWord>(this);
        doneButton->object->SetActive(typing);
    }
    CustomizationCartManager::SetSuppressed(typing);
    // What an earlier call hid is shown again before anything new is hidden. A canvas may be gone
    // by then, hence the check.
    for (const Ref<Canvas>& canvas : std::exchange(hiddenCanvases, {}))
        if (canvas) canvas->SetEnabled(true);
    if (!typing) return;
    for (const Ref<View>& view : View::Shown()) {
        const Ref<Canvas> canvas = view->Get<Canvas>();
        // A canvas that is already off is not recorded, so it is not switched on afterwards.
        if (!MakesRoomForTyping(view->id) || !canvas || !canvas->IsEnabled()) continue;
        canvas->SetEnabled(false);
        hiddenCanvases.push_back(canvas);
    }
}

void PlateEditableTextController::PlaceDoneButton() {
    if (!doneButton) return;
    RectTransform& button = doneButton->Place();
    const Rect room = button.ParentRect()->GetRect();
    // The keyboard's edge is taken from screen pixels into the parent's units, in which the button
    // is placed.
    const float keyboardTop = button.ParentRect()->FromScreen({0, keyboard->TopEdge()}).y;
    const float anchor = room.y + button.AnchorMin().y * room.height;
    // The position counts from the anchor. With a parent from -540, 1080 high, and anchor 0, the
    // anchor lies at -540; a keyboard top at -140 and a gap of 8 give 408. The maximum keeps a low
    // keyboard edge from pulling the button below the parent.
    button.SetAnchoredPosition({button.AnchoredPosition().x, doneButtonGap + std::max(keyboardTop, room.y) - anchor});
}
