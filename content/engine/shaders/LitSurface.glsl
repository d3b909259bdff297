// The whole of the shader Lit, for it and its variants. They include Scene before it.
@property color _BaseColor #FFFFFF
@property texture _BaseMap white
@property vector _BaseMap_ST 1 1 0 0
@property float _Metallic 0
@property float _Smoothness 0.4
@property texture _BumpMap bump
@property float _BumpScale 1
@property color _EmissionColor #000000
@property float _EmissionStrength 1
// Besides, when it is dark: of lamps that are on at night.
@property float _NightGlow 0
@property texture _EmissionMap white
@property float _Cutoff 0.5
@keywords _NORMALMAP _EMISSION _ALPHATEST_ON

@pass Main
@vertex
out vec3 place;
flat out vec2 showing;
out vec3 outward;
out vec4 along;
out vec4 tint;
out vec2 at;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    outward = NormalToWorld(normal.xyz);
    along = vec4(DirectionToWorld(tangent.xyz), tangent.w);
    tint = color;
#ifdef ALSO_AT_VERTEX
    ALSO_AT_VERTEX
#endif
    at = uv0.xy * _BaseMap_ST.xy + _BaseMap_ST.zw;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
in vec4 along;
in vec4 tint;
in vec2 at;
out vec4 result;
void main() {
    Dissolve(showing.x);
    // Beyond the edge of a triangle that is seen edge-on its colours run away, and would shine.
    vec4 base = clamp(texture(_BaseMap, at) * _BaseColor * tint, 0.0, 1.0);
#ifdef _ALPHATEST_ON
    if (base.a < _Cutoff) discard;
#endif
    Surface s;
    s.albedo = ToLinear(base.rgb);
    s.metallic = _Metallic;
    s.smoothness = _Smoothness;
    s.occlusion = 1.0;
    s.normal = normalize(outward);
#ifdef _NORMALMAP
    vec3 bump = texture(_BumpMap, at).xyz * 2.0 - 1.0;
    vec3 side = normalize(along.xyz);
    s.normal = normalize(side * bump.x * _BumpScale + cross(s.normal, side) * along.w * bump.y * _BumpScale + s.normal * bump.z);
#endif
    s.emission = vec3(0);
#ifdef _EMISSION
    s.emission = ToLinear(_EmissionColor.rgb * texture(_EmissionMap, at).rgb) * (_EmissionStrength + _NightGlow * _FogColor.w);
#endif
    s.coat = 0.0;
    s.coatSmoothness = 1.0;
    result = vec4(Fogged(Shade(s, place, mix(1.0, Sunlight(place, normalize(outward)), showing.y)), place), 1);
}

@pass Shadow
@vertex
out vec2 at;
void main() {
    at = uv0.xy * _BaseMap_ST.xy + _BaseMap_ST.zw;
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec2 at;
void main() {
#ifdef _ALPHATEST_ON
    if (texture(_BaseMap, at).a * _BaseColor.a < _Cutoff) discard;
#endif
}
