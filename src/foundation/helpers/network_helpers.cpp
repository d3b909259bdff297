#include "foundation/helpers/network_helpers.h"

bool IPHelper::IsPrivateIp(const IpAddress& address) {
    const int first = address.bytes.at(0), second = address.bytes.at(1);
    return first == 10 || (first == 172 && second >= 16 && second <= 31) || (first == 192 && second == 168);
}

bool IPHelper::IsLocal(const IpAddress& address) {
    if (address.bytes.empty()) throw std::invalid_argument("address");
    const std::string text = address.Text();
    return text == "0.0.0.0" || text == "127.0.0.1" || text == "::" || text == "::1";
}

OrderedMap<std::string, std::string> UriHelper::ParseQueryString(std::string_view address) {
    auto isWord = [](char letter) {
        return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_' || (letter & 0x80);
    };
    address = address.substr(0, address.find('#'));
    OrderedMap<std::string, std::string> values;
    for (size_t at = 0; (at = address.find_first_of("?&", at)) != address.npos;) {
        std::string_view pair = address.substr(++at);
        pair = pair.substr(0, pair.find_first_of("?&"));
        const size_t equals = pair.find('=');
        if (equals == pair.npos || equals == 0 || equals + 1 == pair.size()) continue;
        const std::string name(pair.substr(0, equals));
        if (!isWord(name[0]) ||
            !std::all_of(name.begin(), name.end(), [&](char letter) { return isWord(letter) || letter == '.'; }))
            continue;
        if (values.Contains(name)) throw std::invalid_argument("the address names \"" + name + "\" twice");
        values[name] = pair.substr(equals + 1);
    }
    return values;
}

std::string UriHelper::EscapeData(std::string_view value) {
    std::string escaped;
    for (const char c : value) {
        const bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || std::strchr("-._~", c);
        if (plain && c) escaped += c;
        else escaped += '%', escaped += "0123456789ABCDEF"[(c >> 4) & 15], escaped += "0123456789ABCDEF"[c & 15];
    }
    return escaped;
}
