// The face of a round instrument, on a square. Its scale runs clockwise over three quarters of the circle.
@property color _BaseColor #E8F0FF
@property color _RimColor #C8FF2E
@property float _Steps 8
@property float _Marks 4
// The share of the scale from which it is red.
@property float _RedFrom 2
@include Scene

@pass Main
@vertex
out vec2 at;
void main() {
    at = position.xy * 2.0;
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec2 at;
out vec4 result;

float Within(float away, float pixel) { return clamp(0.5 - away / pixel, 0.0, 1.0); }

float Marks(float along, float count, float from, float width, float pixel) {
    const float kSweep = 4.712;
    float r = length(at), aside = abs(along - clamp(round(along * count), 0.0, count) / count) * kSweep * r;
    return Within(max(aside - width, max(from - r, r - 0.92)), pixel);
}

void main() {
    float r = length(at), pixel = length(fwidth(at)) * 0.7, along = atan(at.x, at.y) / 4.712 + 0.5;
    if (r > 1.02) discard;
    vec3 ink = along >= _RedFrom ? vec3(1.2, 0.03, 0.02) : ToLinear(_BaseColor.rgb), rim = ToLinear(_RimColor.rgb);
    vec3 color = vec3(0.003, 0.004, 0.006) + rim * 0.03 * pow(min(r, 1.0), 8.0);
    color = mix(color, ink * 0.6, Marks(along, _Steps * _Marks, 0.85, 0.009, pixel));
    color = mix(color, ink, Marks(along, _Steps, 0.79, 0.018, pixel));
    result = vec4(mix(color, rim * 0.7, Within(abs(r - 0.97) - 0.012, pixel)), 1);
}
