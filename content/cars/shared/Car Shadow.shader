// The dark that lies below a car whatever the light. The red of its picture says how much of the colour lies there.
@property texture _BaseMap black
@property vector _BaseMap_ST 1 1 0 0
@property color _BaseColor #000000
@queue 3000
@include Scene

@pass Main
@blend alpha
@depth less
@vertex
out vec2 at;
void main() {
    at = uv0.xy * _BaseMap_ST.xy + _BaseMap_ST.zw;
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec2 at;
out vec4 result;
void main() { result = vec4(ToLinear(_BaseColor.rgb), _BaseColor.a * texture(_BaseMap, at).r); }
