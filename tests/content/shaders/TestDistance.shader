// Shows how far away the things behind it are: white from two metres on.
@queue 3000
@reads depth
@include Scene
@pass Main
@vertex
void main() { gl_Position = _ViewProjection * vec4(ToWorld(position.xyz), 1); }
@fragment
out vec4 result;
void main() { result = vec4(vec3(step(2.0, SceneDistance())), 1); }
