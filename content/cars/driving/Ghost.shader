// A shape of light: nearly clear where it faces the camera, bright along its outline.
@property color _BaseColor #FFFFFF
@queue 3000
@include Scene

@pass Main
@blend alpha
@depth less write
@vertex
out vec3 place;
out vec3 outward;
void main() {
    place = ToWorld(position.xyz);
    outward = NormalToWorld(normal.xyz);
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec3 place;
in vec3 outward;
out vec4 result;
void main() {
    float edge = 1.0 - abs(dot(normalize(outward), normalize(_CameraPosition.xyz - place)));
    vec3 light = ToLinear(_BaseColor.rgb) * vec3(0.55, 0.8, 1.0);
    result = vec4(light * (0.5 + edge), mix(0.2, 0.8, edge * edge) * _BaseColor.a);
}
