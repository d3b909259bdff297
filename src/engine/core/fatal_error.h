#pragma once

#include "engine/standard.h"

// What the program cannot go on with: it ends with this one line and status 1. It is no std::exception, so that code which
// survives other errors lets it through.
class FatalError {
public:
    explicit FatalError(std::string message) : message(std::move(message)) {}
    virtual ~FatalError() = default;
    const char* what() const noexcept { return message.c_str(); }

private:
    std::string message;
};
