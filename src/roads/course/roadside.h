// What a road is built of, and what stands around it. Props are assets of the kind PropMesh.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/curve.h"
#include "engine/math/shapes.h"

enum class RoadSide { Left, Right };  // as the road's course runs
inline constexpr RoadSide kRoadSides[] = {RoadSide::Left, RoadSide::Right};

enum class Footing {
    Ground,  // left out where that is under water
    Water,
    Road,    // beside it, at its height
    Across,  // on its middle; props are drawn for three lanes, and widen with the road
};

// From how far a thing is seen. The first three sink into the ground before they are left out.
enum class Prominence { Trifle, Small, Large, Landmark };  // trifles: only from a middling quality on

// How a prop is put down.
struct Standing {
    Footing on = Footing::Ground;
    float turn = 0;  // degrees; unturned it looks along the traffic of its side
    float up = 0;    // m
};

// Many of a kind along the road: a row, or loosely strewn.
struct Planting : Standing {
    List<std::string> props;  // one of them each time
    float every = 48;         // m
    float phase = 0;          // m by which the row is shifted
    Vector2 out;              // m from the barrier, the least and the most
    Vector2 scale = {1, 1};   // the least and the most
    Vector2 tall = {1, 1};    // a further factor on the height
    List<Vector3> wires;      // where on each of a row a wire is fixed that leads to the next one, m from its foot
    List<Color> tints;
    bool loose = false;  // anywhere and turned anyhow, in groups, and not on steep ground
    Prominence seen = Prominence::Large;
};

// One thing worth seeing: a prop, or a template where it moves or shows a text.
struct Sight : Standing {
    std::string prop, object;
    Json set;         // members of the template, as when content places one
    float at = 0.5f;  // share of its section
    RoadSide side = RoadSide::Right;
    float out = 0;  // m from the barrier
    float scale = 1;
    float clearing = 0;  // m around it in which nothing is planted
    int copies = 1;
    Vector2 step;  // m outwards and onwards from one to the next
};

// The land to one side of a section.
struct Verge {
    Curve rise;          // m above the road, by the metres from its barrier; up to 1500
    float rough = 0.5f;  // share of that by which hills and hollows differ
    float mesas = 0;     // 0 to 1: how much the heights are table mountains on a plain
    Color color, patches;
    List<Planting> plants;
};

// A shape that runs along the road, on both sides. It is seen from the left of the way that its points take.
struct RoadOutline {
    List<Vector2> points;  // m outwards from the barrier and up; what would cross the road's middle ends there
    bool fromMiddle = false;
    Color color;
    float glow = 0;
};

enum class RoadLevel { OnGround, Raised, Buried };

// A way to build a road: railed, as a bridge, as a tunnel.
class RoadStructure : public DataAsset {
public:
    List<Ref<RoadStructure>> with;  // whose outlines and rows it has too
    RoadLevel level = RoadLevel::OnGround;
    List<RoadOutline> outlines;
    List<Planting> rows;
    std::string portal;   // a prop across each end
    std::string zone;     // a template of a metre each way, stretched over the road, piece by piece
    bool lit = false;     // lamps stand in the course's rhythm, and the asphalt shows their light
    bool railed = false;  // the barriers at its sides are of metal, else of concrete

    void OnLoaded() override;
};
