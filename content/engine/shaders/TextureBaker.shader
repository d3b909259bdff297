// A texture, scaled and moved, over what the target holds already.
@property texture _MainTex white
@property vector _MainTex_ST 1 1 0 0

@pass Main
@blend alpha
@depth always
@cull none
@vertex
out vec2 at;
void main() {
    at = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = vec4(position.xy, 0, 1);
}
@fragment
in vec2 at;
out vec4 result;
void main() { result = texture(_MainTex, at); }
