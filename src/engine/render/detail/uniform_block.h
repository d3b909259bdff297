#pragma once

#include "engine/standard.h"

// Values that all shaders read, at one of the places that ShaderProgram::kOwnBlocks names.
class UniformBlock {
public:
    explicit UniformBlock(unsigned place) : place(place) {}
    template <class Data>
    void Set(const Data& data) { Set(&data, sizeof data); }

private:
    void Set(const void* data, size_t size);
    unsigned place, buffer = 0;
};
