// The beam of a flash in the air: a ribbon that is spread across the view.
// Where it meets a car; over what length it fades before that; whether it does.
@global vector _QuenbrelHighBeamClip 0 0 0 0
@global vector _QuenbrelHighBeamGround 0 0 0 0
@queue 3060
@include CarLights

@pass Main
@blend add
@depth less
@cull none
@vertex
out vec4 within;  // across, m along, m above the road, the edge's softness
out vec3 light;
void main() {
    vec3 at = position.xyz + normalize(cross(normal.xyz, EyeInObject() - position.xyz)) * uv0.x * uv0.z;
    float above = _QuenbrelHighBeamGround == vec4(0) ? 1.0 : dot(_QuenbrelHighBeamGround, vec4(ToWorld(at), 1));
    within = vec4(uv0.x, uv0.y * uv1.w, above, uv0.w);
    float apart = smoothstep(2.0, 9.0, distance(EyeInObject(), position.xyz));  // an eye in the beam would see nothing else
    light = ToLinear(color.rgb) * ByTier(uv1.x, uv1.y) * pow(max(1.0 - uv0.y, 1e-4), uv1.z) * 3.0 * apart;
    gl_Position = HighBeamPulse() > 0.0 ? ToClip(at) : kNowhere;
}
@fragment
in vec4 within;
in vec3 light;
out vec4 result;
void main() {
    vec4 clip = _QuenbrelHighBeamClip;
    float free = clip.z > 0.5 ? clamp((clip.x - within.y) / clip.y, 0.0, 1.0) : 1.0;
    result = vec4(light * pow(max(1.0 - within.x * within.x, 1e-4), within.w) * free * smoothstep(0.0, 0.3, within.z), 1);
}
