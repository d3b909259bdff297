// The texts of the account's dialogs.
#pragma once

#include "engine/standard.h"

namespace AccountTerms {

std::string Term(const std::string& key);
std::string Term(const std::string& key, int64_t unixMs);  // with that day as its DATE
std::string FormatDate(int64_t unixMs);                    // the local day, as the language writes it at length
std::string PlatformTerm(const std::string& key);          // the key that names this device's platform
std::string RejectionTerm(const std::string& reason);      // the key for why a name was refused

}  // namespace AccountTerms
