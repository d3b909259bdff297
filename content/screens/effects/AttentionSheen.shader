// What UIAttentionSheen draws over a control: two slanted bands that sweep across, a flash with a glowing frame, and a comet
// that runs round the frame. Lengths are units of the canvas.
@property vector _RectSize 1 1 0 0
// widths of the wide band, the gap and the narrow band; softness
@property vector _Band 0 0 0 1
// alpha of the wide and of the narrow band; slope
@property vector _BandAlpha 0 0 0 0
// corner radius, width of the line, size and alpha of its glow
@property vector _Frame 0 1 1 0
// phase and strength of the sweep; flash
@property vector _Anim 0 0 0 0
// head and tail in shares of the way round; width, intensity
@property vector _Comet 0 0 0 0
// size and alpha of the comet's glow; strength and width of the light that the edge catches
@property vector _CometGlow 1 0 0 1
// inset of the tips of a hexagon
@property vector _Shape 0 0 0 0
@property color _BandColor #FFFFFF
@property color _FrameColor #FFFFFF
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
    at = (uv0.xy - 0.5) * _RectSize.xy;
    own = color;
    gl_Position = OnScreen();
}
@fragment
in vec2 at;
in vec4 own;
out vec4 result;

float Stripe(float x, float from, float width) {
    return smoothstep(from - _Band.w, from, x) * (1.0 - smoothstep(from + width, from + width + _Band.w, x));
}
float Line(float distance, float width, float glowSize, float glowAlpha) {
    return max(clamp(width - abs(distance) + 0.5, 0.0, 1.0), glowAlpha * exp(-abs(distance) / max(glowSize, 0.01)));
}

void main() {
    vec2 halfSize = _RectSize.xy * 0.5;
    float tip = _Shape.x * abs(at.y) / halfSize.y;
    float distance = BoxDistance(vec2(abs(at.x) + tip, at.y), halfSize, _Frame.x);
    float inside = clamp(0.5 - distance, 0.0, 1.0);

    float bands = _Band.x + _Band.y + _Band.z;
    float reach = halfSize.x + abs(_BandAlpha.z) * halfSize.y + _Band.w;
    float x = at.x + at.y * _BandAlpha.z - mix(-reach - bands, reach, _Anim.x);
    float sweep = (Stripe(x, 0.0, _Band.x) * _BandAlpha.x + Stripe(x, _Band.x + _Band.y, _Band.z) * _BandAlpha.y) * _Anim.y;
    float white = (sweep + 0.45 * _Anim.z) * inside + sweep * _CometGlow.z * Line(distance, _CometGlow.w, 1.0, 0.0);

    float behind = _Comet.x - fract(atan(at.x / halfSize.x, at.y / halfSize.y) / 6.2831853);
    float tail = behind > 0.0 ? max(1.0 - behind / max(_Comet.y, 0.001), 0.0) : 0.0;
    float frame = _Anim.z * Line(distance, _Frame.y, _Frame.z, _Frame.w) +
                  tail * tail * _Comet.w * Line(distance, _Comet.z, _CometGlow.x, _CometGlow.y);

    vec3 light = mix(_BandColor.rgb, _FrameColor.rgb, frame / max(frame + white, 0.0001));
    result = vec4(light, min(white + frame, 1.0) * own.a * Unmasked());
}
