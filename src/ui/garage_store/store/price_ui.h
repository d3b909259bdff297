// A price on a label, and the picture of the button that carries it.
#pragma once

#include "engine/core.h"

class Currency;
class Label;
class Picture;
class Sprite;

class PriceUI : public Component {
public:
    Ref<Label> priceText;
    Ref<Picture> buttonImage;  // may be empty

    void Init(const Ref<Currency>& price);  // none: no text
    void Init(double amount);               // without an icon
    void SetText(std::string text);
    void SetColor(Color color);  // of the text; it outlasts the next price
    void SetButtonImage(const Ref<Sprite>& sprite);
};
