// Compares settings of the picture while a car is driven. Each gets its turns, always after one without any: base, a, base, b,
// and in the next round base, b, base, a.
#pragma once

#include "bench/knobs/low_knobs.h"

class ArmCycle {
public:
    ArmCycle(const std::string& spec, float block, float settle, int settleFrames, double now);  // "mip1|lodBias1"; s
    void Tick(double now);
    void End();

    static List<std::string> CarPaintArms(const std::string& spec);  // each that occurs, once

private:
    void Next(double now);
    std::string NextArm();
    void Label();  // what the probes file their readings under

    List<std::string> candidates;
    float block, settle;  // s
    int settleFrames;
    LowKnobs::Snapshot baseline = LowKnobs::Snapshot::Capture();
    double blockStart = 0;
    int blockFrame = 0;
    int index = -1, cycle = 0;
    int blockNo = 0;  // over the whole run, from 1
    std::string arm;
    bool settled = false;
};
