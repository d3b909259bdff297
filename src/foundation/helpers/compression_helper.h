// Bytes and texts in compressed and in Base64 form. What is in no such form throws EncodingError.
#pragma once

#include "engine/assets/asset.h"
#include "engine/storage/encoding.h"

class CompressionHelper {
public:
    static std::string CompressToBytes(std::string_view bytes) { return Gzip(bytes); }
    static std::string DeCompressFromBytes(std::string_view bytes) { return Gunzip(bytes); }
    static std::string Compress(std::string_view text) { return ToBase64(Gzip(text)); }
    static std::string DeCompress(std::string_view text) { return Gunzip(FromBase64(text)); }
    static std::string DeCompressToBytes(std::string_view text) { return DeCompress(text); }
    static void CopyTo(std::istream& from, std::ostream& to);
};

class BaseEncodeDecode {
public:
    static std::string Base64Encode(std::string_view text) { return ToBase64(text); }
    static std::string Base64Decode(std::string_view text) { return FromBase64(text); }
    static std::string Base64EncodeBytes(std::string_view bytes) { return ToBase64(bytes); }
    static std::string Base64DecodeBytes(std::string_view text) { return FromBase64(text); }
};

class BitHelper {
public:
    static int SingleBitsToInt32(float value) { return std::bit_cast<int>(value); }
};

// Content that is kept compressed.
class CompressedTextAsset : public DataAsset {
public:
    std::string compressedData;  // a gzip stream, which stands in its file as Base64
    std::optional<std::string> GetBytes() const;

    std::string Text() const { return ToBase64(compressedData); }
    void SetText(const std::string& text) { compressedData = FromBase64(text); }
};
