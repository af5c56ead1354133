R"glsl(
// Blurs the light map: first horizontally, then vertically.
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
uniform vec2 texel;
#ifdef FINISHES
// Limits the brightness where several fires meet, but not the colour, to keep details visible.
vec3 bent(vec3 light) {
  float most = max(max(light.r, light.g), max(light.b, 0.001)), over = max(most - 0.6, 0.0);
  return light * ((min(most, 0.6) + over / (1.0 + 0.9 * over)) / most);
}
void main() {
  vec3 mean = (texture(picture, uv + texel).rgb + texture(picture, uv - texel).rgb) * 0.5;
  // Bytes are the fastest to read, and square roots avoid visible steps in the dark.
  result = vec4(sqrt(bent(mean * LIGHT_RANGE) / SOFT_RANGE), 1.0);
}
#else
void main() {
  result = texture(picture, uv) * 0.4;
  result += (texture(picture, uv + texel) + texture(picture, uv - texel)) * 0.3;
}
#endif
)glsl"
