// Seas and lakes: small waves that mirror the sky and glitter towards the sun.
@property color _BaseColor #1B6F8F
@property texture _WaveMap gray
@property float _Waves 0.5
@include Scene

@pass Main
@vertex
out vec3 place;
void main() {
    place = ToWorld(position.xyz);
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
out vec4 result;
void main() {
    vec2 slope = texture(_WaveMap, place.xz / 70.0 + _Time.x * 0.012).rg - 0.5;
#ifndef PLAIN
    slope += texture(_WaveMap, place.zx / 17.0 - _Time.x * 0.02).rg - 0.5;
#endif
    vec3 normal = normalize(vec3(slope.x * _Waves, 1, slope.y * _Waves)), toEye = normalize(_CameraPosition.xyz - place);
    vec3 mirrored = reflect(-toEye, normal);
    vec3 deep = ToLinear(_BaseColor.rgb) * (AmbientLight(normal) + _SunColor.rgb * max(_ToSun.y, 0.0) * (0.7 + slope.x));
    vec3 color = mix(deep, SkyLight(abs(mirrored) + vec3(0, 0.12, 0)), 0.05 + 0.4 * Fresnel(dot(normal, toEye)));
    color += _SunColor.rgb * pow(max(dot(mirrored, _ToSun.xyz), 0.0), 120.0) * 1.5;
    result = vec4(Fogged(color, place), 1);
}
