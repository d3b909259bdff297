// Spokes that turn too fast to be seen: rings of the rim's colour, on a square of ten metres.
@property color _BaseColor #8A8E94
@property float _BlurIntensity 0
@queue 3000
@include Scene

@pass Main
@blend alpha
@depth less
@cull none
@vertex
out vec3 place;
out vec2 at;
out vec3 facing;
void main() {
    place = ToWorld(position.xyz);
    facing = ToWorld(position.xyz + vec3(0, 1, 0)) - place;
    at = position.xz / 5.0;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
in vec2 at;
in vec3 facing;
out vec4 result;
void main() {
    float far = length(at), rings = 0.8 + 0.12 * sin(far * 22.0) + 0.08 * sin(atan(at.y, at.x + 1e-5) * 5.0);
    // Half of what one sees between the spokes is dark.
    vec3 color = ToLinear(_BaseColor.rgb) * 0.45 * rings * (AmbientAt(place, normalize(facing)) + _SunColor.rgb * 0.3);
    result = vec4(Fogged(color, place), smoothstep(0.88, 0.8, far) * min(_BlurIntensity * 2.0, 0.99));
}
