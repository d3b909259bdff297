#include "economy/cards.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/profile_avatars.h"

DESCRIBE(Card) { Field("count", &Card::count); }
DESCRIBE(CarCard) { Field("cardObject", &CarCard::cardObject); }
DESCRIBE(AvatarCard) { Field("cardObject", &AvatarCard::cardObject); }
DESCRIBE(AvatarFrameCard) { Field("cardObject", &AvatarFrameCard::cardObject); }
