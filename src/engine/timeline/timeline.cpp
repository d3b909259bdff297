/*
 * Lists the described fields of timelines, tracks, camera clips and markers; TimelineSignal names
 * only what it adds to TimelineMarker.
 */
#include "engine/timeline/timeline.h"

DESCRIBE(CameraShotClip) {
    FIELD(camera);
    FIELD(start);
    FIELD(end);
    FIELD(ease);
}

DESCRIBE(TimelineTrack) {
    FIELD(name);
    FIELD(clips);
}

DESCRIBE(TimelineMarker) { FIELD(time); }
DESCRIBE(TimelineSignal) { FIELD(signal); }

DESCRIBE(Timeline) {
    FIELD(duration);
    FIELD(tracks);
    FIELD(markers);
}
