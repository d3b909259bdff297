#pragma once

#include "models/prop_mesh.h"

enum class VehicleDetail { Near, Far, Tiny };

// How a traffic vehicle looks, in a few hundred triangles: a body drawn through its stations, and what is fitted to it.
// Metres; x right, y up from the road, z forward from the middle of the vehicle. It is drawn with the shader TrafficBody.
struct VehicleShape {
    // From the nose to the tail: z, the height of the waist, that of the roof (0: none), and the share of the width.
    // Where a roof begins or ends there is a screen.
    List<Vector4> stations;
    float width = 1.8f;
    float floor = 0.22f;
    float lean = 0.17f;                          // by which the cabin is narrower at its roof, on each side
    float roofDepth = 0.07f;                     // of paint above the windows
    float windowsTo = -100;                      // z behind which it has none
    float pane = 1.2f;                           // the longest window
    float headLamps = 0.66f, tailLamps = 0.82f;  // heights

    List<float> axles;  // z; the first steers
    float wheelRadius = 0.32f;

    List<PropPiece> load;     // in their own colours
    List<PropPiece> painted;  // in the vehicle's

    Bounds Size() const;
    float WheelWidth() const { return wheelRadius * 0.7f; }
    float WheelOffset() const { return (width - WheelWidth()) / 2 + 0.02f; }  // of a wheel's middle from the vehicle's

    // From near the first and the last axle are left to wheels of their own. From afar it is one piece, and plainer. Tiny, it
    // has only what still takes a pixel.
    Ref<Mesh> MakeBody(VehicleDetail detail) const;
    Ref<Mesh> MakeWheel() const;
};
