// Lines for debugging.
@include Scene

@pass Main
@depth always
@cull none
@vertex
out vec4 tint;
void main() {
    tint = color;
    gl_Position = _ViewProjection * vec4(position.xyz, 1);
}
@fragment
in vec4 tint;
out vec4 result;
void main() { result = vec4(ToLinear(tint.rgb), 1); }
