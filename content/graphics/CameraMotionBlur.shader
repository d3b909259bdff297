// Smears the picture along the way that each of its points has gone, as the camera moved. Cars stay sharp.
@property texture _MainTex black
@property texture _QMB_VehicleMask black
@property texture _QMB_Blurred black
// Three matrices, by their columns. They count from the eye.
@property vectors _QMB_InvViewProj 4
@property vectors _QMB_ViewProj 4
@property vectors _QMB_PrevViewProj 4
@property float _QMB_Scale 1
@property float _QMB_MaxBlur 0.05
@property float _QMB_UseMask 0
@property float _QMB_DebugMask 0
@keywords _QMB_SAMPLES_2 _QMB_SAMPLES_3 _QMB_SAMPLES_5 _QMB_SAMPLES_6
@include Scene

#ifndef VERTEX
#define MATRIX(columns) mat4(columns[0], columns[1], columns[2], columns[3])
float Car(vec2 at) { return texture(_QMB_VehicleMask, at).r * _QMB_UseMask; }

vec2 Way(vec2 at) {
    vec4 place = MATRIX(_QMB_InvViewProj) * (vec4(at, texture(_SceneDepth, at).r, 1) * 2.0 - 1.0);
    vec4 now = MATRIX(_QMB_ViewProj) * place, before = MATRIX(_QMB_PrevViewProj) * place;
    vec2 way = (now.xy / now.w - before.xy / max(before.w, 1e-5)) * 0.5 * _QMB_Scale;
    return way * min(1.0, _QMB_MaxBlur / max(length(way), 1e-6)) * (1.0 - Car(at));
}
#endif

@pass Blur
@depth always
@cull none
@vertex
out vec2 at;
void main() {
    at = uv0.xy;
    gl_Position = vec4(position.xy, 0, 1);
}
@fragment
#if defined(_QMB_SAMPLES_2)
const int kSamples = 2;
#elif defined(_QMB_SAMPLES_3)
const int kSamples = 3;
#elif defined(_QMB_SAMPLES_5)
const int kSamples = 5;
#elif defined(_QMB_SAMPLES_6)
const int kSamples = 6;
#else
const int kSamples = 4;
#endif
in vec2 at;
out vec4 result;
void main() {
    vec2 step = Way(at) / float(2 * kSamples);
    vec4 here = texture(_MainTex, at), sum = vec4(here.rgb, 1) * 0.01;
    float shift = Grain() - 0.5;  // turns the steps between samples into grain
    for (int i = -kSamples; i <= kSamples; ++i) {
        vec2 there = clamp(at + step * (float(i) + shift), 0.001, 0.999);
        // No car bleeds into the road, nor does its edge, which the smaller mask holds in part: lamps would leave a screen of dots.
        sum += vec4(textureLod(_MainTex, there, 0.0).rgb, 1) * (1.0 - min(Car(there) * 16.0, 1.0));
    }
    result = vec4(mix(sum.rgb / sum.a, vec3(1, 0, 0), Car(at) * _QMB_DebugMask), here.a);
}

@pass VehicleMask
@depth always
@vertex
void main() { gl_Position = ToClip(position.xyz); }
@fragment
out vec4 result;
void main() { result = vec4(1); }

// After a blur at half the size: what hardly moves keeps its own pixels.
@pass Composite
@depth always
@cull none
@vertex
out vec2 at;
void main() {
    at = uv0.xy;
    gl_Position = vec4(position.xy, 0, 1);
}
@fragment
in vec2 at;
out vec4 result;
void main() {
    float pixels = length(Way(at) * vec2(textureSize(_MainTex, 0)));
    result = mix(texture(_MainTex, at), texture(_QMB_Blurred, at), max(smoothstep(1.5, 5.0, pixels), _QMB_DebugMask));
}
