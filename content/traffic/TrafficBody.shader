// A whole traffic vehicle. Its corners tell their finish: matt, flat paint, head lamp, tail lamp, paint, glass.
@property color _BodyColor #B8BCC2
@include Scene
@include TrafficShowing

@pass Main
@vertex
out vec3 fromEye;
out vec3 outward;
out vec3 tint;
flat out vec4 state;
void main() {
    fromEye = ToWorld(position.xyz) - _CameraPosition.xyz;
    outward = DirectionToWorld(normal.xyz);
    tint = int(uv0.y + 0.5) == 5 ? position.xyz : color.rgb;
    state = vec4(VehicleState(), uv0.yw);
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
@include Facets
in vec3 fromEye;
in vec3 outward;
in vec3 tint;
flat in vec4 state;
out vec4 result;
void main() {
    vec3 place = fromEye + _CameraPosition.xyz, facet = FacetNormal(fromEye);
    if (Grain() >= state.x) discard;
    int finish = int(state.z + 0.5);
    vec3 normal = finish >= 4 ? normalize(normalize(outward) + facet * 0.6) : facet;
    Surface s = Surface(ToLinear(clamp(tint, 0.0, 1.0)), 0.0, 0.25, 1.0, normal, vec3(0), 0.0, 0.93);
    s.emission = s.albedo * state.w;
    if (finish == 1 || finish == 4) s.albedo *= ToLinear(_BodyColor.rgb), s.coat = 0.7, s.smoothness = 0.45;
    if (finish == 5) s.albedo = vec3(0.008, 0.012, 0.016), s.coat = 1.0, s.smoothness = 0.85;
#ifndef PLAIN
    if (finish == 5) {
        // What a pane mirrors of the sky: a slanting streak.
        float streak = abs(fract(dot(tint, vec3(0.45, 0.8, 0.45))) - 0.51);
        s.emission = _SkyHorizon.rgb * (1.0 - Roofed(place)) * (0.02 + 0.09 * smoothstep(0.21, 0.17, streak));
    }
#endif
    if (finish == 2) s.emission = vec3(1.0, 0.95, 0.85) * (0.4 + 5.0 * Darkness(place));
    if (finish == 3) s.albedo = vec3(0.3, 0.004, 0.004), s.emission = vec3(1.0, 0.015, 0.01) * (0.15 + 2.2 * Darkness(place) + 7.0 * state.y);
    result = vec4(Fogged(Shade(s, place, Sunlight(place, facet)), place), 1);
}

@include ShadowPass
