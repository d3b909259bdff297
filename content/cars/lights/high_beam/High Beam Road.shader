// What a flash throws on the road: a lobe from each side's lamps.
@queue 2900
@include CarLights

@pass Main
@blend add
@depth less
@cull none
@vertex
out vec2 at;  // m across and along
out vec3 light;
flat out vec2 patchSize;
flat out vec3 shape;
void main() {
    at = uv0.xy;
    light = ToLinear(color.rgb) * ByTier(uv1.x, uv1.y) * 0.2;
    patchSize = uv1.zw;
    shape = uv2.xyz;
    gl_Position = HighBeamPulse() > 0.0 ? ToClip(position.xyz) : kNowhere;
}
@fragment
in vec2 at;
in vec3 light;
flat in vec2 patchSize;  // half the distance between the lamps, and its length
flat in vec3 shape;      // near width, far width, falloff
out vec4 result;
void main() {
    float along = at.y / patchSize.y;
    vec2 aside = (at.x + vec2(-1, 1) * patchSize.x) / (2.0 * mix(shape.x, shape.y, along));
    vec2 lobes = max(1.0 - aside * aside, 0.0);
    lobes *= lobes;
    result = vec4(light * dot(lobes, lobes) * smoothstep(0.0, 2.5, at.y) * pow(max(1.0 - along, 1e-4), shape.z), 1);
}
