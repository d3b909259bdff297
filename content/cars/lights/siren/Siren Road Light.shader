// What a siren throws on the road, and its capture ring. CarSirenGroundLight tells what the vertices hold.
// Where the hunted car is; w: 1 during a chase.
@global vector _QuenbrelSirenPlayer 0 0 0 0
@queue 2900
@include CarLights

@pass Main
@blend add
@depth less
@cull none
@vertex
out vec4 within;
out float level;
flat out vec3 left, right;
void main() {
    vec2 lit = SirenGroups(int(uv2.x), uv2.y).xy;
    vec3 place = ToWorld(position.xyz);
    within = uv0;
    level = ByTier(uv1.x, uv1.y);
    if (uv0.w < 0.5) {
        lit = mix(vec2(uv1.w), vec2(1), lit);
        left = ToLinear(uv3.rgb) * lit.x;
        right = ToLinear(color.rgb) * lit.y;
        level *= 0.3 * ByDarkness(0.45, place) * pow(max(1.0 - uv0.y / uv2.w, 1e-4), uv1.z);
    } else {
        left = right = ToLinear(uv4.rgb) * mix(uv1.z, 1.0, max(lit.x, lit.y));
        float radii = distance(place, _QuenbrelSirenPlayer.xyz) / uv2.z;
        level *= mix(1.0, 1.0 - smoothstep(0.5 * uv1.w, 2.0 * uv1.w, radii), _QuenbrelSirenPlayer.w);
        // The curtain must not blind a camera that passes through it.
        if (uv0.w > 1.5) level *= smoothstep(2.0, 7.0, distance(place, _CameraPosition.xyz));
    }
    gl_Position = left + right != vec3(0) ? ToClip(position.xyz) : kNowhere;
}
@fragment
in vec4 within;
in float level;
flat in vec3 left, right;
out vec4 result;
void main() {
    float soft = max(1.0 - within.x * within.x, 0.0), below = 1.0 - within.x;
    float shape = within.w < 1.5 ? soft * soft : below * below;
    result = vec4(mix(left, right, smoothstep(-1.2, 1.2, within.z)) * level * shape, 1);
}
