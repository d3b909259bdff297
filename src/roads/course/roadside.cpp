/*
 * Names the members of the roadside records for content, and lets one structure be put together
 * from others as it loads.
 */
#include "roads/course/roadside.h"

DESCRIBE_ENUM(RoadSide, Left, Right);
DESCRIBE_ENUM(Footing, Ground, Water, Road, Across);
DESCRIBE_ENUM(Prominence, Trifle, Small, Large, Landmark);
DESCRIBE_ENUM(RoadLevel, OnGround, Raised, Buried);

DESCRIBE(Standing) {
    FIELD(on);
    FIELD(turn);
    FIELD(up);
}

DESCRIBE(Planting) {
    FIELD(props);
    FIELD(every);
    FIELD(phase);
    FIELD(out);
    FIELD(scale);
    FIELD(tall);
    FIELD(wires);
    FIELD(tints);
    FIELD(loose);
    FIELD(seen);
}

DESCRIBE(Sight) {
    FIELD(prop);
    FIELD(object);
    FIELD(set);
    FIELD(at);
    FIELD(side);
    FIELD(out);
    FIELD(scale);
    FIELD(clearing);
    FIELD(copies);
    FIELD(step);
}

DESCRIBE(Verge) {
    FIELD(rise);
    FIELD(rough);
    FIELD(mesas);
    FIELD(color);
    FIELD(patches);
    FIELD(plants);
}

DESCRIBE(RoadOutline) {
    FIELD(points);
    FIELD(fromMiddle);
    FIELD(color);
    FIELD(glow);
}

DESCRIBE(RoadStructure) {
    FIELD(with);
    FIELD(level);
    FIELD(outlines);
    FIELD(rows);
    FIELD(portal);
    FIELD(zone);
    FIELD(lit);
    FIELD(railed);
}

// Copies are appended after its own outlines and rows, while level, portal and zone are not taken
// over. The flags are only ever switched on, so a structure cannot refuse the lamps of one it
// includes. A second call would append everything again.
void RoadStructure::OnLoaded() {
    for (const Ref<RoadStructure>& other : with) {
        outlines.insert(outlines.end(), other->outlines.begin(), other->outlines.end());
        rows.insert(rows.end(), other->rows.begin(), other->rows.end());
        lit |= other->lit;
        railed |= other->railed;
    }
}
