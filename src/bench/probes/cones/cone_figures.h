// What was measured in the stretches round the cones: of a pass, or of all passes of an arm.
#pragma once

#include <cfloat>

#include "engine/core.h"

struct ConeFigures {
    static constexpr int MaxSamples = 16384;  // of one pass

    struct Mean {
        double sum = 0;
        int count = 0;
        void Add(double value) { sum += value, ++count; }
        void Add(const Mean& other) { sum += other.sum, count += other.count; }
        std::string ToText() const;  // "1.5/20"; -1 without any
    };
    struct NearAndFar {  // from a contact with a cone
        Mean near, far;
        void Add(bool isNear, double value) { (isNear ? near : far).Add(value); }
    };

    List<float> Idx;  // px by which a traffic car jerked on the screen
    NearAndFar Jerks;
    NearAndFar CarAcceleration;  // m/s², as the player's car is drawn

    int Frames = 0, Tracked = 0, Cars = 0;
    int Contacts = 0, ContactFrames = 0;
    int Drops2 = 0;                      // frames that lost more than 2 km/h
    int N40 = 0;                         // frames longer than 40 ms
    std::array<int, 5> Steps{};          // frames with so many physics steps; the last: or more
    double DtSum = 0, DtMax = 0;         // ms
    double SawSum = 0, PenaltySum = 0;   // km/h lost in frames with a contact, and taken by the cones
    double DvAbsSum = 0;                 // km/h
    float KmhIn = -1, KmhMin = FLT_MAX;  // on the way in; the lowest
    int Passes = 0;

    void Add(const ConeFigures& pass);
    std::string Stats() const;
};
