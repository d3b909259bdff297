// The darkness under a car, between four corners on the ground.
@name Quenbrel/Shadows/Blob Ground Fit
// Three corners, counted from the first; w: how strong it is.
@property vectors _C10 32
@property vectors _C01 32
@property vectors _C11 32
// w: how far its middle stands above its ends.
@property vectors _BlobNormal 32
@property float _Strength 0.85
@queue 2600
@include Scene

@pass Main
@blend multiply
@depth less
@cull none
@vertex
out vec2 at;
flat out vec3 size;
void main() {
    vec3 across = _C10[gl_InstanceID].xyz, along = _C01[gl_InstanceID].xyz;
    vec4 up = _BlobNormal[gl_InstanceID];
    vec3 place = mix(across * uv0.x, mix(along, _C11[gl_InstanceID].xyz, uv0.x), uv0.y) + up.xyz * up.w * 4.0 * uv0.y * (1.0 - uv0.y);
    size = vec3(length(across), length(along), _C10[gl_InstanceID].w);
    at = (uv0.xy - 0.5) * size.xy;
    gl_Position = ToClip(place);
}
@fragment
in vec2 at;
flat in vec3 size;
out vec4 result;
void main() {
    float beyond = length(max(abs(at) - size.xy * 0.5 + 0.7, 0.0));
    result = vec4(vec3(1.0 - _Strength * size.z * smoothstep(0.7, 0.1, beyond)), 1);
}
