R"glsl(
// A ring on a mesh that fades as it grows from the centre to the edge.
uniform float _Radius;
void main() {
  float ring = 1.0 - smoothstep(0.0, 0.12, abs(length(uv * 2.0 - 1.0) - _Radius * 0.88));
  put(painted() * ring * min(1.0, _Radius * 5.0) * (1.0 - _Radius));
}
)glsl"
