// Chevrons in the picture's colour that point to the right, each as wide as the picture is high.
@property float _Scroll 0
@property float _Aspect 1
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
    float band = fract(at.x * _Aspect + abs(at.y - 0.5) * 0.8 - _Scroll);
    float chevron = smoothstep(0.0, 0.5, band) * (1.0 - smoothstep(0.5, 0.52, band));
    result = vec4(own.rgb, own.a * chevron * sin(at.x * 3.1415927) * Unmasked());
}
