// What graphs can do with segments, and with values of their own that are saved with the player's progress.
#pragma once

#include "engine/scripting/graph.h"

class SegmentControllerUnit : public GraphUnit {
public:
    std::string segmentNameValue;
    void Define(Ports& ports) override;
};

// Whoever enters one of its segments leaves the others.
class MultiSegmentControllerUnit : public GraphUnit {
public:
    List<std::string> segmentNameValue = {"s1", "s2"};

    int InputCount() const { return inputCount; }
    void SetInputCount(int count);  // 2 to 10
    void Define(Ports& ports) override;

private:
    int inputCount = 2;
};

class GetSegmentationVariable : public GraphUnit {
public:
    bool specifyFallback = false;
    bool IsDefined(GraphRun& run) const;  // there is a value of that name
    void Define(Ports& ports) override;
};

class SetSegmentationVariable : public GraphUnit {
public:
    void Define(Ports& ports) override;
};
