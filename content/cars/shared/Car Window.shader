// Glass that one can see through. The alpha of its colour is how dark its film is; metal makes a mirror of it.
@property color _BaseColor #0A0D0FB0
@property float _Metallic 0
@property float _Smoothness 0.98
@queue 3000
@include Scene
@include CarReflection

@pass Main
@blend premultiplied
@depth less
@vertex
out vec3 place;
out vec3 outward;
out float smallness;
void main() {
    place = ToWorld(position.xyz);
    // Its distance as the lens makes it: in the garage the camera stands far away and looks closely.
    smallness = distance(_CameraPosition.xyz, place) / length(vec3(_EyeProjection[0].y, _EyeProjection[1].y, _EyeProjection[2].y));
    outward = NormalToWorld(normal.xyz);
    TellReflection();
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
in vec3 outward;
in float smallness;
out vec4 result;
void main() {
    Surface s = Surface(ToLinear(_BaseColor.rgb) * _BaseColor.a, _Metallic, _Smoothness, 1.0, normalize(outward), vec3(0), 1.0, _Smoothness);
    float mirrored = max(_Metallic, Fresnel(dot(s.normal, normalize(_CameraPosition.xyz - place))));
    float covers = mix(_BaseColor.a, 1.0, mirrored);
#ifdef PLAIN
    covers = max(covers, smoothstep(3.6, 5.6, smallness));  // smaller cars have no cabins
#endif
    result = vec4(Fogged(Shade(s, place, 1.0), place) - Fogged(vec3(0), place) * (1.0 - covers), covers);
}

@include ShadowPass
