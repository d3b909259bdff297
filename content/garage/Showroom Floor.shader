// A polished floor in a pool of light, which mirrors what stands on it: a PlanarReflection brings the picture.
@property color _BaseColor #FFFFFF
@property texture _BaseMap white
@property float _Metres 3
@property float _Polish 0.5
// Beyond it the floor lies in the dark; metres from the middle of its object.
@property float _Reach 14
@global texture _PlanarReflectionTex black
@include Scene

@pass Main
@vertex
out vec3 place;
flat out vec3 middle;
void main() {
    place = ToWorld(position.xyz);
    middle = vec3(InstanceRow(0).w, InstanceRow(1).w, InstanceRow(2).w);
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
flat in vec3 middle;
out vec4 result;
void main() {
    vec2 at = place.xz / _Metres;
    vec3 picture = texture(_BaseMap, at).rgb;
    float lit = 1.0 - smoothstep(0.15, 1.0, distance(place.xz, middle.xz) / _Reach);
    vec3 toEye = normalize(_CameraPosition.xyz - place);
    Surface s = Surface(ToLinear(picture * _BaseColor.rgb), 0.0, 0.0, 1.0, vec3(0, 1, 0), vec3(0), 0.0, 1.0);
    // Lamps are not mirrored: nobody would see what stands before them.
    vec3 color = LitBy(s, vec3(0), _ToSun.xyz, toEye, _SunColor.rgb * Sunlight(place, s.normal)) + Lamps(s, vec3(0), place, toEye);
    color = (color + AmbientLight(s.normal) * s.albedo) * lit * lit;
#ifndef PLAIN
    // Worn places are dull. What stands higher is less sharp in it.
    float worn = texture(_BaseMap, at * 0.23).g, shine = _Polish * smoothstep(0.3, 0.9, worn) * (0.25 + 0.75 * Fresnel(toEye.y * 0.8));
    vec2 seen = gl_FragCoord.xy * _ScreenSize.zw + (picture.rg - 0.7) * 0.006;
    vec3 mirrored = (textureLod(_PlanarReflectionTex, seen, 1.0).rgb + textureLod(_PlanarReflectionTex, seen, 2.5).rgb) * 0.5;
    color += mirrored / (1.0 + 0.5 * mirrored) * shine;  // lamps would glare in it
#endif
    result = vec4(Fogged(color, place), 1);
}

@include ShadowPass
