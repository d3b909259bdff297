// The glows of all cars. CarLightGlowRenderer tells what its vertices and its state word hold.
@property color _HeadColor #FFF2DC
@property color _TailColor #FF2014
@property color _SignalColor #FF9410
@property color _SirenLeftColor #3C6EFF
@property color _SirenRightColor #FF2820
@property texture _HeadTex white
@property texture _TailTex white
@property texture _BrakeTex white
@property texture _SignalTex white
@property texture _SirenTex white
// Degrees off a lamp's axis: whole until, gone at; the same for the lamp of the car's far side.
@property vector _FadeAngles 30 88 50 80
// m
@property float _TrafficFadeEnd 300
@global vector _QuenbrelHighBeamFlashHalo 1 0 0 0
@keywords _GLOW_TEXTURES
@queue 3100
@merges
@include CarLights

const int kHead = 0, kTail = 1, kBrake = 2, kSignal = 3, kSiren = 4, kReverse = 5, kPool = 6;

@pass Main
@blend add
@depth less
@cull none
@vertex
out vec2 corner;
flat out vec3 light;
flat out int lamp;

const int kPlayer = 0, kTraffic = 2;
int Bits(int first, int count) { return int(UserValue() >> first) & (1 << count) - 1; }

bool IsSignalLit() {
    float progress = BlinkProgress(uv5.xy, float(Bits(6, 6)) / 64.0);
    return Bits(uv0.z < 0.0 ? 4 : 5, 1) == 1 && progress < 1.0 && progress >= uv1.w - 1.0;
}

// Its light in rgb, and its size.
vec4 Shining() {
    float dark = Darkness(ToWorld(position.xyz)), braking = float(Bits(0, 1));
    float flash = Bits(2, 2) == kPlayer ? mix(1.0, _QuenbrelHighBeamFlashHalo.x, HighBeamPulse()) : 1.0;
    vec3 head = ToLinear(_HeadColor.rgb), tail = ToLinear(_TailColor.rgb), signal = ToLinear(_SignalColor.rgb);
    switch (lamp) {
        case kHead: return vec4(head * (0.2 + 1.3 * dark) * flash, (0.55 + 0.45 * dark) * sqrt(flash));
        case kTail:
            if (uv1.w > 0.5 && IsSignalLit()) return vec4(signal * 1.5, 1);
            // A vehicle without a light controller has no brake glows of its own.
            braking *= Bits(2, 2) == kTraffic ? 1.0 : 0.0;
            return vec4(tail * (0.7 * dark + 1.6 * braking), 1.0 + 0.5 * braking);
        case kBrake: return vec4(tail * braking * (1.0 + 0.6 * dark), 0.8 + 0.2 * dark);
        case kSignal: return vec4(IsSignalLit() ? signal * 2.0 : vec3(0), Bits(2, 2) == kPlayer ? 0.9 : 1.25);
        case kReverse: return vec4(head * 1.5 * float(Bits(31, 1)), 1);
        case kPool: return vec4(head * 0.24 * smoothstep(0.25, 1.0, dark), 1);
    }
    int group = int(uv0.z);
    float lit = float(Bits(12, 1)) * max(SirenGroups(Bits(20, 3), float(Bits(13, 7)) / 128.0)[group], group < 2 ? 0.1 : 0.0);
    vec3 siren = group == 0 ? ToLinear(_SirenLeftColor.rgb) : group == 1 ? ToLinear(_SirenRightColor.rgb) : group == 2 ? head : signal;
    return vec4(siren * lit * (2.5 + 2.0 * dark), (0.65 + 0.35 * dark) * (0.5 + 0.5 * lit));
}

float SeenFrom(vec3 toEye) {
    if (lamp == kSiren || lamp == kPool) return 1.0;
    vec4 angles = uv4.x < 0.0 ? _FadeAngles : uv4;
    vec2 fade = toEye.x * uv0.z < 0.0 ? angles.zw : angles.xy;
    return 1.0 - smoothstep(fade.x, fade.y, degrees(acos(clamp(toEye.z * uv3.w, -1.0, 1.0))));
}

void main() {
    lamp = int(uv0.w);
    corner = uv0.xy;
    vec3 toEye = EyeInObject() - position.xyz;
    float away = length(toEye);
    toEye /= away;

    vec4 shining = Shining();
    if (color.a > 0.5) shining.rgb = ToLinear(color.rgb) * max(shining.r, max(shining.g, shining.b));
    float level = uv1.z * SeenFrom(toEye) * ByTier(1.0, 0.7) * float(1 - Bits(1, 1));
    if (lamp == kHead) level *= mix(0.3, 1.0, smoothstep(4.0, 20.0, away));  // from near, one sees the lamp and the car around it
    if (Bits(2, 2) == kTraffic) level *= 1.0 - smoothstep(0.7, 1.0, away / _TrafficFadeEnd);
    if (lamp == kPool) level *= 1.0 - smoothstep(50.0, 110.0, away);
    light = shining.rgb * level;

    vec3 at = position.xyz, right = uv2.xyz, up = uv3.xyz;
    vec2 size = uv1.xy * shining.w;
    if (uv2.w > 0.5) {
        right = normalize(cross(toEye, vec3(0, 1, 1e-3)));
        up = cross(right, toEye);
        // It stands before the body around its lamp, and shrinks more slowly than the car, so that it is read from afar.
        at += toEye * min(0.3, away * 0.2);
        size *= min(away * 0.4, 1.0 + away * 0.014);
    }
    at += right * corner.x * size.x + up * corner.y * size.y;
    gl_Position = light.r + light.b > 0.004 ? ToClip(at) : kNowhere;
}
@fragment
in vec2 corner;
flat in vec3 light;
flat in int lamp;
out vec4 result;
void main() {
#ifdef _GLOW_TEXTURES
    vec2 at = corner * 0.5 + 0.5;
    vec4 own = lamp == kTail     ? texture(_TailTex, at)
               : lamp == kBrake  ? texture(_BrakeTex, at)
               : lamp == kSignal ? texture(_SignalTex, at)
               : lamp == kSiren  ? texture(_SirenTex, at)
                                 : texture(_HeadTex, at);
    result = vec4(light * ToLinear(own.rgb), own.a);
#else
    float square = dot(corner, corner), within = max(1.0 - square, 0.0);
    float halo = within * within / (1.0 + square * 22.0);
    float along = corner.y * 0.5 + 0.5, across = corner.x / (0.3 + 0.7 * along), width = max(1.0 - across * across, 0.0);
    float pool = width * width * smoothstep(0.0, 0.14, along) * (1.0 - along) * (1.0 - along) * 1.5;
    result = vec4(light * (lamp == kPool ? pool : halo), 1);
#endif
}
