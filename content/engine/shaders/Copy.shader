// A texture over the whole target.
@property texture _MainTex white

@pass Main
@depth always
@cull none
@vertex
out vec2 at;
void main() {
    at = uv0.xy;
    gl_Position = vec4(position.xy, 0, 1);
}
@fragment
in vec2 at;
out vec4 result;
void main() { result = texture(_MainTex, at); }
