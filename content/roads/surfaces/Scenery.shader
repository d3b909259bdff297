// Props and what roads are built of; models/facets.h tells what their corners hold.
// Metres from the eye at which things have sunk into the ground: so they leave and come unseen. 0: never.
@property float _Reach 0
@property color _GlassColor #27343F
@property color _WindowLight #FFD596
@property float _LightsOn 0.42
// No farther than this either; 0: no such limit.
@global float _VistaDetailDistance 0
@include Scene

@pass Main
@vertex
out vec3 fromEye;
out vec3 albedo;
out vec3 at;
void main() {
    vec3 local = position.xyz;
    float reach = _VistaDetailDistance > 0.0 ? min(_Reach, _VistaDetailDistance) : _Reach;
    if (reach > 0.0) local.y -= uv0.z * 1.1 * smoothstep(0.62, 1.0, distance(ToWorld(local), _CameraPosition.xyz) / reach);
    fromEye = ToWorld(local) - _CameraPosition.xyz;
    albedo = ToLinear(color.rgb);
    at = vec3(uv0.xy, uv0.w < 0.0 ? -uv0.w * smoothstep(0.2, 0.45, _FogColor.w) : uv0.w);  // below 0: a lamp that rests by day
    gl_Position = ToClip(local);
}
@fragment
@include Lighting
@include Facets
in vec3 fromEye;
in vec3 albedo;
in vec3 at;
out vec4 result;
void main() {
    vec3 place = fromEye + _CameraPosition.xyz, light = SunAndSky(place, FacetNormal(fromEye));
    vec3 own = clamp(albedo, 0.0, 1.0);
    vec3 color = own * (light * max(1.0 - at.z, 0.0) + max(at.z, 0.0));
    vec2 pixel = max(fwidth(at.xy), 1e-5);
    if (at.x > 0.5) {
        // Far away panes melt into an even tone, and whole groups of them are lit together.
        const vec2 size = vec2(0.58, 0.5);
        float far = clamp(max(pixel.x, pixel.y) * 1.5 - 0.4, 0.0, 1.0);
        vec2 pane = mix(clamp((size * 0.5 - abs(fract(at.xy) - 0.5)) / pixel + 0.5, 0.0, 1.0), size, clamp(pixel * 1.5 - 0.4, 0.0, 1.0));
        float room = mix(Chance(floor(at.xy)), Chance(floor(at.xy / vec2(4, 2))), far), lit = step(room, _LightsOn * _FogColor.w);
        vec3 lamp = mix(ToLinear(_WindowLight.rgb), vec3(0.55, 0.8, 1.0), step(0.7, fract(room * 37.0))) * (0.35 + fract(room * 91.0));
        color = mix(color, ToLinear(_GlassColor.rgb) * light + _SkyHorizon.rgb * 0.08 + lamp * lit, pane.x * pane.y);
    }
    result = vec4(Fogged(color, place), 1);
}

@include ShadowPass
