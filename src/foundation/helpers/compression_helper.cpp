/*
 * Copies streams in parts and unpacks compressed assets, whose described property is Base64 while
 * the field holds the gzip bytes.
 */
#include "foundation/helpers/compression_helper.h"

DESCRIBE(CompressedTextAsset) { Property("compressedData", &CompressedTextAsset::Text, &CompressedTextAsset::SetText); }

void CompressionHelper::CopyTo(std::istream& from, std::ostream& to) {
    // A short last part makes read fail, so gcount decides: 5000 bytes go as 4096 and 904.
    std::array<char, 4096> part;
    while (from.read(part.data(), part.size()), from.gcount() > 0) to.write(part.data(), from.gcount());
}

std::optional<std::string> CompressedTextAsset::GetBytes() const {
    if (compressedData.empty()) return std::nullopt;
    return CompressionHelper::DeCompressFromBytes(compressedData);
}
