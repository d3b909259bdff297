// A veil that grows from the left while the player holds an advert in the scene.
@property color _BaseColor #FFFFFF80
@property float _FillAmount 0
@queue 3000
@include Scene

@pass Main
@blend premultiplied
@depth less
@vertex
out float across;
void main() {
    across = position.x + 0.5;
    gl_Position = ToClip(position.xyz);
}
@fragment
in float across;
out vec4 result;
void main() {
    float alpha = across < _FillAmount ? _BaseColor.a : 0.0;
    result = vec4(ToLinear(_BaseColor.rgb) * alpha, alpha);
}
