#pragma once

#include "engine/core.h"

// Takes back what a routine has changed, also when it is stopped in the middle.
class Undo {
public:
    explicit Undo(std::function<void()> undo) : undo(std::move(undo)) {}
    Undo(const Undo&) = delete;
    ~Undo() {
        try {
            undo();
        } catch (const std::exception& error) {
            LogError(error.what());
        }
    }

private:
    std::function<void()> undo;
};
