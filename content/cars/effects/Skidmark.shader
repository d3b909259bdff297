// Darkens the ground where a tyre has slid. The vertices' alpha tells how hard; uv0.x runs across the tread.
@property color _BaseColor #000000
@queue 2560
@include Scene

@pass Main
@blend multiply
@depth less
@cull none
@vertex
out float across;
out float strength;
void main() {
    across = uv0.x;
    // Already a little slip leaves rubber. From afar the marks fade, before the haze would show them as black.
    strength = sqrt(color.a) * 1.4 * smoothstep(140.0, 60.0, distance(ToWorld(position.xyz), _CameraPosition.xyz));
    gl_Position = ToClip(position.xyz);
}
@fragment
in float across;
in float strength;
out vec4 result;
void main() {
    float edge = smoothstep(0.5, 0.38, abs(across - 0.5));
    float grooves = mix(0.8 + 0.2 * cos(across * 25.0), 0.8, clamp(fwidth(across) * 6.0, 0.0, 1.0));
    result = vec4(mix(vec3(1), ToLinear(_BaseColor.rgb), min(strength, 1.0) * edge * grooves * _BaseColor.a), 1);
}
