#include "economy/cards.h"

#include "cars/car_database.h"
#include "cars/profile_avatars.h"

DESCRIBE(Card) { Field("count", &Card::count); }
DESCRIBE(CarCard) { Field("cardObject", &CarCard::cardObject); }
DESCRIBE(AvatarCard) { Field("cardObject", &AvatarCard::cardObject); }
DESCRIBE(AvatarFrameCard) { Field("cardObject", &AvatarFrameCard::cardObject); }
