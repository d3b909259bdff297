// The body of a car, shaped by how it looks from its side, from above and from the front. Content tells the outlines:
// assets of this kind stand in content/cars.
//
// Metres; x right, y up from the ground, z forward from the middle between the axles.
#pragma once

#include "models/kept_mesh.h"

// Each part of the body's mesh has its own material, in this order.
enum class CarPart { Paint, Glass, Trim, HeadLamps, TailLamps, Chrome, Grille, Plate, Lens, Accent, BrakeLamps, Signals };
enum class CarSide { Left, Front, Back, Top };  // from where one looks; what is seen from the left is the same on the right

// What three outlines have in common. Their corners are rounded off.
struct CarForm {
    List<Vector2> side;     // along z and up
    List<Vector2> top;      // half the width and along z, from the middle of the nose to that of the tail
    List<Vector2> front;    // half the width and up, from the middle below to the middle above
    float softness = 0.1f;  // of its edges
    float crown = 0;        // how much lower the top is at the sides
    float bow = 0;          // how much nose and tail bend back at the sides
};

// A region of the skin: what lies within the outline when one looks from that side.
struct CarMark {
    CarPart part = CarPart::Trim;
    CarSide from = CarSide::Left;
    List<Vector2> outline;  // z and y, x and y, or x and z; one that begins at x = 0 is mirrored there
    int smoothing = 2;
    float reach = 0.6f;  // of marks from the front and the back: how far from that end; from the top: down to which height; in m
    float border = 0;    // a frame of trim around it
    float depth = 0;     // how far it lies behind the skin, or before it, in m
    float Size() const;  // its smaller side
};

// A gap between two panels, or a strip on them.
struct CarSeam {
    CarSide from = CarSide::Left;
    List<Vector2> points;  // as those of a mark's outline
    CarPart part = CarPart::Trim;
    float width = 0.006f;
};

// Windows that follow the cabin's own edges, so that they fit whatever its shape.
struct CarGlazing {
    float pillar = 0;                   // how much of the cabin stays around them; 0: there are none but those of marks
    float roofFront = 0, roofRear = 0;  // z where the windscreen ends, and where the rear window begins
    float rearWindowEnd = -9;           // z
    Vector2 sideEnd{-9, 0};  // z where the side windows end at the roof's height, and how much further back for each metre down
    List<float> posts;       // z of dark bars across the side windows
};

class CarBodyMesh : public KeptMesh {
public:
    Ref<CarBodyMesh> like;  // another body whose outlines this one shares, for a coarser model of it: only cell is its own
    CarForm body, cabin;
    float frontAxle = 1.32f, rearAxle = -1.32f;
    float axleHeight = 0.34f;
    float archRadius = 0.39f;
    float archReach = 0.92f;                 // half the width of the raised arches; 0: none
    Vector3 mirror = {0.93f, 0.98f, 0.52f};  // the middle of the right one; x = 0: none
    CarGlazing glazing;
    List<CarMark> marks;
    List<CarSeam> seams;
    float sill = 0.27f;   // below this height everything is trim
    float cell = 0.045f;  // size of the triangles: greater for distant models
    float tolerance = 0;  // how far the skin may stray to save triangles, in m
    bool hasFloor = true;

    void OnLoaded() override;
    // Where one meets the skin, looking from that side at the right half; the mesh need not be made for it.
    List<Vector3> SurfaceAt(CarSide from, const List<Vector2>& seen) const;
    // Where the windows begin, going level from within the cabin's right half; the heights of the rays do not count.
    List<Vector3> SillsAlong(const List<Ray>& ways) const;

private:
    void Build();
    Bounds Size() const;
    void AddWells(const std::function<float(Vector3)>& solid);
    void AddCabin();
    void AddLiveryChannel();
    void SpreadPlate();
};

// Some parts of a body as a mesh of their own, so that they can have a renderer of their own.
class CarBodyPiece : public Mesh {
public:
    struct Share {
        CarPart part = CarPart::Paint;
        int side = 0;  // -1: only what is on the left, 1: on the right
    };
    Ref<CarBodyMesh> whole;
    List<Share> shares;     // each becomes a part
    bool isInward = false;  // only the cabin, and as one sees it from within

    void OnLoaded() override;

private:
    void Build();
};
