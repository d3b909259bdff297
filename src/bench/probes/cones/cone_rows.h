// Rows of cones along the way of a pass, and the stretch round each in which is measured.
#pragma once

#include "engine/core.h"

// Metres from where the passes begin.
struct ConeRow {
    std::string Name;
    float Start = 0, End = 0;
    int Props = 0;
    float CrossMax = 0;  // m from the driven line to its furthest cone
};

struct ConeInLane {
    float distance = 0, cross = 0;  // m along the way, and beside the driven line
    std::string row;                // what its row would be called
};

// A longer gap than 15 m begins another row; rows with few cones are left out.
List<ConeRow> GroupCones(List<ConeInLane> cones, int minProps);
const ConeRow* FindConeRow(const List<ConeRow>& rows, float distance, float before, float after);
