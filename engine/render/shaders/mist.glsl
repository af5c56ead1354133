R"glsl(
// Wisps on a mesh, thin at its edges. They repeat with every whole step of the offset.
uniform vec2 _MainTex;
void main() {
  vec2 p = (uv + fract(_MainTex)) * 6.2832;
  float wave = sin(p.x * 2.0 + sin(p.y + p.x * 3.0) * 1.3) + 0.8 * sin(p.y * 2.0 + sin(p.x * 5.0 - uv.x * 9.0));
  vec2 inside = 4.0 * uv * (1.0 - uv);
  put(painted() * smoothstep(-1.2, 1.8, wave) * min(1.0, inside.x * 3.0) * inside.y * inside.y);
}
)glsl"
