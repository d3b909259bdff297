#include "presentation/driver/driver_seat.h"

DESCRIBE(DriverSeat) {
    FIELD(noDriver);
    FIELD(maxStretch);
}
