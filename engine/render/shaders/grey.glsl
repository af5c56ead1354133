R"glsl(
// In grey, for things that cannot be used.
void main() {
  vec4 c = painted();
  put(vec4(vec3(dot(c.rgb, vec3(0.35, 0.45, 0.2))), c.a));
}
)glsl"
