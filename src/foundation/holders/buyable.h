#pragma once

#include "foundation/save/saveable.h"

class Currency;

// What the catalogues hold and the player can buy: cars, parts, pictures of the profile.
class Buyable : public SaveableDataAsset {
public:
    virtual Ref<Currency> Price() const = 0;
};
