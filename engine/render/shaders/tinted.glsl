R"glsl(
// Multiplies by a colour of the material, to fade everything that shares it.
uniform vec4 _TintColor;
void main() { put(painted() * _TintColor); }
)glsl"
