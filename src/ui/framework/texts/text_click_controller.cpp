#include "ui/framework/texts/text_click_controller.h"

#include "engine/services/device.h"
#include "engine/ui/label.h"

DESCRIBE(TextClickController) {
    FIELD(targetText);
    FIELD(urlById);
}

void TextClickController::OnPointerClick(PointerEvent& event) {
    if (const std::string* url = urlById.Find(targetText->LinkAt(event.position))) Device::Get().OpenAddress(*url);
}
