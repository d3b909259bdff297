// A picture or an icon that falls apart in flakes as _Dissolve goes from 1 to 0.
@property texture _MainTex white
@property texture _Letters black
@property float _Dissolve 1
@queue 3000
@include Interface

@pass Main
@blend alpha
@depth always
@cull none
@vertex
out vec2 at;
out vec4 own;
flat out vec4 extra;
void main() {
    at = uv0.xy;
    own = color;
    extra = uv1;
    gl_Position = OnScreen();
}
@fragment
in vec2 at;
in vec4 own;
flat in vec4 extra;
out vec4 result;
void main() {
    float ink = texture(_Letters, at).r;
    vec4 icon = vec4(1.0, 1.0, 1.0, clamp((ink - extra.x) / max(fwidth(ink), 0.0001) + 0.5, 0.0, 1.0));
    vec4 picture = own * (extra.w == 2.0 ? icon : texture(_MainTex, at));
    float flake = fract(sin(dot(floor(gl_FragCoord.xy / 4.0), vec2(12.9898, 78.233))) * 43758.5453);
    result = vec4(picture.rgb, picture.a * step(flake, _Dissolve) * Unmasked());
}
