// Light that stands in the air or lies on the road: bright along its lower edge, with lines that drift away from there.
@property color _BaseColor #D4FF2A
// 1 adds a frame, and a dark board along the top on which letters can be read.
@property float _Frame 0
@queue 3000
@include Scene

@pass Main
@blend premultiplied
@depth less
@cull none
@vertex
out vec2 at;
void main() {
    at = uv0.xy;
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec2 at;
out vec4 result;
void main() {
    float lines = 0.65 + 0.35 * sin(at.y * 70.0 - _Time.x * 6.0);
    float light = pow(max(1.0 - at.y, 0.0), 4.0) * 0.45 * lines;

    vec2 width = max(vec2(0.014, 0.028), fwidth(at) * 1.5);  // never thinner than the picture can show
    vec2 inside = min(at, 1.0 - at) / width;
    float frame = _Frame * (1.0 - smoothstep(0.7, 1.0, min(inside.x, min((1.0 - at.y) / width.y, abs(at.y - 0.54) / width.y * 2.0))));
    float board = _Frame * step(0.54, at.y) * 0.92;
    result = vec4(ToLinear(_BaseColor.rgb) * (light + frame * 2.5), max(board, frame));
}
