// The ground around roads: the colours of its corners, bare rock where it is steep, a shore, and snow on the heights.
@property texture _BaseMap white
@property color _RockColor #8C857A
@property color _LayerColor #8C857A
@property color _ShoreColor #D9C9A0
@property float _ShoreLine -1000
@property float _SnowLine 10000
// Metres from the eye between which its grain fades, on the finest quality level.
@property vector _GrainFade 1600 3200 0 0
@global float _TerrainFadeScale 1
@keywords _TERRAIN_LEAN_SLICES
@include Scene

@pass Main
@vertex
out vec3 fromEye;
out vec3 tint;
void main() {
    fromEye = ToWorld(position.xyz) - _CameraPosition.xyz;
    tint = color.rgb;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
@include Facets
in vec3 fromEye;
in vec3 tint;
out vec4 result;
void main() {
    vec3 place = fromEye + _CameraPosition.xyz, normal = FacetNormal(fromEye);
    float faded = smoothstep(_GrainFade.x, _GrainFade.y, length(fromEye) / max(_TerrainFadeScale, 0.001));
    // Laid on from above, the grain would run down a steep face in streaks.
    vec2 onFace = normal.y > 0.72 ? place.xz : vec2(abs(normal.x) > abs(normal.z) ? place.z : place.x, place.y * 2.0);
    float grain = texture(_BaseMap, onFace / 11.0, faded * 8.0).g;
#ifdef _TERRAIN_LEAN_SLICES
    float layer = smoothstep(0.2, 0.6, sin(place.y * 0.47));
#else
    float layer = smoothstep(0.2, 0.6, sin(place.y * 0.47 + sin(place.y * 0.19) * 2.0));
#endif
    vec3 color = mix(_ShoreColor.rgb, tint, clamp(place.y - _ShoreLine, 0.0, 1.0));
    color = mix(color, mix(_RockColor.rgb, _LayerColor.rgb, layer), smoothstep(0.80, 0.68, normal.y));
    color = mix(color * (0.5 + 0.52 * grain), vec3(0.93, 0.95, 1.0), clamp((place.y - _SnowLine) * 0.05 + (normal.y - 0.8) * 14.0, 0.0, 1.0));
    result = vec4(Fogged(ToLinear(clamp(color, 0.0, 1.0)) * SunAndSky(place, normal), place), 1);
}

@include ShadowPass
