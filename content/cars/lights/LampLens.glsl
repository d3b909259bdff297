// The glossy cover of a lamp. The shader goes on with a function Emission().
@property color _BaseColor #FFFFFF
@property color _EmissionColor #000000
@include CarLights

@pass Main
@vertex
out vec3 place, outward, local;
flat out vec2 showing;
void main() {
    place = ToWorld(position.xyz);
    outward = NormalToWorld(normal.xyz);
    local = position.xyz;
    showing = Showing();
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place, outward, local;
flat in vec2 showing;
out vec4 result;

vec3 Emission();

void main() {
    Dissolve(showing.x);
    Surface s = Surface(ToLinear(_BaseColor.rgb), 0.0, 0.95, 1.0, normalize(outward), Emission(), 0.0, 1.0);
    result = vec4(Fogged(Shade(s, place, mix(1.0, Sunlight(place, s.normal), showing.y)), place), 1);
}
