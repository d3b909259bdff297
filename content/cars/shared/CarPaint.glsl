// Car paint: a colour that may change with the angle, flakes in it, a pattern and a livery over it, and clear lacquer on top.
@property color _BaseColor #FFFFFF
@property texture _BaseMap white
@property float _Metallic 0
@property float _Smoothness 0.5
@property texture _BumpMap bump
@property float _BumpScale 1
@property texture _OcclusionMap white
@property float _OcclusionStrength 1
@property float _ClearCoatMask 1
@property float _ClearCoatSmoothness 1
// From the front the base colour, then the middle one, at a grazing view the edge's. Without alpha they are darker shades of it.
@property color _PaintMidColor #FFFFFF00
@property color _PaintEdgeColor #FFFFFF00
@property float _PaintFlopGap 0.5
@property float _PaintFlopEnd 1
@property float _PaintFlopPower 1
@property float _PaintFlopGeometry 0.5
@property float _PaintFlopHueShift 0
@property float _DualColorOn 0
@property texture _LiveryMap black
@property color _LiveryColor #FFFFFF
@property float _LiveryMetallic 0
@property float _LiverySmoothness 0.5
@property float _LiveryCoatMask 1
@property float _LiveryOn 0
@property float _FlakeOn 0
@property color _FlakeColor #FFFFFF
@property float _FlakeIntensity 0.35
@property float _FlakeSize 5
@property float _FlakeDensity 0.5
@property float _FlakeSpread 0.35
@property color _CoatTint #FFFFFF
@property float _TileOn 0
@property texture _TileMap white
@property color _TileColor #FFFFFF
@property vector _TileST 1 1 0 0
@property float _TileRotation 0
@property float _TileMetallic 0
@property float _TileSmoothness 0.5
@property float _TileCoatMask 1
@property float _ReceiveShadows 1
@property float _SpecularHighlights 1
@property float _EnvironmentReflections 1
@property float _QueueOffset 0
@global vector _CarPaintSpecAA 0.5 0.2 0 0
@global vector _CarPaintHighlight 0.3 0.6 0 0
@global float _CarPaintCoatF0Extra 0
@keywords _CLEARCOAT _OCCLUSIONMAP _NORMALMAP MATERIAL_QUALITY_LOW
@include Scene
@include CarReflection

@pass Main
@vertex
out vec3 place;
flat out vec2 showing;
out vec3 outward;
out vec3 local;
out vec4 along;
out vec2 at;
out vec2 liveryAt;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    outward = NormalToWorld(normal.xyz);
    along = vec4(DirectionToWorld(tangent.xyz), tangent.w);
    local = position.xyz;
    at = uv0.xy;
    liveryAt = uv1.xy;
    TellReflection();
    gl_Position = ToClip(position.xyz);
}
@fragment
#ifdef PLAIN
#define EVEN_FLAKES  // with so few pixels none is seen by itself
#endif
// Then it mirrors only the colours of sky and ground.
#if defined(MATERIAL_QUALITY_LOW) && !defined(PLAIN)
#define PLAIN
#endif
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
in vec3 local;
in vec4 along;
in vec2 at;
in vec2 liveryAt;
out vec4 result;

vec3 HueShifted(vec3 color, float turn) {
    // A rotation about the grey axis.
    const vec3 grey = vec3(0.57735);
    float c = cos(turn), s = sin(turn);
    return max(color * c + cross(grey, color) * s + grey * dot(grey, color) * (1.0 - c), 0.0);
}

vec3 PaintColor(vec3 base, float facing, float slope) {
    float t = pow(clamp(mix(1.0 - facing, slope, _PaintFlopGeometry * 0.5), 0.0, 1.0), max(_PaintFlopPower, 0.01));
    t = clamp(t / max(_PaintFlopEnd, 0.01), 0.0, 1.0);
    vec3 mid = mix(base * 0.6, ToLinear(_PaintMidColor.rgb), _PaintMidColor.a);
    vec3 edge = mix(base * 0.3, ToLinear(_PaintEdgeColor.rgb), _PaintEdgeColor.a);
    if (_DualColorOn > 0.5) mid = mix(base, edge, 0.5);
    float gap = clamp(_PaintFlopGap, 0.01, 0.99);
    vec3 color = t < gap ? mix(base, mid, t / gap) : mix(mid, edge, (t - gap) / (1.0 - gap));
    return _PaintFlopHueShift != 0.0 ? HueShifted(color, _PaintFlopHueShift * t * 6.2832) : color;
}

vec3 Random3(vec3 p) {
    p = fract(p * vec3(0.1031, 0.1030, 0.0973));
    p += dot(p, p.yxz + 33.33);
    return fract((p.xxy + p.yxx) * p.zyx);
}

// Tiny mirrors that each look another way. From afar they become an even sheen.
float Flakes(vec3 normal, vec3 toEye) {
#ifdef EVEN_FLAKES
    return _FlakeDensity * 0.25;
#else
    float grains = 2400.0 / max(_FlakeSize, 0.5);
    vec3 cell = floor(local * grains), chance = Random3(cell);
    float seen = clamp(1.5 - length(fwidth(local)) * grains * 0.8, 0.0, 1.0);
    vec3 mirror = normalize(normal + (Random3(cell + 17.0) - 0.5) * 2.0 * _FlakeSpread);
    vec3 toLight = _ToSun.xyz;
    float glint = pow(max(dot(mirror, normalize(toLight + toEye)), 0.0), 90.0) * 6.0 + pow(max(dot(mirror, toEye), 0.0), 12.0) * 0.5;
    return mix(_FlakeDensity * 0.25, step(1.0 - _FlakeDensity, chance.x) * glint, seen);
#endif
}

void main() {
    Dissolve(showing.x);
    vec3 normal = normalize(outward), toEye = normalize(_CameraPosition.xyz - place);
    vec3 smoothNormal = normal;
#ifdef _NORMALMAP
    vec3 bump = texture(_BumpMap, at).xyz * 2.0 - 1.0;
    vec3 side = normalize(along.xyz);
    normal = normalize(side * bump.x * _BumpScale + cross(normal, side) * along.w * bump.y * _BumpScale + normal * bump.z);
#endif
    float facing = clamp(dot(normal, toEye), 0.0, 1.0);
    Surface s;
    s.albedo = PaintColor(ToLinear(texture(_BaseMap, at).rgb * _BaseColor.rgb), facing, 0.5 - normal.y * 0.5);
    s.metallic = _Metallic;
    s.smoothness = _Smoothness;
    s.normal = normal;
    s.emission = vec3(0);
    s.coat = _ClearCoatMask;
    s.coatSmoothness = _ClearCoatSmoothness;
    s.occlusion = 1.0;
#ifdef _OCCLUSIONMAP
    s.occlusion = mix(1.0, texture(_OcclusionMap, at).r, _OcclusionStrength);
#endif
    if (_FlakeOn > 0.5) s.albedo += ToLinear(_FlakeColor.rgb) * Flakes(normal, toEye) * _FlakeIntensity * (0.06 + s.albedo);
    if (_TileOn > 0.5) {
        float turn = radians(_TileRotation);
        vec2 tileAt = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * (at * _TileST.xy) + _TileST.zw;
        vec4 tile = texture(_TileMap, tileAt) * _TileColor;
        s.albedo = mix(s.albedo, ToLinear(tile.rgb), tile.a);
        s.metallic = mix(s.metallic, _TileMetallic, tile.a);
        s.smoothness = mix(s.smoothness, _TileSmoothness, tile.a);
        s.coat = mix(s.coat, s.coat * _TileCoatMask, tile.a);
    }
    // Light crosses tinted lacquer twice, and on a longer way at the edges. Stickers lie on it.
    s.albedo *= pow(ToLinear(_CoatTint.rgb), vec3(1.0 + 0.6 * (1.0 - facing)));
    if (_LiveryOn > 0.5) {
        vec4 livery = texture(_LiveryMap, liveryAt);
        livery = vec4(livery.rgb / max(livery.a, 0.001), livery.a) * _LiveryColor;
        s.albedo = mix(s.albedo, ToLinear(livery.rgb), livery.a);
        s.metallic = mix(s.metallic, _LiveryMetallic, livery.a);
        s.smoothness = mix(s.smoothness, _LiverySmoothness, livery.a);
        s.coat = mix(s.coat, s.coat * _LiveryCoatMask, livery.a);
    }
    // Where the surface bends within a pixel, its highlight widens, and does not flicker.
    vec3 turned = fwidth(smoothNormal);
    float bend = dot(turned, turned) * _CarPaintSpecAA.x;
    s.coatSmoothness = min(s.coatSmoothness, 1.0 - sqrt(min(bend, _CarPaintSpecAA.y)));

#ifndef PLAIN
    // In a race few triangles make a tight bend. What is around would crumple there; a soft image does not. It has the same
    // softness everywhere: each triangle would show if it had its own. Only what lies flat, as bonnets and roofs do, is sharp.
    if (liveIntensity > 0.0 || HasProbe()) mirrorBlur = 0.5 - 0.4 * smoothstep(0.9, 0.98, smoothNormal.y);
#endif

    float sun = mix(1.0, Sunlight(place, smoothNormal), _ReceiveShadows * showing.y);
    vec3 color = Shade(s, place, sun);
    // A soft, wide sheen of the sun in the lacquer.
    float near = max(dot(reflect(-toEye, normal), _ToSun.xyz), 0.0);
    color += _SunColor.rgb * sun * (1.0 - Roofed(place)) * s.coat * _SpecularHighlights * _CarPaintHighlight.x * pow(near, 8.0 / max(_CarPaintHighlight.y, 0.05)) * 0.12;
    color += Surrounding(reflect(-toEye, normal), max(0.1, mirrorBlur)) * s.coat * _CarPaintCoatF0Extra * _EnvironmentReflections;
    result = vec4(Fogged(color, place), 1);
}

@include ShadowPass
