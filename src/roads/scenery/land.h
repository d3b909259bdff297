#pragma once

#include "models/facets.h"
#include "roads/course/road.h"

// The ground around a road. Near it, it is a fine band that follows the road, so that cliffs and banks keep their edges; further
// out a coarse grid, which dives under that band.
class Land {
public:
    static constexpr float kBandWidth = 215;  // m from the barrier
    static constexpr float kReach = 1700;     // m beyond the road at which the grid ends
    static constexpr float kTunnelRoof = 9;   // m above the road, where the ground over a tunnel begins
    static constexpr int kTilesAcross = 4;    // of the grid

    explicit Land(const Road& road);

    struct Spot {
        Vector3 position;
        float steepness = 0;    // m up or down for each metre, where it is steepest
        bool nearRoad = false;  // far out from this part of it, but near another
    };
    Spot At(float distance, RoadSide side, float out) const;  // out: m from the barrier

    void AddBand(Facets& facets, float from, float to) const;  // within one section
    void AddTile(Facets& facets, int tile) const;
    Rect Extent() const { return extent; }  // x and z

private:
    // What verges say of one place; those of several are mixed by weights.
    struct Mixture {
        float base = 0, rise = 0, rough = 0, mesas = 0, weight = 0;
        Color color = Color::Clear(), patches = Color::Clear();

        void Add(const Verge& verge, float roadHeight, float out, float share);
        Facets::Corner At(Vector3 place, float out) const;
    };
    struct Station {
        RoadCourse::Place place;
        const Verge *left, *right;
    };

    Facets::Corner MakeBandCorner(int row, RoadSide side, int column) const;
    const Facets::Corner& BandCorner(int row, RoadSide side, int column) const;
    float HeightAtRoad(float distance, float out, float natural) const;
    float ShareWithin(RoadLevel level, float distance) const;
    Facets::Corner FarCorner(Vector3 place, float& out) const;
    Facets::Corner GridCorner(int column, int row, bool drawn = false) const;
    Spot OnGrid(Vector3 place) const;
    static Rect ExtentOf(const RoadCourse& course);

    const Road& road;
    Rect extent;
    List<Station> stations;
    std::vector<Facets::Corner> band;
    int rowCount = 0;
};
