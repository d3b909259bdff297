// What is inside a car, in the colours of its vertices. The roof keeps much of the sky out, and at night the instruments light it.
@property color _BaseColor #FFFFFF
@property float _Smoothness 0.25
@property float _Glow 0
// The share of the sun that gets in, where the shadow of the car lets it.
@property float _Sunlit 0.7
@keywords _BONES
@include Scene
@include Bones

@pass Main
@vertex
out vec3 place;
out vec3 outward;
out vec3 tint;
void main() {
#ifdef _BONES
    vec3 at = WithBones(vec4(position.xyz, 1)), facing = WithBones(vec4(normal.xyz, 0));
#else
    vec3 at = position.xyz, facing = normal.xyz;
#endif
    place = ToWorld(at);
    outward = NormalToWorld(facing);
    tint = color.rgb * _BaseColor.rgb;
    gl_Position = ToClip(at);
}
@fragment
#define WASH_SHARE 0.2
@include Lighting
in vec3 place;
in vec3 outward;
in vec3 tint;
out vec4 result;
void main() {
    const vec3 kNightLight = vec3(0.3, 0.36, 0.48);
    vec3 albedo = ToLinear(clamp(tint, 0.0, 1.0)), n = normalize(outward);
    float toEye = max(dot(n, normalize(_CameraPosition.xyz - place)), 0.0);
    vec3 around = mix(vec3(0.22), kNightLight, _FogColor.w) * (0.35 + 0.65 * toEye * toEye);
    Surface s = Surface(albedo, 0.0, _Smoothness, 0.55, n, albedo * (around + _Glow), 0.0, 1.0);
    result = vec4(Fogged(Shade(s, place, _Sunlit > 0.0 ? Sunlight(place, n) * _Sunlit : 0.0), place), 1);
}
