// Roads, meadows and whatever else lies flat and wide: its pictures are laid over the world, and vary from afar.
@property color _BaseColor #FFFFFF
@property texture _BaseMap white
@property texture _BumpMap bump
@property float _BumpScale 1
@property float _Metres 4
@property float _Variation 0.6
@property float _Smoothness 0.25
@global float _Wetness 0
@include Scene

@pass Main
@vertex
out vec3 place;
flat out vec2 showing;
out vec3 outward;
out vec4 tint;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    outward = NormalToWorld(normal.xyz);
    tint = color;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
in vec4 tint;
out vec4 result;
void main() {
    Dissolve(showing.x);
    vec2 at = place.xz / _Metres;
    vec3 picture = texture(_BaseMap, at).rgb;
    float sunlight = mix(1.0, Sunlight(place, normalize(outward)), showing.y);
#ifdef PLAIN
    vec3 normal = normalize(outward), albedo = ToLinear(picture * _BaseColor.rgb * tint.rgb);
    Surface s = Surface(albedo, 0.0, _Smoothness, 1.0, normal, vec3(0), 0.0, 1.0);
    vec3 light = AmbientLight(normal) + _SunColor.rgb * max(dot(normal, _ToSun.xyz), 0.0) * sunlight;
    vec3 shaded = albedo * light + Lamps(s, vec3(0.04), place, normalize(_CameraPosition.xyz - place));
#else
    // The same picture, large and turned: nobody sees it repeat.
    float broad = texture(_BaseMap, mat2(0.8, 0.6, -0.6, 0.8) * at * 0.117).g, wide = texture(_BaseMap, at * 0.0171).g;
    float vary = (broad + wide) / max(textureLod(_BaseMap, vec2(0.5), 9.0).g * 2.0, 0.01);
    Surface s;
    s.albedo = ToLinear(picture * _BaseColor.rgb * tint.rgb) * mix(1.0, vary * vary, _Variation);
    s.metallic = 0.0;
    s.smoothness = _Smoothness;
    s.occlusion = 1.0;
    s.normal = normalize(outward);
    vec3 bump = texture(_BumpMap, at).xyz * 2.0 - 1.0;
    s.normal = normalize(s.normal + vec3(bump.x, 0, bump.y) * _BumpScale);
    s.emission = vec3(0);
    // Water darkens the ground, fills it and mirrors the sky.
    s.coat = _Wetness * smoothstep(0.35, 0.9, s.normal.y) * clamp(0.55 + (broad - 0.7) * 1.5, 0.0, 1.0);
    s.coatSmoothness = 0.93;
    s.albedo *= 1.0 - 0.5 * _Wetness;
    vec3 shaded = Shade(s, place, sunlight);
#endif
    result = vec4(Fogged(shaded, place), 1);
}

@include ShadowPass
