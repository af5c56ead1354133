R"glsl(
// A single triangle that covers the whole target.
out vec2 uv;
void main() {
  uv = vec2(float(gl_VertexID & 1) * 2.0, float(gl_VertexID >> 1) * 2.0);
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
)glsl"
