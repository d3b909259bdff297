// Lets a surface mirror what is really around the player's car. The vertex stage calls TellReflection().
@global texture _CarRTReflCube cube
// Intensity, 0 while there is no cube; the rendering layer of those who mirror it; its smallest copy; the view for developers.
@global vector _CarRTReflParams 0 0 0 0

#ifdef VERTEX
flat out float liveIntensity;
void TellReflection() { liveIntensity = (RenderingLayers() & uint(_CarRTReflParams.y)) != 0u ? _CarRTReflParams.x : 0.0; }
#else
flat in float liveIntensity;

// Where the cube is clear there is only sky.
vec3 WithLive(vec3 usual, vec3 direction, float roughness) {
    int view = int(_CarRTReflParams.w);
    if (liveIntensity <= 0.0 || view == 3) return usual;
    vec4 live = textureLod(_CarRTReflCube, direction, roughness * _CarRTReflParams.z);
    if (view == 2) return vec3(live.a);
    return mix(view == 1 ? vec3(0) : usual, min(live.rgb / max(live.a, 0.01), 16.0) * liveIntensity, live.a);
}
float mirrorBlur = 0.0;  // for who wants softer images than its lacquer gives
#define MIRRORED(direction, roughness) WithLive(Surrounding(direction, max(roughness, mirrorBlur)), direction, max(roughness, mirrorBlur))
#endif
