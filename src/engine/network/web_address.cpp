#include "engine/network/web_address.h"

#include <curl/curl.h>

#include "engine/network/address.h"
#include "engine/text/utf8.h"

std::optional<WebAddress> WebAddress::Parse(const std::string& text) {
    const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
    if (curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK) return std::nullopt;
    auto piece = [&url](CURLUPart which) {
        char* found = nullptr;
        curl_url_get(url.get(), which, &found, CURLU_NO_DEFAULT_PORT);
        const std::unique_ptr<char, void (*)(void*)> owned(found, curl_free);
        return std::string(found ? found : "");
    };
    WebAddress address{piece(CURLUPART_SCHEME), piece(CURLUPART_USER), ToLower(piece(CURLUPART_HOST)), piece(CURLUPART_PORT),
                       piece(CURLUPART_PATH)};
    if (const std::string password = piece(CURLUPART_PASSWORD); !password.empty()) address.user += ":" + password;
    return address;
}

std::string WebAddress::Origin() const {
    return scheme + "://" + (user.empty() ? "" : user + "@") + host + (port.empty() ? "" : ":" + port);
}

bool WebAddress::IsLoopback() const {
    const auto ip = IpAddress::Parse(host.starts_with('[') ? host.substr(1, host.size() - 2) : host);
    return host == "localhost" || (ip && ip->IsLoopback());
}
