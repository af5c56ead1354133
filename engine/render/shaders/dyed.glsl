R"glsl(
// Slightly tints the picture with a strong colour, but keeps its own colours and brightness.
void main() {
  vec4 c = painted();
  vec3 dye = max(colour.rgb, 0.02), flash = second.rgb * c.a * second.a;
  vec3 tinge = mix(dye, vec3(max(dye.r, max(dye.g, dye.b))), 0.68);
  put(vec4((c.rgb - flash) * tinge / dye + flash, c.a));
}
)glsl"
