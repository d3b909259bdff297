#include "engine/storage/encoding.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

namespace {
constexpr int kGzipFormat = 16 + MAX_WBITS;

Bytef* Bytes(std::string_view bytes) { return reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data())); }
}  // namespace

std::string Gzip(std::string_view bytes) {
    z_stream stream{};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzipFormat, 8, Z_DEFAULT_STRATEGY);
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = Bytes(bytes);
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = Bytes(packed);
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::string Gunzip(std::string_view bytes, size_t most) {
    z_stream stream{};
    inflateInit2(&stream, kGzipFormat);
    std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    stream.next_in = Bytes(bytes);
    stream.avail_in = static_cast<uInt>(bytes.size());
    std::string content;
    std::array<char, 16384> part;
    while (true) {
        stream.next_out = reinterpret_cast<Bytef*>(part.data());
        stream.avail_out = part.size();
        int state = inflate(&stream, Z_NO_FLUSH);
        if (state != Z_OK && state != Z_STREAM_END) throw EncodingError("these bytes are no whole gzip stream");
        content.append(part.data(), part.size() - stream.avail_out);
        if (content.size() > most) throw EncodingError("a gzip stream unpacks to more than " + std::to_string(most) + " bytes");
        if (state != Z_STREAM_END) continue;
        if (stream.avail_in == 0) return content;
        inflateReset(&stream);  // a gzip file may hold several streams
    }
}

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(static_cast<size_t>(EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()))));
    return text;
}

std::string FromBase64(std::string_view text) {
    size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    std::string bytes(text.size() / 4 * 3, '\0');
    bool strict = text.size() % 4 == 0 && text.find_first_of("= \t\r\n-") >= text.size() - padding;
    if (!strict || (!text.empty() && EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size())) < 0))
        throw EncodingError("this text is no Base64");
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    for (unsigned char byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

namespace {
std::string Digest(std::string_view bytes, const EVP_MD* kind) {
    std::string digest(static_cast<size_t>(EVP_MD_size(kind)), '\0');
    if (EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), nullptr, kind, nullptr) != 1)
        throw std::runtime_error("the system makes no such digest");
    return digest;
}
}  // namespace

std::string Sha256(std::string_view bytes) { return Digest(bytes, EVP_sha256()); }
std::string Sha1(std::string_view bytes) { return Digest(bytes, EVP_sha1()); }
std::string Md5(std::string_view bytes) { return Digest(bytes, EVP_md5()); }

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1) throw std::runtime_error("the system gives no random bytes");
    return bytes;
}

std::string RandomId() { return ToHex(RandomBytes(16)); }
