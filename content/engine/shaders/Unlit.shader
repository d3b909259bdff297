// The plain colour, whatever the light.
@property color _BaseColor #FFFFFF
@property texture _BaseMap white
@include Scene

@pass Main
@vertex
out vec3 place;
flat out vec2 showing;
out vec4 tint;
out vec2 at;
void main() {
    place = ToWorld(position.xyz);
    showing = Showing();
    tint = color;
    at = uv0.xy;
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec3 place;
flat in vec2 showing;
in vec4 tint;
in vec2 at;
out vec4 result;
void main() {
    Dissolve(showing.x);
    vec4 base = texture(_BaseMap, at) * _BaseColor * tint;
    result = vec4(ToLinear(base.rgb), 1);
}

@include ShadowPass
