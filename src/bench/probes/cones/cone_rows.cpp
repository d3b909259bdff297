#include "bench/probes/cones/cone_rows.h"

List<ConeRow> GroupCones(List<ConeInLane> cones, int minProps) {
    constexpr float kGap = 15;  // m
    std::ranges::stable_sort(cones, {}, &ConeInLane::distance);
    List<ConeRow> rows;
    for (const ConeInLane& cone : cones) {
        if (rows.empty() || cone.distance - rows.back().End > kGap)
            rows.push_back({.Name = cone.row, .Start = cone.distance, .End = cone.distance});
        ConeRow& row = rows.back();
        row.End = cone.distance;
        ++row.Props;
        row.CrossMax = std::max(row.CrossMax, cone.cross);
    }
    std::erase_if(rows, [&](const ConeRow& row) { return row.Props < minProps; });
    return rows;
}

const ConeRow* FindConeRow(const List<ConeRow>& rows, float distance, float before, float after) {
    const auto row = std::ranges::find_if(
        rows, [&](const ConeRow& one) { return one.Start - before <= distance && distance <= one.End + after; });
    return row == rows.end() ? nullptr : &*row;
}
