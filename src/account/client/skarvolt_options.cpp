/*
 * Checks the client's settings before use and gives the platform as a lower-case word. Validate
 * makes its demands in order and throws at the first that fails, so a later demand can rely on the
 * earlier ones.
 */
#include "account/client/skarvolt_options.h"

#include "engine/network/web_address.h"
#include "engine/text/words.h"

namespace {

// Takes up to three parts of one to five digits: "0.1.95" passes, "0.1.95b" fails on the letter
// and "0.1.123456" on its length.
bool IsVersion(std::string_view text) {
    const auto numbers = Split(text, ".");
    return numbers.size() <= 3 && std::ranges::all_of(numbers, [](const std::string& number) {
               return !number.empty() && number.size() <= 5 && number.find_first_not_of("0123456789") == number.npos;
           });
}

void Demand(bool holds, const char* message) {
    if (!holds) throw std::invalid_argument(message);
}

}  // namespace

std::string SkarvoltOptions::PlatformHeader() const {
    // Unknown would come out as "steam" too; Validate refuses it.
    return Platform == ClientPlatform::Android ? "android" : Platform == ClientPlatform::IOS ? "ios" : "steam";
}

void SkarvoltOptions::Validate() const {
    const auto address = WebAddress::Parse(BaseUrl);
    Demand(address && (address->scheme == "https" || address->scheme == "http"), "BaseUrl must be an absolute http(s) URL.");
    // The address can be read here only because the demand above has thrown when parsing gave
    // none.
    Demand(address->scheme == "https" || AllowInsecureHttp || address->IsLoopback(),
           "BaseUrl must use https: tokens and credentials would travel unencrypted. Plain http is only for loopback or "
           "AllowInsecureHttp (development).");
    Demand(Platform > ClientPlatform::Unknown && Platform <= ClientPlatform::Steam, "Platform must be Android, IOS or Steam.");
    Demand(IsVersion(ClientVersion), "ClientVersion must be major.minor.patch (numbers only), e.g. 0.1.95.");
    Demand(std::min({BootstrapTimeout, RequestTimeout, PlatformTimeout, RetryBaseDelay, MaintenancePollInterval}) > TimeSpan() &&
               RetryMaxDelay >= RetryBaseDelay && AccessTokenRefreshMargin >= TimeSpan(),
           "Timeouts and delays must be positive.");
}
