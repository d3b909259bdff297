// Crowns of trees and bushes: leaves on a rough shape, whose outline they break up.
@property color _BaseColor #5C7A3C
@property texture _LeafMap gray
@property float _Metres 1.5
@include Scene

@pass Main
@vertex
out vec3 place;
flat out vec2 showing;
out vec3 outward;
out vec3 local;
out vec3 upright;
out vec3 tint;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    outward = NormalToWorld(normal.xyz);
    local = position.xyz;
    upright = normal.xyz;
    tint = color.rgb;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
in vec3 local;
in vec3 upright;
in vec3 tint;
out vec4 result;
void main() {
    Dissolve(showing.x);
    vec3 normal = normalize(outward), at = local / _Metres, albedo = ToLinear(_BaseColor.rgb * tint);
    float sun = mix(1.0, Sunlight(place, normal), showing.y);
#ifdef PLAIN
    albedo *= 0.5 + texture(_LeafMap, at.xy + at.z * 0.7).b;
    vec3 light = AmbientLight(normal) + _SunColor.rgb * max(dot(normal, _ToSun.xyz), 0.0) * sun;
    vec3 color = albedo * light + Lamps(Surface(albedo, 0.0, 0.0, 1.0, normal, vec3(0), 0.0, 1.0), vec3(0), place, normal);
#else
    // From three sides, as the crown bends.
    vec3 part = upright * upright;
    part *= part;
    part /= part.x + part.y + part.z;
    vec3 leaf = texture(_LeafMap, at.zy).rgb * part.x + texture(_LeafMap, at.xz).rgb * part.y + texture(_LeafMap, at.xy).rgb * part.z;
    vec3 toEye = normalize(_CameraPosition.xyz - place);
    if (leaf.b < 0.5 - abs(dot(normal, toEye)) * 1.5) discard;
    vec3 aside = normalize(cross(vec3(0.01, 1, 0), normal));
    vec2 tilt = (leaf.rg * 2.0 - 1.0) * 1.4;
    vec3 bent = normalize(normal + aside * tilt.x + cross(normal, aside) * tilt.y);
    Surface s = Surface(albedo * (0.15 + 1.5 * leaf.b * leaf.b), 0.0, 0.25, 0.4 + 0.6 * leaf.b, bent, vec3(0), 0.0, 1.0);
    // Some light comes through them.
    s.emission = s.albedo * vec3(1.0, 1.1, 0.5) * _SunColor.rgb * sun * (0.12 + 0.25 * max(-dot(bent, _ToSun.xyz), 0.0));
    vec3 color = Shade(s, place, sun);
#endif
    result = vec4(Fogged(color, place), 1);
}

@include ShadowPass
