// A few properties of the paint shader that the game had before.
@property color _BaseColor #FFFFFF
@property vector _FresnelGapPercentage 0.5 0 0 0
@property float _Brightness 1
@keywords _CLEARCOAT _DECALS

@pass Main
@vertex
void main() { gl_Position = position; }
@fragment
out vec4 result;
void main() { result = _BaseColor; }
