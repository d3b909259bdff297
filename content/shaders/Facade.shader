// Walls with windows in each bay of each floor. After dark some of them are lit.
@property color _BaseColor #B8A48C
@property color _FrameColor #E8E4DA
@property color _GlassColor #1A242C
@property texture _BaseMap white
// Parts of a bay and of a floor that the glass takes.
@property vector _Window 0.52 0.58 0 0
@property float _Smoothness 0.15
@property float _LightsOn 0.45
@property color _LightColor #FFD9A0
@include Scene

@pass Main
@vertex
out vec3 place;
flat out vec2 showing;
out vec3 outward;
out vec2 at;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    outward = NormalToWorld(normal.xyz);
    at = uv0.xy;
    gl_Position = _ViewProjection * vec4(place, 1);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
in vec2 at;
out vec4 result;

float Chance(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }

void main() {
    Dissolve(showing.x);
    vec2 cell = floor(at), inside = fract(at) - 0.5;
    vec2 pixel = max(fwidth(at), 1e-5);
    // How much of the pixel lies in the frame, and in the glass. Far away both become an even tone.
    vec2 frame = clamp((_Window.xy * 0.5 + 0.035 - abs(inside)) / pixel + 0.5, 0.0, 1.0), pane = clamp((_Window.xy * 0.5 - abs(inside)) / pixel + 0.5, 0.0, 1.0);
    float bar = clamp((abs(inside.x) - 0.012) / pixel.x + 0.5, 0.0, 1.0);
    float framed = frame.x * frame.y, glass = pane.x * pane.y * bar;
    float far = clamp(max(pixel.x, pixel.y) * 1.6 - 0.4, 0.0, 1.0);
    glass = mix(glass, _Window.x * _Window.y, far), framed = mix(framed, 0.0, far);

    vec3 wall = ToLinear(_BaseColor.rgb * texture(_BaseMap, vec2(place.x + place.z, place.y) / 3.0).rgb);
    float lit = step(Chance(cell), _LightsOn * _FogColor.w), curtain = 0.55 + 0.45 * Chance(cell + 9.0);
    Surface s;
    s.albedo = mix(mix(wall, ToLinear(_FrameColor.rgb), framed), ToLinear(_GlassColor.rgb), glass);
    s.metallic = 0.0;
    s.smoothness = mix(_Smoothness, 0.95, glass);
    s.occlusion = 1.0 - 0.35 * framed * (1.0 - glass);
    s.normal = normalize(outward);
    // Rooms are brightest at the ceiling, and each has a lamp of its own.
    vec3 lamp = mix(ToLinear(_LightColor.rgb), vec3(0.75, 0.85, 1.0), step(0.8, Chance(cell + 23.0)));
    s.emission = lamp * glass * lit * curtain * curtain * (0.35 + 0.65 * smoothstep(-0.4, 0.45, inside.y)) * 0.75;
    s.coat = glass * 0.8;
    s.coatSmoothness = 0.96;
    result = vec4(Fogged(Shade(s, place, mix(1.0, Sunlight(place, s.normal), showing.y)), place), 1);
}

@include ShadowPass
