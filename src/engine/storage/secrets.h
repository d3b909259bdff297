// Texts that must not stand readable in a stored file. Their key lies in the data folder, for the player's own account alone.
#pragma once

#include "engine/standard.h"

class Secrets {
public:
    // The purpose is part of the seal: a text sealed for one does not open for another.
    static std::string Seal(std::string_view purpose, std::string_view secret);
    // Nothing when the text was not sealed here for this purpose, or was changed.
    static std::optional<std::string> Open(std::string_view purpose, std::string_view sealed);
};
