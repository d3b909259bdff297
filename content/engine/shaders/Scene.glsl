@include Grain
// What shaders of the scene know of the camera, of the light and of the object that they draw.
layout(std140) uniform CameraData {
    mat4 _ViewProjection;
    mat4 _View;
    mat4 _InverseViewProjection;
    vec4 _CameraPosition;
    vec4 _CameraForward;     // w: the far end
    vec4 _ScreenSize;        // width, height, and one by each
    vec4 _Time;              // of the game, unscaled, length of the frame
    mat4 _EyeProjection;     // of places counted from the eye
    mat4 _InverseEyeProjection;
};
layout(std140) uniform LightData {
    vec4 _ToSun;
    vec4 _SunColor;
    vec4 _SkyTop;            // w: light boxes
    vec4 _SkyHorizon;
    vec4 _Ground;
    vec4 _LightLevels;       // ambient, reflections, clouds, number of lamps
    vec4 _FogColor;          // w: darkness
    vec4 _Fog;               // kind, density, start, end
    vec4 _LampPositions[32];
    vec4 _LampColors[32];
    vec4 _LampDirections[32];
    mat4 _ShadowMatrices[4];
    vec4 _ShadowEnds;
    vec4 _Shadow;            // cascades, size of a pixel, softness, world size of the first one's pixel
    vec4 _Washes;            // x: their number; they follow the lamps
    vec4 _RoofEnds[2];       // planes that look into the nearest tunnel
    vec4 _RoofReach;         // a ball around it
    vec4 _RoofLight;
};

// 0 in the open, 1 deep in a tunnel.
float Roofed(vec3 place) {
    vec3 away = place - _RoofReach.xyz;
    float inside = min(dot(_RoofEnds[0], vec4(place, 1)), dot(_RoofEnds[1], vec4(place, 1)));
    return dot(away, away) < _RoofReach.w * _RoofReach.w ? clamp(inside / 16.0, 0.0, 1.0) : 0.0;
}
// 0 to 1: how much lamps are needed there.
float Darkness(vec3 place) { return max(_FogColor.w, Roofed(place)); }

#ifdef VERTEX
uniform samplerBuffer _Instances;
uniform int _FirstInstance;

#ifdef MERGES
#define INSTANCE int(tangent.x)
#else
#define INSTANCE gl_InstanceID
#endif
vec4 InstanceRow(int row) { return texelFetch(_Instances, (_FirstInstance + INSTANCE) * 4 + row); }

// What @instanced names lies behind the places of all copies, one name after the other.
uniform int _InstanceCount;
vec4 InstanceValue(int name) { return texelFetch(_Instances, _InstanceCount * (4 + name) + gl_InstanceID); }

vec3 ToWorld(vec3 place) {
    vec4 at = vec4(place, 1);
    return vec3(dot(InstanceRow(0), at), dot(InstanceRow(1), at), dot(InstanceRow(2), at));
}
// For gl_Position. It counts from the eye, so that things near each other stay steady far from the origin.
vec4 ToClip(vec3 place) {
    vec4 x = InstanceRow(0), y = InstanceRow(1), z = InstanceRow(2);
    vec3 origin = vec3(x.w, y.w, z.w) - _CameraPosition.xyz;
    return _EyeProjection * vec4(origin + vec3(dot(x.xyz, place), dot(y.xyz, place), dot(z.xyz, place)), 1);
}
vec3 DirectionToWorld(vec3 direction) {
    return vec3(dot(InstanceRow(0).xyz, direction), dot(InstanceRow(1).xyz, direction), dot(InstanceRow(2).xyz, direction));
}
// Stands upright on a surface, also when the object is stretched or mirrored.
vec3 NormalToWorld(vec3 n) {
    vec3 x = InstanceRow(0).xyz, y = InstanceRow(1).xyz, z = InstanceRow(2).xyz;
    if (dot(cross(x, y), z) < 0.0) n = -n;
    return normalize(vec3(dot(cross(y, z), n), dot(cross(z, x), n), dot(cross(x, y), n)));
}
uint UserValue() { return floatBitsToUint(InstanceRow(3).x); }
uint RenderingLayers() { return uint(InstanceRow(3).w); }  // the first 24
// How much of the object is shown, and whether shadows fall on it: for Dissolve and Sunlight in the fragment stage.
vec2 Showing() { return InstanceRow(3).yz; }
#endif

#ifdef FRAGMENT
uniform sampler2D _SceneDepth;

// Where the nearest opaque thing behind this pixel is, and how far in front of the camera. The shader says @reads depth.
vec3 ScenePlace() {
    vec2 at = gl_FragCoord.xy * _ScreenSize.zw;
    vec4 place = _InverseViewProjection * (vec4(at, texture(_SceneDepth, at).r, 1) * 2.0 - 1.0);
    return place.xyz / place.w;
}
float SceneDistance() { return dot(ScenePlace() - _CameraPosition.xyz, _CameraForward.xyz); }

// Leaves out pixels of an object that gives way to another level of detail, or shows only those that the other leaves out.
void Dissolve(float shown) {
    if (shown >= 1.0) return;
    float pattern = Grain();
    if (shown > 0.0 ? pattern > shown : pattern <= shown + 1.0) discard;
}
#endif

#ifdef PLAIN
vec3 ToLinear(vec3 c) { return c * (c * (c * 0.3053 + 0.6822) + 0.0125); }
#else
vec3 ToLinear(vec3 c) { return mix(c / 12.92, pow((c + 0.055) / 1.055, vec3(2.4)), step(0.04045, c)); }
#endif
