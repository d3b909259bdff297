// A picture over which soft clouds of _Color drift.
@property texture _MainTex white
@property color _Color #00000040
@property float _LensPhase 0
@property float _Strength 0
@queue 3000
@include Interface

@pass Main
@blend alpha
@depth always
@cull none
@vertex
out vec2 at;
out vec4 own;
void main() {
    at = uv0.xy;
    own = color;
    gl_Position = OnScreen();
}
@fragment
in vec2 at;
in vec4 own;
out vec4 result;
void main() {
    // Whole multiples of the phase, so that a cycle ends where it began.
    float cloud = 0.5 + 0.25 * sin(at.x * 7.0 + at.y * 3.0 + _LensPhase * 5.0) + 0.25 * sin(at.x * 3.0 - at.y * 6.0 - _LensPhase * 3.0);
    vec4 picture = own * texture(_MainTex, at);
    result = vec4(mix(picture.rgb, _Color.rgb, _Color.a * cloud * _Strength), picture.a * Unmasked());
}
