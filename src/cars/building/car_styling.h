// A car as a designer sketches it: its line from the side, a few widths, its lamps and openings. The outlines of the body,
// windows, doors and everything small follow from that. Metres; z forward from the middle between the axles, y up.
#pragma once

#include "models/car_body_mesh.h"

// A patch on the car's right half, as one sees it from its side.
struct CarPatch {
    Vector4 box;                  // from x, y to x, y; one that begins at x = 0 goes on to the other half
    float slant = 0;              // how much higher its outer end is
    List<Vector2> outline;        // in place of a box
    int smoothing = 1;            // 0: sharp corners; 3: round
    std::optional<CarSide> from;  // where it is not the usual one of its list
    std::optional<float> reach;
    CarPart part = CarPart::Trim;  // of details
    float depth = 0;

    List<Vector2> Corners(Vector2 scale = {1, 1}) const;  // scaled about its middle
    Vector2 Middle() const;
};

struct CarStyling {
    float wheelbase = 2.6f;
    float floor = 0.15f;         // its height
    List<Vector2> line;          // from the foot of the nose over bonnet and doors to the foot of the tail
    List<float> widths;          // halves: at the nose, the front wheels, the doors, the rear wheels, the tail
    Vector2 sweep{0.3f, 0.15f};  // how far the corners of nose and tail lie back
    float roundness = 0.25f;     // how far the bends of the line reach
    float shoulder = 0.1f;       // how much narrower the body is at its top
    float flare = 0.015f;        // how far the arches stand out

    List<Vector2>
        roof;  // from the foot of the windscreen to that of the rear window; the second and the last but one end the glass
    Vector2 cabinWidths{0.78f, 0.6f};  // halves: below the windows, and at the roof
    float taper = 0.9f;                // what is left of that at the cabin's rear end
    float pillar = 0.07f;
    Vector2 sideWindowEnd{-9, 0};  // as in CarGlazing
    float rearWindowEnd = -9;
    List<float> doors;  // z of their edges, from the front; posts stand at the inner ones

    List<CarPatch> headLamps, tailLamps;  // the first of each has the signal below it
    List<CarPatch> intakes;               // from the front
    List<CarPatch> details;               // from the side

    float HalfWidth() const { return std::max(widths[1], widths[3]); }
    float Nose() const;
    float Tail() const;
    float RoofHeight() const;
    float BeltAt(float z) const;  // the height of the line
    Vector3 Mirror() const;       // the right one

    CarPatch FrontSignal() const;
    CarPatch RearSignal() const;
    void Shape(CarBodyMesh& body, float wheelRadius, bool withSeams) const;
};
