// Headlights, tail lights and signals, as CarLightController sets them.
@property texture _LampGradientMask white
@property vector _LampGradientMaskU 0 0 0 0
@property vector _LampGradientMaskV 0 0 0 0
@property vector _LampGradientChannel 0 0 0 0
@property float _LampEdgeBrightness 1
@property float _LampFullBrightCore 0
@property float _LampFalloffCurve 1
@property float _LampGrazingAngleDimming 0
// Whether it blinks; its phase; the share of its light that stays between blinks.
@property vector _LampBlink 0 0 0 0
@property vector _LampBlinkTiming 0 0 0 0
// Whether a part of it shines steadily between blinks, and from which z on.
@property vector _LampSignalDrl 0 0 0 0
@property color _LampSignalDrlColor #000000
// Segments that light up during a blink; x of the lamp's inner and outer end.
@property vector _LampSeq 0 0 0 0
// A tail light as a signal: left, right, phase, the sign of the left side.
@property vector _LampSeqTail 0 0 0 0
@property color _LampSeqColor #000000
@include LampLens

float Gradient() {
    if (_LampGradientChannel == vec4(0)) return 1.0;
    vec4 here = vec4(abs(local.x), local.yz, 1);
    vec2 at = clamp(vec2(dot(here, _LampGradientMaskU), dot(here, _LampGradientMaskV)), 0.02, 0.98);
    float core = dot(textureLod(_LampGradientMask, at, 0.0), _LampGradientChannel) / max(1.0 - _LampFullBrightCore, 0.01);
    float grazing = 1.0 - abs(dot(normalize(outward), normalize(_CameraPosition.xyz - place)));
    return mix(_LampEdgeBrightness, 1.0, pow(clamp(core, 1e-4, 1.0), _LampFalloffCurve)) * (1.0 - _LampGrazingAngleDimming * grazing);
}

bool IsBlinkLit(float phase) {
    float progress = BlinkProgress(_LampBlinkTiming.xy, phase);
    float outwards = clamp((abs(local.x) - _LampSeq.y) / max(_LampSeq.z - _LampSeq.y, 0.01), 0.0, 0.999);
    return progress < 1.0 && (_LampSeq.x <= 0.0 || progress * _LampSeq.x >= floor(outwards * _LampSeq.x));
}

vec3 Emission() {
    vec3 light = _EmissionColor.rgb;
    if (_LampBlink.x < 0.5 || !IsBlinkLit(_LampBlink.y)) {
        if (_LampBlink.x > 0.5) light *= _LampBlink.z;
        if (_LampSignalDrl.x > 0.5 && local.z > _LampSignalDrl.y) light = _LampSignalDrlColor.rgb;
    }
    float signals = local.x * _LampSeqTail.w < 0.0 ? _LampSeqTail.x : _LampSeqTail.y;
    if (signals > 0.5 && IsBlinkLit(_LampSeqTail.z)) light = _LampSeqColor.rgb;
    return LightOf(light) * Gradient();
}
