#include "content/race_event.h"

DESCRIBE_ENUM(RaceEventType, DareYou_Event);
DESCRIBE(RaceEvent) { Property("EventType", &RaceEvent::EventType).Saved("l").AlwaysSaved(); }
DESCRIBE(DareYouRaceEvent) {}
[[maybe_unused]] static const Kinds& kinds = Kinds::Of<RaceEvent>().By({"l"}).Add<DareYouRaceEvent>({8});
