// Dark car windows: hardly anything shows through, much is mirrored.
@property color _BaseColor #0A0D0F
@property float _Smoothness 0.98
@include Scene

@pass Main
@vertex
out vec3 place;
flat out vec2 showing;
out vec3 outward;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    outward = NormalToWorld(normal.xyz);
    gl_Position = _ViewProjection * vec4(place, 1);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
out vec4 result;
void main() {
    Dissolve(showing.x);
    Surface s;
    s.albedo = ToLinear(_BaseColor.rgb);
    s.metallic = 0.0;
    s.smoothness = _Smoothness;
    s.occlusion = 1.0;
    s.normal = normalize(outward);
    s.emission = vec3(0);
    s.coat = 1.0;
    s.coatSmoothness = _Smoothness;
    result = vec4(Fogged(Shade(s, place, mix(1.0, Sunlight(place, s.normal), showing.y)), place), 1);
}

@include ShadowPass
