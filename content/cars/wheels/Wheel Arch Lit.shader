// Rims and calipers as they come: plain metal or lacquer.
@name Quenbrel/Car/Wheel Arch Lit
@property color _BaseColor #FFFFFF
@property float _Metallic 0
@property float _Smoothness 0.5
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
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
out vec4 result;
void main() {
    Dissolve(showing.x);
    Surface s = Surface(ToLinear(_BaseColor.rgb), _Metallic, _Smoothness, 1.0, normalize(outward), vec3(0), 0.0, 1.0);
    result = vec4(Fogged(Shade(s, place, mix(1.0, Sunlight(place, s.normal), showing.y)), place), 1);
}

@include ShadowPass
