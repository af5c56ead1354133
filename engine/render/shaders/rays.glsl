R"glsl(
// Moving rays on a mesh, from the middle of its lower edge.
uniform float _UnscaledTime;
void main() {
  vec2 p = vec2(uv.x * 2.0 - 1.0, uv.y);
  float angle = atan(p.x, p.y + 0.15);
  float ray = 0.5 + 0.3 * sin(angle * 17.0 + _UnscaledTime * 0.7) + 0.2 * sin(angle * 29.0 - _UnscaledTime * 1.1);
  put(painted() * ray * ray * max(0.0, 1.0 - length(p)) * min(1.0, p.y * 6.0));
}
)glsl"
