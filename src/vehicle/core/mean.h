#pragma once

struct Mean {
    float sum = 0;
    int count = 0;

    void Add(float value) { sum += value, ++count; }
    float Get() const { return count > 0 ? sum / static_cast<float>(count) : 0; }  // 0 of nothing
};
