#pragma once

#include "engine/standard.h"

namespace Quenbrel::Backend {

// The player's online account.
class SkarvoltAccount {
public:
    static inline std::string SupportCode;  // by which the support finds it; empty while no profile is known
};

}  // namespace Quenbrel::Backend
