/*
 * Turns curves, their keys and network addresses into JSON and back. A curve becomes its two wrap
 * modes and a list of keys, each key a fixed block of bytes in Base64. Reading checks the size of
 * a key, the address and the port, and reports the line of what does not fit.
 */
#include "foundation/helpers/json_converters.h"

#include "engine/storage/encoding.h"

namespace {

// Order and size of these fields are the stored form itself, so a change here makes keys written
// before unreadable.
struct PackedKey {
    float time, value, inTangent, outTangent;
    int32_t weighted;
    float inWeight, outWeight;
};
// Seven fields of 4 bytes without gaps. They are copied as they lie in memory, so the machine's
// byte order counts as well.
static_assert(sizeof(PackedKey) == 28 && std::endian::native == std::endian::little);

}  // namespace

Json KeyFrameJsonConverter::Write(const CurveKey& key) {
    const PackedKey packed{key.time, key.value, key.inTangent, key.outTangent, key.weighted, key.inWeight, key.outWeight};
    return ToBase64({reinterpret_cast<const char*>(&packed), sizeof packed});
}

CurveKey KeyFrameJsonConverter::Read(const Json& from) {
    std::string bytes;
    try {
        bytes = FromBase64(from.AsText());
    } catch (const EncodingError& error) {
        throw JsonError(error.what(), from.Line());
    }
    PackedKey packed;
    // Bytes beyond the 28 are let through and ignored.
    if (bytes.size() < sizeof packed) throw JsonError("a curve's key has 28 bytes", from.Line());
    std::memcpy(&packed, bytes.data(), sizeof packed);
    // Here the weights come before the mode, unlike in PackedKey. The mask drops bits that belong
    // to no mode.
    return {packed.time,
            packed.value,
            packed.inTangent,
            packed.outTangent,
            packed.inWeight,
            packed.outWeight,
            static_cast<CurveKey::Weighted>(packed.weighted & CurveKey::Both)};
}

Json AnimationCurveJsonConverter::Write(const Curve& curve) {
    Json keys = Json::Array();
    for (const CurveKey& key : curve.Keys()) keys.Add(KeyFrameJsonConverter::Write(key));
    return Json::MakeObject(
        {{"ps", static_cast<int>(curve.after)}, {"pr", static_cast<int>(curve.before)}, {"k", std::move(keys)}});
}

Curve AnimationCurveJsonConverter::Read(const Json& from) {
    List<CurveKey> keys;
    for (const Json& key : from["k"].Items()) keys.push_back(KeyFrameJsonConverter::Read(key));
    Curve curve(std::move(keys));
    // A wrap mode that is missing is read as 0, whereas the keys have no such default.
    curve.after = static_cast<Curve::Wrap>(from.Get("ps", 0));
    curve.before = static_cast<Curve::Wrap>(from.Get("pr", 0));
    return curve;
}

Json IPEndPointConverter::Write(const IpEndPoint& place) {
    return Json::MakeObject({{"Address", place.address.Text()}, {"Port", place.port}});
}

IpEndPoint IPEndPointConverter::Read(const Json& from) {
    const auto address = IpAddress::Parse(from["Address"].AsText());
    const int64_t port = from["Port"].AsInteger();
    if (!address) throw JsonError("\"" + from["Address"].AsText() + "\" is no address", from.Line());
    // Checked before the cast, which would turn 65536 into 0.
    if (!std::in_range<uint16_t>(port)) throw JsonError(std::to_string(port) + " is no port", from.Line());
    return {*address, static_cast<uint16_t>(port)};
}
