// A texture over the whole of a livery, by its alpha.
@name Unlit/CopyTextureShader
@property texture _MainTex white
@property float _IsPremultiplied 0

@pass Main
@blend premultiplied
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
void main() {
    result = texture(_MainTex, at);
    if (_IsPremultiplied < 0.5) result.rgb *= result.a;
}
