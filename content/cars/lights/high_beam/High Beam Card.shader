// Lights what is left marked: the face of a flashed car.
@queue 3052
@include CarLights

@pass Main
@stencil marked
@blend add
@depth less
@cull none
@vertex
out vec2 corner;
out vec3 light;
void main() {
    vec3 way = position.xyz - uv1.xyz;
    float away = length(way), cone = smoothstep(uv2.w, uv3.x, dot(way / away, uv2.xyz));
    float reach = pow(max(1.0 - away / uv3.y, 1e-4), uv3.z), facing = max(dot(-way / away, normal.xyz), 0.0);
    corner = uv0.xy;
    light = ToLinear(color.rgb) * ByTier(uv1.w, uv3.w) * cone * reach * facing * 0.1;
    gl_Position = HighBeamPulse() > 0.0 ? ToClip(position.xyz) : kNowhere;
}
@fragment
in vec2 corner;
in vec3 light;
out vec4 result;
void main() { result = vec4(light * smoothstep(-1.0, -0.5, corner.y) * (1.0 - 0.4 * dot(corner, corner)), 1); }
