// One pass of a blur: the mean of four samples, so many texels away across the corners.
@property texture _MainTex white
@global float _offset 1.5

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
void main() {
    vec2 away = _offset / vec2(textureSize(_MainTex, 0));
    vec3 sum = texture(_MainTex, at + away).rgb + texture(_MainTex, at - away).rgb +
               texture(_MainTex, at + vec2(away.x, -away.y)).rgb + texture(_MainTex, at - vec2(away.x, -away.y)).rgb;
    result = vec4(sum * 0.25, 1.0);
}
