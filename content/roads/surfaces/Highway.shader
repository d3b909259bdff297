// The asphalt of a highway with its lines, the tracks that tyres have worn, and the light of its lamps.
// Its corners hold metres across and along, and in their colour how covered (red) and how lit (green) it is there.
@property color _BaseColor #55565A
@property texture _BaseMap white
@property color _LineColor #E4E4DC
@property color _InnerLineColor #E4E4DC
@property color _LampColor #FFD9A8
// Metres from the middle to the first lane, a lane's width, their number each way, metres from lamp to lamp.
@property vector _Lanes 1.35 3.5 3 48
// How much it mirrors the sky at a flat angle.
@property float _Sheen 0.12
@global float _MipmapBias 0
@keywords MATERIAL_QUALITY_LOW
@include Scene

@pass Main
@vertex
out vec3 place;
out vec2 at;
out vec2 roof;
void main() {
    place = ToWorld(position.xyz);
    at = uv0.xy;
    roof = color.rg;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
in vec2 at;
in vec2 roof;
out vec4 result;

// How much of a pixel a line covers.
float Line(float away, float width, float pixel) {
    return clamp((min(away + pixel * 0.5, width * 0.5) - max(away - pixel * 0.5, -width * 0.5)) / pixel, 0.0, 1.0);
}
float Dashes(float along, float period, float share, float pixel) {
    return mix(Line((fract(along / period) - 0.5) * period, period * share, pixel), share, clamp(pixel / period * 2.0 - 0.5, 0.0, 1.0));
}

void main() {
    const vec3 up = vec3(0, 1, 0);
    vec2 pixel = max(fwidth(at), 1e-4);
    float across = abs(at.x) - _Lanes.x, lanes = across / _Lanes.y, beyond = across - _Lanes.y * _Lanes.z;
    float inLanes = step(0.0, across) * step(beyond, 0.0);

    float worn = inLanes * (1.0 - min(abs(abs(fract(lanes) - 0.5) - 0.23) * 6.0, 1.0));
    float laid = fract(sin(floor(lanes) * 7.3 + floor(at.y / 96.0 + floor(lanes) * 0.37) * 12.9) * 437.5);  // at different times
    // Drawn out along the road: seen as flat as a driver sees it, the tile would show as clouds across it.
    vec3 grain = texture(_BaseMap, at / vec2(4, 7), _MipmapBias * 0.5).rgb;
#if defined(PLAIN) || defined(MATERIAL_QUALITY_LOW)
    const float paint = 0.92;
#else
    vec3 paint = 0.66 + 0.34 * grain;  // it is worn, too
#endif
    vec3 color = _BaseColor.rgb * grain * (1.0 - 0.09 * worn) * mix(1.12, 0.96 + 0.07 * laid, inLanes);
    color *= 1.0 - 0.25 * Line(beyond - 0.55, 0.35, pixel.x) * Dashes(at.y, 0.3, 0.5, pixel.y);
    float between = Line(across - clamp(round(lanes), 1.0, _Lanes.z - 1.0) * _Lanes.y, 0.16, pixel.x) * Dashes(at.y, 12.0, 0.38, pixel.y);
    color = mix(color, _LineColor.rgb * paint, max(between, Line(beyond, 0.24, pixel.x)));
    vec3 albedo = ToLinear(mix(color, _InnerLineColor.rgb * paint, Line(across, 0.2, pixel.x)));

    float open = 1.0 - roof.x, sun = max(_ToSun.y, 0.0) * open;
#ifndef PLAIN
    sun *= Sunlight(place, up);
#endif
    vec2 fromLamp = vec2((fract(at.y / _Lanes.w + 0.5) - 0.5) * _Lanes.w / 14.0, (abs(at.x) - 4.0) / 14.0);
    float pool = mix(2.0 / (1.0 + dot(fromLamp, fromLamp) * dot(fromLamp, fromLamp) * 4.0), 1.5 + 0.5 * cos(at.y * 0.3927), roof.x);
    vec3 light = AmbientLight(up) * (1.0 - 0.8 * roof.x) + _SunColor.rgb * sun + ToLinear(_LampColor.rgb) * pool * roof.y * max(_FogColor.w, roof.x);

    vec3 toEye = normalize(_CameraPosition.xyz - place);
    vec3 shaded = albedo * light + Lamps(Surface(albedo, 0.0, 0.3, 1.0, up, vec3(0), 0.0, 1.0), vec3(0.04), place, toEye);
#ifdef MATERIAL_QUALITY_LOW
    const float glare = 0.0;
#else
    float glare = pow(max(dot(reflect(-toEye, up), _ToSun.xyz), 0.0), 14.0) * min(sun * 8.0, 1.0);
#endif
    shaded += (_SkyHorizon.rgb * open * 0.5 + _SunColor.rgb * glare * 0.6) * Fresnel(toEye.y) * _Sheen;
    result = vec4(Fogged(shaded, place), 1);
}
