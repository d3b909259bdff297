// The darkness under a traffic vehicle, on a flat square of a metre that is stretched to its size.
@queue 2600
@include Scene
@include TrafficShowing

@pass Main
@blend multiply
@depth less
@vertex
out vec2 at;
flat out vec3 size;
void main() {
    vec3 place = ToWorld(position.xyz);
    size.xy = vec2(length(DirectionToWorld(vec3(1, 0, 0))), length(DirectionToWorld(vec3(0, 0, 1))));
    size.z = VehicleState().x * smoothstep(260.0, 160.0, distance(place, _CameraPosition.xyz));
    at = position.xz * size.xy;
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec2 at;
flat in vec3 size;
out vec4 result;
void main() {
    float beyond = length(max(abs(at) - size.xy * 0.5 + 0.8, 0.0));
    result = vec4(vec3(1.0 - 0.8 * size.z * smoothstep(0.8, 0.1, beyond)), 1);
}
