// The dark that lies below a car whatever the light: a soft rectangle.
@property color _BaseColor #000000C8
@queue 3000
@include Scene

@pass Main
@blend alpha
@depth less
@vertex
out vec2 at;
void main() {
    at = uv0.xy * 2.0 - 1.0;
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec2 at;
out vec4 result;
void main() {
    vec2 beyond = max(abs(at) - vec2(0.5, 0.72), 0.0) / vec2(0.5, 0.28);
    result = vec4(_BaseColor.rgb, _BaseColor.a * smoothstep(1.0, 0.0, length(beyond)));
}
