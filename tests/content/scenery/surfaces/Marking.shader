// Lines painted on the ground, with smooth edges however thin they are from afar. Their meshes hold in `normal` the direction
// across the line, and in uv0 how many metres a corner is away from its middle and half its width.
@property color _BaseColor #FFFFFF
@property float _Smoothness 0.35
@queue 2550
@include Scene

@pass Main
@blend alpha
@depth less
@cull none
@vertex
out vec3 place;
out vec4 tint;
out vec2 at;
flat out vec2 showing;
void main() {
    vec3 across = DirectionToWorld(normal.xyz);
    place = ToWorld(position.xyz);
    showing = Showing();
    tint = color;
    at = uv0.xy;
    // Room for the edges: as many metres as two pixels take there.
    float up = length(vec3(_ViewProjection[0][1], _ViewProjection[1][1], _ViewProjection[2][1]));
    vec3 toEye = _CameraPosition.xyz - place;
    float far = max(dot(-toEye, _CameraForward.xyz), 0.0), pixel = 2.0 * far * _ScreenSize.w / up;
    float flatly = abs(dot(across, _CameraForward.xyz)) * far / max(abs(toEye.y), 0.5);
    float more = min(2.0 * pixel * (1.0 + flatly), 4.0) * sign(at.x);
    place += across * more;
    at.x += more;
    gl_Position = _ViewProjection * vec4(place, 1);
    // It lies on the ground without sinking into it.
    vec4 front = _ViewProjection * vec4(place + toEye * 0.004, 1);
    if (far > 1.0) gl_Position.z = front.z / front.w * gl_Position.w;
}
@fragment
@include Lighting
in vec3 place;
in vec4 tint;
in vec2 at;
flat in vec2 showing;
out vec4 result;
void main() {
    Dissolve(showing.x);
    // How much of the pixel's width the line covers.
    float pixel = max(length(vec2(dFdx(at.x), dFdy(at.x))), 1e-4);
    float covered = (min(at.x + pixel * 0.5, at.y) - max(at.x - pixel * 0.5, -at.y)) / pixel;
    vec4 paint = _BaseColor * tint;
    paint.a *= clamp(covered, 0.0, 1.0);
    if (paint.a < 0.004) discard;
    const vec3 up = vec3(0, 1, 0);
    Surface s = Surface(ToLinear(paint.rgb), 0.0, _Smoothness, 1.0, up, vec3(0), 0.0, 1.0);
    result = vec4(Fogged(Shade(s, place, mix(1.0, Sunlight(place, up), showing.y)), place), paint.a);
}
