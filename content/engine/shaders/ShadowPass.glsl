// What most shaders need to throw a shadow. It ends the file.
@pass Shadow
@vertex
void main() { gl_Position = _ViewProjection * vec4(ToWorld(position.xyz), 1); }
@fragment
void main() {}
