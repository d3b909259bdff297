// The darkness under a car, between four corners on the ground. The red of its picture says how much of the colour lies there.
@name Quenbrel/Shadows/Blob Ground Fit
@property texture _BaseMap black
@property vector _BaseMap_ST 1 1 0 0
@property color _BaseColor #000000
// The corners in the world; the ground's normal, and how far the middle stands above the ends; y: how strong it is.
@instanced _C00 _C10 _C01 _C11 _BlobNormal _BlobParams
@queue 2600
@include Scene

@pass Main
@blend alpha
@depth less
@cull none
@vertex
out vec2 at;
flat out float strength;
void main() {
    vec3 eye = _CameraPosition.xyz;  // counted from there, it lies steady far from the origin
    vec3 front = mix(_C00.xyz - eye, _C10.xyz - eye, uv0.x), rear = mix(_C01.xyz - eye, _C11.xyz - eye, uv0.x);
    vec4 up = _BlobNormal;
    at = uv0.xy * _BaseMap_ST.xy + _BaseMap_ST.zw;
    strength = _BlobParams.y;
    gl_Position = _EyeProjection * vec4(mix(front, rear, uv0.y) + up.xyz * up.w * 4.0 * uv0.y * (1.0 - uv0.y), 1);
}
@fragment
in vec2 at;
flat in float strength;
out vec4 result;
void main() { result = vec4(ToLinear(_BaseColor.rgb), _BaseColor.a * texture(_BaseMap, at).r * strength); }
