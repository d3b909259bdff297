// The sky behind everything: colours from the horizon up, a sun, and drifting clouds.
@property float _Rotation 0
@property float _Stars 0
@property texture _CloudMap black
@keywords _STARS
@include Scene

@pass Main
@depth less
@cull none
@vertex
out vec3 direction;
void main() {
    gl_Position = vec4(position.xy, 1, 1);
    vec3 way = (_InverseEyeProjection * vec4(position.xy, -1, 1)).xyz;
    direction = _EyeProjection[3].w == 0.0 ? way / dot(way, _CameraForward.xyz) : _CameraForward.xyz;
}
@fragment
@include Lighting
in vec3 direction;
out vec4 result;

void main() {
    vec3 d = normalize(direction);
    vec3 color = SkyLight(d);
    float toSun = max(dot(d, _ToSun.xyz), 0.0);
    float turn = radians(_Rotation);  // of stars and clouds: the sun stays where its light comes from
    d.xz = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * d.xz;
    color += _SunColor.rgb * (pow(toSun, 6.0) * 0.06 + pow(toSun, 180.0) * 0.25 + smoothstep(0.99955, 0.9998, toSun) * 12.0);
#ifdef _STARS
    if (d.y > 0.0) {
        vec3 cell = floor(d * 160.0), chance = fract(sin(cell * vec3(12.9898, 78.233, 37.719) + dot(cell, vec3(3.1, 5.7, 7.3))) * 43758.5453);
        float star = step(0.992, chance.x) * smoothstep(0.5, 0.1, length(fract(d * 160.0) - 0.5));
        color += star * _Stars * (0.3 + chance.y) * smoothstep(0.0, 0.25, d.y) * 0.8;
    }
#endif
    if (d.y > 0.01 && _LightLevels.z > 0.0) {
        vec2 at = d.xz / (d.y + 0.12) * 0.11 + _Time.x * 0.0003, away = normalize(_ToSun.xz + 1e-4) * 0.012;
        float full = texture(_CloudMap, at).r * 0.75 + texture(_CloudMap, at * 3.1).g * 0.25;
        float thick = smoothstep(0.66 - _LightLevels.z * 0.3, 0.95 - _LightLevels.z * 0.3, full);
        float shade = texture(_CloudMap, at + away).r;
        vec3 cloud = _SkyHorizon.rgb * 0.75 + _SunColor.rgb * (0.5 - 0.4 * shade) * (0.6 + 0.4 * toSun);
        color = mix(color, cloud, thick * 0.9 * smoothstep(0.01, 0.22, d.y));
    }
    // The haze at the horizon is the fog's, so that the far end of the scene melts into it.
    float haze = _Fog.x > 0.5 ? exp(-max(d.y, 0.0) * 14.0) : 0.0;
    color = mix(color, _FogColor.rgb, max(haze, 1.0 - smoothstep(-0.02, 0.0, d.y)));
    result = vec4(color, 1);
}
