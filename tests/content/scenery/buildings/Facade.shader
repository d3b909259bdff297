// Walls with windows in each bay of each floor. After dark some of them are lit.
@property color _BaseColor #B8A48C
@property color _FrameColor #E8E4DA
@property color _GlassColor #1A242C
@property texture _BaseMap white
// Parts of a bay and of a floor that the glass takes.
@property vector _Window 0.52 0.58 0 0
@property float _Smoothness 0.15
@property float _LightsOn 0.45
@property float _LightsByDay 0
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
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
in vec2 at;
out vec4 result;

float Chance(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }

#ifndef PLAIN
// The room behind a pane, as deep as it is wide: how light it is where one looks, and whether that is the lamp.
vec2 Room(vec2 cell, vec2 inside, vec3 normal, float sharp) {
    vec3 way = normalize(place - _CameraPosition.xyz), aside = normalize(cross(vec3(0, 1, 0), normal) + vec3(1e-5));
    // Which way the bays are counted.
    float along = sign(dot(dFdx(at.x) * dFdx(place) + dFdy(at.x) * dFdy(place), aside));
    vec3 into = vec3(dot(way, aside) * along, way.y, max(-dot(way, normal), 0.0)) + 1e-4;
    vec3 ends = vec3((step(0.0, into.xy) - 0.5 - inside) / into.xy, 1.0 / into.z);
    float depth = min(min(ends.x, ends.y), ends.z);
    vec3 hit = vec3(inside, 0) + into * depth;
    float near = 1.0 - 0.35 * hit.z;
    if (depth == ends.y) return into.y > 0.0 ? vec2(0.9, step(length((hit.xz - vec2(0, 0.5)) * vec2(1, 2)), 0.22)) : vec2(0.3 * near, 0);
    if (depth == ends.x) {
        // Shelves.
        vec2 thing = vec2(hit.z * 7.0, hit.y * 6.0);
        float full = hit.y < 0.2 ? mix(0.5, Chance(floor(thing) + cell) * step(0.18, fract(thing.y)), sharp) : 0.8;
        return vec2((0.2 + 0.5 * full) * near, 0);
    }
    // Furniture, a picture or a door at the far wall.
    vec2 thing = vec2(Chance(cell + 3.0) - 0.5, Chance(cell + 5.0) * 0.5 - 0.5), size = vec2(0.12 + 0.2 * Chance(cell + 7.0), 0.3);
    vec2 away = abs(hit.xy - thing) - size;
    return vec2(max(away.x, away.y) < 0.0 ? 0.28 : 0.62, 0);
}
#endif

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
    float lit = step(Chance(cell), mix(_LightsByDay, _LightsOn, _FogColor.w)), curtain = 0.55 + 0.45 * Chance(cell + 9.0);
    Surface s;
    s.albedo = mix(mix(wall, ToLinear(_FrameColor.rgb), framed), ToLinear(_GlassColor.rgb), glass);
    s.metallic = 0.0;
    s.smoothness = mix(_Smoothness, 0.95, glass);
    s.occlusion = 1.0 - 0.35 * framed * (1.0 - glass);
    s.normal = normalize(outward);
    // Rooms are brightest at the ceiling, and each has a lamp of its own.
    vec3 lamp = mix(ToLinear(_LightColor.rgb), vec3(0.75, 0.85, 1.0), step(0.8, Chance(cell + 23.0)));
#ifdef PLAIN
    s.emission = lamp * glass * lit * curtain * curtain * (0.35 + 0.65 * smoothstep(-0.4, 0.45, inside.y)) * 0.75;
#else
    vec2 room = mix(Room(cell, inside, s.normal, clamp(1.5 - max(pixel.x, pixel.y) * 14.0, 0.0, 1.0)), vec2(0.5, 0), far);
    vec3 paint = mix(vec3(1), 0.5 + 0.5 * vec3(Chance(cell + 11.0), Chance(cell + 13.0), Chance(cell + 17.0)), 0.6);
    s.emission = glass * (lamp * lit * curtain * (0.4 + 0.6 * _FogColor.w) * (room.x + room.y * 3.0) + AmbientLight(s.normal) * room.x * 0.12) * paint;
#endif
    s.coat = glass * 0.8;
    s.coatSmoothness = 0.96;
    result = vec4(Fogged(Shade(s, place, mix(1.0, Sunlight(place, s.normal), showing.y)), place), 1);
}

@include ShadowPass
