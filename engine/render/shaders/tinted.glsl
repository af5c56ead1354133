R"glsl(
// Times a colour of the material, which fades all that share it.
uniform vec4 _TintColor;
void main() { put(painted() * _TintColor); }
)glsl"
