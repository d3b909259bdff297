// What is seen all around from a row of places along a track.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/vector.h"

class CubeTexture;

class TrackReflectionSet : public DataAsset {
public:
    struct Point {
        int id = 0;               // stays when other points come or go; its cube is named after it
        Vector3 position;         // in the space of the track's root
        float distance = 0;       // m along the lap; greater than that of the point before
        int resolution = 0;       // pixels; 0: the set's
        std::string cube;         // an address, so that only those near the car are in memory
        Ref<CubeTexture> memory;  // or one that always is

        // What its cube was made with.
        Vector3 bakedPosition;
        int bakedResolution = 0;
        std::string bakedSettings, bakedAt, bakedTrack;

        bool HasCube() const { return memory || !cube.empty(); }
        void SetCubemap(const Ref<CubeTexture>& next);  // into memory, in place of the address
    };

    // What the points were laid along, and how.
    std::string layoutId, variantName = "Day", sourceTemplateGuid, laneName;
    float spacing = 200, height = 1.5f;  // m

    int nextId = 0;
    float loopLength = 0;    // m
    bool closedLoop = true;  // the last point leads back to the first
    List<Point> points;

    // How the cubes are made.
    int resolution = 128, bakeResolution = 512;  // pixels
    float nearClip = 0.3f, farClip = 8000;       // m
    int cullingMask = 524417;                    // the layers Default, Vista and Road
    float fogDensity = 0.0004f;
    bool grade = true, clouds = true;

    int Count() const { return points.Count(); }
    int TakeId() { return nextId++; }
    int ResolutionOf(int index) const { return points[index].resolution >= 1 ? points[index].resolution : resolution; }
    std::string SettingsStamp(int index) const;
    bool IsStale(int index) const;  // its cube is missing, or was made elsewhere or otherwise
    void CollectProblems(List<std::string>& problems) const;
};
