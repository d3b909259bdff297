// The lamps of an electronic sign, on a dark board.
@property color _BaseColor #FFB030
@property texture _BaseMap black
@include Scene

@pass Main
@vertex
out vec3 place;
out vec2 at;
void main() {
    place = ToWorld(position.xyz);
    at = uv0.xy;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
in vec2 at;
out vec4 result;
void main() { result = vec4(Fogged(0.004 + ToLinear(_BaseColor.rgb) * texture(_BaseMap, at).r * 3.0, place), 1); }
