// What most shaders need to throw a shadow. It ends the file.
@pass Shadow
@vertex
void main() { gl_Position = ToClip(position.xyz); }
@fragment
void main() {}
