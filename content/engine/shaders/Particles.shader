// Particles, which always face the camera: soft round puffs, drops of light, or pictures of one's own.
@property color _BaseColor #FFFFFF
@property texture _BaseMap white
// 0 shines with its own colour, 1 takes the light of the scene.
@property float _Lit 0
// 0 covers what is behind it, 1 only adds light.
@property float _Additive 0
@property float _Brightness 1
// How far the soft edge reaches inwards; 0 leaves the picture as it is.
@property float _Softness 1
// How much each puff is torn into wisps.
@property float _Wisps 0
// How far it stands before things that are close, in parts of its own radius.
@property float _Depth 0
@global float _FxCabinClip 0
@global vectors _FxCabinWorldToLocal 4
@global vector _FxCabinCenter 0 0 0 0
@global vector _FxCabinExtents 0 0 0 0
@queue 3000
@reads depth
@include Scene

@pass Main
@blend premultiplied
@depth less
@cull none
@vertex
out vec3 place;
out vec3 lightAt;
out vec4 tint;
out vec3 at;
out float thick;
out float roofed;
void main() {
    vec3 middle = position.xyz, toEye = _CameraPosition.xyz - middle;
    vec3 right = vec3(_View[0][0], _View[1][0], _View[2][0]), up = vec3(_View[0][1], _View[1][1], _View[2][1]);
    float size = uv0.z, length_ = size, turn = uv0.w;
    if (dot(uv1.xyz, uv1.xyz) > 1e-8) {
        up = normalize(uv1.xyz);
        right = normalize(cross(up, toEye) + right * 1e-5);
        length_ += length(uv1.xyz) * 0.5;
    } else {
        vec3 side = right;
        right = side * cos(turn) + up * sin(turn);
        up = up * cos(turn) - side * sin(turn);
    }
    place = middle + right * uv0.x * size + up * uv0.y * length_;
    lightAt = middle + vec3(0, size * 0.5, 0);  // the lower half may lie in the ground, in the dark
    roofed = Roofed(lightAt);
    tint = color;
    thick = size;
    at = vec3(uv0.xy, uv1.w);
    gl_Position = _ViewProjection * vec4(place, 1);
    // Round puffs reach out of their flat pictures: so the ground does not cut them off.
    vec4 front = _ViewProjection * vec4(place + normalize(toEye) * min(size * _Depth, length(toEye) * 0.7), 1);
    gl_Position.z = front.z / front.w * gl_Position.w;
}
@fragment
@include Lighting
@include Cabin
in vec3 place;
in vec3 lightAt;
in vec4 tint;
in vec3 at;
in float thick;
in float roofed;
out vec4 result;

float Chance(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }
float Cloud(vec2 p) {
    vec2 cell = floor(p), in_ = fract(p);
    in_ = in_ * in_ * (3.0 - 2.0 * in_);
    return mix(mix(Chance(cell), Chance(cell + vec2(1, 0)), in_.x), mix(Chance(cell + vec2(0, 1)), Chance(cell + vec2(1, 1)), in_.x), in_.y);
}

void main() {
    vec4 base = texture(_BaseMap, at.xy * 0.5 + 0.5) * _BaseColor * tint;
    float far = length(at.xy);
    if (_Softness > 0.0) base.a *= smoothstep(1.0, 1.0 - _Softness, far);
#ifndef PLAIN
    if (_Wisps > 0.0) {
        vec2 from = at.xy * 1.6 + at.z * 57.0;
        float wisps = Cloud(from) * 0.5 + Cloud(from * 2.1 + 7.0) * 0.3 + Cloud(from * 4.7 + 3.0) * 0.2;
        base.a *= mix(1.0, smoothstep(0.25, 0.75, wisps) * 1.4, _Wisps);
    }
#endif
    base.a = min(base.a, 1.0) * smoothstep(0.15, 0.8, distance(place, _CameraPosition.xyz));  // none sticks to the lens
    // A puff has no sharp edge where something stands in it.
    float gap = SceneDistance() - dot(place - _CameraPosition.xyz, _CameraForward.xyz);
    if (_Softness > 0.0) base.a *= clamp(gap / (0.1 + thick * 0.6) + 0.1, 0.0, 1.0);
    if (base.a < 0.002 || IsInCabin(place)) discard;
    vec3 color = ToLinear(base.rgb) * _Brightness;
    if (_Lit > 0.0) {
        // A puff is rounded, and light shines through it.
        vec3 normal = normalize(vec3(0, 0.6, 0) + normalize(_CameraPosition.xyz - place));
        vec3 light = AmbientLight(normal) + _SunColor.rgb * (0.35 + 0.3 * dot(normal, _ToSun.xyz)) * Sunlight(lightAt, vec3(0, 1, 0));
        color = mix(color, color * mix(light, RoofLight(lightAt, normal), roofed), _Lit);
    }
    result = vec4(mix(Fogged(color, place), color, _Additive) * base.a, base.a * (1.0 - _Additive));
}
