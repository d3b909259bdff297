// How curves and network addresses stand in JSON that comes from afar. What has another form throws JsonError.
#pragma once

#include "engine/json/json.h"
#include "engine/math/curve.h"
#include "engine/network/address.h"

// Base64 of 28 bytes: time, value, tangents, the weighted mode, weights.
class KeyFrameJsonConverter {
public:
    static Json Write(const CurveKey& key);
    static CurveKey Read(const Json& from);
};

// {"ps": how it goes on behind the last key, "pr": before the first one, "k": [keys]}
class AnimationCurveJsonConverter {
public:
    static Json Write(const Curve& curve);
    static Curve Read(const Json& from);
};

// {"Address": "127.0.0.1", "Port": 123}
class IPEndPointConverter {
public:
    static Json Write(const IpEndPoint& place);
    static IpEndPoint Read(const Json& from);
};
