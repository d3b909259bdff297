// How surfaces answer to light.
struct Surface {
    vec3 albedo;         // linear
    float metallic;
    float smoothness;
    float occlusion;
    vec3 normal;
    vec3 emission;
    float coat;          // a layer of clear lacquer over it
    float coatSmoothness;
};

vec3 SkyLight(vec3 direction) {
    float up = clamp(direction.y, 0.0, 1.0);
    return mix(_SkyHorizon.rgb, _SkyTop.rgb, sqrt(up));
}

// The cube of the probe that holds for the object, and one that is blended with it.
uniform samplerCube _Reflection, _SecondReflection;
// Its strength, 0 without one; the power that makes light of its colours; its smallest copy; its share.
uniform vec4 _ReflectionLevels, _SecondReflectionLevels;
#ifdef PLAIN
bool HasProbe() { return false; }
#else
bool HasProbe() { return _ReflectionLevels.x > 0.0; }
#endif
vec3 CubeLight(samplerCube cube, vec4 levels, vec3 direction, float copy) {
    vec3 light = textureLod(cube, direction, copy).rgb;
    return min(levels.y == 1.0 ? light : pow(light, levels.yyy), 16.0) * levels.x;
}
vec3 ProbeLight(vec3 direction, float copy) {
    vec3 light = CubeLight(_Reflection, _ReflectionLevels, direction, copy);
    vec4 second = _SecondReflectionLevels;
    if (second.w <= 0.0) return light;
    copy *= second.z / max(_ReflectionLevels.z, 1.0);
    return mix(light, second.x > 0.0 ? CubeLight(_SecondReflection, second, direction, copy) : SkyLight(direction), second.w);
}

// What a surface mirrors when it looks there. Without a probe: the ground, a line of trees and houses far away, the sky.
// Rough ones see it blurred.
vec3 Surrounding(vec3 direction, float roughness) {
#ifndef PLAIN
    if (HasProbe()) return ProbeLight(direction, roughness * (1.7 - 0.7 * roughness) * _ReflectionLevels.z);
#endif
    float blur = mix(0.012, 0.7, roughness);
    vec3 ground = _Ground.rgb * (_SunColor.rgb * max(_ToSun.y, 0.0) * 0.35 + _SkyHorizon.rgb * 0.4);
    ground = mix(ground, vec3(dot(ground, vec3(0.3, 0.59, 0.11))), 0.8);  // mostly it is the road
#ifdef PLAIN
    return mix(ground, SkyLight(direction), smoothstep(-blur, blur + 0.07, direction.y));
#else
    // What stands along the way passes by as the camera moves.
    vec2 there = _CameraPosition.xz + direction.xz * inversesqrt(max(dot(direction.xz, direction.xz), 1e-4)) * 30.0;
    float skyline = 0.08 + 0.035 * sin(there.x * 0.17 + 1.0) * sin(there.y * 0.13) + 0.02 * sin(there.x * 0.41 + there.y * 0.37);
    vec3 far = mix(ground * 0.35, SkyLight(direction), smoothstep(skyline - blur, skyline + blur, direction.y));
    if (_SkyTop.w > 0.0) {
        // Three long ones beside each other, a metre and a half apart for each metre of height. Where a bend shows them narrower
        // than a pixel, they become an even sheen.
        vec2 above = direction.xz / max(direction.y, 0.1), away = vec2(abs(abs(abs(above.x) - 0.75) - 0.75), abs(above.y) - 2.6);
        float soft = 0.03 + blur + length(fwidth(above));
        float seen = smoothstep(0.06 + soft, 0.06 - soft, away.x) * smoothstep(soft, -soft, away.y) * smoothstep(0.1, 0.2, direction.y);
        far += _SkyTop.w * seen * 0.09 / (0.06 + soft) / (1.0 + 8.0 * roughness);
    }
    return mix(ground, far, smoothstep(-blur, blur, direction.y));
#endif
}

// The lamps of a hall also light its floor and, above the height of a car, its walls. Lacquer hardly shows that; bare metal is
// black without it.
float HallLight(vec3 direction, float roughness) {
    float soft = 0.3 + 0.7 * roughness;  // their edges would look like patches of another colour
    return _SkyTop.w * (0.1 + 0.5 * smoothstep(0.2 - soft, 0.2 + soft, direction.y) * smoothstep(0.6 + soft, 0.6 - soft, direction.y));
}

// A shader that knows better what its surfaces mirror defines this before it includes the lighting.
#ifndef MIRRORED
#define MIRRORED Surrounding
#endif

vec3 AmbientLight(vec3 normal) {
    vec3 ground = _Ground.rgb * (_SunColor.rgb * max(_ToSun.y, 0.0) * 0.35 + _SkyHorizon.rgb * 0.3);
    vec3 sky = mix(_SkyHorizon.rgb, _SkyTop.rgb, 0.25);
    return mix(ground, sky, normal.y * 0.5 + 0.5) * _LightLevels.x;
}

// Near the eye a probe knows better: under a roof there is no sky. But where it is darker than the open, lamps are on, which
// light a car far more than their few texels tell.
vec3 AmbientAt(vec3 place, vec3 normal) {
    vec3 open = AmbientLight(normal);
#ifndef PLAIN
    if (HasProbe()) {
        vec3 probed = ProbeLight(normal, _ReflectionLevels.z - 0.4) * min(_LightLevels.x, 1.3);
        const vec3 weights = vec3(0.3, 0.59, 0.11);
        probed = mix(probed * max(dot(open, weights) * 0.9 / max(dot(probed, weights), 1e-4), 1.0), open, 0.25);
        return mix(probed, open, smoothstep(100.0, 250.0, distance(place, _CameraPosition.xyz)));
    }
#endif
    return open;
}

float Highlight(vec3 normal, vec3 toLight, vec3 toEye, float roughness) {
    vec3 between = normalize(toLight + toEye);
    float a = max(roughness * roughness, 0.002), a2 = a * a;
    float nh = max(dot(normal, between), 0.0), lh = dot(toLight, between);
    float d = nh * nh * (a2 - 1.0) + 1.0;
    return min(a2 / (4.0 * d * d * max(lh * lh, 0.1) * (a + 0.5)), 400.0);
}

float Fresnel(float cosine) {
    float aside = 1.0 - clamp(cosine, 0.0, 1.0), square = aside * aside;
    return square * square * aside;
}

vec3 LitBy(Surface s, vec3 f0, vec3 toLight, vec3 toEye, vec3 light) {
    float facing = max(dot(s.normal, toLight), 0.0);
    if (facing <= 0.0) return vec3(0);
    // Under lacquer only metal shines by itself.
    vec3 answer = s.albedo * (1.0 - s.metallic) + f0 * (1.0 - 0.8 * s.coat * (1.0 - s.metallic)) * Highlight(s.normal, toLight, toEye, 1.0 - s.smoothness);
    if (s.coat > 0.0) answer += 0.05 * s.coat * Highlight(s.normal, toLight, toEye, 1.0 - s.coatSmoothness);
    return answer * light * facing;
}

// Washes throw no shadows: a shader for what lies sheltered defines less before it includes the lighting.
#ifndef WASH_SHARE
#define WASH_SHARE 1.0
#endif

vec3 Lamps(Surface s, vec3 f0, vec3 place, vec3 toEye, int washes) {
    vec3 sum = vec3(0);
    int count = int(_LightLevels.w);
    for (int i = 0; i < count + washes; ++i) {
        vec3 way = _LampPositions[i].xyz - place;
        float square = dot(way, way), part = square * _LampPositions[i].w;
        if (part >= 1.0) continue;
        vec3 toLight = way * inversesqrt(max(square, 1e-4));
        float cone = clamp(dot(-toLight, _LampDirections[i].xyz) * _LampColors[i].w + _LampDirections[i].w, 0.0, 1.0);
        float falloff = (1.0 - part * part) * (1.0 - part * part);
        falloff *= i < count ? 1.0 / (1.0 + square * 0.12) : WASH_SHARE / (1.0 + part * 6.0);
        sum += LitBy(s, i < count ? f0 : f0 * WASH_SHARE, toLight, toEye, _LampColors[i].rgb * falloff * cone * cone);
    }
    return sum;
}
// For the ground.
vec3 Lamps(Surface s, vec3 f0, vec3 place, vec3 toEye) { return Lamps(s, f0, place, toEye, 0); }

// A tunnel's lamps shine from above, and pass by.
vec3 RoofLight(vec3 place, vec3 normal) {
    float passing = cos(dot(_RoofEnds[0], vec4(place, 1)) * 0.3927), up = normal.y * 0.5 + 0.5;
    return _RoofLight.rgb * (0.16 + up * up * (0.95 + 0.45 * passing));
}

vec3 Shade(Surface s, vec3 place, float sunlight) {
    vec3 toEye = normalize(_CameraPosition.xyz - place);
    float facing = max(dot(s.normal, toEye), 0.0), roofed = Roofed(place);
    vec3 f0 = mix(vec3(0.04), s.albedo, s.metallic);
    vec3 color = LitBy(s, f0, _ToSun.xyz, toEye, _SunColor.rgb * sunlight * (1.0 - roofed));
    color += Lamps(s, f0, place, toEye, int(_Washes.x));

    float rough = 1.0 - s.smoothness;
    vec3 mirrored = reflect(-toEye, s.normal);
    vec3 edge = (max(vec3(s.smoothness), f0) - f0) * (1.0 - s.coat);  // at the edges lacquer mirrors alone
    vec3 around = mix(AmbientAt(place, s.normal), RoofLight(place, s.normal), roofed) * s.albedo * (1.0 - s.metallic);
    vec3 mirrors = _LightLevels.y * mix(vec3(1), _RoofLight.rgb * 0.35, HasProbe() ? 0.0 : roofed);  // there is no sky
    around += MIRRORED(mirrored, rough) * (f0 + edge * Fresnel(facing)) * mirrors / (1.0 + rough * rough);
    if (_SkyTop.w > 0.0) around += HallLight(mirrored, rough) * f0 * mirrors * s.metallic * s.metallic;
    if (s.coat > 0.0) {
        float shine = (0.06 + 0.6 * Fresnel(facing)) * s.coat;  // all of it would wash the colours out
        vec3 seen = MIRRORED(mirrored, 1.0 - s.coatSmoothness) * mirrors;
        // By day it is mostly the blue of the sky, which would turn red paint into pink and yellow into green.
        around = mix(around, mix(seen, vec3(dot(seen, vec3(0.3, 0.59, 0.11))), 0.7 - 0.7 * _FogColor.w), shine);
    }
    return min(color + around * s.occlusion + s.emission, vec3(100.0));  // more than that has no room in the picture
}

vec3 Fogged(vec3 color, vec3 place) {
    float far = distance(place, _CameraPosition.xyz), clear = 1.0, thick = far * _Fog.y;
    if (_Fog.x > 2.5) clear = exp(-thick * thick);
    else if (_Fog.x > 1.5) clear = exp(-thick);
    else if (_Fog.x > 0.5) clear = clamp((_Fog.w - far) / max(_Fog.w - _Fog.z, 0.01), 0.0, 1.0);
    return mix(_FogColor.rgb, color, clear);
}

uniform sampler2DShadow _ShadowMap;

// How much of the sun reaches a place: 0 in the shadow.
float Sunlight(vec3 place, vec3 normal) {
    float far = dot(place - _CameraPosition.xyz, _CameraForward.xyz);
    int count = int(_Shadow.x), cascade = 0;
    while (cascade < count && far > _ShadowEnds[cascade]) ++cascade;
    if (cascade >= count) return 1.0;
    float away = _Shadow.w * _ShadowEnds[cascade] / _ShadowEnds[0] * 1.5;
    vec3 at = (_ShadowMatrices[cascade] * vec4(place + normal * away, 1)).xyz;
    float light = 0.0;
    if (_Shadow.z < 0.5) {
        light = texture(_ShadowMap, at);
    } else {
        vec2 pixel = 1.0 / vec2(textureSize(_ShadowMap, 0));
        for (int i = 0; i < 9; ++i) light += texture(_ShadowMap, at + vec3(vec2(i % 3 - 1, i / 3 - 1) * pixel * 1.2, 0)) / 9.0;
    }
    // The last ones fade out before they end.
    return cascade + 1 < count ? light : mix(light, 1.0, smoothstep(0.85, 1.0, far / _ShadowEnds[cascade]));
}
