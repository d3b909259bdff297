#pragma once

class RaceRunRecorder {
public:
    static float TakeLastClosedRunDrivenKm();
};
