// Bytes in other forms. Bytes stand in texts here, whatever they mean.
#pragma once

#include "engine/standard.h"

// What was to be decoded is not in the form that it should have.
class EncodingError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

std::string Gzip(std::string_view bytes);
// What unpacks to more than `most` bytes is refused, before it fills the memory.
std::string Gunzip(std::string_view bytes, size_t most = 64 << 20);

std::string ToBase64(std::string_view bytes);  // with +, / and = at the end
std::string FromBase64(std::string_view text);
std::string ToHex(std::string_view bytes);  // in small letters

std::string Sha256(std::string_view bytes);  // 32 bytes
std::string Sha1(std::string_view bytes);    // 20 bytes; for names, not against people
std::string Md5(std::string_view bytes);     // 16 bytes; for names, not against people
std::string RandomBytes(size_t count);       // that nobody can guess; the game's chances come from its random generator
std::string RandomId();                      // 128 bits as 32 hexadecimal digits
