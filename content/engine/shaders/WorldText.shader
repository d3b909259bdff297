// Letters painted on a thing.
@property color _BaseColor #FFFFFF
@property texture _Letters black
@property float _Smoothness 0.3
@property float _Glow 0
@queue 3000
@include Scene

@pass Main
@blend alpha
@depth less
@vertex
out vec3 place;
flat out vec2 showing;
out vec3 outward;
out vec2 at;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    outward = NormalToWorld(normal.xyz);
    at = uv0.xy;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
in vec2 at;
out vec4 result;
void main() {
    float value = texture(_Letters, at).r;
    vec2 texels = fwidth(at) * vec2(textureSize(_Letters, 0));
    float soft = max(max(texels.x, texels.y) / 16.0, 0.001), covered = clamp((value - 0.5) / soft + 0.5, 0.0, 1.0);
    // Letters that shine by themselves stand before anything: a dark rim keeps them readable.
    float rimmed = _Glow > 0.0 ? clamp((value - 0.3) / soft + 0.5, 0.0, 1.0) : covered;
    if (rimmed <= 0.0) discard;
    Dissolve(showing.x);
    Surface s;
    s.albedo = ToLinear(_BaseColor.rgb);
    s.metallic = 0.0;
    s.smoothness = _Smoothness;
    s.occlusion = 1.0;
    s.normal = normalize(outward);
    s.emission = s.albedo * _Glow;
    s.coat = 0.0;
    s.coatSmoothness = 1.0;
    vec3 letter = Shade(s, place, mix(1.0, Sunlight(place, s.normal), showing.y));
    result = vec4(Fogged(mix(vec3(0.004, 0.006, 0.016), letter, covered), place), rimmed * _BaseColor.a);
}
