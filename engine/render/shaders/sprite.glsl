R"glsl(
void main() { put(painted()); }
)glsl"
