// For the renderer LensFlare, which sets both values.
// Radius; how far before the light things hide it; at how many places that is tried.
@property vector _Occlusion 0.1 0.05 8 0
// Intensity; the distances at which it has faded, and shrunk, to nothing.
@property vector _Fading 1 100 100 0
@queue 4000
@reads depth
@include Scene

@pass Main
@blend add
@depth always
@cull none
@vertex
uniform sampler2D _SceneDepth;
out vec2 at;
flat out vec3 light;
void main() {
    vec4 clip = ToClip(vec3(0));
    vec2 middle = clip.xy / max(clip.w, 1e-3), aspect = vec2(_ScreenSize.y * _ScreenSize.z, 1);
    float away = distance(ToWorld(vec3(0)), _CameraPosition.xyz), seen = 0.0;
    for (int i = 0; i < int(_Occlusion.z); ++i) {
        vec2 probe = middle + vec2(sin(i * 2.4), cos(i * 2.4)) * aspect * sqrt((i + 0.5) / _Occlusion.z) * _Occlusion.x / away;
        vec4 there = _InverseViewProjection * vec4(probe, textureLod(_SceneDepth, probe * 0.5 + 0.5, 0.0).r * 2.0 - 1.0, 1);
        seen += step(away - _Occlusion.y, distance(there.xyz / there.w, _CameraPosition.xyz)) / _Occlusion.z;
    }
    seen *= step(0.0, clip.w) * smoothstep(1.0, 0.85, max(abs(middle.x), abs(middle.y))) * max(1.0 - away / _Fading.y, 0.0);
    light = ToLinear(color.rgb) * color.a * _Fading.x * seen;
    at = position.xy;
    float size = uv0.y * max(1.0 - away / _Fading.z, 0.0) * step(0.001, seen);
    gl_Position = vec4(middle * (1.0 - uv0.x) + at * aspect * size, 0, 1);
}
@fragment
in vec2 at;
flat in vec3 light;
out vec4 result;
void main() {
    float within = max(1.0 - dot(at, at), 0.0);
    result = vec4(light * within * within, 1);
}
