// Dark car windows: much is mirrored, and a little shows through: the seats, and daylight from the windows beyond.
@property color _BaseColor #0A0D0F
@property float _Smoothness 0.98
@property float _Clearness 0.4
@include Scene

@pass Main
@vertex
out vec3 place;
flat out vec2 showing;
out vec3 outward;
out vec3 local;
flat out vec3 eye;
flat out vec2 cabin;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    outward = NormalToWorld(normal.xyz);
    local = position.xyz;
    vec4 x = InstanceRow(0), y = InstanceRow(1), z = InstanceRow(2);
    vec3 away = _CameraPosition.xyz - vec3(x.w, y.w, z.w);
    eye = (x.xyz * away.x + y.xyz * away.y + z.xyz * away.z) / dot(x.xyz, x.xyz);
    cabin = uv0.zw;
    gl_Position = ToClip(position.xyz);
}
@fragment
@include Lighting
in vec3 place;
flat in vec2 showing;
in vec3 outward;
in vec3 local;
flat in vec3 eye;
flat in vec2 cabin;  // where its windows begin, and where its front seats stand; 0: nothing is known of it
out vec4 result;

// How much of an ellipsoid a ray meets: 0 beside it.
float Meets(vec3 from, vec3 way, vec3 middle, vec3 size) {
    vec3 o = (from - middle) / size, v = way / size;
    float along = dot(o, v), square = dot(v, v), beside = dot(o, o) - along * along / square;
    return along < 0.0 ? smoothstep(1.0, 0.8, beside) : 0.0;
}

vec3 Inside(vec3 toEye) {
    vec3 way = normalize(local - eye);
    // Where the ray leaves the cabin again.
    vec3 walls = vec3(0.68, 0.0, 1.45), ends = (sign(way) * walls - (local - vec3(0, 0, cabin.y - 0.2))) / (way + 1e-5);
    float height = local.y + way.y * max(min(ends.x, ends.z), 0.0) - cabin.x;
    float seen = smoothstep(0.0, 0.02, height) * smoothstep(0.36, 0.3, height);
    vec3 color = mix(AmbientLight(vec3(0, 1, 0)) * 0.012, Surrounding(-toEye, 0.3) * _Clearness, seen);
    float seats = 0.0;
    for (int i = 0; i < 4; ++i) {
        vec3 seat = vec3(i % 2 == 0 ? 0.36 : -0.36, cabin.x, cabin.y - (i < 2 ? 0.0 : 0.85));
        if (i > 1 && cabin.x < 0.88) break;  // low cars have two
        seats = max(seats, Meets(local, way, seat + vec3(0, 0.1, 0), vec3(0.13, 0.1, 0.06)));
        seats = max(seats, Meets(local, way, seat - vec3(0, 0.28, 0), vec3(0.25, 0.36, 0.1)));
    }
    return mix(color, AmbientLight(vec3(0, 0.5, 0)) * 0.035, seats);
}

void main() {
    Dissolve(showing.x);
    Surface s;
    s.albedo = ToLinear(_BaseColor.rgb);
    s.metallic = 0.0;
    s.smoothness = _Smoothness;
    s.occlusion = 1.0;
    s.normal = normalize(outward);
    s.emission = vec3(0);
    s.coat = 1.0;
    s.coatSmoothness = _Smoothness;
#ifndef PLAIN
    vec3 toEye = normalize(_CameraPosition.xyz - place);
    if (cabin.x > 0.0) s.emission = Inside(toEye) * (1.0 - Fresnel(dot(s.normal, toEye)));
#endif
    result = vec4(Fogged(Shade(s, place, mix(1.0, Sunlight(place, s.normal), showing.y)), place), 1);
}

@include ShadowPass
