/*
 * Writes the name of a CarClass value into the label and tints the image with that class's colour
 * from the shared constants.
 */
#include "ui/framework/displays/car_class_ui.h"

#include "engine/ui/label.h"
#include "foundation/holders/ui_elements_constants_holder.h"

DESCRIBE(CarClassUI) {
    FIELD(classText);
    FIELD(classImage);
}

void CarClassUI::SetCarClass(CarClass carClass) {
    classText->SetText(EnumName(carClass));
    classImage->SetColor(UIElementsConstantsHolder_SO::Instance()->carClassColorsDict.At(carClass));
}
