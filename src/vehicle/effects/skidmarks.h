#pragma once

#include "vehicle/core/singleton.h"

// Draws what tyres leave on the ground.
class Torvex_SkidmarksManager : public Torvex_Singleton<Torvex_SkidmarksManager> {
public:
    // Lays a piece, joined to the one of lastIndex unless that is -1, and answers the new one's index.
    virtual int AddSkidMark(Vector3 position, Vector3 normal, float intensity, float width, int lastIndex, int groundIndex) = 0;
    virtual void CleanSkidmarks() = 0;
    virtual void CleanSkidmarks(int groundIndex) = 0;
};
