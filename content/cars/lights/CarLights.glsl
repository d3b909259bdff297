// What all lights of cars share: their clocks, and how their colours become light.
@global float _QuenbrelCarLightHdr 0
// Blinks a second, and the lit share of one.
@global vector _QuenbrelCarSignalBlink 1.5 0.5 0 0
// Its start; the length of a pulse and of a gap; how many.
@global vector _QuenbrelHighBeamFlash 0 0 0 0
@global texture _QuenbrelSirenPattern black
@global vectors _QuenbrelSirenCycle 8
@include Scene

// A colour as on the screen, times a level.
vec3 LightOf(vec3 color) {
    float level = max(max(color.r, max(color.g, color.b)), 1e-4);
    return ToLinear(color / level) * level;
}

float ByTier(float plain, float withBloom) { return mix(plain, withBloom, _QuenbrelCarLightHdr); }

// Light on a surface is hardly seen by day.
float ByDarkness(float byDay, vec3 place) { return mix(byDay, 1.0, Darkness(place)); }

// How far a signal is through the lit part of its blink: 1 and more while it is dark.
float BlinkProgress(vec2 ownTiming, float phase) {
    vec2 timing = ownTiming.x > 0.0 ? ownTiming : _QuenbrelCarSignalBlink.xy;
    return fract(_Time.x * timing.x - phase) / timing.y;
}

float HighBeamPulse() {
    vec4 flash = _QuenbrelHighBeamFlash;
    float since = _Time.x - flash.x, period = flash.y + flash.z;
    return period > 0.0 && since >= 0.0 && since < period * flash.w && mod(since, period) < flash.y ? 1.0 : 0.0;
}

// Which of the four groups are lit.
vec4 SirenGroups(int row, float phase) {
    float along = fract(_Time.x / max(_QuenbrelSirenCycle[row].x, 0.1) + phase);
    return texelFetch(_QuenbrelSirenPattern, ivec2(min(int(along * 128.0), 127), row), 0);
}

#ifdef VERTEX
// For gl_Position of what is dark: it costs no pixel.
const vec4 kNowhere = vec4(2, 2, 2, 1);

vec3 EyeInObject() {
    vec4 x = InstanceRow(0), y = InstanceRow(1), z = InstanceRow(2);
    vec3 away = _CameraPosition.xyz - vec3(x.w, y.w, z.w);
    return (x.xyz * away.x + y.xyz * away.y + z.xyz * away.z) / dot(x.xyz, x.xyz);
}
#endif
